// Creation, repetition and end of tutorials.

#include "Foundation/TutorialSystem/TutorialSystem.h"

#include "Engine/Base/Log.h"
#include "Engine/Entities/Transform.h"
#include "Foundation/EntityCore/DeferredDestroy.h"
#include "Foundation/TaskModule/QuestLinks.h"
#include "Foundation/TutorialSystem/StepHolds.h"
#include "Foundation/TutorialSystem/Steps.h"
#include "Foundation/TutorialSystem/TutorialManager.h"

namespace Foundation {

SAVED_RECORD(TutorialLocalData)

Entity TutorialRuntimeEntityFactory::CreateTutorialQuestEntity(World& world, const TutorialRecord& record,
                                                               int taskOrder, Name questSource,
                                                               Entity taskContainerOwner,
                                                               const TaskExtension::InitTask& initQuestEntity) {
    // The caller's initQuestEntity runs last, when the quest data and tags are already on the
    // entity.
    auto initContainer = [&](Entity tutorial) {
        QuestHelper::InitQuestData(world, tutorial, questSource, record.ID);
        world.Add(tutorial, TutorialQuestTag{}, EntityName{record.Name});
        if (initQuestEntity) initQuestEntity(tutorial);
    };
    // The index selects the entry in record.Tasks, so the first step is named Task_0 and gets its
    // components from Tasks[0].
    auto initStep = [&](int index, Entity step) {
        world.Add(step, EntityName{Format("Task_{0}", index)}, TutorialSubTaskTag{});
        record.Tasks[static_cast<size_t>(index)].Convert(world, step);
    };
    return TaskExtension::CreateTaskContainerEntity(world, taskOrder, static_cast<int>(record.Tasks.size()),
                                                    initContainer, initStep, 0, taskContainerOwner);
}

Entity TutorialRuntimeEntityFactory::CreateTriggeredTutorialQuestEntity(World& world,
                                                                        const TriggeredTutorialRecord& record,
                                                                        int entryIndex, Name questSource,
                                                                        Entity tutorialRoot) {
    // Without a requirement nothing is created, and the caller gets a null entity.
    if (!record.IsValid()) return {};
    auto init = [&](Entity tutorial) {
        world.Add(tutorial, TriggeredTutorialQuestTag{entryIndex, record.ID, record.IsRepeatable},
                  EntityName{Format("TriggeredTutorial_{0}_{1}", entryIndex, record.Name)});
        record.TaskRequirement->Convert(world, tutorial);
    };
    // The owner stays empty here, which keeps the tutorial out of the root's sub tasks; the link
    // to the root is made by hand below. Main tutorials pass the root as owner instead.
    const Entity tutorial = CreateTutorialQuestEntity(world, record, record.ID, questSource, {}, init);
    if (world.Exists(tutorialRoot)) { // destroyed with the root, but not one of its sub tasks
        // A new list starts with the root itself, then the tutorial is appended.
        if (!world.Has<LinkedEntity>(tutorialRoot)) world.Ensure<LinkedEntity>(tutorialRoot).push_back({tutorialRoot});
        world.Edit<LinkedEntity>(tutorialRoot).push_back({tutorial});
        // RepeatTriggeredTutorialSystem reads this Parent to find the root again when the tutorial
        // has completed.
        world.Add(tutorial, WorldTransform{}, LocalTransform{}, Parent{tutorialRoot});
    }
    return tutorial;
}

namespace {

namespace Factory = TutorialRuntimeEntityFactory;
// The source is stored next to the record ID, so a main and a triggered tutorial that both have ID
// 3 can still be told apart.
constexpr auto TutorialSource = "Tutorial", TriggeredTutorialSource = "TriggeredTutorial";

// Creates the pending tutorials when the world has been shown, and saves which main tutorials are completed.
struct InitializeTutorialSystem final : System {
    static constexpr auto Order = In<TaskInitializeSystemGroup>;
    InitializeTutorialSystem(TutorialManager& progress, Lazy<TutorialBlueprint> tutorials)
        : progress(progress), tutorials(std::move(tutorials)) {}

