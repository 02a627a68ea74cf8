// Systems of all tasks: initialisation, activation, actions, and completion of containers.

#include "Foundation/EntityCore/EntityViews.h"
#include "Foundation/EntityCore/ViewAssets.h"
#include "Foundation/REDIzar/LogicEffectSystems/Components.h"
#include "Foundation/TaskModule/QuestLinks.h"
#include "Foundation/TaskModule/Steps.h"

namespace Foundation {

namespace {

// ---- Initialisation

// Initialises new tasks. A task with a view waits until the view exists.
struct InitializeTaskSystem final : System {
    static constexpr auto Order = In<TaskInitializeSystemGroup>;

    // `begin` switches InitializedTag on at once, so that the task isn't picked again in the next
    // frame, but InitializeState itself is only requested and set later by the state machine.
    void OnUpdate() override {
        auto begin = [](Switch<InitializedTag> known, RequestChangeState& request, Switch<RequestChangeState> asked) {
            known.On();
            request.NextStateTypeIndex = ComponentIdOf<InitializeState>();
            asked.On();
        };
        ForEach<IncludeDisabled, Off<InitializedTag, InitializeState, RequestChangeState>,
                Without<AddressablePathComponent>>(begin);
        // With a view path, the task must have its link to the view. Disabled tasks are not
        // included here, so such a task also has to be enabled.
        ForEach<Off<InitializedTag, InitializeState, RequestChangeState>,
                With<AddressablePathComponent, GameObjectHybridLink>>(begin);
    }
};

struct TransitToInActiveTaskSystem final : System {
    static constexpr auto Order = In<TaskChangeStateSystemGroup>;

    void OnUpdate() override {
        // A task with a pending request is left alone, so that a change requested elsewhere isn't
        // overwritten by InActiveState.
        ForEach<IncludeDisabled, With<InitializeState>, Off<InActiveState, RequestChangeState>>(
            [](RequestChangeState& request, Switch<RequestChangeState> asked) {
                request.NextStateTypeIndex = ComponentIdOf<InActiveState>();
                asked.On();
            });
    }
};

// ---- Requirements

struct AutoActivateTaskOnStartSystem final : System {
    static constexpr auto Order = In<TaskChangeStateSystemGroup>;

    void OnUpdate() override {
        // The missing ContainerOwner marks a root. Sub tasks with the same tag are left to
        // AutoActivateSubTaskOnStartSystem, since they must wait for their container.
        ForEach<IncludeDisabled, With<ActiveRequirement::AutoActiveOnStartTag, InActiveState>, Without<ContainerOwner>,
                Off<ActivatedState>>(
            [&](Entity task) { TaskExtension::Activate(Commands<BeginInitialization>(), task); });
    }
};

struct AutoActivateSubTaskOnStartSystem final : System {
    static constexpr auto Order = In<TaskChangeStateSystemGroup>;

    void OnUpdate() override {
        // Starts direct sub tasks only, in the one frame in which the container has become active.
        // A nested container does the same for its own sub tasks once it is active, so activation
        // descends level by level.
        ForEach<With<ActivatedState, TaskIndex, OnStateChanged>>([&](const Buffer<SubTaskEntity>& subTasks) {
            auto& commands = Commands<BeginInitialization>();
            for (SubTaskEntity task : subTasks)
                if (world.Has<ActiveRequirement::AutoActiveOnStartTag>(task.Value))
                    TaskExtension::Activate(commands, task.Value);
        });
    }
};

struct ActivateTaskByCompletedTaskSystem final : System {
    static constexpr auto Order = In<TaskChangeStateSystemGroup>;

