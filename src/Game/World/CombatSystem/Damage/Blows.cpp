// Damage calculation of a hit:
//
//   1. The sum of its modifiers is the raw damage, multiplied by the game mode's bonus for this ability.
//   2. Stats of the attacker: critical hit, double damage.
//   3. Stats of the target: evasion, armour. Then the multiplier of the weapon type against this type of enemy.
//   4. The shield absorbs damage before health is reduced.
//
// The results are changes of shield and health, which are applied with all others of the frame.

#include "Foundation/EntityCore/GlobalRandom.h"
#include "Game/World/CombatSystem/Damage/Systems.h"

namespace Game {

// Works on the aggregate before BackPackDealDamageSystem turns it into changes of shield and
// health. Only hits whose ability id is listed on the bonus entity get the factor.
struct AbilityDamageBonusSystem final : System {
    static constexpr auto Order =
        In<AbilityLogicEffectGroup>.After<AggregateStatModifierSystem>().Before<DealDamageSystem, BackPackDealDamageSystem>();

    void OnCreate() override { Require<AbilityDamageBonusData>(); }
    void OnUpdate() override {
        const Entity bonus = world.Single<Present<AbilityDamageBonusData, AbilityIdElement>>();
        const float factor = world.Get<AbilityDamageBonusData>(bonus).Multiplier;
        // Written as a negation so that NaN is rejected too. A factor of 1 or less changes
        // nothing, so this bonus can raise damage but not lower it.
        if (!(factor > 1)) return;
        const auto& favoured = world.Get<AbilityIdElement>(bonus);
        ForEach<With<DealDamageTag>, Changed<ModifierAggregatorData>>([&](const ActivatedStateEntityOwner& state,
                                                                          Buffer<ModifierAggregatorData>& aggregates) {
            // The way from the hit to the id is state, ability, AbilityId. If a link is missing,
            // the hit keeps its damage.
            const AbilityOwner* ability = world.Find<AbilityOwner>(state.Value);
            const AbilityId* id = ability ? world.Find<AbilityId>(ability->Value) : nullptr;
            if (!id || std::ranges::find(favoured, id->Value, &AbilityIdElement::Value) == favoured.end()) return;
            auto damage = std::ranges::find(aggregates, StatName::CalculateDamage, &ModifierAggregatorData::TargetStat);
            // Scales Multiply and not Add, so it combines with the other multipliers: Add 10,
            // Multiply 1.5 and factor 2 give 10 * 3 = 30 if Divide is 1.
            if (damage != aggregates.end()) damage->Multiply *= factor;
        });
    }
};

// Replaces the CalculateDamage entry by negative Shield and Health entries in the same buffer. It
// must therefore run before ApplyInstantStatModifierSystem. What happened to the hit is left in
// DealDamageTag and BackPackDealDamageTag for later systems.
struct BackPackDealDamageSystem final : System {
    static constexpr auto Order =
        In<AbilityLogicEffectGroup>.After<AggregateStatModifierSystem>().Before<ApplyInstantStatModifierSystem>();

    void OnUpdate() override {
        ForEach<Changed<ModifierAggregatorData>>(
            [&](Entity blow, Buffer<ModifierAggregatorData>& aggregates, const CasterComponent& caster,
                const AffectedTargetComponent& affected, DealDamageTag& outcome, BackPackDealDamageTag& details) {
                const Entity target = TargetOwnerProxy::Resolve(world, affected.Value);
                for (size_t i = 0; i < aggregates.size(); ++i) {
                    if (aggregates[i].TargetStat != StatName::CalculateDamage) continue;
                    // Both tags are reset first, so that nothing from an earlier calculation on
                    // this entity remains when the hit misses or has no counter.
                    outcome = {};
                    details = {};
                    const bool isReflected = world.Has<ReflectDamageTag>(blow);
                    // Add 20, Multiply 1.5 and Divide 2 give 15.
                    float damage = aggregates[i].Add * aggregates[i].Multiply / aggregates[i].Divide;
                    // Reflected damage skips everything random, and also armour and the weapon
                    // multiplier. Only shield and health still limit it.
                    if (!isReflected) damage = Strike(damage, caster.Value, outcome);
                    const StatHashMap* stats = world.Find<StatHashMap>(target);
                    if (!stats) continue; // a target without stats can't be damaged
                    if (!isReflected) {
                        // With Evasion 0.4 and MaxEvasion 0.25, a number drawn below 0.25 is a
                        // miss. A miss leaves OutputDamage as reset above and adds no entries.
                        outcome.IsMiss = GlobalRandom::NextFloat() < Capped(stats->Current(StatName::Evasion),
                                                                            stats->Current(StatName::MaxEvasion));
                        if (!outcome.IsMiss) {
                            damage *= 1 - Capped(stats->Current(StatName::Armor), stats->Current(StatName::MaxArmor));
                            damage *= Counter(caster.Value, target, details);
                        }
                    }
                    if (!outcome.IsMiss) {
                        // Recorded before shield and health limit it. Damage 30 against Shield 10
                        // and Health 15 gives OutputDamage 30, but entries of -10 and -15.
                        outcome.OutputDamage = damage;
                        damage -= Take(aggregates, StatName::Shield, damage, *stats);
                        Take(aggregates, StatName::Health, damage, *stats);
                    }
                    // The finished entry is overwritten by the last one, which is then dropped, so
                    // the order of entries isn't kept. Take may have grown the buffer, which is
                    // why the entry is addressed by index and not by a reference held from before.
                    aggregates[i] = aggregates.back();
                    aggregates.pop_back();
                    return;
                }
            });
    }

private:
    static float Positive(float value) { return value > 0 ? value : 0; } // also turns NaN into 0
    // A NaN cap means no limit. A NaN value fails the comparison and gives the cap.
    static float Capped(float value, float cap) { return value < cap || std::isnan(cap) ? value : cap; }