    // If tutorials are off at this moment, the flag starts as true and Build never runs for this
    // system, even if the preference changes later.
    void OnCreate() override { isBuilt = !TutorialBlueprint::EnableFTUE(); }
    void OnUpdate() override {
        if (!isBuilt && TutorialBlueprint::IsGameInited) {
            // Set before Build, so that there is one attempt only, even when nothing is pending.
            isBuilt = true;
            Build();
        }
        // Triggered tutorials carry TutorialQuestTag too, because both kinds come from the same
        // factory function. They are excluded here since their IDs belong in the other list.
        ForEach<With<TutorialQuestTag, CompletedState, OnStateChanged>, Without<TriggeredTutorialQuestTag>>(
            [&](const QuestInfo& tutorial) { progress.MarkTutorialAsCompleted(tutorial.Id); });
    }

private:
    void Build() {
        // The predicate refers to the list instead of copying it, so it must not outlive the
        // progress data.
        auto isIn = [](const std::vector<int>& ids) {
            return [&](const TutorialRecord& record) { return std::ranges::find(ids, record.ID) != ids.end(); };
        };
        const auto isDone = isIn(progress.GetCompletedTutorialQuestIds());
        const auto isOver = isIn(progress.GetCompletedTriggeredTutorialQuestIds());

        std::vector<const TutorialRecord*> pending;
        for (const TutorialRecord& record : tutorials->TutorialRecords)
            if (!isDone(record)) pending.push_back(&record);
        // Positions in the table are kept rather than pointers, because the tag stores the
        // position and a repetition looks the record up by it.
        std::vector<int> triggered;
        for (size_t i = 0; i < tutorials->TriggeredTutorialRecords.size(); ++i) {
            const TriggeredTutorialRecord& record = tutorials->TriggeredTutorialRecords[i];
            // A repeatable tutorial is created whatever the saved list says; a one-time tutorial
            // is left out once its ID is there.
            if (record.IsValid() && (record.IsRepeatable || !isOver(record))) triggered.push_back(static_cast<int>(i));
        }
        if (pending.empty() && triggered.empty()) return;

        const Entity root = TaskExtension::CreateTaskContainerEntity(world, 0);
        world.Add(root, ActiveRequirement::AutoActiveOnStartTag{}, EntityName{"TutorialRoot"}, WorldTransform{},
                  LocalTransform{});
        // The order is the position among the pending tutorials, not the ID, so completed ones
        // leave no gap in the chain. With IDs 1, 2, 3 and 1 completed, 2 gets order 0 and starts
        // by itself, and its completion activates order 1, which is 3. The last one has no
        // successor.
        for (size_t i = 0; i < pending.size(); ++i) {
            const int order = static_cast<int>(i);
            const Entity tutorial = Factory::CreateTutorialQuestEntity(world, *pending[i], order, TutorialSource, root);
            if (i == 0) world.Add(tutorial, ActiveRequirement::AutoActiveOnStartTag{});
            if (i + 1 < pending.size()) world.Add(tutorial, ActiveSiblingTaskOnComplete{false, order + 1});
        }
        for (int index : triggered)
            Factory::CreateTriggeredTutorialQuestEntity(world,
                                                        tutorials->TriggeredTutorialRecords[static_cast<size_t>(index)],
                                                        index, TriggeredTutorialSource, root);
    }

    TutorialManager& progress;
    Lazy<TutorialBlueprint> tutorials;
    bool isBuilt = false;
};

// Destroys completed triggered tutorials. Repeatable ones are created again, and wait for their requirement.
struct RepeatTriggeredTutorialSystem final : System {
    static constexpr auto Order = In<TaskChangeStateSystemGroup>.Last();
    RepeatTriggeredTutorialSystem(TutorialManager& progress, Lazy<TutorialBlueprint> tutorials)
        : progress(progress), tutorials(std::move(tutorials)) {}