    void OnUpdate() override {
        bool anyCompleted = false;
        // The waiting lists are searched only in frames in which some task has just been
        // completed.
        ForEach<With<CompletedState, TaskIndex, OnStateChanged>>([&](Entity) { anyCompleted = true; });
        if (!anyCompleted) return;
        ForEach<IncludeDisabled, With<InActiveState>>(
            [&](Entity task, Buffer<ActivateByCompletedTask>& awaited, const ContainerOwner& container) {
                const auto& siblings = world.Get<SubTaskEntity>(container.Value);
                // The list shrinks over several frames: a task that awaits 0 and 2 keeps only 2
                // after the first completion, and is activated when 2 is completed as well. An
                // index outside the sibling list stays in it and keeps the task waiting; a
                // negative one becomes a huge size_t and fails the same comparison.
                awaited.RemoveIf([&](ActivateByCompletedTask element) {
                    const auto at = static_cast<size_t>(element.TaskIndex);
                    return at < siblings.size() && world.IsOn<CompletedState>(siblings[at].Value);
                });
                if (awaited.empty()) TaskExtension::Activate(Commands<BeginInitialization>(), task);
            });
    }
};

struct ActiveSiblingTaskSystem final : System {
    static constexpr auto Order = In<TaskChangeStateSystemGroup>;

    void OnUpdate() override {
        ForEach<With<CompletedState, OnStateChanged>>(
            [&](const TaskIndex& index, const ActiveSiblingTaskOnComplete& action, const ContainerOwner& container) {
                const auto& siblings = world.Get<SubTaskEntity>(container.Value);
                // With three siblings, task 1 activates task 2, while task 2 yields 3, which is
                // out of range, so nothing happens. The chosen sibling is activated whatever its
                // own requirement is.
                const auto next = static_cast<size_t>(action.IsActiveNextTask ? index.Value + 1 : action.TaskOrder);
                if (next < siblings.size())
                    TaskExtension::Activate(Commands<BeginInitialization>(), siblings[next].Value);
            });
    }
};

// ---- Actions

struct OnTaskActivatedSystem final : System {
    static constexpr auto Order = In<TaskPresentationSystemGroup>;

    void OnUpdate() override {
        ForEach<With<ActivatedState, TaskIndex>, Changed<ActivatedState>>(
            [&](const Buffer<OnTaskActivatedAction>& actions) {
                // The copies are recorded as commands, so no entities are created while the query
                // is running.
                for (OnTaskActivatedAction action : actions)
                    Commands<EndSimulation>().Instantiate(action.ActionEntityPrefab);
            });
    }
};

struct OnTaskCompletedSystem final : System {
    static constexpr auto Order = In<TaskPresentationSystemGroup>;

    void OnUpdate() override {
        // OnStateChanged lasts one frame, so each completion instantiates the templates once.
        ForEach<With<CompletedState, TaskIndex, OnStateChanged>>([&](const Buffer<OnTaskCompletedAction>& actions) {
            for (OnTaskCompletedAction action : actions)
                Commands<EndSimulation>().Instantiate(action.ActionEntityPrefab);
        });
    }
};

struct SetActiveEntitySystem final : System {
    static constexpr auto Order = In<TaskPresentationSystemGroup>;

    void OnUpdate() override {
        ForEach<IncludeDisabled, With<CompletedState, OnStateChanged>>([&](const SetActiveOnTaskCompleted& action) {
            auto& commands = Commands<EndSimulation>();
            commands.SetEnabled(action.TargetEntity, action.Value);
            // Without this return, an empty tag would match the entities whose TagComponent is
            // empty.
            if (action.TargetTag.Empty()) return;
            // Targets that are to be enabled are disabled now, so the search has to include them.
            ForEach<IncludeDisabled>([&](Entity target, const TagComponent& tag) {
                if (tag.Value == action.TargetTag) commands.SetEnabled(target, action.Value);
            });
        });
    }
};

// ---- Containers

// Evaluates a container after a sub task has been completed: in order, up to the first incomplete one.
// Completion rises one level per frame.
struct TrackingTaskContainerSystem final : System {
    static constexpr auto Order = In<TaskChangeStateSystemGroup>.Last();

