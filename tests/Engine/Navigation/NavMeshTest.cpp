// Navigation mesh: holes, slopes, islands, edges.

#include "Engine/Entities/World.h"
#include "Engine/Navigation/Navigation.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

std::vector<Vector3> Rectangle(float x0, float z0, float x1, float z1, float y0 = 0, float y1 = 0) {
    return {{x0, y0, z0}, {x0, y0, z1}, {x1, y1, z1}, {x1, y1, z0}};
}
constexpr Vector3 Near{0.5f, 0.5f, 0.5f};

float Walk(const NavMesh& mesh, Vector3 from, Vector3 to, PathStatus expected) {
    Buffer<Vector3> path;
    EXPECT_EQ(mesh.FindPath(mesh.Locate(from, Near), mesh.Locate(to, Near), path), expected);
    float length = 0;
    for (Vector3 corner : path) {
        length += Distance(from, corner);
        from = corner;
    }
    return length;
}

// A square of 20 with a wall in the middle, a ramp to a terrace in the east, and an island in the south.
struct NavMeshTest : testing::Test {
    NavMesh mesh{std::vector<Floor>{
        {Rectangle(0, 0, 20, 20), {Rectangle(8, 4, 12, 16)}},
        {Rectangle(20, 8, 24, 12, 0, 3), {}},
        {Rectangle(24, 0, 34, 20, 3, 3), {}},
        {Rectangle(0, -10, 20, -5), {}},
    }};
};

TEST_F(NavMeshTest, FindsTheNearestGround) {
    struct {
        Vector3 point, extents, expected;
        bool found;
    } cases[] = {
        {{3, 0, 3}, Near, {3, 0, 3}, true},
        {{-0.25f, 0.25f, 5}, Near, {0, 0, 5}, true},
        {{8.25f, 0, 10}, Near, {8, 0, 10}, true}, // in the wall
        {{10, 0, 10}, Near, {}, false},
        {{-9, 0, 5}, Near, {}, false},
        {{-4, 0, 5}, {5, 5, 5}, {0, 0, 5}, true},
        {{30, 3, 10}, Near, {30, 3, 10}, true},
        {{22, 1.5f, 10}, Near, {22, 1.5f, 10}, true}, // half-way up the ramp
    };
    for (auto& c : cases) {
        NavLocation found = mesh.Locate(c.point, c.extents);
        ASSERT_EQ(bool(found), c.found) << "case " << &c - cases;
        EXPECT_LT(Distance(found.Position, c.expected), 0.1f) << "case " << &c - cases;
    }
}

TEST_F(NavMeshTest, PathsGoRoundWallsAndUpRamps) {
    EXPECT_FLOAT_EQ(Walk(mesh, {2, 0, 2}, {5, 0, 6}, PathStatus::Complete), 5);
    // Around the corners (8, 4) and (12, 4) of the wall.
    EXPECT_NEAR(Walk(mesh, {5, 0, 8}, {15, 0, 8}, PathStatus::Complete), 5 + 4 + 5, 0.01f);
    EXPECT_NEAR(Walk(mesh, {16, 0, 10}, {30, 3, 10}, PathStatus::Complete), std::hypot(14, 3), 0.01f);
    // The island can't be reached; the path ends at the shore.
    EXPECT_NEAR(Walk(mesh, {5, 0, 6}, {5, 0, -7}, PathStatus::Partial), 6, 0.01f);
    Walk(mesh, {5, 0, 6}, {100, 0, 0}, PathStatus::None);
}

TEST_F(NavMeshTest, SlidesAlongBorders) {
    NavLocation start = mesh.Locate({5, 0, 10}, Near);
    struct {
        Vector3 to, expected;
    } cases[] = {
        {{6, 0, 11}, {6, 0, 11}},
        {{9, 0, 12}, {8, 0, 12}}, // along the wall
        {{-3, 0, -3}, {0, 0, 0}}, // into the corner
        {{5, 7, 10}, {5, 0, 10}}, // heights are ignored
    };
    for (auto& c : cases) {
        EXPECT_LT(Distance(mesh.Slide(start, c.to).Position, c.expected), 0.01f) << "case " << &c - cases;
    }
    NavLocation ramp = mesh.Slide(mesh.Locate({20, 0, 10}, Near), {22, 0, 10});
    EXPECT_NEAR(ramp.Position.y, 1.5f, 0.1f);
    EXPECT_FALSE(mesh.Slide({}, {1, 0, 1}));
}

TEST_F(NavMeshTest, KnowsHowFarTheEdgeIs) {
    EXPECT_FLOAT_EQ(mesh.DistanceToEdge(mesh.Locate({3, 0, 10}, Near), 10), 3);
    EXPECT_FLOAT_EQ(mesh.DistanceToEdge(mesh.Locate({7, 0, 10}, Near), 10), 1);
    EXPECT_FLOAT_EQ(mesh.DistanceToEdge(mesh.Locate({29, 3, 10}, Near), 2), 2);
}

TEST(Navigation, ASignpostPointsToTheNextCorner) {
    World world("Test");
    const Navigation plane(world);
    EXPECT_EQ(plane.NextCorner({5, 0, 8}, {15, 0, 8}), (Vector3{15, 0, 8}));

    world.Create(std::make_shared<NavMesh>(std::vector<Floor>{{Rectangle(0, 0, 20, 20), {Rectangle(8, 4, 12, 16)}}}));
    const Navigation ground(world);
    struct {
        Vector3 from, target, expected;
    } cases[] = {
        {{5, 0, 8}, {15, 0, 8}, {8, 0, 4}},     // round the wall
        {{8, 0, 3.9f}, {15, 0, 8}, {12, 0, 4}}, // this corner is passed
        {{5, 0, 8}, {5, 0, 2}, {5, 0, 2}},      // nothing in between
        {{5, 0, 8}, {200, 0, 8}, {8, 0, 4}},    // beyond the loaded ground
        {{20, 0, 8}, {200, 0, 8}, {200, 0, 8}}, // at its end
        {{-50, 0, 8}, {15, 0, 8}, {15, 0, 8}},  // not on the ground
    };
    for (auto& c : cases)
        EXPECT_LT(Distance(ground.NextCorner(c.from, c.target), c.expected), 0.3f) << "case " << &c - cases;
}

TEST(NavMesh, WithoutFloorThereIsNothing) {
    for (auto& floors :
         {std::vector<Floor>{}, {Floor{}}, {Floor{Rectangle(0, 0, 0, 5), {}}}, {Floor{{{0, 0, 0}, {5, 0, 5}}, {}}}}) {
        NavMesh mesh(floors);
        EXPECT_TRUE(mesh.Empty());
        EXPECT_FALSE(mesh.Locate({}, Near));
    }
}

} // namespace
