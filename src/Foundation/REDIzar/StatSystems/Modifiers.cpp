// Stat modifiers: computes magnitudes, aggregates them, and applies them to base values.

#include "Foundation/REDIzar/StatSystems/Modifiers.h"

#include "Foundation/EntityCore/GlobalRandom.h"
#include "Foundation/EntityCore/Hierarchy.h"
#include "Foundation/REDIzar/Groups.h"

namespace Foundation {

// ---- Magnitudes

struct CalculateStatModifierMagnitudeSystem final : System {
    // Aggregation reads the magnitudes in the same frame. If it ran first, a new modifier would be
    // summed with its initial magnitude of 0.
    static constexpr auto Order = In<AbilityLogicEffectGroup>.Before<AggregateStatModifierSystem>();

    void OnUpdate() override {
        ForEach<Changed<ScalableFloatMagnitudeCalculation>>(
            [](const ScalableFloatMagnitudeCalculation& source, StatModifierData& modifier) {
                modifier.ModifierMagnitude = source.Value;
            });
        // The Changed filter matters most here: without it a new number would be drawn on each
        // run, and the value of a lasting effect would keep jumping.
        ForEach<Changed<RandomIntInRangeMagnitudeCalculation>>(
            [](const RandomIntInRangeMagnitudeCalculation& source, StatModifierData& modifier) {
                modifier.ModifierMagnitude = static_cast<float>(GlobalRandom::Range(source.Min, source.Max));
            });
        // Caster and target are components of the effect, not of the modifier, so the parent is
        // passed on.
        ForEach<Changed<StatBasedMagnitudeCalculation>>(
            [&](const StatBasedMagnitudeCalculation& source, StatModifierData& modifier, const Parent& effect) {
                modifier.ModifierMagnitude = FromStat(source, modifier.ModifierOperator, effect.Value);
            });
        // A change of the source stat doesn't touch this modifier's own components, so a Changed
        // filter would miss it. The tagged modifiers are therefore computed on each run.
        ForEach<With<StatBasedContinuousUpdateTag>, Without<EndTimeComponent>>(
            [&](const StatBasedMagnitudeCalculation& source, StatModifierData& modifier, const Parent& effect) {
                modifier.ModifierMagnitude = FromStat(source, modifier.ModifierOperator, effect.Value);
            });
    }

    // Multiplies the stat's current value, not its base value, by the coefficient: 0.5 of a stat
    // at 40 gives 20. The operator is needed only for the fallback when the stat can't be found.
    float FromStat(const StatBasedMagnitudeCalculation& source, ModifierOperatorType type, Entity effect) {
        Entity entity;
        if (source.SourceType == SourceType::Caster) {
            if (auto* caster = world.Find<CasterComponent>(effect)) entity = caster->Value;
        } else if (source.SourceType == SourceType::AffectedTarget) {
            if (auto* target = world.Find<AffectedTargetComponent>(effect)) entity = target->Value;
        }
        const StatHashMap* stats = world.Find<StatHashMap>(TargetOwnerProxy::Resolve(world, entity));
        if (const StatDataElement* stat = stats ? stats->Find(source.SourceStat) : nullptr)
            return source.Coefficient * stat->CurrentValue();
        // A missing stat changes nothing: the neutral value of each operator.
        return type == ModifierOperatorType::Add ? 0.0f : type == ModifierOperatorType::Override ? -1.0f : 1.0f;
    }
};

struct AggregateStatModifierSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>;

