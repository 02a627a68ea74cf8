/*
 * Builds a navigation mesh from the outline of a land plan and looks for ways from inside the yard
 * to three points outside. It does so once with the floor alone and once with two walls cut out of
 * it. The open round shows that the points can be reached at all, so that a failure in the closed
 * one is owed to the walls.
 */
#include "Engine/Navigation/NavMesh.h"
#include "Engine/Render/LandPlan.h"

#include <gtest/gtest.h>

namespace Game {

// The Harbour Master's yard: neither he nor the hero finds a gap while the two walls of its scene are closed.
TEST(Arena, IsClosedOnAllSides) {
    Floor floor;
    const LandPlan plan = LandPlan::Read("Light");
    for (Vector2 corner : plan.Floor()) floor.Outline.push_back({corner.x, 0, corner.y});
    std::vector<std::vector<Vector3>> walls;
    // Each wall is 1.2 wide and 9.6 deep around its centre; the first covers x from -12.2 to -11
    // and z from -4.8 to 4.8.
    for (Vector2 at : {Vector2{-11.6f, 0}, {18, 2.2f}})
        walls.push_back({{at.x - 0.6f, 0, at.y - 4.8f},
                         {at.x + 0.6f, 0, at.y - 4.8f},
                         {at.x + 0.6f, 0, at.y + 4.8f},
                         {at.x - 0.6f, 0, at.y + 4.8f}});
    for (bool isClosed : {false, true}) {
        const NavMesh mesh({&floor, 1}, isClosed ? walls : std::vector<std::vector<Vector3>>());
        auto locate = [&](Vector3 at) { return mesh.Locate(at, {1, 1, 1}); };
        for (Vector3 outside : {Vector3{-25, 0, 0}, {30, 0, 4}, {-14, 0, 12}}) {
            Buffer<Vector3> corners;
            const PathStatus way = mesh.FindPath(locate({3, 0, 0}), locate(outside), corners);
            EXPECT_EQ(way == PathStatus::Complete, !isClosed) << outside.x << "," << outside.z;
        }
    }
}

} // namespace Game
