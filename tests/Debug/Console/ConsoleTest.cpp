/*
 * Runs console commands in a real game and checks the wallet, the inventory, the world and the
 * screens afterwards. Do starts a command, lets the game run until its task is done and gives back
 * the error text, so an empty text means success. The tests share one player and leave their
 * changes behind, which is why they compare with values read at their own start and undo what
 * would disturb the next ones.
 */
#include "Debug/Console/Console.h"

#include "Engine/Base/Log.h"
#include "Engine/Scene/EntityScene.h"
#include "Engine/UI/EventSystem.h"
#include "Engine/UI/Testing.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Rules/EventPasses/ElitePassManager.h"
#include "Game/Rules/QuestModule/Manager/QuestManager.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/TowerProgress.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/GameMode/DungeonGameState.h"
#include "Journey/Player.h"
#include "Kit/Backup/BackupService.h"

#include <gtest/gtest.h>

using namespace Engine;
using namespace Game;
using Debug::RunCommands;

// A running game with the console. All tests share it.
struct ConsoleTest : testing::Test {
    // InstallTools is set before Start, so that the console is there when the game comes up.
    static void SetUpTestSuite() {
        player = std::make_unique<Player>();
        player->InstallTools = &Debug::InstallConsole;
        player->Start();
    }
    // Ends the game here rather than leaving it to the destruction of static objects when the
    // program exits.
    static void TearDownTestSuite() { player.reset(); }

    // Runs a command. Returns its error, or an empty text.
    static std::string Do(const std::string& text) {
        const Task<> task = RunCommands(text);
        // The game has to run for the task to get on, so this waits by playing and not by
        // blocking.
        EXPECT_TRUE(player->Until([&] { return task.IsDone(); }, 60)) << text;
        try {
            // Result throws the error a command ended with, which becomes the text the tests
            // compare.
            task.Result();
        } catch (const Error& error) { return error.what(); }
        return "";
    }
    static int Owned(const char* currency) { return player->Get<WalletManager>().Get(currency)->Get(); }

    static inline std::unique_ptr<Player> player;
    // Each test has its own fixture object, so this is the count just before the test. TearDown
    // then fails any test that logged an error, which means a mistyped command must report through
    // its task and not through the error log.
    const int errors = Log::ErrorCount();
    void TearDown() override { EXPECT_EQ(Log::ErrorCount(), errors); }
};

// Each row holds a command line and a part of the message it must give. The rows cover unknown
// commands, missing, surplus and mistyped arguments, ranges, names absent from a table and open
// quotes.
TEST_F(ConsoleTest, SaysWhatIsWrongAndChangesNothing) {
    const int gold = Owned("gold");
    const struct {
        const char *typed, *complaint;
    } cases[] = {
        {"ruk.ResourceAd gold", "There is no command \"ruk.ResourceAd\""},
        {"ruk.ResourceAdd", "resourceId is missing"},
        {"ruk.ResourceAdd golt 5", "\"golt\" is not in the table Resource"},
        {"ruk.ResourceAdd gold many", "value is of type int, not \"many\""},
        {"ruk.ResourceAdd gold ''", "value is of type int, not \"\""},
        {"ruk.SpawnEnemy Slime 1000000", "amount is a number in 1..200, not 1000000"},
        {"ruk.MoveToDungeonRoom HollowOak_Rooms Cellar; ruk.ResourceAdd gold", "Available: HollowOak_Path"},
        {"ruk.LoadUserProfile 99", "\"99\" is not in the table UserProfilePreset"},
        {"ruk.ResourceAdd gold 5 6", "\"6\" is too much"},
        {"ruk.ResourceAdd 'gold 5", "A quote is not closed"},
        {"ruk.AddSpecialItemToInventory W_Bow 1 Nothing", "\"Nothing\" is not in the table ItemModifier"},
        {"ruk.SkipToMainQuest nowhere main_2", "has no task \"nowhere\""},
        {"ruk.ResourceAdd golt; ruk.ResourceAdd gold", "golt"}, // what follows is left
    };
    // A command that wrongly succeeds gives an empty text, which fails too. The Do after << runs
    // only on failure and then types the line a second time to show its message.
    for (const auto& c : cases) EXPECT_NE(Do(c.typed).find(c.complaint), std::string::npos) << Do(c.typed);
    // Several rows would add gold if a command ran in spite of its error, or if the rest of a line
    // ran after a failed command.
    EXPECT_EQ(Owned("gold"), gold);
}