    void OnUpdate() override {
        // Leaves out effects whose end time is running, so a periodic effect is summed again only
        // when its period is over.
        ForEach<Without<EndTimeComponent>>([&](const Buffer<StatModifierEntityElement>& modifiers,
                                               Buffer<ModifierAggregatorData>& aggregates) {
            // Rebuilds the list from the modifiers. Otherwise additions would pile up from run to
            // run, and the CalculateDamage entry that DealDamageSystem has turned into Health
            // wouldn't come back.
            aggregates.clear();
            for (StatModifierEntityElement element : modifiers) {
                const StatModifierData* modifier = world.Find<StatModifierData>(element.Value);
                if (!modifier) continue;
                auto known = std::find_if(aggregates.begin(), aggregates.end(),
                                          [&](auto& a) { return a.TargetStat == modifier->TargetStat; });
                // One entry per stat. The reference is good only within this turn of the loop,
                // because a later emplace_back can move the elements.
                ModifierAggregatorData& sum =
                    known != aggregates.end() ? *known
                                              : aggregates.emplace_back(ModifierAggregatorData{modifier->TargetStat});
                // Additions sum up and factors multiply, so their order doesn't matter: Add 10,
                // Multiply 1.2 and Add 5 on a base of 100 give (100 + 15) * 1.2 = 138. With
                // several overrides the last one in the list wins.
                switch (modifier->ModifierOperator) {
                case ModifierOperatorType::Add: sum.Add += modifier->ModifierMagnitude; break;
                case ModifierOperatorType::Multiply: sum.Multiply *= modifier->ModifierMagnitude; break;
                case ModifierOperatorType::Divide: sum.Divide *= modifier->ModifierMagnitude; break;
                case ModifierOperatorType::Override: sum.Override = modifier->ModifierMagnitude; break;
                }
            }
        });
    }
};

struct UpdateKillCountStatSystem final : System {
    // Must follow aggregation, whose clear would drop the new entry, and precede applying, which
    // uses it.
    static constexpr auto Order =
        In<AbilityLogicEffectGroup>.After<AggregateStatModifierSystem>().Before<ApplyInstantStatModifierSystem>();

    void OnUpdate() override {
        ForEach<With<UpdateKillCountStat>, Without<EndTimeComponent>>(
            [&](const CasterComponent& caster, Buffer<ModifierAggregatorData>& aggregates,
                const Buffer<StatModifierEntityElement>* modifiers) {
                // AggregateStatModifierSystem clears only the lists of effects with modifiers.
                if (!modifiers) aggregates.clear();
                // The caster names the stat, but the entry is applied to the affected target: a
                // counter at 5 becomes 4. Without that component on the caster nothing is counted.
                if (auto* counter = world.Find<UpdateKillCountStatNameComponent>(caster.Value))
                    aggregates.push_back({counter->Value, -1});
            });
    }
};

// ---- Policies that change base values

struct ApplyInstantStatModifierSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>.After<AggregateStatModifierSystem>();

    void OnUpdate() override {
        // Shared by the three passes below, which differ only in which effects are due.
        auto apply = [&](const Buffer<ModifierAggregatorData>& aggregates, const AffectedTargetComponent& affected) {
            Entity target = TargetOwnerProxy::Resolve(world, affected.Value);
            if (aggregates.empty() || !world.Has<StatHashMap>(target)) return;
            StatHashMap& stats = world.Edit<StatHashMap>(target);
            for (const ModifierAggregatorData& aggregate : aggregates) {
                StatDataElement* stat = stats.Find(aggregate.TargetStat);
                // Works on the base value, and a stat the target lacks is skipped, not created.
                // Two entries for the same stat build on each other, since each one reads the base
                // value that the one before it wrote.
                float value = stat ? aggregate.Apply(*stat) : 0;
                // A Divide of 0 gives infinity or not a number, which would spoil the base value
                // for all later changes.
                if (stat && std::isfinite(value)) stat->SetBaseValue(value);
            }
        };
        ForEach<With<InstantEffect>>(
            [&](const Buffer<ModifierAggregatorData>& a, const AffectedTargetComponent& t) { apply(a, t); });
        // The change to the base value isn't undone when the effect ends, so lasting effects need
        // PeriodEffect to get here.
        ForEach<With<PeriodEffect, DurationEffect>, Without<EndTimeComponent>>(
            [&](const Buffer<ModifierAggregatorData>& a, const AffectedTargetComponent& t) { apply(a, t); });
        // DurationEffect is excluded so that an effect with both policies isn't applied twice in
        // one run.
        ForEach<With<PeriodEffect, InfiniteEffect>, Without<EndTimeComponent, DurationEffect>>(
            [&](const Buffer<ModifierAggregatorData>& a, const AffectedTargetComponent& t) { apply(a, t); });
    }
};

