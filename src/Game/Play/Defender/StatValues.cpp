// Converters of Defender abilities that take a component's value from a stat of the caster, because it depends on the
// ability's rarity.

#include "Foundation/REDIzar/Groups.h"
#include "Game/World/CombatSystem/Activation/Activation.h"
#include "Game/World/CombatSystem/Movers/Movers.h"
#include "Game/World/CommonSystems/Combat.h"
#include "Game/World/CommonSystems/Hits.h"

namespace Game {

namespace {

// Applied once, when the entity has been created. Without the stat, the fallback value stays.
struct ValueFromStat {
    using Kind = BufferElement;
    using Setter = void (*)(World& world, Entity who, float value);
    // Looked up in the caster's StatHashMap when the entry is applied.
    Name Stat;
    // A plain function pointer, so the converters' lambdas cannot capture anything; they get the
    // entity and the value as arguments.
    Setter Set = nullptr;
};
// Only queues the request; DefenderValueBaseOnStatSystem applies it later. An empty stat name
// queues nothing, which leaves the converter's fallback in place. Several calls for one entity
// share one buffer, as the cooldown converter needs.
void ReadStat(CommandBuffer& commands, Entity entity, Name stat, ValueFromStat::Setter set) {
    if (stat.Empty()) return;
    commands.EnsureBuffer<ValueFromStat>(entity);
    commands.Append(entity, ValueFromStat{stat, set});
}

// First in its group, so that no other system sees the fallback values.
struct DefenderValueBaseOnStatSystem final : System {
    static constexpr auto Order = In<AbilityTimelineGroup>.First();

    void OnUpdate() override {
        ForEach(
            [&](Entity who, const Buffer<ValueFromStat>& values, const CasterComponent* caster, const Parent* effect) {
                // The entity's own caster comes first, and the search goes up one parent only.
                if (!caster && effect)
                    caster = world.Find<CasterComponent>(effect->Value); // a stat modifier is a child of its effect
                const StatHashMap* stats = caster ? world.Find<StatHashMap>(caster->Value) : nullptr;
                for (const ValueFromStat& value : values) {
                    // A missing caster, stat map or stat skips the setter, so the value written by
                    // Convert remains.
                    if (const StatDataElement* stat = stats ? stats->Find(value.Stat) : nullptr)
                        value.Set(world, who, stat->CurrentValue());
                }
                // Removed even when no stat was found, so there is no second attempt. The value is
                // a snapshot: later changes of the caster's stat do not reach the component.
                world.Remove<ValueFromStat>(who);
            });
    }
};

// ---- Converters

struct DefenderCooldownBaseOnStat : ITriggerConditionActionConverter {
    // The two stats are independent: one can be found while the other keeps its fallback.
    Name CooldownStat, DurationStat;
    float FallbackCooldown = 0, FallbackDuration = 0;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        // The component has to be added along with the request, since the setters edit it in place
        // and expect it to exist. The same holds for the other converters that use Edit.
        commands.Add(entity, TriggerAfterFixedCooldown{FallbackCooldown, FallbackDuration});
        ReadStat(commands, entity, CooldownStat, [](World& world, Entity who, float value) {
            world.Edit<TriggerAfterFixedCooldown>(who).CooldownSeconds = value;
        });
        ReadStat(commands, entity, DurationStat, [](World& world, Entity who, float value) {
            world.Edit<TriggerAfterFixedCooldown>(who).DurationSeconds = value;
        });
    }
    REFLECT(DefenderCooldownBaseOnStat, CooldownStat, DurationStat, FallbackCooldown, FallbackDuration)
};

struct DefenderLifeTimeBaseOnStat : IAbilityActionComponentConverter {
    Name SourceStat;
    float Fallback = 0;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        commands.Add(entity, EndTimeComponent{Fallback});
        ReadStat(commands, entity, SourceStat, [](World& world, Entity who, float value) {
            // Replaces the whole component, so its second value starts at 0 again.
            world.Edit<EndTimeComponent>(who) = {value, 0};
        });
    }
    REFLECT(DefenderLifeTimeBaseOnStat, SourceStat, Fallback)
};

