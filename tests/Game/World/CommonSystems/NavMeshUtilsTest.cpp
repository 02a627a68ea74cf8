// Random positions: on the navigation mesh, reachable, and away from its edges.

#include "Game/World/CommonSystems/NavMeshUtils.h"

#include "Engine/Entities/System.h"
#include "Engine/Navigation/Agents.h"

#include <gtest/gtest.h>

namespace Game {

// A field of 20 x 20 with a wall across it, from edge to edge.
struct NavMeshUtilsTest : testing::Test {
    // The corners run (x0, z0), (x0, z1), (x1, z1), (x1, z0); the floor and the hole in it share
    // this order.
    static std::vector<Vector3> Rectangle(float x0, float z0, float x1, float z1) {
        return {{x0, 0, z0}, {x0, 0, z1}, {x1, 0, z1}, {x1, 0, z0}};
    }
    static SystemList Systems() {
        SystemList systems;
        RegisterNavigation(systems);
        return systems;
    }
    NavMeshUtilsTest() {
        // The hole spans z from -1 to 21, past both ends of the floor, so the ground at x 0 to 9
        // has no way round to that at x 11 to 20.
        world.Create(
            std::make_shared<NavMesh>(std::vector<Floor>{{Rectangle(0, 0, 20, 20), {Rectangle(9, -1, 11, 21)}}}));
    }
    static float Flat(Vector3 a, Vector3 b) { return std::hypot(a.x - b.x, a.z - b.z); }
    World world{"Test", Systems()};
    const Vector3 here{6, 0, 10}, beside{-20, 0, 10};
};

TEST_F(NavMeshUtilsTest, ANewPlaceIsInReachAndNotAtTheEdge) {
    for (int i = 0; i < 200; ++i) {
        auto near = NavMeshUtils::TryGetValidPositionInRange(world, here, 8, beside, {.MinEdgeDistance = 1});
        auto around = NavMeshUtils::TryGetValidPositionAround(world, here, 2, 8, {.MinEdgeDistance = 1});
        for (const auto& place : {near, around}) {
            ASSERT_TRUE(place);
            EXPECT_LE(Flat(*place, here), 8.01f);
            // A range of 8 around x 6 would reach x 14, across the wall. An edge distance of 1
            // leaves x 1 to 8, and the limits allow 0.1 more.
            EXPECT_TRUE(place->x > 0.9f && place->x < 8.1f) << place->x << " is behind the wall, or at it";
        }
        EXPECT_GE(Flat(*around, here), 1.99f);
    }
}

TEST_F(NavMeshUtilsTest, OddWishesStillGiveAPlace) {
    constexpr float nothing = std::numeric_limits<float>::quiet_NaN();
    // Each row holds min, max and the distance expected: a max below min yields min, a NaN max
    // also yields min, and a NaN min counts as 0.
    for (auto [min, max, distance] : {std::tuple(2.f, 1.f, 2.f), {2.f, nothing, 2.f}, {nothing, 0.001f, 0.f}}) {
        const auto place = NavMeshUtils::TryGetValidPositionAround(world, here, min, max);
        ASSERT_TRUE(place) << min << " " << max;
        EXPECT_NEAR(Flat(*place, here), distance, 0.02f);
    }
    EXPECT_FALSE(NavMeshUtils::TryGetValidPositionAround(world, here, 1, 0));
    EXPECT_EQ(NavMeshUtils::GetValidPositionAround(world, beside, 1, 2), beside) << "no ground is near";
    // With a range of 0 the last argument decides: x -3 is off the field and is pulled to its edge
    // at x 0.
    EXPECT_NEAR(NavMeshUtils::GetValidPositionInRange(world, here, 0, {-3, 0, 10}).x, 0, 0.5f) << "the nearest edge";
    EXPECT_NEAR(NavMeshUtils::GetValidPositionInRange(world, beside, 5, here).x, here.x, 0.01f);
}

} // namespace Game
