#pragma once
// Tasks: small trees of things to do, as entities of the world. A place asks for one, a tutorial is one. A task waits
// until a rule activates it, is completed when its goal is met, and a container from what becomes of its sub tasks.
//
//     InitializeState → InActiveState → ActivatedState → CompletedState or FailedState
//
// At most one of these is on. A task is moved by asking for the next one (Foundation/EntityCore/StateMachine.h): it is
// there after the next initialisation, and `OnStateChanged` is on for that one frame, by which actions know their moment.
// Tasks go on while the game is paused. What waits is a disabled entity; whoever activates it enables it.
//
// What a step of a tree does is told by components that data puts on it (Steps.h).

#include "Engine/Entities/System.h"
#include "Engine/Inject/Container.h"
#include "Foundation/EntityCore/StateMachine.h"

namespace Foundation {

// ---- On every task

struct TaskIndex { // its place among its siblings
    int Value = 0;
    REFLECT(TaskIndex, Value)
};
struct TaskProgress { // of a container: the share that is done
    float Value = 0;
    REFLECT(TaskProgress, Value)
};
// On once the engine has taken the task up. Who switches it off again, with the states, has it begin anew.
struct InitializedTag {
    using Kind = Enableable;
};
struct InitializeState {
    using Kind = Enableable;
};
struct InActiveState {
    using Kind = Enableable;
};
struct ActivatedState {
    using Kind = Enableable;
};
struct CompletedState {
    using Kind = Enableable;
};
struct FailedState {
    using Kind = Enableable;
};
struct OptionalTag {}; // its container can do without it

// ---- Containers

struct TaskContainerSetting {
    int RequireOptionalAmount = 0; // how many optional sub tasks must be completed, besides all others
    REFLECT(TaskContainerSetting, RequireOptionalAmount)
};
struct SubTaskEntity {
    using Kind = BufferElement;
    Entity Value;
};
struct ContainerOwner { // on a sub task
    Entity Value;
};
struct OnSubTaskElementCompleted { // on: it wants to be looked at
    using Kind = Enableable;
};

// ---- What activates a task

namespace ActiveRequirement { // abilities have a mark of that name too
// A root begins as soon as it can, a sub task together with its container.
struct AutoActiveOnStartTag {};
} // namespace ActiveRequirement

// The siblings that have to be completed before; they leave the list one by one.
struct ActivateByCompletedTask {
    using Kind = BufferElement;
    int TaskIndex = 0;
    REFLECT(ActivateByCompletedTask, TaskIndex)
};

// ---- What a task does when it is activated or completed

struct ActiveSiblingTaskOnComplete {
    bool IsActiveNextTask = false; // else the one at TaskOrder
    int TaskOrder = 0;
    bool Initialized = false;
    REFLECT(ActiveSiblingTaskOnComplete, IsActiveNextTask, TaskOrder, Initialized)
};
// Templates of which a copy is made; nobody keeps track of it.
struct OnTaskActivatedAction {
    using Kind = BufferElement;
    Entity ActionEntityPrefab;
};
struct OnTaskCompletedAction {
    using Kind = BufferElement;
    Entity ActionEntityPrefab;
};
struct SetActiveOnTaskCompleted {
    Entity TargetEntity;
    bool Value = false;
};

// ---- Where systems of tasks stand. None of them asks for the state of the game.

struct TaskInitializeSystemGroup final : Group {
    static constexpr auto Order = In<InitializationGroup>.First().Before<BeginInitialization>();
};
struct TaskSimulationSystemGroup final : Group {
    static constexpr auto Order = In<SimulationGroup>;
};
// What tasks do that are active or have just changed.
struct TaskPresentationSystemGroup final : Group {
    static constexpr auto Order = In<PresentationGroup>;
};
// Whoever moves a task to another state: rules and goals. Containers come last.
struct TaskChangeStateSystemGroup final : Group {
    static constexpr auto Order = In<PresentationGroup>.Last().After<TaskPresentationSystemGroup>();
};

// ---- Making tasks. All of it happens at once.

namespace TaskExtension {

using InitTask = std::function<void(Entity task)>;
using InitSubTask = std::function<void(int index, Entity task)>;

// Gives an entity all that makes a task, and disables it. A sub task hangs under its container, and belongs to the linked
// group of the root.
void InitTaskBaseData(World& world, Entity task, int taskOrder, Entity containerOwner = {}, bool isPrefab = false);
Entity CreateTaskEntity(World& world, int taskOrder, Entity containerOwner = {}, bool isPrefab = false);

// Makes a container of a task, without sub tasks.
void MakeContainer(World& world, Entity task, int requireOptionalAmount);
// Makes a task of an entity, and a container of that. `initSubTask` gets each sub task when it is complete, before the next one exists.
void InitTaskContainerData(World& world, Entity container, int subTaskAmount, const InitSubTask& initSubTask,
                           int taskOrder = 0, int requireOptionalAmount = 0, Entity containerOwner = {},
                           bool isPrefab = false); // the sub tasks are templates; the container stays what it is
Entity CreateTaskContainerEntity(World& world, int taskOrder, int requireOptionalAmount = 0,
                                 Entity containerOwner = {});
Entity CreateTaskContainerEntity(World& world, int taskOrder, int subTaskAmount, const InitTask& initContainer,
                                 const InitSubTask& initSubTask, int requireOptionalAmount = 0,
                                 Entity containerOwner = {});

Entity GetRootTaskContainerOwner(const World& world, Entity task);

// Enables the task and asks for its start; commands of BeginInitialization have it begin in the next frame.
void Activate(CommandBuffer& commands, Entity task);

} // namespace TaskExtension

void InstallTasks(Container& project);

} // namespace Foundation
