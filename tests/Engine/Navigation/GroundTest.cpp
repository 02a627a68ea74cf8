// Ground pieces of scenes: those of several sections are joined, and removed with their section.

#include "Engine/Navigation/Ground.h"

#include "Engine/Base/Log.h"
#include "Engine/Data/Files.h"
#include "Engine/Entities/System.h"
#include "Engine/Navigation/Agents.h"
#include "Engine/Scene/Assets.h"

#include <filesystem>
#include <gtest/gtest.h>

using namespace Engine;

namespace {

// Checks that floor and hole pieces of a scene end up as one navigation mesh that follows later
// changes. The fixture writes a small scene file into a temporary folder, points the asset folder
// at it and restores the old folder afterwards. Scenes, or pieces created by hand, go into the
// world; Pass then runs frames, because the mesh is rebuilt over several of them, and only after
// that do IsGround and FindPath show the new state. A change to a piece must therefore be followed
// by Pass before a check.
struct GroundTest : testing::Test {
    std::string folder = testing::TempDir() + "assets-of-ground", before = Assets::Folder();
    World world{"Test", Systems()};

    static SystemList Systems() {
        SystemList systems;
        RegisterEntityScenes(systems);
        RegisterNavigation(systems);
        return systems;
    }
    GroundTest() {
        std::filesystem::remove_all(folder);
        // The yard covers x 0 to 10 and the garden, in section 1, x 10 to 20, so they share the
        // edge x = 10. Child positions count from the yard's middle: the well cuts out x 4 to 6
        // and z 3 to 7.
        WriteFileWhole(folder + "/Meadow.scene", R"(
yard  position=5,0,5  FloorAuthoring size=10,10
    well  position=0,0,0  FloorHoleAuthoring size=2,4
    cart  position=0,0,3  FloorHoleAuthoring size=2,4          # overlaps the well
    post  position=0,9,-3  FloorHoleAuthoring size=2,2         # hangs in the air
garden  section=1 position=15,0,5 rotation=0,90,0  FloorAuthoring outline="-5,-5 -5,5  5,5 5,-5"
)");
        Assets::SetFolder(folder);
    }
    ~GroundTest() override {
        Assets::SetFolder(before);
        std::filesystem::remove_all(folder);
    }
    void Pass(int frames) {
        for (; frames > 0; --frames) world.Update(1 / 60.f);
    }
    bool IsGround(Vector3 place) { return Navigation(world).Nearest(place, 0.2f).has_value(); }
};

} // namespace

TEST_F(GroundTest, SectionsOfASceneAreOneGround) {
    Entity scene = LoadEntityScene(world, SceneId::Of("Meadow"));
    Pass(4); // a small mesh takes a few frames
    ASSERT_TRUE((world.Any<With<SceneGround, NavMesh>>()));
    struct {
        Vector3 place;
        bool ground;
    } cases[] = {{{2, 0, 5}, true}, {{5, 0, 5}, false}, {{5, 0, 6.5f}, false}, {{5, 0, 9}, false},
                 {{5, 0, 2}, true}, {{18, 0, 5}, true}, {{22, 0, 5}, false}};
    for (auto& c : cases) EXPECT_EQ(IsGround(c.place), c.ground) << c.place.x << " " << c.place.z;
    Buffer<Vector3> way;
    EXPECT_EQ(Navigation(world).FindPath({2, 0, 2}, {18, 0, 8}, way), PathStatus::Complete);

    // Section 1 is the garden. Without the request its floor must go, while the yard's stays.
    world.Remove<RequestSection>(world.Get<SectionElement>(scene)[1].Section);
    Pass(4);
    EXPECT_FALSE(IsGround({18, 0, 5}));
    EXPECT_TRUE(IsGround({2, 0, 5}));

    // Removing an obstacle opens the way.
    world.ForEach([&](Entity who, const GroundPiece& piece) {
        if (!piece.Holes.empty()) world.SetEnabled(who, false);
    });
    Pass(4);
    EXPECT_TRUE(IsGround({5, 0, 5}));
    UnloadEntityScene(world, SceneId::Of("Meadow"));
    Pass(4);
    EXPECT_FALSE(world.Any<Present<RegionFloors>>());
}

TEST_F(GroundTest, ABridgeLeadsOverTheWater) {
    auto square = [](float x0, float z0, float x1, float z1) {
        return std::vector<Vector3>{{x0, 0, z0}, {x0, 0, z1}, {x1, 0, z1}, {x1, 0, z0}};
    };
    // The water is 2 longer than the land on both sides and cuts it in two. The second floor, x 7
    // to 13, has no hole of its own and joins the banks.
    Entity land =
        world.Create(LocalTransform{{100, 0, 0}},
                     GroundPiece{{{square(0, 0, 20, 10), {square(8, -2, 12, 12)}}, {square(7, 4, 13, 6), {}}}, {}});
    Pass(4);
    Buffer<Vector3> way;
    EXPECT_EQ(Navigation(world).FindPath({102, 0, 8}, {118, 0, 8}, way), PathStatus::Complete);
    EXPECT_FALSE(IsGround({110, 0, 8}));
    EXPECT_FALSE(IsGround({110, 0, 11})) << "water that runs out of the land is no ground there";
    // The bridge is the last floor. Without it the path ends on the near bank, hence Partial.
    world.Edit<GroundPiece>(land).Floors.pop_back();
    Pass(4);
    EXPECT_EQ(Navigation(world).FindPath({102, 0, 8}, {118, 0, 8}, way), PathStatus::Partial);
}
