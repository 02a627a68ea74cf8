// Tutorial steps that begin or end with an event: an unlocked feature, a signal, a weakened boss.

#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Foundation/TutorialSystem/GoalSystem.h"
#include "Game/Play/Story/Signals.h"
#include "Game/Play/Story/TutorialSteps.h"
#include "Game/Rules/UserData/UnlockManager.h"
#include "Game/World/CommonSystems/Components.h"

namespace Game {

namespace {

struct UnlockFeatureRequirementState {
    std::string FeatureId;
    bool ActivateIfAlreadyUnlocked = false; // also if unlocked before the tutorial was loaded
    bool IsInitialized = false, WasUnlocked = false;
    REFLECT(UnlockFeatureRequirementState, FeatureId, ActivateIfAlreadyUnlocked)
};
struct AutoComplete { // the step ends at once
    REFLECT(AutoComplete)
};
struct ActiveBySignalTag { // the step ends with the FTUETriggerBySignal of this id
    Name Id;
    REFLECT(ActiveBySignalTag, Id)
};

class ActivateTaskOnFeatureUnlockedSystem final : public System {
public:
    static constexpr auto Order = In<TaskChangeStateSystemGroup>;

    explicit ActivateTaskOnFeatureUnlockedSystem(const UnlockManager& unlocks) : unlocks(unlocks) {}

    void OnUpdate() override {
        ForEach<IncludeDisabled, With<TaskIndex, InActiveState>, Off<ActivatedState>>(
            [&](Entity task, UnlockFeatureRequirementState& wanted) {
                if (wanted.FeatureId.empty()) return;
                const bool isUnlocked = unlocks.IsFeatureUnlocked(wanted.FeatureId);
                const bool isNew = wanted.IsInitialized ? !wanted.WasUnlocked : wanted.ActivateIfAlreadyUnlocked;
                wanted.IsInitialized = true;
                wanted.WasUnlocked = isUnlocked;
                if (isUnlocked && isNew) TaskExtension::Activate(Commands<BeginInitialization>(), task);
            });
    }

private:
    const UnlockManager& unlocks;
};

struct AutoCompleteTaskSystem final : GoalSystem {
    void OnUpdate() override {
        CompleteWhen<const AutoComplete>([](Entity, const AutoComplete&) { return true; });
    }
};

// An id without a waiting step is kept for the first step that will wait for it.
class FTUEActiveBySignalSystem final : public GoalSystem {
public:
    explicit FTUEActiveBySignalSystem(SignalBus& signals) : signals(signals) {}

    void OnCreate() override {
        if (!signals.IsDeclared<FTUETriggerBySignal>()) return;
        listening = signals.Subscribe<FTUETriggerBySignal>([this](const FTUETriggerBySignal& signal) {
            const Name id(signal.Id);
            if (std::ranges::find(cachedSignal, id) == cachedSignal.end()) cachedSignal.push_back(id);
        });
    }
    void OnUpdate() override {
        if (cachedSignal.empty()) return;
        // A completed step keeps its component for one more frame, and must not consume the next signal.
        CompleteWhen<const ActiveBySignalTag>([&](Entity step, const ActiveBySignalTag& awaited) {
            return !world.IsOn<RequestChangeState>(step) && std::erase(cachedSignal, awaited.Id) > 0;
        });
    }

private:
    SignalBus& signals;
    Subscription listening;
    std::vector<Name> cachedSignal;
};

class ListenBossStatsSystem final : public System {
public:
    static constexpr auto Order = In<TaskPresentationSystemGroup>;

    explicit ListenBossStatsSystem(SignalBus& signals) : signals(signals) {}

    void OnUpdate() override {
        // The opening story continues when its boss has less than half of its health.
        ForEach<With<BossTag>, Changed<EnemyTag>, Without<ListenStatComponent>>(
            [&](Entity boss, const EnemyTag& enemy) {
                if (enemy.Id == "StoryKing") world.Add(boss, ListenStatComponent{"story_king", 0.5f, true});
            });
        ForEach<With<BossTag>>([&](Entity boss, const ListenStatComponent& watched, const StatHashMap& stats) {
            const float health = stats.Current("Health");
            if (!((watched.IsPercent ? health / stats.Current("MaxHealth") : health) < watched.HealCheck)) return;
            const FTUETriggerBySignal news{watched.Id.ToString()};
            world.Remove<ListenStatComponent>(boss);
            if (signals.IsDeclared<FTUETriggerBySignal>()) signals.Fire(news);
        });
    }

private:
    SignalBus& signals;
};

} // namespace

void RegisterStepTriggers(SystemList& systems) {
    AddTaskWord<UnlockFeatureRequirementState, ITaskRequirementComponentConverter>("UnlockFeatureRequirement");
    AddTaskWord<ActiveBySignalTag, ITaskGoalComponentConverter>("ActiveBySignalTag");
    AddTaskWord<AutoComplete, ITaskGoalComponentConverter>("AutoComplete");
    systems.Add<ActivateTaskOnFeatureUnlockedSystem, AutoCompleteTaskSystem, FTUEActiveBySignalSystem,
                ListenBossStatsSystem>();
}

} // namespace Game
