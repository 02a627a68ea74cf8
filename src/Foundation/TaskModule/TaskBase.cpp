/*
 * Builds the entities of task trees and starts single tasks. A task is created disabled with all
 * its states off, which is how the initialising system recognises it as new. A sub task is tied to
 * its tree in three ways: the buffer of its container, its own owner and parent components, and
 * the linked group of the root. Trees therefore have to be built from the top down, with each
 * container complete before its sub tasks are added.
 */
#include "Foundation/TaskModule/TaskBase.h"

#include "Engine/Entities/Transform.h"

namespace Foundation {

void TaskExtension::InitTaskBaseData(World& world, Entity task, int taskOrder, Entity containerOwner, bool isPrefab) {
    world.Add(task, TaskIndex{taskOrder}, TaskProgress{});
    // Systems that deal with waiting tasks need IncludeDisabled in their queries to find them.
    world.SetEnabled(task, false);
    world.AddSwitched(task, InitializedTag(), false);
    world.AddSwitched(task, InitializeState(), false);
    world.AddSwitched(task, ActivatedState(), false);
    world.AddSwitched(task, CompletedState(), false);
    world.AddSwitched(task, InActiveState(), false);
    world.AddSwitched(task, FailedState(), false);
    EntitiesStateMachineHelper::InitializeStateEntity(world, task);

    if (containerOwner) {
        // Siblings are looked up by position in this buffer, so sub tasks must be added in the
        // order of their `taskOrder`, starting at 0.
        world.Edit<SubTaskEntity>(containerOwner).push_back({task});
        world.Add(task, ContainerOwner{containerOwner}, WorldTransform{}, LocalTransform{}, Parent{containerOwner});
        // Nested tasks are also listed at the root, not at their direct container. The container
        // must already have its own ContainerOwner, or it would be taken for the root.
        const Entity root = GetRootTaskContainerOwner(world, containerOwner);
        if (!world.Has<LinkedEntity>(root)) world.Ensure<LinkedEntity>(root).push_back({root});
        world.Edit<LinkedEntity>(root).push_back({task});
    }
    if (isPrefab) world.Add<TemplateTag>(task);
}

Entity TaskExtension::CreateTaskEntity(World& world, int taskOrder, Entity containerOwner, bool isPrefab) {
    const Entity task = world.Create();
    InitTaskBaseData(world, task, taskOrder, containerOwner, isPrefab);
    return task;
}

void TaskExtension::MakeContainer(World& world, Entity task, int requireOptionalAmount) {
    world.Add(task, TaskContainerSetting{requireOptionalAmount}, Buffer<SubTaskEntity>());
    world.AddSwitched(task, OnSubTaskElementCompleted(), false);
}

static void MakeSubTasks(World& world, Entity container, int amount, const TaskExtension::InitSubTask& init,
                         bool isPrefab) {
    for (int i = 0; i < amount; ++i) {
        const Entity task = TaskExtension::CreateTaskEntity(world, i, container, isPrefab);
        // At this point the container lists sub tasks 0 to i, so the callback can refer to earlier
        // siblings but not to later ones.
        if (init) init(i, task);
    }
}

void TaskExtension::InitTaskContainerData(World& world, Entity container, int subTaskAmount,
                                          const InitSubTask& initSubTask, int taskOrder, int requireOptionalAmount,
                                          Entity containerOwner, bool isPrefab) {
    InitTaskBaseData(world, container, taskOrder, containerOwner);
    MakeContainer(world, container, requireOptionalAmount);
    MakeSubTasks(world, container, subTaskAmount, initSubTask, isPrefab);
}

Entity TaskExtension::CreateTaskContainerEntity(World& world, int taskOrder, int requireOptionalAmount,
                                                Entity containerOwner) {
    const Entity container = CreateTaskEntity(world, taskOrder, containerOwner);
    MakeContainer(world, container, requireOptionalAmount);
    return container;
}

Entity TaskExtension::CreateTaskContainerEntity(World& world, int taskOrder, int subTaskAmount,
                                                const InitTask& initContainer, const InitSubTask& initSubTask,
                                                int requireOptionalAmount, Entity containerOwner) {
    const Entity container = CreateTaskContainerEntity(world, taskOrder, requireOptionalAmount, containerOwner);
    // The container already has its settings and its empty buffer here, but no sub tasks yet.
    if (initContainer) initContainer(container);
    MakeSubTasks(world, container, subTaskAmount, initSubTask, false);
    return container;
}

// Climbs from owner to owner; a task without a container is its own root.
Entity TaskExtension::GetRootTaskContainerOwner(const World& world, Entity task) {
    while (const ContainerOwner* owner = world.Find<ContainerOwner>(task)) task = owner->Value;
    return task;
}

void TaskExtension::Activate(CommandBuffer& commands, Entity task) {
    commands.Remove<DisabledTag>(task); // only the task, not its linked group
    EntitiesStateMachineHelper::TransitionToState<ActivatedState>(commands, task);
}

} // namespace Foundation
