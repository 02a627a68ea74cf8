#pragma once
// Agents: entities that find their path and walk by themselves. Game rules only set the destination:
//
//     world.Edit<AgentBody>(enemy).SetDestination(heroPosition);
//     …
//     if (world.Get<AgentBody>(enemy).IsStopped) …   // arrived, stopped, or no path
//
// AgentBody alone doesn't move: AgentLocomotion makes it walk, NavMeshPath leads it around obstacles, and AgentCollider
// or AgentSeparation keep it away from other agents.

#include "Engine/Navigation/Navigation.h"

namespace Engine {

class SystemList;

struct Agent {
    uint32_t Layers = 1; // layers by which searches and other agents find it
};

struct AgentBody {
    Vector3 Destination;
    Vector3 Velocity;            // of a stopped agent: its viewing direction, without movement
    Vector3 Force;               // steering direction in this frame, at most of length 1; zero while stopped
    float RemainingDistance = 0; // to the destination, along the path
    bool IsStopped = true;

    void SetDestination(Vector3 destination) {
        Destination = destination;
        IsStopped = false;
    }
    void Stop() {
        Rest();
        IsStopped = true;
    }
    void Rest() { Velocity = Force = {}; } // stands still in this frame only
};

// An upright cylinder. While it is off, agents pass through each other.
struct AgentShape {
    using Kind = Enableable;
    float Radius = 0.5f, Height = 1;
};

struct AgentLocomotion {
    float Speed = 3.5f;
    float Acceleration = 8; // share of the missing speed gained per second; 1 / delta reaches it at once
    float AngularSpeed = 8; // likewise, for turning
    float StoppingDistance = 0.1f;
    bool AutoBraking = true; // slows down before the end of the path
};

// Steps aside for touching agents of these layers.
struct AgentCollider {
    uint32_t Layers = 1;
};
// Keeps a distance from agents of these layers while walking.
struct AgentSeparation {
    float Radius = 1.5f, Weight = 0.5f;
    uint32_t Layers = ~0u;
};

// Path on the navigation mesh. Without this component an agent walks in a straight line through obstacles.
struct NavMeshPath {
    int32_t AgentTypeId = 0;
    bool AutoRepath = true;         // finds a new path after it was pushed away or got stuck
    Vector3 MappingExtent{5, 5, 5}; // maximum distance of the agent and its destination from the mesh
    NavLocation Location;           // position on the mesh

    PathStatus Status = PathStatus::None;
    Vector3 End;  // the destination the path leads to
    Vector3 Left; // position after the last step
    Buffer<Vector3> Corners;
    uint32_t NextCorner = 0;
    float Rest = 0; // distance from the last corner to the end
};

// While any entity has it, all agents stand still but keep their destinations: the game is paused.
struct AgentsStandStill {};

// Kinds of agents, as named in design tables.
struct AgentType {
    int32_t Id = 0;
    std::string Name;
};
const std::vector<AgentType>& AgentTypes();
void SetAgentTypes(std::vector<AgentType> types);
int32_t AgentTypeId(std::string_view name); // 0 for an unknown name

// Runs early in the simulation, before the fixed step.
struct MoveAgentsSystem;

void RegisterNavigation(SystemList& systems);

} // namespace Engine
