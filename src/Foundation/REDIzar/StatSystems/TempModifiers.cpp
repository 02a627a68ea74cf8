// Temporary stat modifiers (buffs, debuffs): added when an effect starts, removed when it ends.
//
// A clean-up component keeps the amounts that were really added.
// It outlives the effect, so that exactly these are subtracted again.

#include "Foundation/REDIzar/Groups.h"
#include "Foundation/REDIzar/StatSystems/Modifiers.h"

namespace Foundation {

namespace {
// Carries the modifiers of lasting effects into the runtime layer of their target's stats and
// takes them out again. A new effect is first marked and linked to its target by deferred
// commands; only marked effects are then applied, once each, and what was applied is kept in a
// clean-up component. When the effect's modifier buffer is gone but that component is still there,
// the kept amounts are subtracted and the component is removed. ReplaceModifiers uses the same
// records to work out stats for another ability level.
struct MarkSetupTempEffect {};
// Set at the first attempt, even if the target has no stats, so an effect is never applied twice
// or tried again.
struct ApplyNewTempStatModifierTag {};
struct TempStatModifierCleanupComponent {
    using Kind = Cleanup;
    // The resolved owner, whose stats were changed, not the raw target of the effect.
    Entity AffectedTarget;
    Name Ability; // that has created the effect
    std::vector<ModifierAggregatorData, PoolAllocator<ModifierAggregatorData>> Added;
};

// Mirrors CalculateAddedStatValueSystem and must form the factor in the same way. Multiply 3 and
// Divide 2 multiplied the percentage by 1.5, so it is divided by 1.5 here; a factor of 0 lowers
// the count of zero factors instead.
void Subtract(const TempStatModifierCleanupComponent& kept, StatHashMap& stats) {
    for (const ModifierAggregatorData& added : kept.Added) {
        StatDataElement* stat = stats.Find(added.TargetStat);
        if (!stat) continue;
        stat->AddBonusRunTimeFlatValue(-added.Add);
        stat->RemoveBonusRunTimePercentValue(added.Multiply / added.Divide);
        if (added.Override >= 0) stat->SetOverrideValue(-1);
    }
}
} // namespace

// Links a new effect to its target, so that both are destroyed together.
struct SetupTempStatModifierSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginPresentation>();
        auto link = [&](Entity effect, const AffectedTargetComponent& affected) {
            Entity target = TargetOwnerProxy::Resolve(world, affected.Value);
            commands.Add(effect, MarkSetupTempEffect{});
            // Runs after this update has returned, hence the captures by value. Effect and target
            // may be destroyed by then, so both are checked again.
            commands.Run([=](World& world) {
                if (!world.Exists(target)) return;
                Buffer<LinkedEntity>& group = world.Ensure<LinkedEntity>(target);
                group.RemoveIf([&](LinkedEntity member) { return !world.Exists(member.Value); }); // heroes live long
                if (world.Exists(effect)) group.push_back({effect});
            });
        };
        ForEach<With<DurationEffect, ModifierAggregatorData>, Without<MarkSetupTempEffect>>(
            [&](Entity effect, const AffectedTargetComponent& affected) { link(effect, affected); });
        // DurationEffect is excluded because the query above has already linked those; an effect
        // with both components would be linked twice.
        ForEach<With<InfiniteEffect, ModifierAggregatorData>, Without<MarkSetupTempEffect, DurationEffect>>(
            [&](Entity effect, const AffectedTargetComponent& affected) { link(effect, affected); });
    }
};

struct RemoveTempStatModifierSystem final : System {
    // Ended effects go first: their SetOverrideValue(-1) would otherwise wipe an override that a
    // new effect sets in the same frame.
    static constexpr auto Order =
        In<AbilityLogicEffectGroup>.After<ApplyInstantStatModifierSystem>().Before<CalculateAddedStatValueSystem>();

    void OnUpdate() override {
        ForEach<Without<ModifierAggregatorData>>([&](Entity effect, const TempStatModifierCleanupComponent& kept) {
            if (StatHashMap* stats = world.TryEdit<StatHashMap>(kept.AffectedTarget)) Subtract(kept, *stats);
            // Also done when the target has no stats any more, or this query would find the effect
            // again in every frame.
            world.Remove<TempStatModifierCleanupComponent>(effect);
        });
    }
};

struct CalculateAddedStatValueSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>.After<ApplyInstantStatModifierSystem>();

    void OnUpdate() override {
        ForEach<With<MarkSetupTempEffect>, Without<ApplyNewTempStatModifierTag, PeriodEffect>>(
            [&](Entity effect, const Buffer<ModifierAggregatorData>& aggregates,
                const AffectedTargetComponent& affected) {
                TempStatModifierCleanupComponent kept{
                    TargetOwnerProxy::Resolve(world, affected.Value), AbilityOf(effect), {}};
                world.Add(effect, ApplyNewTempStatModifierTag{});
                StatHashMap* stats = world.TryEdit<StatHashMap>(kept.AffectedTarget);
                if (!stats) return;
                for (const ModifierAggregatorData& aggregate : aggregates) {
                    StatDataElement* stat = stats->Find(aggregate.TargetStat);
                    float factor = aggregate.Multiply / aggregate.Divide;
                    // A Divide of 0 gives infinity or NaN, which no later division could take out
                    // of the stat. Such a modifier is skipped as a whole, including its flat part.
                    if (!stat || !std::isfinite(factor)) continue;
                    // A stat of 100 with Add 20, Multiply 3 and Divide 2 becomes (100 + 20) * 1.5
                    // = 180.
                    stat->AddBonusRunTimeFlatValue(aggregate.Add);
                    stat->AddBonusRunTimePercentValue(factor);
                    if (aggregate.Override >= 0) stat->SetOverrideValue(aggregate.Override);
                    kept.Added.push_back(aggregate);
                }
                world.Add(effect, std::move(kept));
            });
    }

    // Follows effect, activated state, ability and id; a gap anywhere in this chain gives an empty
    // name.
    Name AbilityOf(Entity effect) const {
        const auto* state = world.Find<ActivatedStateEntityOwner>(effect);
        const auto* owner = state ? world.Find<AbilityOwner>(state->Value) : nullptr;
        const auto* ability = owner ? world.Find<AbilityId>(owner->Value) : nullptr;
        return ability ? ability->Value : Name();
    }
};

// Changes only the passed stats. The kept records stay as they are, so the removal system still
// subtracts the old amounts from the caster's own stats later.
void ReplaceModifiers(World& world, Entity caster, const AbilityRecord& ability, int level, StatHashMap& stats) {
    std::vector<ModifierAggregatorData> modifiers;
    // Read before anything is subtracted, so that a failure leaves the stats untouched.
    try {
        modifiers = PermanentModifiers(ability.GetLevelRecord(level));
    } catch (const std::exception&) { return; } // invalid: the ability is never granted, which logs the error
    world.ForEach([&](const TempStatModifierCleanupComponent& kept) {
        if (kept.AffectedTarget == caster && kept.Ability == Name(ability.Id)) Subtract(kept, stats);
    });
    for (const ModifierAggregatorData& modifier : modifiers) {
        StatDataElement* stat = stats.Find(modifier.TargetStat);
        if (!stat) continue;
        stat->AddBonusRunTimeFlatValue(modifier.Add);
        stat->AddBonusRunTimePercentValue(modifier.Multiply);
    }
}

void RegisterTempModifiers(SystemList& systems) {
    systems.Add<SetupTempStatModifierSystem, RemoveTempStatModifierSystem, CalculateAddedStatValueSystem>();
}

} // namespace Foundation