// Starts the next period; when it ends, the effect is applied again.
struct ApplyPeriodEffectPolicySystem final : System {
    // First in the group, so the timer is on again when WaitEndTimeSystem runs later in it and
    // sets the next end time. With a period of 2 s, a timer switched on at world time 10 ends at
    // 12.
    static constexpr auto Order = In<AbilityCleanupSystemGroup>.First();

    void OnUpdate() override {
        ForEach<With<PeriodEffect>, Off<EndTimeComponent>>([](Switch<EndTimeComponent> waiting) { waiting.On(); });
    }
};

// ---- Converters

void StatModifierEntityAuthoring::Convert(CommandBuffer& commands, Entity entity) const {
    // AggregateStatModifierSystem matches only effects that have both this list and the list of
    // modifiers, so both are created here.
    commands.SetBuffer<ModifierAggregatorData>(entity);
    std::vector<Entity> modifiers = AbilityActionEntityPrefabFactory().CreateAll(commands, StatModifiersData);
    auto& elements = commands.SetBuffer<StatModifierEntityElement>(entity);
    for (Entity modifier : modifiers) elements.push_back({modifier});
    // Gives each modifier the Parent through which CalculateStatModifierMagnitudeSystem reaches
    // the effect's caster and target.
    AddChildren(commands, entity, modifiers);
}

void DamageStatModifierEntityAuthoring::Convert(CommandBuffer& commands, Entity entity) const {
    StatModifierEntityAuthoring::Convert(commands, entity);
    // DealDamageSystem requires both: one selects the default rule, the other receives its result.
    commands.Add(entity, DealDamageTag{}, DefaultDealDamageTag{});
}

void StatDataAuthoring::Convert(CommandBuffer& commands, Entity entity) const {
    StatHashMap stats;
    for (const StatElement& stat : Value) stats.Add(stat.StatName, stat.BaseValue);
    commands.Add(entity, std::move(stats));
}

namespace {
struct DurationEffectConverter : IAbilityActionComponentConverter {
    float Value = 0;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        // CountdownTimeSystem lowers this and switches it off at zero, so a Value of 0 runs out at
        // the first countdown.
        commands.Add(entity, DurationEffect{}, Duration{Value, Value});
    }
    REFLECT(DurationEffectConverter, Value)
};
struct InfiniteEffectConverter : IAbilityActionComponentConverter {
    void Convert(CommandBuffer& commands, Entity entity) const override {
        // No Duration is added, so no countdown can end the effect.
        commands.Add(entity, InfiniteEffect{}, IgnoreCleanupTag{});
    }
    REFLECT(InfiniteEffectConverter)
};
struct PeriodEffectConverter : IAbilityActionComponentConverter {
    float PeriodInSecond = 0;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        commands.Add(entity, PeriodEffect{});
        // Starts switched off, the state in which periodic effects are applied, so the first
        // application doesn't wait for a period.
        commands.AddSwitched(entity, EndTimeComponent{PeriodInSecond}, false);
    }
    REFLECT(PeriodEffectConverter, PeriodInSecond)
};
struct UpdateKillCountConverter : IAbilityActionComponentConverter {
    void Convert(CommandBuffer& commands, Entity entity) const override {
        commands.Add(entity, UpdateKillCountStat{});
        // An effect may count kills without having modifiers, and UpdateKillCountStatSystem still
        // needs a list to write to.
        commands.EnsureBuffer<ModifierAggregatorData>(entity);
    }
    REFLECT(UpdateKillCountConverter)
};

// Null if the entity has no converter of that type.
template<class T, class Converter> const T* FindConverter(const EntityDataOf<Converter>& entity) {
    for (const auto& converter : entity.components) {
        // The cast also accepts derived converters, so a search for StatModifierEntityAuthoring
        // finds DamageStatModifierEntityAuthoring too. The pointer belongs to the entity data and
        // must not outlive it.
        if (const T* found = dynamic_cast<const T*>(converter.get())) return found;
    }
    return nullptr;
}
} // namespace