TEST_F(ConsoleTest, GivesAndTakes) {
    auto& inventory = player->Get<InventoryManager>();
    const int gold = Owned("gold"), gems = Owned("gem");
    // The second command shows that the prefix may be left out and that an argument may stand in
    // quotes.
    EXPECT_EQ(Do("ruk.ResourceAdd gold; ResourceAdd \"gem\" 7"), ""); // 1000 unless told otherwise
    EXPECT_EQ(Owned("gold"), gold + 1000);
    EXPECT_EQ(Owned("gem"), gems + 7);

    // Two bows of level 3.
    EXPECT_EQ(Do("ruk.AddItemToInventory W_Bow 2 3"), "");
    const auto bows = inventory.GetItemFromId("W_Bow", true);
    // Must stop the test on failure, because the next line reads the first bow.
    ASSERT_EQ(bows.size(), 2);
    EXPECT_EQ(bows[0]->CurrentLevel, 3);
    EXPECT_EQ(Do("ruk.RemoveItemIdFromBackPackOrInventory W_Bow true"), "");
    // Both bows are gone, although the command was given no number.
    EXPECT_FALSE(inventory.HaveItemWithBlueprintId("W_Bow"));

    // Leaves the shared player without gold, so later tests must not count on any.
    EXPECT_EQ(Do("ruk.ResourceDeleteAll"), "");
    EXPECT_EQ(Owned("gold"), 0);
}

TEST_F(ConsoleTest, ChangesTheWorld) {
    // The hero stands at z = -20, and "Top 5" puts the first slime 5 further down the z axis, at
    // -25. The second follows one unit behind it, at -26.
    EXPECT_EQ(Do("ruk.MovePlayerToPos 6 0 -20; ruk.SpawnEnemy Slime 2 Top 5"), "");
    std::vector<Vector3> places;
    player->World().ForEach([&](const EnemyAggroComponent& enemy, const LocalTransform& at) {
        // Other enemies may live in this world; only those of the command carry this spawn point.
        if (enemy.SpawnPointId == Name("practiceSpawner")) places.push_back(at.Position);
    });
    ASSERT_EQ(places.size(), 2);
    EXPECT_LT(Distance(places[0], {6, 0, -25}), 0.5f);
    EXPECT_LT(Distance(places[1], {6, 0, -26}), 0.5f);

    // Looks the hero up anew on each call, so it gives the present value.
    auto health = [](Name stat) { return player->World().Get<StatHashMap>(player->Hero()).Current(stat); };
    EXPECT_EQ(Do("ruk.SetPlayerHealth 1; ruk.PlayerImmortal"), "");
    player->Wait(2); // among enemies
    // Health was set to 1, so this asks for more than survival beside two slimes: it must be back
    // at its maximum.
    EXPECT_EQ(health(StatName::Health), health(StatName::MaxHealth));
    // The steps below need a hero who can fall.
    EXPECT_EQ(Do("ruk.PlayerImmortal false"), "");

    const auto& dungeon = player->Get<DungeonGameState>();
    // The first command succeeds and the second refuses, so the error of the line is that of the
    // dungeon command.
    EXPECT_EQ(Do("ruk.SetPlayerHealth 0; ruk.MoveToDungeonRoom HollowOak_Rooms HollowOak_Path"), "The hero has fallen");
    // After -1 the hero is up again, as the same dungeon command succeeds in the next step.
    EXPECT_EQ(Do("ruk.SetPlayerHealth -1"), ""); // before the first frame that shows the hero
    EXPECT_EQ(Do("ruk.MoveToDungeonRoom HollowOak_Rooms HollowOak_Path Trunk"), "");
    // The command may be done before the screen is there, so the test plays on until it shows.
    EXPECT_TRUE(player->Until([&] { return player->Sees("DungeonScreenView"); }, 10));
    EXPECT_EQ(dungeon.CachedRequestRoom->RoomId, "Trunk");
    EXPECT_EQ(Do("ruk.SetGameStatus false"), "");
    player->Wait(0.5f);
    EXPECT_EQ(Do("ruk.OutCurrentDungeon"), ""); // although the world stands still
    // Waits for both the state and the screen, so that the next command starts from the main
    // screen.
    EXPECT_TRUE(player->Until([&] { return !dungeon.IsOnDungeon && player->Sees("MainScreenView"); }, 10));

    EXPECT_EQ(Do("ruk.MoveToPracticeRoom"), "");
    player->Wait(3);
    const Vector3 practice = player->World().Get<LocalTransform>(player->Hero()).Position;
    // Being at the right place is not enough: the scene of the practice room must be loaded as
    // well.
    EXPECT_LT(Distance(practice, {-72, 0, 380}), 0.5f);
    EXPECT_TRUE(FindEntityScene(player->World(), SceneId::Of("PracticeScene")));
    // Takes the hero out of the practice room, so that later tests do not start there.
    EXPECT_EQ(Do("ruk.MovePlayerToPos 0 0 3"), "");
    player->Wait(2);

    EXPECT_EQ(Do("ruk.UnlockAllZoneAndTeleportPoint"), "");
    EXPECT_TRUE(player->Get<UserCommonManager>().IsZoneUnlock("10", "1"));
    EXPECT_TRUE(player->Get<UserCommonManager>().IsPointUnlock("Lamp_10"));
}

