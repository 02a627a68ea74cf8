#pragma once
// Adds a navigation agent to an entity. `Target` is the World or a CommandBuffer.

#include "Engine/Navigation/Agents.h"

namespace Game::AgentNavigationUtils {

// Navigation layers. Units don't avoid agents on `Passable`.
inline constexpr uint32_t Units = 1, Passable = 2;

struct Walker {
    float MovementSpeed = 0, RotateSpeed = 0, Radius = 0.5f;
    bool AutoRepath = true, IgnoreUnitCollision = false;
    int32_t AgentTypeId = 0;
    float Acceleration = 8;
    float StoppingDistance = 0.1f;
    bool AutoBraking = true;
};

// An agent that doesn't move and blocks others.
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
void RegisterAgentBody(); // converter for agents of entities that abilities create
}