// Reads the changes straight from the ability's data, without creating effects. The result has one
// entry per modifier, so a stat can occur more than once.
std::vector<ModifierAggregatorData> PermanentModifiers(const AbilityLevelRecord& ability) {
    std::vector<ModifierAggregatorData> changes;
    for (const AbilityEffect& effect : ability.AbilityEffectPool) {
        if (!std::ranges::count(effect.AffectedTarget, TargetType::Caster)) continue;
        // The converted list lives until the loop ends, which keeps the pointers found in it
        // valid; only values are copied into the result.
        for (const EntityData& part : EntityConverter::ConvertJsonToEntitiesData(effect.EffectData)) {
            const auto* source = FindConverter<StatModifierEntityAuthoring>(part);
            // Only an infinite effect without a period is constant: a duration runs out, and a
            // period changes the base value again and again.
            if (!source || !FindConverter<InfiniteEffectConverter>(part) || FindConverter<PeriodEffectConverter>(part))
                continue;
            for (const auto& modifier : source->StatModifiersData) {
                const auto* what = FindConverter<StatModifierData::_>(modifier);
                const auto* amount = FindConverter<ScalableFloatMagnitudeCalculation>(modifier);
                // Random and stat-based magnitudes have no fixed number in the data, so their
                // modifiers are left out.
                if (!what || !amount) continue;
                // Add 5 becomes an entry with Add 5; Multiply 1.5 becomes one with Add 0 and
                // Multiply 1.5, which turns a base of 100 into 150. Divide and Override are not
                // included.
                if (what->ModifierOperator == ModifierOperatorType::Add)
                    changes.push_back({what->Stat, amount->Value});
                else if (what->ModifierOperator == ModifierOperatorType::Multiply)
                    changes.push_back({what->Stat, 0, amount->Value});
            }
        }
    }
    return changes;
}

void RegisterStatChanges(SystemList& systems);
void RegisterTempModifiers(SystemList& systems);
void RegisterDamage(SystemList& systems);

void RegisterStats(SystemList& systems) {
    systems.Add<CalculateStatModifierMagnitudeSystem, AggregateStatModifierSystem, UpdateKillCountStatSystem,
                ApplyInstantStatModifierSystem, ApplyPeriodEffectPolicySystem>();
    RegisterDamage(systems);
    RegisterTempModifiers(systems);
    RegisterStatChanges(systems);
    // Each converter gets an explicit string, so renaming a C++ type doesn't change the name it is
    // registered under.
    ConverterNames("REDIzar.Systems.StatSystems.Components", "REDIzar")
        .Add<StatDataAuthoring>("StatDataAuthoring")
        .Add<StatModifierEntityAuthoring>("StatModifierEntityAuthoring")
        .Add<DamageStatModifierEntityAuthoring>("DamageStatModifierEntityAuthoring")
        .Add<StatModifierData::_>("StatModifierData+_")
        .Add<DamageStatModifierData::_>("DamageStatModifierData+_")
        .Add<Sets<ScalableFloatMagnitudeCalculation, IStatModifierComponentConverter>>(
            "ScalableFloatMagnitudeCalculation+_")
        .Add<RandomIntInRangeMagnitudeCalculation::_>("RandomIntInRangeMagnitudeCalculation+_")
        .Add<StatBasedMagnitudeCalculation::_>("StatBasedMagnitudeCalculation+_")
        .Add<Sets<DealDamageTag, IAbilityActionComponentConverter>>("DealDamageTag+_")
        .Add<Adds<HealingTag, IAbilityActionComponentConverter>>("HealingTag")
        .Add<Adds<InstantEffect, IAbilityActionComponentConverter>>("InstantEffect+_")
        .Add<DurationEffectConverter>("DurationEffect+_")
        .Add<InfiniteEffectConverter>("InfiniteEffect+_")
        .Add<PeriodEffectConverter>("PeriodEffect+_")
        .Add<UpdateKillCountConverter>("UpdateKillCountStat+_");
}

} // namespace Foundation
