// The game as a player starts it: real scenes, tables and texts, a save folder, and touches.

#include "Engine/Application/Application.h"
#include "Engine/Async/Background.h"
#include "Engine/Base/Clock.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Preferences.h"
#include "Engine/Entities/Worlds.h"
#include "Engine/Scene/SceneManager.h"
#include "Engine/Services/Device.h"
#include "Engine/UI/EventSystem.h"
#include "Engine/UI/Joystick.h"
#include "Engine/UI/RectTransform.h"
#include "Engine/UI/Testing.h"
#include "Game/Rules/Settings/SettingPopup.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/SwapItem/SwapItem.h"
#include "Game/Start/Installers/GameProjectInstaller.h"
#include "Game/Start/Installers/GameSceneDirector.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/LootDropLogic/LootDropLogic.h"
#include "Kit/SoundManager/AudioManager.h"
#include "Kit/UIModule/ScreenManager.h"

#include <filesystem>
#include <gtest/gtest.h>

using namespace Game;
using namespace Engine::Testing;

namespace {

// Plays the game headless from its loading scene on: controls are found by name and pressed,
// frames are run, and the outcome is checked on the screen and in the managers behind it. A second
// StartGame within a test stands for a restart, because the application is rebuilt on the same
// folder and only saved things come through. References into the old game's services must
// therefore be resolved again afterwards. Loading and screen changes take frames, so tests wait
// with Comes for a view before they touch it.
struct FirstStepsTest : testing::Test {
    FirstStepsTest() { std::filesystem::remove_all(folder); }
    ~FirstStepsTest() override {
        // The game ends before its folder is deleted, so that nothing it writes while closing is
        // left behind. Clock and string tables are shared by the whole process and would otherwise
        // reach the next test.
        game.reset();
        Clock::Reset();
        StringTables::Select(0);
        std::filesystem::remove_all(folder);
    }

    void StartGame() {
        Preferences::Shared().Flush(); // the last one ends as programs do
        // Without this reset, the assignment below would build the new application while the old
        // one is still alive, since a unique_ptr lets go of its old object only after the new one
        // exists.
        game.reset();
        StringTables::Select(0); // as a new process has it
        Options options;
        options.Headless = true;
        options.Data = folder;
        game = std::make_unique<Application>(options);
        // Set once the application exists but before the game is installed and its services start,
        // so that they find the value in place.
        Preferences::Shared().Set("EnableFTUE", 0); // straight to the fire
        InstallGame(game->Services());
        game->Services().Start();
        // The load is only begun here. It goes on while the caller runs frames, so nothing is on
        // the screen yet when StartGame returns.
        SceneManager::Load(GameSceneDirector::LoadingScene).Forget();
    }

    // Runs frames until animations have ended.
    void Frames(int count = 40) {
        while (count-- > 0) game->Frame(1 / 60.f);
    }
    // Asks after each frame, for at most 3600 frames or 60 seconds of game time. Once the control
    // is shown, 40 more frames let its animation end, so the caller can press it straight away. It
    // is not looked at again after those frames.
    bool Comes(std::string_view control) {
        for (int i = 0; i < 3600; ++i) {
            Frames(1);
            if (Object* there = Look(control); there && IsShown(control)) {
                Frames();
                return true;
            }
        }
        return false;
    }
    // Turns the Error thrown by FindControl into null, so that Comes can keep asking for a control
    // that has not been made yet.
    static Object* Look(std::string_view control) {
        try {
            return &FindControl(control);
        } catch (const Error&) { return nullptr; }
    }
    // Leaves 40 frames for the effect of the press. Where a test must see what happens before the
    // next frame, it uses Press alone.
    void Tap(std::string_view control) {
        Press(control);
        Frames();
    }

    // Relies on there being one entity with CharacterTag, so it is called only after the main
    // screen has come.
    static Vector3 HeroPlace() {
        World& world = *DefaultWorld();
        return world.Get<LocalTransform>(world.Single<With<CharacterTag>>()).Position;
    }

    // The process number keeps test processes that run side by side out of each other's saves.
    // Within one test the path stays the same, which is what makes a restart find the save.
    std::string folder = testing::TempDir() + "first-steps-" + std::to_string(::getpid());
    std::unique_ptr<Application> game;
};

} // namespace

