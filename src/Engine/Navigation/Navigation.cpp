/*
 * Answers questions about walkable ground from the non-empty meshes gathered when the object is
 * made. A query first turns a point into a NavLocation with Locate; Find then gets the mesh back
 * by its id, and that mesh does the work. If no mesh was gathered, locations carry mesh 0 and the
 * polygon Plane, and each query has a plain answer for flat ground. The pointers aren't owned, so
 * the object must not outlive the meshes.
 */
#include "Engine/Navigation/Navigation.h"

#include "Engine/Entities/World.h"

namespace Engine {

namespace {

constexpr uint32_t Plane = 1; // the only polygon of a world without meshes
constexpr Vector3 Beside{1, 2, 1};

} // namespace

Navigation::Navigation(World& world) {
    world.ForEach([&](const NavMesh& mesh) {
        if (!mesh.Empty()) meshes.push_back(&mesh);
    });
}

const NavMesh* Navigation::Find(uint32_t id) const {
    auto found = std::find_if(meshes.begin(), meshes.end(), [&](const NavMesh* mesh) { return mesh->Id == id; });
    return found == meshes.end() ? nullptr : *found;
}

bool Navigation::Knows(const NavLocation& location) const {
    return location && (meshes.empty() ? location.Mesh == 0 : Find(location.Mesh) != nullptr);
}

NavLocation Navigation::Locate(Vector3 point, Vector3 extents) const {
    if (meshes.empty()) return {0, Plane, point};
    NavLocation nearest;
    for (const NavMesh* mesh : meshes) {
        NavLocation found = mesh->Locate(point, extents);
        // Strictly nearer, so of two equally near finds the earlier mesh keeps its place.
        if (found && (!nearest || DistanceSquared(found.Position, point) < DistanceSquared(nearest.Position, point)))
            nearest = found;
    }
    return nearest;
}

std::optional<Vector3> Navigation::Nearest(Vector3 point, float radius) const {
    NavLocation found = Locate(point, Vector3::One() * radius);
    // Extents count per axis, the radius in all directions: with radius 2, a find offset by (2, 0,
    // 2) has a squared distance of 8, more than 4, and is dropped.
    if (!found || DistanceSquared(found.Position, point) > radius * radius) return std::nullopt;
    return found.Position;
}

PathStatus Navigation::FindPath(const NavLocation& from, Vector3 to, Vector3 extents, Buffer<Vector3>& corners) const {
    corners.clear();
    if (!Knows(from)) return PathStatus::None;
    // The end is sought on the mesh of the start only, so a path never leads from one mesh to
    // another.
    if (const NavMesh* mesh = Find(from.Mesh)) return mesh->FindPath(from, mesh->Locate(to, extents), corners);
    // Reached only without meshes, as Knows has already refused ids that Find can't resolve.
    corners.push_back(to);
    return PathStatus::Complete;
}

PathStatus Navigation::FindPath(Vector3 from, Vector3 to, Buffer<Vector3>& corners) const {
    return FindPath(Locate(from, Beside), to, Beside, corners);
}

float Navigation::WayLength(Vector3 from, Vector3 target) const {
    Buffer<Vector3> corners;
    if (FindPath(from, target, corners) != PathStatus::Complete) return Distance(from, target);
    float length = 0;
    // exchange hands out the previous corner while storing this one: from 0 over corners at 3 and
    // 7, the sum is 3 + 4.
    for (Vector3 corner : corners) length += Distance(std::exchange(from, corner), corner);
    return length;
}

Vector3 Navigation::NextCorner(Vector3 from, Vector3 target) const {
    std::optional<Vector3> end;
    for (float radius : {2.f, 16.f, 1000.f}) { // large searches are slow
        if (!end) end = Nearest(target, radius);
    }
    Buffer<Vector3> corners;
    // A partial path is still followed; only None falls back to the target.
    if (!end || FindPath(from, *end, corners) == PathStatus::None) return target;
    constexpr float passed = 0.25f; // metres
    for (Vector3 corner : corners) {
        // Skips corners at the caller's feet, which would give an arrow no useful direction.
        if (DistanceSquared(corner, from) > passed * passed) return corner;
    }
    return target;
}

NavLocation Navigation::Slide(const NavLocation& from, Vector3 to) const {
    if (!Knows(from)) return {};
    if (const NavMesh* mesh = Find(from.Mesh)) return mesh->Slide(from, to);
    return {0, Plane, {to.x, from.Position.y, to.z}};
}

std::optional<float> Navigation::DistanceToEdge(Vector3 point, float limit) const {
    NavLocation location = Locate(point, Beside);
    if (!location) return std::nullopt;
    const NavMesh* mesh = Find(location.Mesh);
    return mesh ? mesh->DistanceToEdge(location, limit) : limit;
}

} // namespace Engine