    // The first pass marks the containers of tasks that have just been completed, the second
    // evaluates the marked ones. Several completions in one frame thus cost one evaluation. A
    // container with a pending request keeps its mark and is evaluated in a later frame.
    void OnUpdate() override {
        ForEach<With<CompletedState, OnStateChanged>>(
            [&](const ContainerOwner& container) { world.Switch<OnSubTaskElementCompleted>(container.Value, true); });
        ForEach<With<TaskContainerSetting, OnSubTaskElementCompleted>, Off<RequestChangeState>,
                Without<CompletedState>>([&](Entity container, Switch<OnSubTaskElementCompleted> marked) {
            marked.Off();
            Evaluate(container);
        });
    }

private:
    // Example: of four sub tasks, the first and third are required and completed, the second is
    // optional and open, the fourth is required and open. Progress becomes 0.5 and the container
    // stays open. Once the fourth is completed, progress is 0.75 and the container completes if it
    // needs no optional ones.
    void Evaluate(Entity container) {
        const auto& subTasks = world.Get<SubTaskEntity>(container);
        float& progress = world.Edit<TaskProgress>(container).Value;
        // Counted afresh each time, so that a sub task isn't added twice by repeated evaluations.
        progress = 0;
        int optional = 0;
        for (SubTaskEntity task : subTasks) {
            const bool isOptional = world.Has<OptionalTag>(task.Value);
            // An optional sub task that has failed doesn't fail the container; it is passed over
            // like an open one.
            if (!isOptional && world.IsOn<FailedState>(task.Value))
                return EntitiesStateMachineHelper::TransitionToState<FailedState>(world, container);
            if (world.IsOn<CompletedState>(task.Value)) {
                progress += 1.0f / static_cast<float>(subTasks.size());
                optional += isOptional;
            } else if (!isOptional) {
                return;
            }
        }
        // Reached only when no required sub task is open. If 2 optional ones are needed and 1 is
        // completed, the container waits, and the next completion among its sub tasks evaluates it
        // again.
        if (optional >= world.Get<TaskContainerSetting>(container).RequireOptionalAmount)
            EntitiesStateMachineHelper::TransitionToState<CompletedState>(world, container);
    }
};

} // namespace

void RegisterActionWords();

void InstallTasks(Container& project) {
    project.Resolve<SystemList>()
        .Add<TaskInitializeSystemGroup, TaskSimulationSystemGroup, TaskPresentationSystemGroup,
             TaskChangeStateSystemGroup>()
        .Add<InitializeTaskSystem, TransitToInActiveTaskSystem>()
        .Add<AutoActivateTaskOnStartSystem, AutoActivateSubTaskOnStartSystem, ActivateTaskByCompletedTaskSystem,
             ActiveSiblingTaskSystem>()
        .Add<OnTaskActivatedSystem, OnTaskCompletedSystem, SetActiveEntitySystem, TrackingTaskContainerSystem>();
    RegisterQuestLinks(project.Resolve<SystemList>());

    // These names are the `$type` values in the scripts, so changing one breaks the scripts that
    // use it.
    Implementations<ITaskInfoConverter>()
        .Add<TaskBaseInfoAuthoring>("TaskBaseInfoAuthoring")
        .Add<TaskStateInfoAuthoring>("TaskStateInfoAuthoring")
        .Add<TaskOverrideInfoAuthoring>("TaskOverrideInfoAuthoring")
        .Add<TaskContainerAuthoring>("TaskContainerAuthoring");
    RegisterActionWords();
    // The role decides where the word may stand: this one is registered as a requirement, the next
    // as an action on completion.
    AddTaskWord<ActiveRequirement::AutoActiveOnStartTag, ITaskRequirementComponentConverter>("AutoActiveOnStartTag");
    AddTaskWord<ActiveSiblingTaskOnComplete, ITaskCompleteActionComponentConverter>("ActiveSiblingTaskOnComplete");
}

} // namespace Foundation
