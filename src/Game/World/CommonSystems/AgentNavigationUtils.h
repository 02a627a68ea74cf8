#pragma once
// Makes somebody who can walk. `Target` is the World or a CommandBuffer.

#include "Engine/Navigation/Agents.h"

namespace Game::AgentNavigationUtils {

// Those whom nobody has to step aside for are on a layer of their own.
inline constexpr uint32_t Units = 1, Passable = 2;

struct Walker {
    float MovementSpeed = 0, RotateSpeed = 0, Radius = 0.5f;
    bool AutoRepath = true, IgnoreUnitCollision = false;
    int32_t AgentTypeId = 0;
    float Acceleration = 8;
    float StoppingDistance = 0.1f;
    bool AutoBraking = true;
};

// Stands where it is and takes up room.
template<class Target> void SetupAgentBody(Target& target, Entity entity, float radius, uint32_t layer = Units) {
    target.Add(entity, Agent{layer}, AgentBody{}, AgentShape{radius});
}

template<class Target> void SetupAgentNavigation(Target& target, Entity entity, const Walker& walker) {
    SetupAgentBody(target, entity, walker.Radius, walker.IgnoreUnitCollision ? Passable : Units);
    target.Add(entity, AgentLocomotion{walker.MovementSpeed, walker.Acceleration, walker.RotateSpeed,
                                       walker.StoppingDistance, walker.AutoBraking});
    if (!walker.IgnoreUnitCollision) target.Add(entity, AgentCollider{Units}, AgentSeparation{});
    target.Add(entity, NavMeshPath{walker.AgentTypeId, walker.AutoRepath});
}

} // namespace Game::AgentNavigationUtils

namespace Game {
void RegisterAgentBody(); // lets abilities make things that others walk around
}
