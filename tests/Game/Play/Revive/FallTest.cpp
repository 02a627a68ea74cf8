// Death of the hero in a running world: it counts once, and always ends with a revive or a respawn.

#include "Engine/Base/Clock.h"
#include "Engine/UI/Canvas.h"
#include "Game/Play/Map/WorldMapScreen.h"
#include "Game/Play/Revive/Revive.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/CharacterController/CharacterController.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/HeroFactory.h"
#include "Game/World/CommonSystems/WorldStart.h"
#include "Game/World/TeleportFlow/TeleportManager.h"
#include "Kit/UIModule/RootUICanvas.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

struct FallTest : WorldsTest {
    FallTest() {
        canvas = Object::Create("Canvas");
        canvas->Add<Canvas>();
        canvas->Add<RootUICanvas>();
        auto& screens = Get<ScreenManager>();
        // The popup needs a canvas to open on, which the plain world fixture doesn't set, so one
        // is registered here for both normal and overlay screens.
        screens.CurrentRootScreen = screens.CurrentOverlayRoot = canvas;
        auto& signals = Get<SignalBus>();
        // Respawning is only a signal; the new hero is made by whoever hears it. This handler
        // builds him from the selected character and his level at the signalled position, and
        // counts the calls so that a second respawn is noticed.
        told += signals.Subscribe<PlayerRespawnSingal>([this](const PlayerRespawnSingal& signal) {
            ++returns;
            const Character& hero = *Get<UserDataManager>().GetSelectedCharacter();
            Entity made = Get<HeroFactory>().CreateEntity(World(), {*hero.StaticData, hero.CurrentLevel});
            World().Edit<LocalTransform>(made).Position = signal.position;
        });
        told += signals.Subscribe<ChangeEntrySignal>([this](const ChangeEntrySignal& way) { ways += way.Entry + " "; });
        told += signals.Subscribe<PlayerInputStateSignal>(
            [this](const PlayerInputStateSignal& input) { hasControl = input.Enable; });
    }
    // The screens are cleaned up first, while the canvas they were opened on still exists.
    ~FallTest() override {
        Get<ScreenManager>().CleanUpAllScreen();
        canvas->DestroyNow();
    }
    // Null when no screen is open or another one is in front, so it serves as a condition as well.
    RevivePopupPresenter* Popup() {
        return dynamic_cast<RevivePopupPresenter*>(Get<ScreenManager>().CurrentActiveScreen.Get().get());
    }

    Ref<Object> canvas;
    Subscriptions told;
    int returns = 0;
    std::string ways;
    bool hasControl = true;
};

struct ReloadTest : FallTest, testing::WithParamInterface<int> {};

} // namespace

// The scene is unloaded, as many frames after the player gave up.
INSTANTIATE_TEST_SUITE_P(Frames, ReloadTest, testing::Values(0, 2, 20, 30));
TEST_P(ReloadTest, EndsARespawnThatIsUnderWay) {
    World().Edit<StatHashMap>(AddHero()).SetStatValue("Health", 0);
    ASSERT_TRUE(Comes([&] { return Popup(); }, 10));
    Frames(30);
    Popup()->View->quickSurrender->OnClick.Invoke();
    // 0 unloads the scene right after the surrender, and the larger values let the respawn get
    // further before it is cut off.
    Frames(GetParam());
    UnloadScene();
    // There is nothing to compare: the test passes if the respawn that was cut off does no harm in
    // the frames after the scene has gone.
    Frames(100);
}

TEST_F(FallTest, HeFallsOnceAndWakes) {
    Entity hero = AddHero({5, 0, 0}), wolf = AddEnemy("Wolf", 1, {6, 0, 0});
    // The wolf must be chasing before the hero dies, or the later check that it has let go of him
    // would prove nothing.
    ASSERT_TRUE(Comes([&] { return World().IsOn<AggroStateTag>(wolf); }));
    World().Edit<StatHashMap>(hero).SetStatValue("Health", 0);
    ASSERT_TRUE(Comes([] { return Clock::TimeScale() < 1; }, 2)) << "he falls slowly";
    EXPECT_FALSE(hasControl);
    EXPECT_FALSE(World().IsOn<AggroStateTag>(wolf));
    // Resuming in the middle of the fall must neither cancel the death nor start it a second time;
    // the single return at the end shows both.
    Get<WayfarWorldController>().ResumeGame(); // as when the player opens and closes a screen

    ASSERT_TRUE(Comes([&] { return Popup(); }, 10));
    // The slow motion belongs to the fall and must be over when the popup appears.
    EXPECT_EQ(Clock::TimeScale(), 1);
    ASSERT_TRUE(Comes([&] { return returns > 0; }, 6)) << "nobody answers";
    // The extra frames give a mistaken second respawn time to happen before the count is checked.
    Frames(180);
    EXPECT_EQ(returns, 1);
    EXPECT_FALSE(Popup());
    EXPECT_TRUE(hasControl);
    // The order matters: the respawn is reported as a death without revive first, and walking
    // follows as the next way of entering.
    EXPECT_EQ(ways, "death_without_revive walk ");
    // The hero is looked up again because the respawn made a new entity; the old handle does not
    // refer to him.
    Entity now = World().SingleOrNone<With<CharacterTag>>();
    EXPECT_GT(Stat(now, "Health"), 0);
}

// The countdown must not run out behind a screen that the player opened while the hero was falling.
TEST_F(FallTest, ThePopupWaitsForAnOpenScreen) {
    World().Edit<StatHashMap>(AddHero()).SetStatValue("Health", 0);
    ASSERT_TRUE(Comes([] { return Clock::TimeScale() < 1; }, 2));
    // The map is opened during the slow fall, before the popup had a chance to appear.
    Get<ScreenManager>().OpenScreen<WorldMapScreenPresenter>(WorldMapScreenModel{}).Forget();
    Frames(900);
    EXPECT_FALSE(Popup());
    // No respawn after 900 frames shows that the countdown hasn't started behind the map. Once the
    // screens are closed, the popup has to follow soon.
    EXPECT_EQ(returns, 0);
    Get<ScreenManager>().CloseAllScreen<>();
    EXPECT_TRUE(Comes([&] { return Popup(); }, 2));
}

} // namespace Game
