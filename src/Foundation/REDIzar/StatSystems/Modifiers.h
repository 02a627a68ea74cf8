#pragma once
// How effects change stats. Each effect has modifiers, entities of their own: which stat, which operator, how much. In
// every frame they are summed up, one aggregate for each stat, and the effect's policy says what becomes of these:
// applied once to the base value, again and again, or as long as the effect lasts.
//
// The way of a hit, over three frames:
//   1. physics tells who touches whom → WaitOnHitSystem, or FilterOnHitSystem and the other filters: the trigger's
//      condition is met, its targets are known
//   2. TrackingTriggerConditionProgressSystem: the trigger is complete → InstantiateAbilityEffectFromPoolSystem: an
//      effect for each target → CalculateStatModifierMagnitudeSystem → AggregateStatModifierSystem → DealDamageSystem
//      → ApplyInstantStatModifierSystem: the stats are changed → NotifyStatChangeEventSystem
//   3. SyncStatViewSystem → DispatchEventToListenerSystem: bars, numbers and flashes
// New steps of damage belong between aggregating and applying: there the effect's ModifierAggregatorData says what is
// about to happen, and may still be changed.

#include "Foundation/REDIzar/AbilityMainFlow/AbilityTemplates.h"
#include "Foundation/REDIzar/LogicEffectSystems/Components.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"

namespace Foundation {

// ---- Modifiers

enum class ModifierOperatorType : uint32_t { Add, Multiply, Divide, Override };
REFLECT_ENUM(ModifierOperatorType, Add, Multiply, Divide, Override)

struct StatModifierData {
    Name TargetStat;
    ModifierOperatorType ModifierOperator = ModifierOperatorType::Add;
    float ModifierMagnitude = 0; // computed when the modifier comes into being

    struct _ : IStatModifierComponentConverter {
        Name Stat;
        ModifierOperatorType ModifierOperator = ModifierOperatorType::Add;
        void Convert(CommandBuffer& commands, Entity entity) const override {
            commands.Add(entity, StatModifierData{Stat, ModifierOperator});
        }
        REFLECT(_, Stat, ModifierOperator)
    };
};
struct DamageStatModifierData { // the same, aimed at the damage of the effect
    struct _ : StatModifierData::_ {
        _() { Stat = StatName::CalculateDamage; }
        REFLECT_DERIVED(_, StatModifierData::_)
    };
};
struct StatModifierEntityElement { // on the effect: its modifiers
    using Kind = BufferElement;
    Entity Value;
};

// ---- Where the magnitude comes from

struct ScalableFloatMagnitudeCalculation {
    float Value = 0;
    REFLECT(ScalableFloatMagnitudeCalculation, Value)
};

struct SimpleIntRange {
    int min = 0, max = 0;
    REFLECT(SimpleIntRange, min, max)
};
// A whole number from Min up to, but not including, Max; rolled once.
struct RandomIntInRangeMagnitudeCalculation {
    int Min = 0, Max = 0;
    struct _ : IStatModifierComponentConverter {
        SimpleIntRange Range;
        void Convert(CommandBuffer& commands, Entity entity) const override {
            commands.Add(entity, RandomIntInRangeMagnitudeCalculation{Range.min, Range.max});
        }
        REFLECT(_, Range)
    };
};

struct StatBasedContinuousUpdateTag {}; // follows the stat instead of keeping its first value
struct StatBasedMagnitudeCalculation {
    float Coefficient = 1;
    Name SourceStat;
    Foundation::SourceType SourceType = Foundation::SourceType::Caster;
    struct _ : IStatModifierComponentConverter {
        float Coefficient = 1;
        Name SourceStat;
        Foundation::SourceType SourceType = Foundation::SourceType::Caster;
        bool IsContinuousUpdate = false;
        void Convert(CommandBuffer& commands, Entity entity) const override {
            commands.Add(entity, StatBasedMagnitudeCalculation{Coefficient, SourceStat, SourceType});
            if (IsContinuousUpdate) commands.Add(entity, StatBasedContinuousUpdateTag{});
        }
        REFLECT(_, Coefficient, SourceStat, SourceType, IsContinuousUpdate)
    };
};

// ---- Aggregates

// All that the modifiers of one effect do to one stat.
struct ModifierAggregatorData {
    using Kind = BufferElement;
    Name TargetStat;
    float Add = 0, Multiply = 1, Divide = 1;
    float Override = -1; // negative: none
    REFLECT(ModifierAggregatorData, TargetStat, Add, Multiply, Divide, Override)

    // The new base value of the stat.
    float Apply(const StatDataElement& stat) const {
        return Override >= 0 ? Override : (stat.BaseValue + Add) * Multiply / Divide;
    }
};

// ---- Policies

struct InstantEffect {};  // once
struct DurationEffect {}; // as long as the duration runs
struct InfiniteEffect {}; // until it is removed
struct PeriodEffect {};   // together with one of the two above: again after each period

// ---- Damage

// What became of the last hit.
struct DealDamageTag {
    bool IsCritical = false, IsMiss = false;
    float OutputDamage = 0; // before the target's health limits it
    REFLECT(DealDamageTag, IsCritical, IsMiss, OutputDamage)
};
struct DefaultDealDamageTag {}; // the damage follows the kit's own rule
struct HealingTag {};

// Gives an effect its modifiers.
struct StatModifierEntityAuthoring : IAbilityActionComponentConverter {
    std::vector<EntityDataOf<IStatModifierComponentConverter>> StatModifiersData;
    void Convert(CommandBuffer& commands, Entity entity) const override;
    REFLECT(StatModifierEntityAuthoring, StatModifiersData)
};
struct DamageStatModifierEntityAuthoring : StatModifierEntityAuthoring {
    void Convert(CommandBuffer& commands, Entity entity) const override;
    REFLECT_DERIVED(DamageStatModifierEntityAuthoring, StatModifierEntityAuthoring)
};

// ---- Counting kills

// On a caster: the stat that counts. Effects with the mark lower it by one on whom they hit.
struct UpdateKillCountStatNameComponent {
    Name Value;
};
struct UpdateKillCountStat {};

// Gives an entity its stats.
struct StatDataAuthoring : IAbilityActionComponentConverter {
    struct StatElement {
        Name StatName;
        float BaseValue = 0;
        REFLECT(StatElement, StatName, BaseValue)
    };
    std::vector<StatElement> Value;
    void Convert(CommandBuffer& commands, Entity entity) const override;
    REFLECT(StatDataAuthoring, Value)
};

void RegisterStats(SystemList& systems); // and their converters

// Systems that others stand before or behind, in this order.
struct CalculateStatModifierMagnitudeSystem;
struct AggregateStatModifierSystem;
struct DealDamageSystem;
struct UpdateKillCountStatSystem;
struct ApplyInstantStatModifierSystem;
struct RemoveTempStatModifierSystem;
struct CalculateAddedStatValueSystem;
struct NotifyStatChangeEventSystem;
struct ScaleHealthOnMaxHealthChangeSystem;
struct ClampHeathStatSystem;

} // namespace Foundation
