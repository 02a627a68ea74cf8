#pragma once
// Patrol movement of NPCs around their spawn position.
//
//     Tilda position=-1.6,0,6.2  PatrolAuthoring SpawnRange=2 RePositionThreshold=4 MoveRandomly=true

#include "Engine/Base/Math.h"
#include "Engine/Inject/Container.h"
#include "Engine/Scene/Component.h"

namespace Game {

struct PatrolComponent {
    Vector3 SpawnPosition, CurrentPosition; // centre, current destination
    float SpawnRange = 0;
    float RePositionThreshold = 3, CurrentRePositionTime = 0; // seconds of standing: limit, so far
    float IdleTime = 0;                                       // seconds of walking so far
    bool MoveRandomly = false;                                // false: back and forth along x
    bool CanMove = true;
    bool MoveToPositiveEdge = false, ExtendMoveRange = false;
    REFLECT(PatrolComponent, SpawnPosition, CurrentPosition, SpawnRange, RePositionThreshold, CurrentRePositionTime,
            IdleTime, MoveRandomly, CanMove, MoveToPositiveEdge, ExtendMoveRange)
};
struct IdleStateTag {
    using Kind = Enableable;
};
struct PatrolStateTag {
    using Kind = Enableable;
};

// On an NPC's object in a region's scene.
struct PatrolAuthoring : Component {
    float SpawnRange = 2, RePositionThreshold = 3, Speed = 1.5f;
    bool MoveRandomly = true, CanMove = true;
    std::string View; // the figure's address; empty: the object's name
    REFLECT(PatrolAuthoring, SpawnRange, RePositionThreshold, Speed, MoveRandomly, CanMove, View)
};

void InstallNpcLogic(Container& project);

} // namespace Game
