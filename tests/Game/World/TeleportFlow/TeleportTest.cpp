// Teleports of the hero, with other input meanwhile.

#include "Game/World/TeleportFlow/TeleportManager.h"

#include "Engine/Navigation/Agents.h"
#include "Engine/UI/Button.h"
#include "Foundation/EntityCore/GameState.h"
#include "Game/Play/Map/WorldMapScreen.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/TeleportFlow/Components.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

// Drives the hero's teleports by a direct call or by a press on a portal's button, and looks at
// where he stands, whether the game is paused and which entry signals were sent. The fixture puts
// him at (3, 0, 3) and joins the signals into one string, in their order and with a space after
// each. A teleport runs over many frames, so the tests let frames pass before they look at its
// result.
struct TeleportTest : SeenWorldsTest {
    TeleportTest() {
        AddHero({3, 0, 3});
        told = Get<SignalBus>().Subscribe<ChangeEntrySignal>(
            [this](const ChangeEntrySignal& signal) { entries += signal.Entry + " "; });
    }
    Vector3 Hero() { return World().Get<LocalTransform>(World().SingleOrNone<With<CharacterTag>>()).Position; }
    bool IsAt(Vector3 place) { return Distance(Hero(), place) < 0.5f; }
    bool IsPaused() { return World().GetSingle<CurrentGameState>().Value == Name(GameStates::Pause); }
    TeleportManager& Teleports() { return Get<TeleportManager>(); }
    void StepIntoPortal() {
        // A failed assertion leaves only this helper, not the test that called it.
        ASSERT_TRUE(Comes([&] { return Portal() && Portal()->IsReady(); }));
        Frames(60); // no enemy is near
        Portal()->Handler()->IsEnemyAround = false;
        Portal()->button->Press();
    }
    InteractiveButton* Portal() {
        InteractiveButton* found = nullptr;
        World().ForEach<With<TeleportPortalTag>>(
            [&](const ViewLink<InteractiveButton>& view) { found = view.Value.Get(); });
        return found;
    }

    std::string entries;
    Subscription told;
};

} // namespace

TEST_F(TeleportTest, WhoIsOnHisWayGoesThere) {
    int arrived = 0;
    Teleports().Teleport({20, 0, 0}, {.OnComplete = [&] { ++arrived; }});
    // The second callback adds 10, so the sum tells who arrived: 1 is the first teleport alone, 11
    // would be both.
    Teleports().Teleport({-20, 0, 0}, {.OnComplete = [&] { arrived += 10; }});
    Teleports().OpenPortal();
    Frames(60 * 6);
    EXPECT_TRUE(IsAt({20, 0, 0}));
    EXPECT_EQ(arrived, 1);
    EXPECT_EQ(entries, "teleport walk ");
    EXPECT_FALSE(Portal());
    EXPECT_FALSE(IsPaused());
}

// A delay that ends early, as after a slow frame, doesn't show the new place before the wipe has closed.
TEST_F(TeleportTest, TheHeroIsMovedBehindTheClosedWipe) {
    // With a delay of 0 the move is due at once, but the wipe needs 0.5 seconds, about 30 frames.
    // After 20 frames he must still be at the old place, after 40 at the new one.
    World().Create(RequestMovePlayerAfterDelay{{20, 0, 0}, World().Time().Elapsed, 0});
    Get<TransitionServices>().MoveIn(0.5f).Forget();
    Frames(20);
    EXPECT_TRUE(IsAt({3, 0, 3}));
    Frames(20);
    EXPECT_TRUE(IsAt({20, 0, 0}));
}

TEST_F(TeleportTest, APortalLeadsIntoTownAndBack) {
    Get<UserCommonManager>().SetLastSpawnPoint({30, 0, 0});
    Teleports().OpenPortal();
    StepIntoPortal();
    Frames(60 * 6);
    EXPECT_TRUE(IsAt({30, 0, 0}));
    // The second portal must bring him back to where he stood when he opened the first, not to the
    // saved spawn point.
    StepIntoPortal();
    Frames(60 * 6);
    EXPECT_TRUE(IsAt({3, 0, 3}));
    EXPECT_FALSE(Portal());
}

TEST_F(TeleportTest, OnNarrowGroundThePortalHidesNobody) {
    World().Create(std::make_shared<NavMesh>(std::vector<Floor>{{{{2, 0, 2}, {2, 0, 4}, {4, 0, 4}, {4, 0, 2}}, {}}}));
    Teleports().OpenPortal();
    ASSERT_TRUE(Comes([&] { return Portal() != nullptr; }));
    // The floor reaches only from 2 to 4 on both axes with the hero in its middle at 3, so the
    // portal has to stand beyond the edge at z = 4.
    EXPECT_GT(World().Get<LocalTransform>(World().Single<With<TeleportPortalTag>>()).Position.z, Hero().z + 1);
    StepIntoPortal();
    EXPECT_EQ(entries, "teleport ");
}

TEST_F(TeleportTest, ADeadHeroUsesNoPortal) {
    Teleports().OpenPortal();
    ASSERT_TRUE(Comes([&] { return Portal() && Portal()->IsReady(); }));
    Portal()->Handler()->IsEnemyAround = false;
    // The portal is ready and no frame runs between this line and the press, so the press itself
    // has to notice that his health is 0.
    World().Edit<StatHashMap>(World().SingleOrNone<With<CharacterTag>>()).SetStatValue(StatName::Health, 0);
    Portal()->button->Press();
    EXPECT_EQ(entries, "");
}

// The target counts, also where the ground isn't loaded yet.
TEST_F(TeleportTest, TheHeroArrivesExactlyThere) {
    // The floor ends at x = 10 and the target is at 15. A hero held to the nearest ground would
    // stop 5 units short, and the tolerance of 0.01 also rules out small corrections.
    World().Create(
        std::make_shared<NavMesh>(std::vector<Floor>{{{{-10, 0, -10}, {-10, 0, 10}, {10, 0, 10}, {10, 0, -10}}, {}}}));
    Teleports().Teleport({15, 0, 0}, {});
    EXPECT_TRUE(Comes([&] { return Distance(Hero(), {15, 0, 0}) < 0.01f; }, 3));
}

// At any moment: while the wipe closes, is closed, opens, and after it.
TEST(Teleport, TheSceneMayBeReloadedMeanwhile) {
    // A fixture made by hand gives each number of frames a new world within one test. It has no
    // expectations: it passes when the reload and the 300 frames after it run through.
    struct Reload : TeleportTest {
        void TestBody() override {
            Teleports().Teleport({20, 0, 0}, {});
            Frames(frames);
            Get<WayfarWorldController>().Cleanup();
            Frames(300);
        }
        int frames = 0;
    };
    for (int frames : {30, 70, 100, 160, 200}) {
        Reload test;
        test.frames = frames;
        test.TestBody();
    }
}

// The wipe is open again, and the world would resume a moment later.
TEST_F(TeleportTest, TheWorldWaitsBehindWhatThePlayerOpens) {
    Teleports().Teleport({20, 0, 0}, {});
    ASSERT_TRUE(Comes([&] { return IsAt({20, 0, 0}); }));
    Frames(80);
    Get<ScreenManager>().OpenScreen<WorldMapScreenPresenter>(WorldMapScreenModel{}).Forget();
    Frames(60 * 4);
    EXPECT_TRUE(IsPaused());
}

} // namespace Game
