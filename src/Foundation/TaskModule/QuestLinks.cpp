/*
 * Lets a step of one task tree complete or activate tasks in other trees. InitQuestData marks the
 * root of a tree with a name and number; steps whose root has no such mark can't be linked to. In
 * each update a system gathers the waiting tasks with its kind of link, then compares them with
 * the steps that have just entered the state it watches. For a match on name, number and step
 * order it switches the waiting task's state.
 */
#include "Foundation/TaskModule/QuestLinks.h"

#include "Foundation/TaskModule/Steps.h"

namespace Foundation {

void QuestHelper::InitQuestData(World& world, Entity quest, Name questSource, int questId, bool activatedOnStart) {
    world.Add(quest, QuestInfo{questId, questSource});
    if (activatedOnStart) world.Add<ActiveRequirement::AutoActiveOnStartTag>(quest);
}

namespace {

// Base class: finds the steps that have just entered `State`, and the tasks whose `Link` names them.
template<class Link, class State> class FollowSteps : public System {
public:
    static constexpr auto Order = In<TaskInitializeSystemGroup>;

protected:
    // `Waiting` filters the tasks that still wait.
    template<class... Waiting, class F> void Follow(F&& reached) {
        // The waiting tasks are copied first, so the second loop can compare each changed step
        // with all of them, and the scan of steps is skipped when nobody waits.
        followers.clear();
        ForEach<Waiting...>([&](Entity who, const Link& link) { followers.push_back({who, link}); });
        if (followers.empty()) return;
        // Roots carry a QuestInfo and are excluded: a link refers to a step inside the tree, whose
        // container is the root.
        ForEach<With<State>, Changed<State>, Without<QuestInfo>>([&](const TaskIndex& step,
                                                                     const ContainerOwner& container) {
            const QuestInfo* quest = world.Find<QuestInfo>(container.Value);
            if (!quest) return;
            // Doesn't stop at the first match, since several tasks may wait for the same step.
            for (const auto& [who, link] : followers)
                if (link.QuestSource == quest->QuestSource && link.QuestId == quest->Id && link.TaskOrder == step.Value)
                    reached(who);
        });
    }

private:
    std::vector<std::pair<Entity, Link>> followers;
};

// These systems switch the state directly, without the state machine:
// the previous state stays enabled, and completion actions don't run.
struct WaitOnTaskQuestActivatedSystem final : FollowSteps<TriggerOnTaskQuestActivated, ActivatedState> {
    void OnUpdate() override {
        // Disabled tasks are included, so this goal can be met before the task itself is enabled.
        // The Completed version below leaves them out.
        Follow<IncludeDisabled, Without<CompletedState>>([&](Entity who) { world.Switch<CompletedState>(who, true); });
    }
};
struct WaitOnTaskQuestCompletedSystem final : FollowSteps<TriggerOnTaskQuestCompleted, CompletedState> {
    void OnUpdate() override {
        Follow<Without<CompletedState>>([&](Entity who) { world.Switch<CompletedState>(who, true); });
    }
};
struct ActiveTaskByTaskQuestActivatedSystem final : FollowSteps<ActiveTaskByTaskQuestActivated, ActivatedState> {
    void OnUpdate() override {
        Follow<IncludeDisabled, Off<ActivatedState>>([&](Entity who) {
            // Enabling and activation go into the same buffer, so they take effect together, at
            // its playback, and not inside the loop.
            CommandBuffer& commands = Commands<BeginInitialization>();
            commands.SetEnabled(who, true);
            commands.Switch<ActivatedState>(who, true);
        });
    }
};

} // namespace

// The word's role decides where a script may use the link: the first is a requirement for starting
// a task, the other two are goals that complete it.
void RegisterQuestLinks(SystemList& systems) {
    systems.Add<WaitOnTaskQuestActivatedSystem, WaitOnTaskQuestCompletedSystem, ActiveTaskByTaskQuestActivatedSystem>();
    AddTaskWord<ActiveTaskByTaskQuestActivated, ITaskRequirementComponentConverter>("ActiveTaskByTaskQuestActivated");
    AddTaskWord<TriggerOnTaskQuestActivated, ITaskGoalComponentConverter>("TriggerOnTaskQuestActivated");
    AddTaskWord<TriggerOnTaskQuestCompleted, ITaskGoalComponentConverter>("TriggerOnTaskQuestCompleted");
}

} // namespace Foundation
