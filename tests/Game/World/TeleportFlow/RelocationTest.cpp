// Portals with a trigger, and delayed moves of the hero.

#include "Engine/Physics/Physics.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/HeroTrigger.h"
#include "Game/World/TeleportFlow/Components.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Support/Worlds.h"

namespace Game {

// Runs the world frame by frame to check a portal whose action fires when the hero comes into its
// sphere, and move requests that carry him somewhere after a delay and then call back. A counter
// and a list of positions, filled by the callbacks, show how often and in which order they ran.
TEST_F(WorldsTest, APortalActsOnceWhenTheHeroStepsIn) {
    Entity hero = AddHero({20, 0, 0});
    AddEnemy("Slime");
    int count = 0;
    Entity portal = World().Create(LocalTransform{}, WorldTransform{}, TeleportPortalTag{});
    World().Add(portal, TeleportActionData{[&] {
                    // The action destroys its own portal while it runs, and the count must still
                    // be one after five frames.
                    ++count;
                    World().Destroy(portal);
                }});
    AddHeroTrigger(World(), portal, PhysicsCollider::Sphere({}, 2));
    Frames(3);
    EXPECT_EQ(count, 0) << "it is not for enemies";
    World().Edit<LocalTransform>(hero).Position = {1, 0, 0};
    Frames(5);
    EXPECT_EQ(count, 1);
}

TEST_F(WorldsTest, HeIsMovedAfterAMomentAlsoWhileTheGameIsPaused) {
    Entity hero = AddHero();
    Frames(5);
    std::vector<Vector3> places;
    auto move = [&](Vector3 to, float seconds) {
        World().Create(RequestMovePlayerAfterDelay{to, World().Time().Elapsed, seconds, [&] {
                                                       places.push_back(World().Get<LocalTransform>(hero).Position);
                                                   }});
    };
    Get<WayfarWorldController>().PauseGame();
    Frames(2);
    // The slower request is created first, so the order of the places must follow the delays: 0 is
    // due within the first 10 frames, while 0.5 seconds takes about 30.
    move({9, 0, 0}, 0.5f);
    move({5, 0, 5}, 0);
    Frames(10);
    EXPECT_EQ(places, (std::vector<Vector3>{{5, 0, 5}}));
    Frames(30);
    EXPECT_EQ(places, (std::vector<Vector3>{{5, 0, 5}, {9, 0, 0}}));
    Get<WayfarWorldController>().ResumeGame();
    Frames(5);
    EXPECT_EQ(Get<UserDataManager>().GetCurrentEquippedWeapon().size(), 1u) << "his weapon has come along";
}

} // namespace Game
