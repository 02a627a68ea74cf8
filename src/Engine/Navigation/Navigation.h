#pragma once
// The ground of a world as it is now: the meshes of all regions that are there. A world without any is a flat plane
// without end, on which every point is as good as another.
//
//     Navigation ground(world);
//     if (auto place = ground.Nearest(wanted, 8)) …

#include "Engine/Navigation/NavMesh.h"

namespace Engine {

class World;

// Make one where it is needed, and do not keep it: regions come and go.
class Navigation {
public:
    explicit Navigation(World& world);

    std::optional<Vector3> Nearest(Vector3 point, float radius) const;
    // Both ends may lie a little beside the ground. Gives the corners of the way, the last of which is its end.
    PathStatus FindPath(Vector3 from, Vector3 to, Buffer<Vector3>& corners) const;
    // For signposts: the next corner of the path. When the target's ground isn't loaded, the path leads as near to it as
    // possible. Without a path, the target itself.
    Vector3 NextCorner(Vector3 from, Vector3 target) const;
    // None when the point is not on the ground; the limit when no edge is that near.
    std::optional<float> DistanceToEdge(Vector3 point, float limit) const;

    // The same for those who remember where on the ground they are.
    NavLocation Locate(Vector3 point, Vector3 extents) const;
    bool Knows(const NavLocation& location) const; // its region is still there
    PathStatus FindPath(const NavLocation& from, Vector3 to, Vector3 extents, Buffer<Vector3>& corners) const;
    // Goes straight towards the point and along the border where there is one.
    NavLocation Slide(const NavLocation& from, Vector3 to) const;

private:
    const NavMesh* Find(uint32_t id) const;

    Buffer<const NavMesh*> meshes;
};

} // namespace Engine
