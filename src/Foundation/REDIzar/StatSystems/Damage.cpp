// Default damage rule: critical hit, evasion, armour, limited by the remaining health.
// The result is a stat aggregate, applied like all others.

#include "Foundation/EntityCore/GlobalRandom.h"
#include "Foundation/REDIzar/Groups.h"
#include "Foundation/REDIzar/StatSystems/Modifiers.h"

namespace Foundation {

// Turns an effect's pending CalculateDamage aggregate into a loss of Health before the aggregates
// are applied. The caster's stats decide the critical hit, then the target's stats decide evasion,
// armour and the limit. The result replaces the aggregate in the same buffer, where
// ApplyInstantStatModifierSystem picks it up; a miss erases it. DealDamageTag keeps the outcome.
struct DealDamageSystem final : System {
    static constexpr auto Order =
        In<AbilityLogicEffectGroup>.After<AggregateStatModifierSystem>().Before<ApplyInstantStatModifierSystem>();

    void OnUpdate() override {
        ForEach<With<DefaultDealDamageTag>, Changed<ModifierAggregatorData>>(
            [&](Buffer<ModifierAggregatorData>& aggregates, DealDamageTag& outcome, const CasterComponent& caster,
                const AffectedTargetComponent& affected) {
                auto damage = std::find_if(aggregates.begin(), aggregates.end(),
                                           [](auto& a) { return a.TargetStat == StatName::CalculateDamage; });
                if (damage == aggregates.end()) return;
                outcome = {};
                float amount = Strike(damage->Add * damage->Multiply / damage->Divide, caster.Value, outcome);
                const StatHashMap* target = world.Find<StatHashMap>(TargetOwnerProxy::Resolve(world, affected.Value));
                if (!target) return;
                const StatDataElement* evasion = target->Find(StatName::Evasion);
                outcome.IsMiss = evasion && GlobalRandom::NextFloat() < evasion->CurrentValue();
                // A zero divisor makes the amount infinite or not a number; erasing it leaves the
                // target unharmed.
                if (outcome.IsMiss || !std::isfinite(amount)) {
                    aggregates.erase(damage);
                    return;
                }
                // With an amount of 30, armour 8 and health 15, OutputDamage is 22 but the
                // aggregate is -15. Armour above the amount gives 0, not healing.
                outcome.OutputDamage = std::max(amount - target->Current(StatName::Armor), 0.0f);
                *damage = {StatName::Health, -std::min(target->Current(StatName::Health), outcome.OutputDamage)};
            });
    }

    float Strike(float damage, Entity caster, DealDamageTag& outcome) {
        const StatHashMap* stats = world.Find<StatHashMap>(caster);
        const StatDataElement* chance = stats ? stats->Find(StatName::CriticalStrikeChance) : nullptr;
        outcome.IsCritical = chance && GlobalRandom::NextFloat() < chance->CurrentValue();
        // CriticalStrikeDamage is the extra share: 30 damage at 0.5 becomes 45.
        return outcome.IsCritical ? damage + damage * stats->Current(StatName::CriticalStrikeDamage) : damage;
    }
};

void RegisterDamage(SystemList& systems) { systems.Add<DealDamageSystem>(); }

} // namespace Foundation
