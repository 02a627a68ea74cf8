// Last stand of a monster: while its guard effect exists, a lethal hit leaves it 1 health and triggers an ability.

#include "Game/World/CombatSystem/Damage/Systems.h"

namespace Game {

namespace {

struct MonsterUndyingGuard { // on an effect
    bool Triggered = false;  // the last stand has begun; it happens only once
    bool PendingTrigger = false;
    REFLECT(MonsterUndyingGuard, Triggered, PendingTrigger)
};
struct TriggerOnLethalDamage {};

struct MonsterUndyingSystem final : System {
    static constexpr auto Order =
        In<AbilityLogicEffectGroup>.After<CalculateAddedStatValueSystem>().Before<NotifyStatChangeEventSystem>();

    void OnUpdate() override {
        ForEach([&](const AffectedTargetComponent& affected, MonsterUndyingGuard& guard) {
            const Entity monster = TargetOwnerProxy::Resolve(world, affected.Value);
            const StatHashMap* stats = world.Find<StatHashMap>(monster);
            const StatDataElement* health = stats ? stats->Find(StatName::Health) : nullptr;
            if (!health) return;
            if (health->CurrentValue() <= 0) {
                world.Edit<StatHashMap>(monster).SetStatValue(StatName::Health, 1);
                guard.PendingTrigger = true;
            }
            if (!guard.Triggered && guard.PendingTrigger && Trigger(monster)) guard = {.Triggered = true};
        });
    }

    // Completes only the first trigger that waits. Returns false when there is none.
    bool Trigger(Entity monster) {
        Entity found;
        ForEach<With<TriggerOnLethalDamage, CompletedTriggerHashSet>>(
            [&](Entity trigger, const CasterComponent& caster) {
                if (!found && TargetOwnerProxy::Resolve(world, caster.Value) == monster) found = trigger;
            });
        if (found) CompleteTrigger<TriggerOnLethalDamage>(Commands<BeginPresentation>(), found);
        return bool(found);
    }
};

} // namespace

void RegisterUndying(SystemList& systems) {
    systems.Add<MonsterUndyingSystem>();
    CombatWords()
        .Add<MarkWord<MonsterUndyingGuard>>("MonsterUndyingGuard+_")
        .Add<ConditionWord<TriggerOnLethalDamage>>("TriggerOnLethalDamage+_");
}

} // namespace Game
