#pragma once
// Components of summoned entities: minion tag and navigation settings.

#include "Engine/Base/Math.h"
#include "Engine/Base/Reflect.h"

namespace Game {

struct MinionTag {}; // an enemy that was summoned by another enemy

// A summon that has no navigation agent yet.
struct PendingSummonedEntityNavigationSetup {};
// Navigation settings that differ from the defaults; removed when they have been applied.
struct SummonedEntityAgentNavigation {
    float Radius = 0.5f;
    bool AutoRepath = true;
    bool IgnoreNavMeshPath = false;   // moves in a straight line, through obstacles
    bool IgnoreUnitCollision = false; // doesn't avoid other units
    int AgentTypeId = 0;
    REFLECT(SummonedEntityAgentNavigation, Radius, AutoRepath, IgnoreNavMeshPath, IgnoreUnitCollision, AgentTypeId)
};

} // namespace Game
