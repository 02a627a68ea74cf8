#pragma once
// Task trees as entities, used by POIs and tutorials. A task waits for its requirement and completes with its goal; a
// container completes with its sub tasks.
//
//     InitializeState → InActiveState → ActivatedState → CompletedState or FailedState
//
// At most one state is enabled. Request a change with the state machine (Foundation/EntityCore/StateMachine.h): the new
// state is enabled after the next initialisation, together with `OnStateChanged` for one frame, in which actions run.
// Tasks continue while the game is paused. Waiting tasks are disabled entities, which `Activate` enables.
//
// Requirements, actions and goals of a task are components, added by task scripts (Steps.h).

#include "Engine/Entities/System.h"
#include "Engine/Inject/Container.h"
#include "Foundation/EntityCore/StateMachine.h"

namespace Foundation {

// ---- Components of every task

struct TaskIndex { // index among its siblings
    int Value = 0;
    REFLECT(TaskIndex, Value)
};
struct TaskProgress { // of a container: share of completed sub tasks, 0 to 1
    float Value = 0;
    REFLECT(TaskProgress, Value)
};
// Enabled when the task has been initialised. Disabling it and all states restarts the task.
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
struct OptionalTag {}; // the container can complete without it

// ---- Containers

struct TaskContainerSetting {
    int RequireOptionalAmount = 0; // number of optional sub tasks that must be completed, besides all required ones
    REFLECT(TaskContainerSetting, RequireOptionalAmount)
};
struct SubTaskEntity {
    using Kind = BufferElement;
    Entity Value;
};
struct ContainerOwner { // on a sub task
    Entity Value;
};
struct OnSubTaskElementCompleted { // enabled: the container must be evaluated
    using Kind = Enableable;
};

// ---- Requirements

namespace ActiveRequirement { // the ability system has a tag of the same name
// A root task is activated at once, a sub task together with its container.
struct AutoActiveOnStartTag {};
} // namespace ActiveRequirement

// Siblings that must be completed first. Completed ones are removed from the list.
struct ActivateByCompletedTask {
    using Kind = BufferElement;
    int TaskIndex = 0;
    REFLECT(ActivateByCompletedTask, TaskIndex)
};

// ---- Actions

struct ActiveSiblingTaskOnComplete {
    bool IsActiveNextTask = false; // true: the next sibling, false: the one at TaskOrder
    int TaskOrder = 0;
    bool Initialized = false;
    REFLECT(ActiveSiblingTaskOnComplete, IsActiveNextTask, TaskOrder, Initialized)
};
// Templates that are instantiated when the task is activated or completed. The task doesn't own the copies.
struct OnTaskActivatedAction {
    using Kind = BufferElement;
    Entity ActionEntityPrefab;
};
struct OnTaskCompletedAction {
    using Kind = BufferElement;
    Entity ActionEntityPrefab;
};
// Enables or disables an entity, and all entities with a tag.
struct SetActiveOnTaskCompleted {
    Entity TargetEntity;
    bool Value = false;
    Name TargetTag;
    REFLECT(SetActiveOnTaskCompleted, Value, TargetTag)
};

// ---- System groups of tasks. They run in all game states.

struct TaskInitializeSystemGroup final : Group {
    static constexpr auto Order = In<InitializationGroup>.First().Before<BeginInitialization>();
};
struct TaskSimulationSystemGroup final : Group {
    static constexpr auto Order = In<SimulationGroup>;
};
// Actions of active tasks, and of those whose state has just changed.
struct TaskPresentationSystemGroup final : Group {
    static constexpr auto Order = In<PresentationGroup>;
};
// Requirements and goals: systems that change the state of tasks. Containers come last.
struct TaskChangeStateSystemGroup final : Group {
    static constexpr auto Order = In<PresentationGroup>.Last().After<TaskPresentationSystemGroup>();
};

// ---- Creating tasks. These functions change the world immediately.

namespace TaskExtension {

using InitTask = std::function<void(Entity task)>;
using InitSubTask = std::function<void(int index, Entity task)>;

// Adds the components of a task, and disables the entity. A sub task becomes a child of its container, and belongs to
// the linked group of the root.
void InitTaskBaseData(World& world, Entity task, int taskOrder, Entity containerOwner = {}, bool isPrefab = false);
Entity CreateTaskEntity(World& world, int taskOrder, Entity containerOwner = {}, bool isPrefab = false);

// Adds the components of a container, without sub tasks.
void MakeContainer(World& world, Entity task, int requireOptionalAmount);
// Makes a task with sub tasks. `initSubTask` is called for each of them before the next one is created.
void InitTaskContainerData(World& world, Entity container, int subTaskAmount, const InitSubTask& initSubTask,
                           int taskOrder = 0, int requireOptionalAmount = 0, Entity containerOwner = {},
                           bool isPrefab = false); // the sub tasks become templates; the container doesn't change
Entity CreateTaskContainerEntity(World& world, int taskOrder, int requireOptionalAmount = 0,
                                 Entity containerOwner = {});
Entity CreateTaskContainerEntity(World& world, int taskOrder, int subTaskAmount, const InitTask& initContainer,
                                 const InitSubTask& initSubTask, int requireOptionalAmount = 0,
                                 Entity containerOwner = {});

Entity GetRootTaskContainerOwner(const World& world, Entity task);

// Enables the task and requests ActivatedState. With commands of BeginInitialization, it is active in the next frame.
void Activate(CommandBuffer& commands, Entity task);

} // namespace TaskExtension

void InstallTasks(Container& project);

} // namespace Foundation
