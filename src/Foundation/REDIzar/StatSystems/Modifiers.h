#pragma once
// Stat modifiers of effects. Each is an entity with stat, operator and magnitude. Each frame they are aggregated per
// stat and applied by the effect's policy: instant, periodic, or for the effect's duration.
//
// Steps of a hit, over three frames:
//   1. physics reports the contact → WaitOnHitSystem, or FilterOnHitSystem and the other filters: the trigger's
//      condition is met, its targets are known
//   2. TrackingTriggerConditionProgressSystem: the trigger is complete → InstantiateAbilityEffectFromPoolSystem: an
//      effect for each target → CalculateStatModifierMagnitudeSystem → AggregateStatModifierSystem → DealDamageSystem
//      → ApplyInstantStatModifierSystem: the stats are changed → NotifyStatChangeEventSystem
//   3. SyncStatViewSystem → DispatchEventToListenerSystem: bars, numbers and flashes
// A new damage rule belongs between aggregating and applying: there the effect's ModifierAggregatorData holds the
// pending changes and can be modified.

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
    float ModifierMagnitude = 0; // computed when the modifier is created

    struct _ : IStatModifierComponentConverter {
        Name Stat;
        ModifierOperatorType ModifierOperator = ModifierOperatorType::Add;
        void Convert(CommandBuffer& commands, Entity entity) const override {
            commands.Add(entity, StatModifierData{Stat, ModifierOperator});
        }
        REFLECT(_, Stat, ModifierOperator)
    };
};
struct DamageStatModifierData { // modifier of the effect's damage
    struct _ : StatModifierData::_ {
        _() { Stat = StatName::CalculateDamage; }
        REFLECT_DERIVED(_, StatModifierData::_)
    };
};
struct StatModifierEntityElement { // on an effect: its modifiers
    using Kind = BufferElement;
    Entity Value;
};

// ---- Sources of the magnitude

struct ScalableFloatMagnitudeCalculation {
    float Value = 0;
    REFLECT(ScalableFloatMagnitudeCalculation, Value)
};

struct SimpleIntRange {
    int min = 0, max = 0;
    REFLECT(SimpleIntRange, min, max)
};
// A random integer in [Min, Max), drawn once.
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

struct StatBasedContinuousUpdateTag {}; // updates the magnitude whenever the stat changes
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

// Sum of an effect's modifiers for one stat.
struct ModifierAggregatorData {
    using Kind = BufferElement;
    Name TargetStat;
    float Add = 0, Multiply = 1, Divide = 1;
    float Override = -1; // negative: no override
    REFLECT(ModifierAggregatorData, TargetStat, Add, Multiply, Divide, Override)

    // Applies the aggregate to a base value.
    float Apply(const StatDataElement& stat) const {
        return Override >= 0 ? Override : (stat.BaseValue + Add) * Multiply / Divide;
    }
};

// Constant additions and factors that an ability without conditions gives its caster for as long as he has it, such as
// "+10% health".
std::vector<ModifierAggregatorData> PermanentModifiers(const AbilityLevelRecord& ability);
// Changes a copy of the caster's stats to what they are once this level of the ability acts. New abilities act, and
// replaced ones cease to, some frames after they were granted, and only while the world runs.
void ReplaceModifiers(World& world, Entity caster, const AbilityRecord& ability, int level, StatHashMap& stats);

// ---- Policies

struct InstantEffect {};  // applied once
struct DurationEffect {}; // applied while the duration runs
struct InfiniteEffect {}; // applied until the effect is removed
struct PeriodEffect {};   // with one of the two above: applied again after each period

// ---- Damage

// Result of the last hit.
struct DealDamageTag {
    bool IsCritical = false, IsMiss = false;
    float OutputDamage = 0; // before it is limited by the target's health
    REFLECT(DealDamageTag, IsCritical, IsMiss, OutputDamage)
};
struct DefaultDealDamageTag {}; // the effect uses the default damage rule
struct HealingTag {};

// Converter: adds modifiers to an effect.
struct StatModifierEntityAuthoring : IAbilityActionComponentConverter {
    std::vector<EntityDataOf<IStatModifierComponentConverter>> StatModifiersData;
    void Convert(CommandBuffer& commands, Entity entity) const override;
    REFLECT(StatModifierEntityAuthoring, StatModifiersData)
};
struct DamageStatModifierEntityAuthoring : StatModifierEntityAuthoring {
    void Convert(CommandBuffer& commands, Entity entity) const override;
    REFLECT_DERIVED(DamageStatModifierEntityAuthoring, StatModifierEntityAuthoring)
};

// ---- Kill counters

// On a caster: the stat that counts. Effects with the tag lower it by one on each target.
struct UpdateKillCountStatNameComponent {
    Name Value;
};
struct UpdateKillCountStat {};

// Converter: gives an entity its stats.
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

void RegisterStats(SystemList& systems); // also registers its converters

// ---- Systems that others name in `Before` or `After`, in their order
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