TEST_F(ConsoleTest, PressesWhatThePlayerSees) {
    // Pressing only sets the change of screen going, hence the wait for the view. The test ends on
    // the main screen again.
    EXPECT_EQ(Do("ruk.Press BtnInventory"), "");
    EXPECT_TRUE(player->Until([&] { return player->Sees("InventoryScreenView"); }, 10));
    EXPECT_EQ(Do("ruk.Press btnNobody"), "There is no object \"btnNobody\" on any screen");
    EXPECT_EQ(Do("ruk.Press btnBack"), "");
    EXPECT_TRUE(player->Until([&] { return player->Sees("MainScreenView"); }, 10));
}

TEST_F(ConsoleTest, SetsHowFarOneHasCome) {
    // Read first, because the level of the shared player depends on what ran before.
    const int level = player->Get<UserDataManager>().PlayerLevelValue();
    EXPECT_EQ(Do("ruk.PlayerLevelUp"), "");
    EXPECT_EQ(player->Get<UserDataManager>().PlayerLevelValue(), level + 1);
    player->Wait(2); // he is told of it

    EXPECT_EQ(Do("ruk.SetTowerFloor 5"), "");
    EXPECT_EQ(player->Get<TowerUserDataService>().GetCurrentFloor("WindyTower"), 5);

    auto& passes = player->Get<ElitePassManager>();
    // Takes whichever pass comes first in the blueprint, so the test does not depend on its name.
    const std::string& pass = passes.Blueprint.begin()->first;
    EXPECT_EQ(Do("ruk.UnlockElitePass; ruk.SetElitePassLevel 3"), "");
    EXPECT_EQ(passes.GetCurrentLevel(pass), 3);
    // The level can also be lowered, and this takes the experience back to 0.
    EXPECT_EQ(Do("ruk.SetElitePassLevel 1"), "");
    EXPECT_EQ(passes.GetCurrentExp(pass), 0);
    EXPECT_EQ(Do("ruk.EventTimelineSkipDays 31"), ""); // longer than the pass
    EXPECT_FALSE(passes.IsPassActive(pass));
    // The time is put back before the pass is reset. It also keeps the skipped days from reaching
    // the following tests.
    EXPECT_EQ(Do("ruk.EventTimelineResetTime; ruk.ResetElitePass"), "");
    EXPECT_TRUE(passes.IsPassActive(pass));
}

TEST_F(ConsoleTest, IsTypedInto) {
    // All three fingers go down before any goes up, at x = 100, 300 and 500. The wait after each
    // phase lets the game see them together.
    auto tapWithThree = [] {
        for (auto phase : {PointerInput::Down, PointerInput::Up}) {
            for (int finger = 0; finger < 3; ++finger)
                EventSystem::Current().Feed({phase, finger, {100.f + 200 * finger, 900}});
            player->Wait(0.1f);
        }
    };
    tapWithThree();
    // Without the input line there is nothing to type into, so the test stops here.
    ASSERT_TRUE(player->Sees("Console/line"));
    const int gold = Owned("gold");
    Testing::Type("Console/line", "ruk.ResourceAdd gold 3");
    EXPECT_EQ(Owned("gold"), gold + 3);
    // Only the last, unfinished word is completed, from names that fit the argument of this
    // command.
    EXPECT_EQ(Debug::ChoicesFor("ruk.SpawnEnemy Toll"), std::vector<std::string>{"TollGoblin"});
    // The same gesture closes the console.
    tapWithThree();
    EXPECT_FALSE(player->Sees("Console/line"));
}

// Must be the last test: it replaces the player.
TEST_F(ConsoleTest, LoadsAWholePlayer) {
    const Task<> backup = player->Get<Kit::IBackupService>().BackupCurrentProfileAsync();
    EXPECT_TRUE(player->Until([&] { return backup.IsDone(); }, 60)); // must not replace the preset
    // Returns without a task to wait for, so this load is still under way when the next line is
    // given.
    Debug::TypeCommands("ruk.LoadUserProfile 7");
    // UnlockFeature stands behind the load in the same line, so it has to work on the player just
    // loaded.
    EXPECT_EQ(Do("ruk.LoadUserProfile 4; ruk.UnlockFeature shop"), ""); // waits until the first one is there
    // Fetched after loading, since a reference taken earlier could belong to the player that was
    // replaced. The values below are those of profile 4, not of 7.
    const auto& user = player->Get<UserDataManager>();
    EXPECT_EQ(user.PlayerLevelValue(), 13);
    EXPECT_EQ(user.GetSelectedCharacter()->CurrentLevel, 11);
    EXPECT_EQ(user.GetBackpack().CurrentBackpackSize.size(), 23);
    EXPECT_TRUE(player->Get<InventoryManager>().HaveItemWithBlueprintId("W_Lantern"));
    EXPECT_FALSE(player->Get<InventoryManager>().HaveItemWithBlueprintId("W_Totem")); // the first one had it
    EXPECT_TRUE(player->Get<UserCommonManager>().IsZoneUnlock("1", "2"));
    EXPECT_EQ(player->Get<QuestManager>().GetCurrentMainQuestNotFinish()->QuestId, "main_13");
}