TEST_F(FirstStepsTest, ANewPlayerWalksAndFindsHisHeroAgain) {
    // The count belongs to the whole process and may hold errors of earlier tests, so it is
    // compared with its value at the start and not with zero.
    const int errors = Log::ErrorCount();
    StartGame();
    EXPECT_TRUE(Comes("LoadingScreenView"));
    ASSERT_TRUE(Comes("MainScreenView"));
    const Vector3 start = HeroPlace();
    auto& stick = Find<Joystick>("MainScreenView/Joystick");
    PointerEvent thumb;
    thumb.Position = {540, 1400};
    stick.OnPointerDown(thumb);
    // The thumb goes from y 1400 to 1200 and is not lifted, so the stick is still held while the
    // 40 frames run.
    thumb.Position.y -= 200;
    stick.OnDrag(thumb);
    Frames();
    EXPECT_NE(HeroPlace(), start);

    StartGame();
    ASSERT_TRUE(Comes("MainScreenView"));
    EXPECT_EQ(game->Services().Resolve<UserDataManager>().GetSelectedCharacterId(), "Arthur");
    EXPECT_EQ(Log::ErrorCount(), errors);
}

TEST_F(FirstStepsTest, AThingIsTakenOutOfThePackAndPutBack) {
    StartGame();
    ASSERT_TRUE(Comes("MainScreenView"));
    auto& user = game->Services().Resolve<UserDataManager>();
    const int armed = user.CalculateCurrentHeroPower(false);
    Tap("BtnInventory");
    ASSERT_TRUE(Comes("InventoryScreenView"));
    Drag("ItemHolder", {0, -900});
    Frames();
    EXPECT_TRUE(user.GetCurrentPreset().empty());
    EXPECT_LT(user.CalculateCurrentHeroPower(false), armed);

    Tap("inventoryTabAdapter/empty");
    ASSERT_TRUE(Comes("InventoryItemDetailView"));
    Tap("btnEquip");
    EXPECT_EQ(user.GetCurrentPreset().size(), 1u);
    EXPECT_EQ(user.CalculateCurrentHeroPower(false), armed);
    Tap("InventoryScreenView/btnBack");
    EXPECT_TRUE(Comes("MainScreenView"));

    // A phone call interrupts a drag, and the system kills the game.
    Tap("BtnInventory");
    ASSERT_TRUE(Comes("InventoryScreenView"));
    const Vector2 sword = FindControl("ItemHolder").Get<RectTransform>()->ScreenRect().Center();
    // Only the touch down is fed, with no move or release after it. The item already counts as out
    // of the preset here, and this is the state in which the game goes to the background.
    EventSystem::Current().Feed({PointerInput::Down, 0, sword, {}});
    Frames();
    EXPECT_TRUE(user.GetCurrentPreset().empty());
    OnBackground(true);
    StartGame();
    ASSERT_TRUE(Comes("MainScreenView"));
    // The manager behind "user" went with the old application, so it is resolved again. The held
    // sword must be neither lost nor doubled: one in the storage, one in the preset, and the power
    // as at first.
    auto& again = game->Services().Resolve<UserDataManager>();
    EXPECT_EQ(game->Services().Resolve<InventoryManager>().GetItemFromId("W_Sword", true).size(), 1u);
    EXPECT_EQ(again.GetCurrentPreset().size(), 1u);
    EXPECT_EQ(again.CalculateCurrentHeroPower(false), armed);
}

