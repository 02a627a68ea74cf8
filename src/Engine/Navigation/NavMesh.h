#pragma once
// Navigation mesh of one region: path finding, nearest point, distance to the edge. Built from outlines of floors;
// equal outlines always give equal paths. Main thread only.

#include "Engine/Base/Math.h"
#include "Engine/Entities/Entity.h"

namespace Engine {

class SystemList;

// A flat piece of ground, level or sloping. Touching pieces are connected unless the step between them is too high.
// Holes may overlap and may extend beyond the outline.
struct Floor {
    std::vector<Vector3> Outline; // corners, clockwise or not
    std::vector<std::vector<Vector3>> Holes;
};

// A position on a mesh, which saves searching for it again. Converts to false if it wasn't found.
struct NavLocation {
    uint32_t Mesh = 0, Polygon = 0;
    Vector3 Position;

    explicit operator bool() const { return Polygon != 0; }
};

enum class PathStatus : uint8_t { None, Partial, Complete }; // Partial: leads as near to the end as possible

// The floors of a region; the world builds a NavMesh from them on the same entity. Building a large mesh takes seconds
// on a phone, so it runs in the background and always takes BuildTime(): a room a few frames, a zone a third of a
// second, ten zones three seconds, for which the loading screen waits. Writing new floors, for example when a zone
// opens, replaces the mesh in the same way; until then the old one is used. Floors of scenes are collected by Ground.h.
struct RegionFloors {
    std::vector<Floor> Floors;
    std::vector<std::vector<Vector3>> Holes; // cut out of all floors at their height

    float BuildTime() const; // seconds; depends only on the floors, so that runs are reproducible
};

// As a component, it belongs to the world's ground while its entity exists and is enabled.
class NavMesh {
public:
    using Kind = SharedObject;
    static constexpr float HighestStep = 0.5f;

    explicit NavMesh(std::span<const Floor> floors, std::span<const std::vector<Vector3>> holes = {});
    ~NavMesh();
    NavMesh(const NavMesh&) = delete;

    bool Empty() const { return !detour; } // true without floors, or if none is wide enough to stand on

    // The nearest position in a box around the point.
    NavLocation Locate(Vector3 point, Vector3 extents) const;
    // Writes the corners of the path, the last of which is its end.
    PathStatus FindPath(const NavLocation& from, const NavLocation& to, Buffer<Vector3>& corners) const;
    // Moves straight towards the point and slides along the edge of the mesh.
    NavLocation Slide(const NavLocation& from, Vector3 to) const;
    // Distance along the ground; `limit` if no edge is that near.
    float DistanceToEdge(const NavLocation& from, float limit) const;

    const uint32_t Id; // unique within a run; never 0

private:
    struct Detour;
    std::unique_ptr<Detour> detour;
};

struct BuildMeshesSystem;

void RegisterNavMeshes(SystemList& systems); // called by RegisterNavigation

} // namespace Engine
