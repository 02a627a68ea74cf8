#pragma once
// Who is a summon, and how one walks.

#include "Engine/Base/Math.h"
#include "Engine/Base/Reflect.h"

namespace Game {

struct MinionTag {}; // an enemy that an enemy has called

// A summon that cannot walk yet.
struct PendingSummonedEntityNavigationSetup {};
// How one walks that does not walk as all others do; gone once it does.
struct SummonedEntityAgentNavigation {
    float Radius = 0.5f;
    bool AutoRepath = true;
    bool IgnoreNavMeshPath = false;   // straight on, whatever is in the way
    bool IgnoreUnitCollision = false; // and through everybody
    int AgentTypeId = 0;
    REFLECT(SummonedEntityAgentNavigation, Radius, AutoRepath, IgnoreNavMeshPath, IgnoreUnitCollision, AgentTypeId)
};

} // namespace Game
