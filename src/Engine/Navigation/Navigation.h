#pragma once
// Path finding on all navigation meshes of a world. A world without meshes is an infinite plane on which every point is
// walkable.
//
//     Navigation ground(world);
//     if (auto place = ground.Nearest(wanted, 8)) …

#include "Engine/Navigation/NavMesh.h"

namespace Engine {

class World;

// A short-lived view: create it where it is needed, since regions come and go.
class Navigation {
public:
    explicit Navigation(World& world);

    std::optional<Vector3> Nearest(Vector3 point, float radius) const;
    // Both ends may be slightly beside the mesh. Writes the corners of the path, the last of which is its end.
    PathStatus FindPath(Vector3 from, Vector3 to, Buffer<Vector3>& corners) const;
    // The next corner on the way to the target, for direction arrows. If the target's ground isn't loaded, the path leads as
    // near to it as possible. Without a path: the target.
    Vector3 NextCorner(Vector3 from, Vector3 target) const;
    // Length of the way to the target in metres; of the straight line if there is no complete path.
    float WayLength(Vector3 from, Vector3 target) const;
    // None if the point isn't on the mesh; `limit` if no edge is that near.
    std::optional<float> DistanceToEdge(Vector3 point, float limit) const;

    // ---- For callers that keep their NavLocation
    NavLocation Locate(Vector3 point, Vector3 extents) const;
    bool Knows(const NavLocation& location) const; // false once its region was unloaded
    PathStatus FindPath(const NavLocation& from, Vector3 to, Vector3 extents, Buffer<Vector3>& corners) const;
    // Moves straight towards the point and slides along the edge of the mesh.
    NavLocation Slide(const NavLocation& from, Vector3 to) const;

private:
    const NavMesh* Find(uint32_t id) const;

    Buffer<const NavMesh*> meshes;
};

} // namespace Engine
