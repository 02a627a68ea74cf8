// Virtual cameras; particles and trails, which live without being drawn.
#include "Engine/Render/Particles.h"
#include "Engine/Render/TileMap.h"
#include "Engine/Render/Trail.h"
#include "Engine/Render/VirtualCamera.h"
#include "Engine/Scene/Scene.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

// Drives a real camera through virtual ones and checks where it ends up; particles, trails and
// tile maps are tried in the same scene. The constructor makes the scene active and gives one
// object both the camera and its brain. Tests create virtual cameras with Make, change priorities,
// targets or lenses, and let time pass with Run, which goes through update, late update and end of
// frame in steps of 0.02 seconds. Place then reads the position the brain has given the camera, so
// a change shows only after a Run.
struct CameraTest : testing::Test {
    Scene scene{"Test"};
    CameraBrain* brain;
    Camera* camera;

    CameraTest() {
        scene.MakeActive();
        Camera::SetScreen({1000, 1000});
        camera = &Object::Create("Eye").Add<Camera>();
        brain = &camera->Owner().Add<CameraBrain>();
    }
    VirtualCamera& Make(Vector3 place, int priority) {
        auto& made = Object::Create("Virtual").Add<VirtualCamera>();
        made.Owner().SetLocalPosition(place);
        made.Priority = priority;
        return made;
    }
    void Run(float seconds) {
        // The margin of 0.001 absorbs rounding in the summed time, so that Run(0.02f) is exactly
        // one step and not two.
        for (float time = 0; time < seconds - 0.001f; time += 0.02f) {
            Scene::Update(0.02f);
            Scene::LateUpdate();
            Scene::EndFrame();
        }
    }
    Vector3 Place() const { return camera->Owner().Position(); }
};

} // namespace

TEST_F(CameraTest, TheHighestPriorityIsShownAfterABlend) {
    auto &town = Make({10, 0, 0}, 0), &hero = Make({0, 0, 0}, 1);
    hero.Lens.OrthographicSize = 5;
    town.Lens.OrthographicSize = 15;
    Run(0.02f);
    EXPECT_EQ(brain->Live(), &hero);
    EXPECT_FALSE(brain->IsBlending()); // no blending to the first camera
    hero.Priority = 0;
    town.Priority = 1;
    // Stops in the middle of the blend, which must be over after 0.56 seconds in all. The wide
    // limits of 2 and 8 leave the shape of the curve open.
    Run(0.26f);
    EXPECT_TRUE(brain->IsBlending());
    EXPECT_GT(Place().x, 2);
    EXPECT_LT(Place().x, 8);
    Run(0.3f);
    EXPECT_FALSE(brain->IsBlending());
    EXPECT_EQ(Place().x, 10);
    EXPECT_EQ(camera->OrthographicSize, 15);
    hero.Priority = 1; // as high, but later
    Run(0.02f);
    EXPECT_EQ(brain->Live(), &hero);
    hero.Owner().Destroy();
    // Long enough for the blend back to the remaining camera to finish.
    Run(1);
    EXPECT_EQ(brain->Live(), &town);
    EXPECT_EQ(Place().x, 10);
}

TEST_F(CameraTest, FollowsItsTargetSoftlyAndAtTheRightDistance) {
    auto& hero = Object::Create("Hero");
    auto& view = Make({}, 1);
    // Looking straight down, a distance of 10 puts the camera at height 10 above its target.
    view.Owner().SetLocalEuler({90, 0, 0}); // straight down
    view.Follow = hero;
    view.Distance = 10;
    Run(0.02f);
    EXPECT_TRUE(Approximately(Place(), Vector3{0, 10, 0}));
    hero.SetPosition({8, 0, 0});
    Run(0.02f);
    // One step covers only part of the 8 metres, as following is damped.
    EXPECT_GT(Place().x, 0.5f);
    EXPECT_LT(Place().x, 4);
    Run(1.5f);
    EXPECT_NEAR(Place().x, 8, 0.01f);
    hero.SetPosition({-8, 0, 0});
    // ForcePlace skips the damping: after a single step the camera is over the new place, 16
    // metres away, and again at the full distance.
    view.ForcePlace({-8, 0, 0}, view.Owner().Rotation());
    Run(0.02f);
    EXPECT_TRUE(Approximately(Place(), Vector3{-8, 10, 0}));
    view.ScreenOffset = {0, -0.25f}; // a quarter of the screen below the middle
    Run(3);
    // The middle of the viewport is 0.5, so an offset of -0.25 puts the target at 0.25.
    EXPECT_NEAR(camera->WorldToViewport(hero.Position()).y, 0.25f, 0.001f);
    hero.Destroy();
    Run(0.1f); // the camera stays where it is
    EXPECT_NEAR(Place().x, -8, 0.01f);
}

TEST_F(CameraTest, ShakesAndComesToRest) {
    auto& view = Make({1, 2, 3}, 1);
    view.Noise = {0.5f, 1};
    float most = 0;
    for (int i = 0; i < 50; ++i) {
        Run(0.02f);
        // Keeps the largest displacement of 50 steps. A single step could happen to lie near the
        // resting place.
        most = std::max(most, Distance(Place(), {1, 2, 3}));
    }
    EXPECT_GT(most, 0.1f);
    EXPECT_LE(most, 0.75f);
    view.Noise.Amplitude = 0;
    Run(0.02f);
    // Compares exactly: the shaking must not leave a remainder in the camera's position.
    EXPECT_EQ(Place(), (Vector3{1, 2, 3}));
}

