// Uses of the final damage: last hit on the target, statistics of the training dummy, life steal of enemies.

#include "Foundation/EntityCore/ViewLink.h"
#include "Game/World/CombatSystem/Damage/Systems.h"
#include "Game/World/View/EnemyVisual.h"

namespace Game {

// Runs after MonsterBarrierDamageSystem so that it sees the damage which that system leaves, and
// stores it as a stat of the target.
struct WriteLastDamageTakenSystem final : System {
    static constexpr auto Order =
        In<AbilityLogicEffectGroup>.After<MonsterBarrierDamageSystem>().Before<ApplyInstantStatModifierSystem>();

    void OnUpdate() override {
        ForEach<With<BackPackDealDamageTag>, Changed<DealDamageTag>>(
            [&](const AffectedTargetComponent& affected, const DealDamageTag& blow) {
                const Entity target = TargetOwnerProxy::Resolve(world, affected.Value);
                const StatHashMap* stats = world.Find<StatHashMap>(target);
                // Having the stat is what opts a target in. Others are left untouched.
                if (!stats || !stats->Find(StatName::LastDamageTaken)) return;
                // A miss or NaN is stored as 0, which replaces the number of the previous hit.
                const float damage = blow.OutputDamage > 0 ? blow.OutputDamage : 0;
                world.Edit<StatHashMap>(target).SetStatValue(StatName::LastDamageTaken, damage);
            });
    }
};

namespace {

// Marks an effect that clears the board of its target. It is attached through the word registered
// below.
struct ResetDamageStatistic {};

// Sums up hits on the board of the target. OutputDamage still includes what a shield absorbs and
// what exceeds the remaining health, so the board shows the strength of the hits and not the
// health lost.
struct UpdateDamageStatisticSystem final : System {
    static constexpr auto Order =
        In<AbilityLogicEffectGroup>.After<BackPackDealDamageSystem, MonsterBarrierDamageSystem>();

    // Only targets with a board matter here, so there is nothing to do while no such view is
    // linked.
    void OnCreate() override { Require<ViewLink<ShowDamageStatistic>>(); }
    void OnUpdate() override {
        ForEach<Without<EndTimeComponent>>([&](const AffectedTargetComponent& target, const DealDamageTag& blow) {
            if (!(blow.OutputDamage > 0)) return;
            if (auto* board = FindView<ShowDamageStatistic>(world, target.Value)) board->AddDamage(blow.OutputDamage);
        });
    }
};

struct ResetDamageStatisticSystem final : System {
    void OnUpdate() override {
        ForEach<With<ResetDamageStatistic>>([&](const AffectedTargetComponent& target) {
            if (auto* board = FindView<ShowDamageStatistic>(world, target.Value)) board->ResetStatistic();
        });
    }
};

// LifeSteal is a share of OutputDamage: 0.2 of a hit of 50 heals 10. Reflected damage and lasting
// effects don't heal.
struct EnemyLifeStealSystem final : System {
    // Runs before stats change: the hit's entity, and its healing, is gone in the next frame.
    static constexpr auto Order =
        In<AbilityLogicEffectGroup>.After<DealDamageSystem, BackPackDealDamageSystem, MonsterBarrierDamageSystem>().Before<ApplyInstantStatModifierSystem>();

    void OnUpdate() override {
        ForEach<Without<ReflectDamageTag, DurationEffect, InfiniteEffect>>(
            [&](Entity blow, const CasterComponent& caster, const DealDamageTag& outcome) {
                const StatHashMap* stats = world.Find<StatHashMap>(caster.Value);
                // The comparison is negated so that NaN is rejected as well. Casters that aren't
                // enemies are ignored here.
                if (!(outcome.OutputDamage > 0) || !stats || !world.Has<EnemyTag>(caster.Value)) return;
                HealByBlow(world, blow, caster.Value, stats->Current(StatName::LifeSteal) * outcome.OutputDamage);
            });
    }
};

} // namespace

void RegisterDamageRecords(SystemList& systems) {
    systems.Add<EnemyLifeStealSystem, ResetDamageStatisticSystem, UpdateDamageStatisticSystem,
                WriteLastDamageTakenSystem>();
    CombatWords().Add<MarkWord<ResetDamageStatistic>>("ResetDamageStatistic");
}

} // namespace Game
