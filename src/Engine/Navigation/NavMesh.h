#pragma once
// The ground of one region: where one can stand, how to get from here to there, and where it ends. It is made from the
// outlines of its floors, and the same outlines always give the same paths. Ask it from the main thread.

#include "Engine/Base/Math.h"
#include "Engine/Entities/Entity.h"

namespace Engine {

class SystemList;

// A flat piece of ground, level or sloping. Pieces that touch belong together, unless the step between them is too
// high. Holes may overlap each other and reach beyond the outline.
struct Floor {
    std::vector<Vector3> Outline; // corner after corner, either way round
    std::vector<std::vector<Vector3>> Holes;
};

// A place on a mesh. It spares looking for the place again, and reads as none when it was never found.
struct NavLocation {
    uint32_t Mesh = 0, Polygon = 0;
    Vector3 Position;

    explicit operator bool() const { return Polygon != 0; }
};

enum class PathStatus : uint8_t { None, Partial, Complete }; // partial: as near to the end as one can get

// The floors of a region, on its entity; those of scenes are collected there (Ground.h). Building a large mesh takes a
// phone seconds, so it goes on beside the game, and the entity gets its NavMesh when the build time is over: a room
// within a few frames, a zone in a third of a second, ten of them in three, for which a loading screen waits. Writing
// new floors, as when a zone opens, replaces the mesh in the same way; until then the old one stays.
struct RegionFloors {
    std::vector<Floor> Floors;
    std::vector<std::vector<Vector3>> Holes; // in every floor that lies at their height

    float BuildTime() const; // seconds; the same for the same floors, so that every run goes the same way
};

// On an entity it makes the region's ground part of the world, for as long as that entity is there and enabled.
class NavMesh {
public:
    using Kind = SharedObject;
    static constexpr float HighestStep = 0.5f;

    explicit NavMesh(std::span<const Floor> floors, std::span<const std::vector<Vector3>> holes = {});
    ~NavMesh();
    NavMesh(const NavMesh&) = delete;

    bool Empty() const { return !detour; } // no floor at all, or none that is as wide as a foot

    // The nearest place in a box around the point.
    NavLocation Locate(Vector3 point, Vector3 extents) const;
    // Gives the corners of the way, the last of which is its end.
    PathStatus FindPath(const NavLocation& from, const NavLocation& to, Buffer<Vector3>& corners) const;
    // Goes straight towards the point and along the border where there is one.
    NavLocation Slide(const NavLocation& from, Vector3 to) const;
    // Along the ground; the limit when no edge is that near.
    float DistanceToEdge(const NavLocation& from, float limit) const;

    const uint32_t Id; // of all meshes of this run; never 0

private:
    struct Detour;
    std::unique_ptr<Detour> detour;
};

struct BuildMeshesSystem;

void RegisterNavMeshes(SystemList& systems); // by RegisterNavigation

} // namespace Engine
