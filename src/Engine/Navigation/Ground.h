#pragma once
// Walkable ground of a region, joined from pieces: objects in scene files and plans of lands (water, tree trunks,
// bridges) add a GroundPiece to an entity. The pieces of all loaded sections of a scene become one navigation mesh,
// with paths across their borders.
//
//     yard    position=4,0,2  FloorAuthoring size=12,8                 # a rectangle around the object
//     pier    position=4,0,9  FloorAuthoring outline="-1,0 1,0 2,6 -2,6"
//     ramp    position=9,1,2 rotation=0,0,30  FloorAuthoring size=2,3  # slopes as its object does
//     well    position=5,0,3  FloorHoleAuthoring size=1,1              # an obstacle
//
//     AddConverter<Land>([](const Land& land, Conversion& to) {
//         to.Add(GroundPiece{{Floor{{{-40, 0, -40}, {-40, 0, 40}, {40, 0, 40}, {40, 0, -40}}, HolesOf(land)}}});
//     });
//
// Pieces are removed with their entities, and read again when they are written. Rebuilding takes a few frames for a
// room and up to 3 s for ten zones; until then the old mesh is used.

#include "Engine/Navigation/NavMesh.h"
#include "Engine/Scene/EntityScene.h"

namespace Engine {

// In the local space of its entity, which must not move afterwards.
struct GroundPiece {
    std::vector<Floor> Floors;               // with their own holes: a bridge leads over the water below it
    std::vector<std::vector<Vector3>> Holes; // cut out of all floors of the scene at their height
};

// The joined ground of one scene, on an entity of its own with RegionFloors and NavMesh. Pieces outside any scene share
// one, too.
struct SceneGround {
    SceneId Scene;
};

// An outline on the ground in the object's space: a rectangle around it, or corners "x,z x,z x,z …".
struct FloorAuthoring : Component {
    Vector2 Size{1, 1};
    std::string Outline;
    REFLECT(FloorAuthoring, Size, Outline)
};
struct FloorHoleAuthoring : Component {
    Vector2 Size{1, 1};
    std::string Outline;
    REFLECT(FloorHoleAuthoring, Size, Outline)
};

void RegisterGround(SystemList& systems); // called by RegisterNavigation

} // namespace Engine
