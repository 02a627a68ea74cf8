#pragma once
// Where one can walk in a region. Whoever knows a part of it says so on an entity: an object of a scene's file, or the
// plan of a land with its waters, trunks and bridges. What the loaded sections of one scene bring becomes one ground,
// on which ways lead from part to part.
//
//     yard    position=4,0,2  FloorAuthoring size=12,8                 # a rectangle around the object
//     pier    position=4,0,9  FloorAuthoring outline="-1,0 1,0 2,6 -2,6"
//     ramp    position=9,1,2 rotation=0,0,30  FloorAuthoring size=2,3  # slopes as its object does
//     well    position=5,0,3  FloorHoleAuthoring size=1,1              # nobody walks through it
//
//     AddConverter<LandAuthoring>([](const LandAuthoring& land, Conversion& to) {
//         to.Add(GroundPiece{{Floor{{{-40, 0, -40}, {-40, 0, 40}, {40, 0, 40}, {40, 0, -40}}, HolesOf(land)}}});
//     });
//
// Parts come and go with their entities, and are seen anew when they are written. The ground of a room is there a few
// frames later, that of ten zones after three seconds; until then the old one serves.

#include "Engine/Navigation/NavMesh.h"
#include "Engine/Scene/EntityScene.h"

namespace Engine {

// In the space of its entity, which may be turned and moved but stands still afterwards.
struct GroundPiece {
    std::vector<Floor> Floors;               // with holes of their own: a bridge leads over the water below it
    std::vector<std::vector<Vector3>> Holes; // in every floor of the scene that lies at their height
};

// The ground that the pieces of one scene have become, on an entity of its own with RegionFloors and NavMesh. Pieces
// that belong to no scene share one, too.
struct SceneGround {
    SceneId Scene;
};

// An outline, seen from above, in the object's own space: either a rectangle around it, or corners "x,z x,z x,z …".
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

void RegisterGround(SystemList& systems); // by RegisterNavigation

} // namespace Engine
