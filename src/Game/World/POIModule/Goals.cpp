// Goals of POI steps: kills, cleared spawners, pressed plates. A kill counts for the POI whose tag the dead enemy's
// owner has (`ContextRefId`).

#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Foundation/TaskModule/StepSystem.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/World/POIModule/POIModule.h"
#include "Game/World/POIModule/PoiViews.h"

namespace Game {

// With 2 wolves and 3 boars stored for a tag, asking for wolves gives 2 and an empty enemy gives
// 5. An unknown tag or enemy gives 0.
int KillEnemyCountStore::CountOf(Name context, Name enemy) const {
    int count = 0;
    for (const Entry& entry : KillCountDictionary)
        if (entry.Of.Context == context && (enemy.Empty() || entry.Of.Enemy == enemy)) count += entry.Count;
    return count;
}

// Keeps one entry for each pair of tag and enemy, and raises its count when the pair is already
// known.
void KillEnemyCountStore::Add(Name context, Name enemy, int count) {
    auto known = std::ranges::find(KillCountDictionary, Key{context, enemy}, &Entry::Of);
    if (known == KillCountDictionary.end()) {
        KillCountDictionary.push_back({{context, enemy}, count});
    } else {
        known->Count += count;
    }
}

// Drops the counts of all enemies under the tag, so any other step that counts by the same tag
// starts again from 0.
void KillEnemyCountStore::Forget(Name context) {
    std::erase_if(KillCountDictionary, [&](const Entry& entry) { return entry.Of.Context == context; });
}

namespace {

// The kill goal as scripts define it. A row of "MapEventPoi" may override the required kills.
struct KillRequireEnemyTag final : ITaskGoalComponentConverter {
    // Shape of the override's text: an object whose one field is the list of required kills.
    struct KillEnemyData {
        std::vector<KillEnemyRequirementBuffer> KillEnemyRequirements;
        REFLECT(KillEnemyData, KillEnemyRequirements)
    };
    std::vector<KillEnemyRequirementBuffer> KillEnemyRequirements;
    bool CheckTotal = false;
    Name SpecificContextTagIfNotCheckTotal;
    REFLECT(KillRequireEnemyTag, KillEnemyRequirements, CheckTotal, SpecificContextTagIfNotCheckTotal)

    void Convert(World& world, Entity task) const override { Put(world, task, KillEnemyRequirements); }
    // The override replaces the script's whole list of kills and is not merged with it. CheckTotal
    // and the tag come from the script in either case.
    void Convert(World& world, Entity task, const TaskOverrides& overrides) const override {
        auto own = overrides.find("KillEnemyCount");
        if (own == overrides.end()) return Convert(world, task);
        Put(world, task, DeserializeData<KillEnemyData>(own->second).KillEnemyRequirements);
    }

private:
    void Put(World& world, Entity task, const std::vector<KillEnemyRequirementBuffer>& rows) const {
        world.Add(task, KillEnemyDataConfig{CheckTotal, SpecificContextTagIfNotCheckTotal});
        // Assigning discards rows that the task already had, so converting again doesn't add up
        // requirements.
        world.Ensure<KillEnemyRequirementBuffer>(task).assign(rows.begin(), rows.end());
    }
};

struct TrackEnemyKillCountSystem final : System {
    static constexpr auto Order = In<WayfarSimulationGroup>;

    // The only store, created here. KillRequireEnemySystem fetches it as a singleton, so a second
    // one must not be added.
    void OnCreate() override { store = world.Create(EntityName{"KillEnemyCountStore"}, KillEnemyCountStore{}); }

    void OnUpdate() override {
        ForEach<With<DeathTag>>([&](const EnemyTag& enemy, const PoiOwnerComponent& owner) {
            // Kills of enemies whose owner has no ContextRefId are not stored.
            if (const auto* context = world.Find<ContextRefId>(owner.Owner))
                world.Edit<KillEnemyCountStore>(store).Add(context->TagValue, enemy.Id);
        });
    }

private:
    Entity store;
};

// Reports each destroyed totem to the quests, once.
class CheckDestroyTotemPoi4System final : public System {
public:
    static constexpr auto Order = In<WayfarSimulationGroup>;

    explicit CheckDestroyTotemPoi4System(SignalBus& signals) : signals(signals) {}

    void OnUpdate() override {
        ForEach<With<Poi4TotemTag, DeathTag>>([&](Entity totem) {
            // The tag is part of the query, so removing it keeps the dead totem from matching in
            // later updates, even while its DeathTag remains.
            world.Remove<Poi4TotemTag>(totem);
            signals.Fire(TrackingQuestSignal{StaticValue::RequirementQuestStaticValue::DestroyTotem, {""}, 1});
        });
    }

private:
    SignalBus& signals;
};

// Completes the step when all spawners of its POI are cleared.
struct CheckClearEnemySystem final : System {
    static constexpr auto Order = In<TaskChangeStateSystemGroup>;