    // No random number is drawn for a missing stat.
    float Strike(float damage, Entity caster, DealDamageTag& outcome) const {
        const StatHashMap* stats = world.Find<StatHashMap>(caster);
        auto succeeds = [&](Name chance) {
            const StatDataElement* stat = stats ? stats->Find(chance) : nullptr;
            return stat && GlobalRandom::NextFloat() < stat->CurrentValue();
        };
        // Without stats of the caster both rolls fail and the damage is returned unchanged.
        outcome.IsCritical = succeeds(StatName::CriticalStrikeChance);
        // stats can't be null here, because the roll succeeds only with a stat found in it. Damage
        // 10 with CriticalStrikeDamage 0.5 becomes 15, and 30 if it is doubled as well.
        if (outcome.IsCritical) damage += damage * stats->Current(StatName::CriticalStrikeDamage);
        return succeeds(StatName::DoubleDamageChance) ? damage * 2 : damage;
    }

    // Multiplier of the weapon type against this enemy.
    float Counter(Entity weapon, Entity target, BackPackDealDamageTag& details) const {
        const auto* counters = world.Find<WeaponCounterInfo>(weapon);
        const EnemyTag* enemy = world.Find<EnemyTag>(target);
        if (!counters || !enemy) return 1;
        auto counter = std::ranges::find(*counters, enemy->Type, &WeaponCounterInfo::EnemyType);
        if (counter == counters->end()) return 1;
        // WeaponInfo is needed only to describe the result. The multiplier is returned with or
        // without it.
        if (const WeaponInfo* info = world.Find<WeaponInfo>(weapon)) {
            details.CounterType = info->CounterType;
            details.HasCounterType = true;
            details.CounterHitResult = counter->Multiplier > 1   ? CounterHitResult::Strong
                                       : counter->Multiplier < 1 ? CounterHitResult::Weak
                                                                 : CounterHitResult::Neutral;
        }
        return counter->Multiplier;
    }

    // Limited to the current value. Returns the subtracted amount.
    static float Take(Buffer<ModifierAggregatorData>& aggregates, Name stat, float damage, const StatHashMap& stats) {
        // Shield 10 and damage 30 take 10, so the caller has 20 left for health. A negative or NaN
        // input takes 0.
        const float taken = std::min(Positive(stats.Current(stat)), Positive(damage));
        if (taken > 0) aggregates.push_back({stat, -taken});
        return taken;
    }
};

namespace {
// Adds the two tags that the query of BackPackDealDamageSystem requires. Without them the
// modifier's damage wouldn't be calculated there.
struct BackPackDamageStatModifierEntityAuthoring : StatModifierEntityAuthoring {
    void Convert(CommandBuffer& commands, Entity entity) const override {
        StatModifierEntityAuthoring::Convert(commands, entity);
        commands.Add(entity, DealDamageTag{}, BackPackDealDamageTag{});
    }
    REFLECT_DERIVED(BackPackDamageStatModifierEntityAuthoring, StatModifierEntityAuthoring)
};
} // namespace

void RegisterBlows(SystemList& systems) {
    systems.Add<AbilityDamageBonusSystem, BackPackDealDamageSystem>();
    CombatWords()
        .Add<BackPackDamageStatModifierEntityAuthoring>("BackPackDamageStatModifierEntityAuthoring")
        .Add<MarkWord<ReflectDamageTag>>("ReflectDamageTag+_");
}

} // namespace Game