    void OnUpdate() override {
        // Tutorials are collected first and handled after the query, because the handling destroys
        // and creates entities. The tag is copied along, so it doesn't depend on the entity any
        // more.
        completed.clear();
        ForEach<With<CompletedState, OnStateChanged>>([&](Entity tutorial, const TriggeredTutorialQuestTag& tag) {
            completed.push_back({tutorial, tag});
        });
        for (const auto& [tutorial, tag] : completed) {
            const Parent* parent = world.Find<Parent>(tutorial);
            // Without a parent the root is null, and the factory then skips the linking.
            const Entity root = parent ? parent->Value : Entity();
            if (auto* group = world.TryEdit<LinkedEntity>(root))
                group->RemoveIf([&](LinkedEntity member) { return member.Value == tutorial; });
            RequestDeferredDestroy(world, tutorial); // including its steps
            if (!tag.IsRepeatable) {
                // Saved so that Build leaves this tutorial out next time. Repeatable ones are
                // never recorded.
                progress.MarkTriggeredTutorialAsCompleted(tag.TutorialRecordId);
            } else if (TutorialBlueprint::EnableFTUE()) {
                const auto index = static_cast<size_t>(tag.EntryIndex);
                if (index < tutorials->TriggeredTutorialRecords.size())
                    Factory::CreateTriggeredTutorialQuestEntity(world, tutorials->TriggeredTutorialRecords[index],
                                                                tag.EntryIndex, TriggeredTutorialSource, root);
            }
        }
    }

private:
    TutorialManager& progress;
    Lazy<TutorialBlueprint> tutorials;
    std::vector<std::pair<Entity, TriggeredTutorialQuestTag>> completed;
};

// Disables the sub tasks of a step that has ended.
struct EndStepsInsideSystem final : System {
    static constexpr auto Order = In<TaskChangeStateSystemGroup>;

    void OnUpdate() override {
        // Disabling goes through a command buffer, so the sub tasks aren't changed while the query
        // is still running.
        ForEach<With<TutorialSubTaskTag, CompletedState, OnStateChanged>>([&](const Buffer<SubTaskEntity>& inside) {
            for (SubTaskEntity task : inside) Commands<BeginInitialization>().SetEnabled(task.Value, false);
        });
    }
};

// Adds StepShows to steps in their second frame.
struct ShowStepsSystem final : System {
    static constexpr auto Order = In<TaskChangeStateSystemGroup>.Last();

    void OnUpdate() override {
        // Old tags go before new ones are added, so a tag lasts from one update of this system to
        // the next. In the opposite order it would be removed at once, and no ShowingSystem would
        // ever see it.
        ForEach<With<StepShows>>([&](Entity step) { world.Remove<StepShows>(step); });
        // A step that already has a request to change its state gets no tag, so it shows nothing.
        ForEach<With<TaskIndex, ActivatedState, OnStateChanged>, Off<RequestChangeState>>(
            [&](Entity step) { world.Add(step, StepShows{}); });
    }
};

// Releases the holds of a step in the frame in which it ends.
struct GiveBackHoldsSystem final : System {
    static constexpr auto Order = In<TaskSimulationSystemGroup>.First();

    void OnUpdate() override {
        // Disabled steps must be included, because EndStepsInsideSystem disables sub tasks that
        // may still hold something. The state is checked in every update instead of waiting for a
        // change, so completion and disabling are both noticed.
        ForEach<IncludeDisabled, Present<StepHolds>>([&](Entity step) {
            // Removing the component destroys its Subscriptions, and that releases the locks and
            // dialogues.
            if (!IsRunning(world, step)) world.Remove<StepHolds>(step);
        });
    }
};

} // namespace

void InstallTutorialSystem(Container& project) {
    project.Signals().Declare<TutorialStepCompletedSignal>();
    project.Bind<TutorialManager>().NonLazy();
    // The systems take the blueprint as Lazy, so InitializeTutorialSystem doesn't need the
    // tutorial records until Build runs.
    project.Bind<TutorialBlueprint>();
    auto& systems = project.Resolve<SystemList>();
    systems.Add<EndStepsInsideSystem, GiveBackHoldsSystem, InitializeTutorialSystem, RepeatTriggeredTutorialSystem,
                ShowStepsSystem>();
    RegisterDialogues(systems);
    RegisterInputSteps(systems);
    RegisterObjectStates(systems);
    RegisterWaitSteps(systems);
}

} // namespace Foundation