    void OnUpdate() override {
        // Cheap way out: spawners are examined only in updates in which some entity has a
        // DeathTag.
        if (!world.Any<With<DeathTag>>()) return;
        ForEach<With<TaskIndex, ActivatedState, ClearEnemyTag>, Without<CompletedState>>(
            [&](Entity step, const ContainerOwner& place) {
                if (IsCleared(place.Value)) EntitiesStateMachineHelper::TransitionToState<CompletedState>(world, step);
            });
    }

private:
    // A place without a spawner list counts as cleared, one that no longer exists does not.
    // Spawners without state are skipped, but at least one must have reported itself cleared: of
    // three, one cleared and two without state give true, three without state give false, and so
    // does an empty list.
    bool IsCleared(Entity place) const {
        if (!world.Exists(place)) return false;
        const auto* spawners = world.Find<PoiSpawnerEntityRef>(place);
        if (!spawners) return true;
        bool isCleared = false;
        for (const PoiSpawnerEntityRef& spawner : *spawners) {
            const auto* state = world.Find<SpawnerStateComponent>(spawner.Spawner);
            if (!state) continue;
            if (!state->IsCleared) return false;
            isCleared = true;
        }
        return isCleared;
    }
};

// Completes a step when each of its rows is met, either from the player's lifetime totals or from
// the kills stored under the POI's tag. A step with no rows completes at once.
struct KillRequireEnemySystem final : System {
    static constexpr auto Order = In<TaskChangeStateSystemGroup>;

    explicit KillRequireEnemySystem(UserCommonManager& common) : common(common) {}

    void OnUpdate() override {
        ForEach<With<TaskIndex, ActivatedState>, Without<CompletedState>>(
            [&](Entity step, const KillEnemyDataConfig& goal, const Buffer<KillEnemyRequirementBuffer>& rows) {
                auto& store = world.EditSingle<KillEnemyCountStore>();
                const Name context = goal.SpecificContextTagIfNotCheckTotal;
                for (const KillEnemyRequirementBuffer& row : rows) {
                    const int count = goal.CheckTotal ? common.GetTotalKillEnemyWithName(row.EnemyName.ToString())
                                                      : store.CountOf(context, row.EnemyName);
                    // One unmet row ends the check for this step until the next update: if 3
                    // wolves and 2 boars are required, 3 and 1 are not enough.
                    if (count < row.KillCount) return;
                }
                // The kills are used up, so that the next POI with this tag starts from 0.
                // Lifetime totals aren't kept in this store, so there is nothing to forget for
                // them.
                if (!goal.CheckTotal) store.Forget(context);
                EntitiesStateMachineHelper::TransitionToState<CompletedState>(world, step);
            });
    }

private:
    UserCommonManager& common;
};

// Plates are matched by tag over the whole world, not through the POI entity, so lit plates of
// loaded POIs that share a tag are counted together.
struct CheckPlateActiveSystem final : StepSystem {
    static constexpr auto Order = In<TaskChangeStateSystemGroup>;
    static constexpr int Stones = 4;

    void OnUpdate() override {
        ForEach<With<TaskIndex, ActivatedState>, Without<CompletedState>>(
            [&](Entity step, const ActiveAllPlateTag& goal) {
                int lit = 0;
                ForEach([&](const PlateComponent& stone) { lit += stone.IsTrigger && stone.PoiId == goal.TargetTag; });
                if (lit < Stones) return;
                ForActive(goal.TargetTag, [&](Entity place) {
                    // The view is only told to show the end; a place without one is skipped, and
                    // the step completes all the same.
                    if (auto* stones = FindView<Poi4Controller>(world, place)) stones->OnCompletePoi();
                });
                EntitiesStateMachineHelper::TransitionToState<CompletedState>(world, step);
            });
    }
};

} // namespace

// KillRequireEnemyTag is its own converter, because it writes a config and a buffer and reads
// overrides, so it is added to the implementations directly. The two plain components go through
// AddTaskWord.
void RegisterPoiGoals(SystemList& systems) {
    Implementations<ITaskGoalComponentConverter>().Add<KillRequireEnemyTag>("KillRequireEnemyTag");
    AddTaskWord<ActiveAllPlateTag, ITaskGoalComponentConverter>("ActiveAllPlateTag");
    AddTaskWord<ClearEnemyTag, ITaskGoalComponentConverter>("ClearEnemyTag");
    systems.Add<CheckClearEnemySystem, CheckDestroyTotemPoi4System, CheckPlateActiveSystem, KillRequireEnemySystem,
                TrackEnemyKillCountSystem>();
}

} // namespace Game