// Both values of Duration are always written together, for the fallback as well as for the stat,
// so that they start out equal.
struct DefenderDurationBaseOnStat : IAbilityActionComponentConverter {
    Name SourceStat;
    float Fallback = 0;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        commands.Add(entity, DurationEffect{}, Duration{Fallback, Fallback});
        ReadStat(commands, entity, SourceStat, [](World& world, Entity who, float value) {
            world.Edit<Duration>(who) = {value, value};
        });
    }
    REFLECT(DefenderDurationBaseOnStat, SourceStat, Fallback)
};

struct DefenderSpinSpeedBaseOnStat : IAbilityActionComponentConverter {
    Name SourceStat; // seconds of a full turn
    // In degrees per second, unlike the stat, which is in seconds per turn: 120 matches a turn of
    // 3 seconds.
    float Fallback = 120;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        commands.Add(entity, SpinRotation{Fallback});
        ReadStat(commands, entity, SourceStat, [](World& world, Entity who, float value) {
            // A stat of 4 gives 360 / 4 = 90 degrees per second. Zero or a negative stat keeps the
            // fallback, which also avoids dividing by zero.
            if (value > 0) world.Edit<SpinRotation>(who).DegreesPerSecond = 360 / value;
        });
    }
    REFLECT(DefenderSpinSpeedBaseOnStat, SourceStat, Fallback)
};

// Unlike the other converters, it adds no component and has no fallback. It adjusts a
// FindAllAgentInsideFixedRange that is already on the entity when the request is applied; without
// one, TryEdit yields null and nothing happens.
struct DefenderRangeBaseOnStat : ITimelineActionComponentConverter {
    Name SourceStat;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        ReadStat(commands, entity, SourceStat, [](World& world, Entity who, float value) {
            if (auto* finder = world.TryEdit<FindAllAgentInsideFixedRange>(who)) finder->Range = value;
        });
    }
    REFLECT(DefenderRangeBaseOnStat, SourceStat)
};

// The stat replaces the threshold alone; the buff's id and level stay as set here.
struct DefenderThresholdBaseOnStat : IAbilityActionComponentConverter {
    Name SourceStat;
    float Fallback = 0.5f;
    Name BuffAbilityId = "DefenderLowHpDmgBuff";
    int BuffLevel = 1;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        commands.Add(entity, LowHpStatBoost{Fallback, false, BuffAbilityId, BuffLevel});
        ReadStat(commands, entity, SourceStat,
                 [](World& world, Entity who, float value) { world.Edit<LowHpStatBoost>(who).Threshold = value; });
    }
    REFLECT(DefenderThresholdBaseOnStat, SourceStat, Fallback, BuffAbilityId, BuffLevel)
};

// Two stats with different roles: SourceStat supplies the coefficient once, while StatToScale and
// SourceType are handed on to the calculation. As a stat modifier is a child of its effect, the
// caster is usually found through the parent.
struct DefenderCoefficientBaseOnStat : IStatModifierComponentConverter {
    Name SourceStat;
    float Fallback = 1;
    Name StatToScale;
    Foundation::SourceType SourceType = Foundation::SourceType::Caster;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        commands.Add(entity, StatBasedMagnitudeCalculation{Fallback, StatToScale, SourceType});
        ReadStat(commands, entity, SourceStat, [](World& world, Entity who, float value) {
            world.Edit<StatBasedMagnitudeCalculation>(who).Coefficient = value;
        });
    }
    REFLECT(DefenderCoefficientBaseOnStat, SourceStat, Fallback, StatToScale, SourceType)
};

} // namespace

// System and converters belong together: the converters only leave requests behind, and without
// the system the fallback values would stay for good.
void RegisterStatValues(SystemList& systems) {
    systems.Add<DefenderValueBaseOnStatSystem>();
    CombatWords()
        .Add<DefenderCoefficientBaseOnStat>("DefenderCoefficientBaseOnStat+_")
        .Add<DefenderCooldownBaseOnStat>("DefenderCooldownBaseOnStat+_")
        .Add<DefenderDurationBaseOnStat>("DefenderDurationBaseOnStat+_")
        .Add<DefenderLifeTimeBaseOnStat>("DefenderLifeTimeBaseOnStat+_")
        .Add<DefenderRangeBaseOnStat>("DefenderRangeBaseOnStat+_")
        .Add<DefenderSpinSpeedBaseOnStat>("DefenderSpinSpeedBaseOnStat+_")
        .Add<DefenderThresholdBaseOnStat>("DefenderThresholdBaseOnStat+_");
}

} // namespace Game
