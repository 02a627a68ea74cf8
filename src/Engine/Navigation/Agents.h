#pragma once
// Those who walk by themselves. The rules of play say where to, agents find the way and go:
//
//     world.Edit<AgentBody>(enemy).SetDestination(heroPosition);
//     …
//     if (world.Get<AgentBody>(enemy).IsStopped) …   // has arrived, was stopped, or cannot get there
//
// A body alone stands where it is; it moves with an AgentLocomotion, around obstacles with a NavMeshPath, and out of
// the way of others with a collider or a separation.

#include "Engine/Navigation/Navigation.h"

namespace Engine {

class SystemList;

struct Agent {
    uint32_t Layers = 1; // by which searches and other agents find it
};

struct AgentBody {
    Vector3 Destination;
    Vector3 Velocity;            // of a stopped agent: where it looks, which moves nobody
    Vector3 Force;               // where it steers in this frame, at most of length 1; none while it stands
    float RemainingDistance = 0; // along the path
    bool IsStopped = true;

    void SetDestination(Vector3 destination) {
        Destination = destination;
        IsStopped = false;
    }
    void Stop() {
        Rest();
        IsStopped = true;
    }
    void Rest() { Velocity = Force = {}; } // for a moment, and then on
};

// The room it takes, an upright cylinder. While it is off, others can be walked through and walk through it.
struct AgentShape {
    using Kind = Enableable;
    float Radius = 0.5f, Height = 1;
};

struct AgentLocomotion {
    float Speed = 3.5f;
    float Acceleration = 8; // share of the missing speed gained in a second: 1 / delta reaches it at once
    float AngularSpeed = 8; // share of the missing turn, likewise
    float StoppingDistance = 0.1f;
    bool AutoBraking = true; // slows down before the end of the path
};

// Steps aside for agents of these layers that it touches.
struct AgentCollider {
    uint32_t Layers = 1;
};
// Keeps its distance from agents of these layers while it walks.
struct AgentSeparation {
    float Radius = 1.5f, Weight = 0.5f;
    uint32_t Layers = ~0u;
};

// Follows the ground. Without it an agent walks straight on, whatever is in its way.
struct NavMeshPath {
    int32_t AgentTypeId = 0;
    bool AutoRepath = true;         // looks for a new way when it was pushed off its path or got stuck
    Vector3 MappingExtent{5, 5, 5}; // how far from the ground the agent and its destination may be
    NavLocation Location;           // where it stands on the ground

    PathStatus Status = PathStatus::None;
    Vector3 End;  // the destination that the path was made for
    Vector3 Left; // where the last step ended
    Buffer<Vector3> Corners;
    uint32_t NextCorner = 0;
    float Rest = 0; // from there to the end
};

// While any entity has it, nobody walks, but all keep where they were going: a paused game.
struct AgentsStandStill {};

// The kinds of agents that tables name.
struct AgentType {
    int32_t Id = 0;
    std::string Name;
};
const std::vector<AgentType>& AgentTypes();
void SetAgentTypes(std::vector<AgentType> types);
int32_t AgentTypeId(std::string_view name); // 0 for an unknown name

// Early in simulation, before the fixed step.
struct MoveAgentsSystem;

void RegisterNavigation(SystemList& systems);

} // namespace Engine