TEST_F(FirstStepsTest, WhenTheStorageIsFullOneThingIsLeftForAnother) {
    StartGame();
    ASSERT_TRUE(Comes("MainScreenView"));
    auto& inventory = game->Services().Resolve<InventoryManager>();
    inventory.AddItemToStorage("old", "W_Dagger", 1, 1, Rarity::Common, "test", false, false);
    // Makes the number of slots equal to the number of things, so that the storage is exactly
    // full. With 2 things and 20 slots, for example, the argument is -18, which takes slots away.
    inventory.ExpandInventory(static_cast<int>(inventory.GetStorageItems().size()) - inventory.GetInventorySlotCount());
    World& world = *DefaultWorld();
    world.Create(DropTag{"W_Bow", HeroPlace(), 1, 1, 1, Rarity::Rare});
    Frames(90);
    const Entity hero = world.Single<With<CharacterTag>>();
    // Loot need not land where it was dropped, so the hero is put right onto it. Loot that is not
    // an item is passed over.
    world.ForEach<With<DroppedLoot>>([&](const ItemDroppedComponent& loot, const WorldTransform& place) {
        if (loot.IsItem) world.Edit<LocalTransform>(hero).Position = place.Value.T;
    });
    ASSERT_TRUE(Comes("SwapSuggestionView/baseItemCardView"));
    Tap("SwapSuggestionView/swapItem");
    ASSERT_TRUE(Comes("SwapItemScreenView"));
    // Presses the button in the first cell of a list. For currentItemAdapter this must be the
    // dagger, as "old" is what is gone after the swap.
    auto choose = [&](std::string_view list) {
        Press(Find<SwapItemAdapter>(list).CellAt(0)->Root->GetInChildren<Button>()->Owner());
        Frames(2);
    };
    choose("dropItemAdapter");
    EXPECT_EQ(TextOf("swapText"), "Take / leave: 1/0");
    // With one thing to take and none to leave, a full storage has no room, so this tap must
    // change nothing. Choosing the dagger next evens the numbers out.
    Tap("swapButton");
    EXPECT_TRUE(inventory.HaveItem("old")) << "something must be left for it";
    choose("currentItemAdapter");
    Tap("swapButton");
    EXPECT_TRUE(Comes("MainScreenView"));
    EXPECT_EQ(inventory.GetItemFromId("W_Bow", true).size(), 1u);
    EXPECT_FALSE(inventory.HaveItem("old"));

    // There is room again, but an item that was put down stays where it is.
    inventory.ExpandInventory(5);
    Frames(120);
    EXPECT_FALSE(inventory.HaveItem("old"));
    Entity left;
    world.ForEach([&](Entity loot, const DroppedLoot& what) {
        if (what.Payload->Id == "old") left = loot;
    });
    ASSERT_TRUE(world.Exists(left));
    const Vector3 place = world.Get<WorldTransform>(left).Position();
    // Standing beside the item for 120 frames did not pick it up. The hero has to go 4 units away
    // and come back before it is taken, now that there is room.
    world.Edit<LocalTransform>(hero).Position = place + Vector3{4, 0, 0};
    Frames(5);
    world.Edit<LocalTransform>(hero).Position = place;
    Frames(5);
    EXPECT_TRUE(inventory.HaveItem("old"));
}

TEST_F(FirstStepsTest, SettingsAreKept) {
    StartGame();
    ASSERT_TRUE(Comes("MainScreenView"));
    auto settings = [&] {
        game->Services().Resolve<ScreenManager>().OpenScreen<SettingPopupPresenter>().Forget();
        Frames();
    };
    settings();
    EXPECT_EQ(TextOf("SettingPopupView/panel/title"), "Settings");
    Tap("btnShowDropDown");
    // Pressed without frames, so the title below is read at once: the open popup must change its
    // language without being opened again. The frames that let the list close come later.
    Press(*Find<SettingLanguageAdapter>("settingLanguageAdapter").CellAt(1)->Root);
    EXPECT_EQ(TextOf("SettingPopupView/panel/title"), "Cài đặt");
    EXPECT_EQ(TextOf("txtCurrentLanguage"), "Tiếng Việt");
    Frames();
    EXPECT_FALSE(IsShown("dropDownBg"));
    // Makes sure that there is music to switch off; otherwise the zero below would prove nothing.
    EXPECT_GT(game->Services().Resolve<AudioManager>().MusicVolume(), 0);
    Tap("btnMusic");
    EXPECT_EQ(game->Services().Resolve<AudioManager>().MusicVolume(), 0);
    Tap("SettingPopupView/panel/btnClose");

    StartGame();
    ASSERT_TRUE(Comes("MainScreenView"));
    settings();
    // StartGame has selected string table 0 again, so a Vietnamese title can only come from the
    // kept setting.
    EXPECT_EQ(TextOf("SettingPopupView/panel/title"), "Cài đặt");
    EXPECT_EQ(game->Services().Resolve<AudioManager>().MusicVolume(), 0);
}

// An older version of the game can't read the save of the newer one.
TEST_F(FirstStepsTest, AStartThatFailsIsExplainedAndCanBeTriedAgain) {
    const BuildInformation real = BuildInformation::Current();
    BuildInformation newer = real;
    newer.Version = "99.0.0";
    BuildInformation::Set(newer);
    StartGame();
    ASSERT_TRUE(Comes("MainScreenView"));
    // The first start ran as 99.0.0. With the real version back, the second start meets a save
    // from a newer game.
    BuildInformation::Set(real);

    Log::Capture log;
    StartGame();
    ASSERT_TRUE(Comes("UIPopupNotice"));
    EXPECT_NE(TextOf("TxtContent").find("99.0.0"), std::string::npos);
    // Without the cloud's copy, too: it would ask the player to update the game.
    for (const char* part : {"/SaveData", "/services"}) std::filesystem::remove_all(folder + part);
    // No StartGame follows: the same application has to try again by itself and reach the main
    // screen, now without the save.
    Tap("BtnOkNotice");
    EXPECT_TRUE(Comes("MainScreenView"));
}
