// Trigger on any enemy's death. Effects use its position, kept by a marker entity.

#include "Game/World/CombatSystem/Activation/Systems.h"

namespace Game {

namespace {

struct TriggerOnKill {};
struct CountedDeathTag {}; // on a dead enemy that has been counted
struct KillMarkerTag {};

struct WaitOnTriggerOnKillSystem final : System {
    static constexpr auto Order = In<WayfarSimulationGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        // A marker lives as long as it has its EndTimeComponent. This stands before the early
        // return so that markers are removed even when no trigger is waiting any more.
        ForEach<With<KillMarkerTag>, Without<EndTimeComponent>>([&](Entity marker) { commands.Destroy(marker); });

        if (!world.Any<With<TriggerOnKill, CasterComponent>>()) return;
        fallen.clear();
        ForEach<With<EnemyTag, LocalTransform>, Without<CountedDeathTag>>([&](Entity enemy, const StatHashMap& stats) {
            const StatDataElement* health = stats.Find(StatName::Health);
            // Enemies without a health stat are never counted as dead.
            if (health && !(health->CurrentValue() > 0)) fallen.push_back(enemy);
        });
        // Handled after the search, so CountedDeathTag is not added while the query that excludes
        // it is being walked.
        for (Entity enemy : fallen) {
            constexpr float seconds = 5;
            // The marker has no parent, so the enemy's world position serves as its local one.
            // WorldTransform is filled in at once, without waiting for it to be derived.
            const LocalTransform place{ComputeWorldPosition(world, enemy)};
            const Entity marker =
                world.Create(KillMarkerTag{}, place, WorldTransform{place.Matrix()}, EndTimeComponent{seconds});
            world.Add(enemy, CountedDeathTag{});
            ForEach<With<TriggerOnKill, CasterComponent, CompletedTriggerHashSet>>([&](Entity trigger) {
                // The target is set before the trigger completes, so that whatever follows from
                // completion finds the marker.
                world.Add(trigger, AffectedTargetComponent{marker});
                CompleteTrigger<TriggerOnKill>(world, trigger);
            });
        }
    }

private:
    std::vector<Entity> fallen;
};

} // namespace

void RegisterKillTriggers(SystemList& systems) {
    systems.Add<WaitOnTriggerOnKillSystem>();
    CombatWords().Add<ConditionWord<TriggerOnKill>>("TriggerOnKill+_");
}

} // namespace Game