TEST_F(CameraTest, GroupsLieBetweenTheirMembersByWeight) {
    auto &hero = Object::Create("Hero"), &boss = Object::Create("Boss");
    boss.SetPosition({9, 0, 0});
    auto& group = Object::Create("Group").Add<TargetGroup>();
    group.Add(hero, 0.5f, 8);
    group.Add(boss, 1, 1);
    Run(0.02f);
    // The weighted mean is (0 * 0.5 + 9 * 1) / 1.5 = 6. The radius must enclose each member with
    // its own: the hero needs 6 + 8 = 14, the boss only 3 + 1 = 4.
    EXPECT_EQ(group.Owner().Position().x, 6);
    EXPECT_EQ(group.Radius(), 14);
    boss.Destroy();
    Run(0.02f);
    // A destroyed member no longer counts, so the middle falls back to the hero.
    EXPECT_EQ(group.Owner().Position().x, 0);
}

TEST_F(CameraTest, KeepsAWholeGroupInThePicture) {
    Camera::SetScreen({500, 1000}); // portrait: the sides are close
    auto &hero = Object::Create("Hero"), &boss = Object::Create("Boss");
    auto& group = Object::Create("Group").Add<TargetGroup>();
    group.Add(hero, 0.5f, 1);
    group.Add(boss, 0.5f, 2);
    for (bool flat : {true, false}) {
        // The second round's camera has the higher priority and so takes over from the first,
        // which still exists.
        auto& view = Make({}, flat ? 1 : 2);
        view.Owner().SetLocalEuler({90, 0, 0});
        view.Follow = group.Owner();
        view.FitsGroup = true;
        view.Lens.Orthographic = flat;
        view.Lens.OrthographicSize = 8;
        boss.SetPosition({2, 0, 0});
        Run(2);
        const float near = Place().y;
        EXPECT_FLOAT_EQ(camera->OrthographicSize, 8) << "never closer than the lens says";
        boss.SetPosition({14, 0, 6});
        Run(4);
        // An orthographic lens makes room by a larger size and keeps its height; one with an angle
        // has to move away.
        EXPECT_EQ(Place().y > near + 1, !flat) << "a lens with an angle steps back";
        // The outer edges of the group: the hero at 0 with radius 1 and the boss at 14 with radius
        // 2.
        for (Vector3 edge : {Vector3{-1, 0, 0}, Vector3{16, 0, 6}}) {
            const Vector3 seen = camera->WorldToViewport(edge);
            EXPECT_GT(seen.x, 0.05f) << flat;
            EXPECT_LT(seen.x, 0.95f) << flat;
        }
        EXPECT_NEAR(camera->WorldToViewport({16, 0, 6}).x, 0.9f, 0.02f) << flat;
    }
}

TEST_F(CameraTest, ParticlesEndWithoutAWindow) {
    auto& sparks = Object::Create("Sparks").Add<Particles>();
    // Removes what may be there already, so that Play starts from nothing and the count is exactly
    // the burst.
    sparks.Stop(true);
    sparks.Looping = false;
    sparks.Burst = 5;
    sparks.Duration = 0.5f;
    sparks.Play();
    EXPECT_EQ(sparks.Count(), 5u);
    Run(0.6f);
    EXPECT_FALSE(sparks.IsPlaying());
    // More than the burst, because particles were also emitted during the half second of Duration.
    EXPECT_GT(sparks.Count(), 5u); // a few of the last ones are still alive
    Run(2);
    EXPECT_FALSE(sparks.IsAlive());
    sparks.Play();
    sparks.Stop(true);
    EXPECT_FALSE(sparks.IsAlive());
}

TEST_F(CameraTest, TrailsFadeAndBeginAnewAfterThePool) {
    auto& trail = Object::Create("Arrow").Add<Trail>();
    for (int i = 0; i < 10; ++i) {
        // Each step moves the object by half a metre and adds one point to the trail.
        trail.Owner().SetPosition({i * 0.5f, 0, 0});
        Run(0.02f);
    }
    EXPECT_EQ(trail.Count(), 10u);
    Run(0.5f);
    EXPECT_LE(trail.Count(), 1u); // where it stands
    trail.Owner().SetPosition({50, 0, 0});
    Run(0.02f);
    // Switching the object off and on, as a pool does, must drop the old points; otherwise the
    // trail would stretch from the last use to the next.
    trail.Owner().SetActive(false);
    trail.Owner().SetActive(true);
    EXPECT_EQ(trail.Count(), 0u);
}

TEST_F(CameraTest, TileMapsReadTheirRows) {
    auto& holder = Object::Create("Holder");
    // The map is filled in below an inactive holder, so its legend and rows are complete before it
    // first becomes active.
    holder.SetActive(false);
    auto& map = Object::Create("Map", &holder).Add<TileMap>();
    map.Everywhere = "grass";
    map.Legend = {{"p", "path"}};
    // The first row is the top one: "p  " is y = 1 and " pp" is y = 0. A space has no entry in the
    // legend and shows the tile of Everywhere.
    map.Rows = {"p  ", " pp"};
    holder.SetActive(true);
    EXPECT_EQ(map.TileAt(0, 1), "path");
    EXPECT_EQ(map.TileAt(1, 0), "path");
    EXPECT_EQ(map.TileAt(0, 0), "grass");
    // An empty name takes the tile away, and Everywhere shows again.
    map.SetTile(1, 0, {});
    EXPECT_EQ(map.TileAt(1, 0), "grass");
    // Cells outside the rows can be set as well, with negative coordinates too.
    map.SetTile(-5, -7, "path");
    EXPECT_EQ(map.TileAt(-5, -7), "path");
}
