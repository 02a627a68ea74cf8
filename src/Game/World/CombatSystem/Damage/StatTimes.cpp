// Durations of effects and projectiles from stats. Each stat is read once, as soon as it exists.

#include "Game/World/CombatSystem/Damage/Systems.h"

namespace Game {

// Derives how long effects and projectiles last from a stat of their caster or target. Requests
// for a duration share StatTime and go through StartDuration, which adds a Duration; requests for
// a life time lead to an EndTimeComponent. Results are recorded in command buffers and appear at
// playback, and the same buffer removes the request, so it is not served again. As long as the
// source lacks what is needed, the request waits.
struct WaitOnStatClampedChangeSystem;

namespace {

// Value is the first operand and the stat the second, which matters for operators that are not
// symmetric.
struct StatTime {
    Name StatName;
    float Value = 0;
    Foundation::ModifierOperatorType ModifierOperatorType = Foundation::ModifierOperatorType::Add;
    REFLECT(StatTime, StatName, Value, ModifierOperatorType)

    float Of(const StatHashMap& stats) const { return Combine(Value, ModifierOperatorType, stats.Current(StatName)); }
};
// The derived types add no data. They tell the systems whether to read the target or the caster.
struct DurationEffectControlByAffectedTargetStat : StatTime {
    REFLECT_DERIVED(DurationEffectControlByAffectedTargetStat, StatTime)
};
struct DurationEffectControlByCasterStat : StatTime {
    REFLECT_DERIVED(DurationEffectControlByCasterStat, StatTime)
};

struct LifeTimeBaseOnStat {};
struct LifeTimeChangeBaseOnStat {
    Name StatName;
    float BaseLifeTime = 0;
    Foundation::ModifierOperatorType ModifierOperatorType = Foundation::ModifierOperatorType::Add;
    REFLECT(LifeTimeChangeBaseOnStat, StatName, BaseLifeTime, ModifierOperatorType)
};

// Becomes an effect with an EndTimeComponent.
template<class Control>
void StartDuration(const World& world, CommandBuffer& commands, Entity effect, const Control& control, Entity source) {
    const StatHashMap* stats = world.Find<StatHashMap>(source);
    // Only the stat map has to exist for the request to be served; the single stat is not checked
    // for, unlike in LifeTimeBaseOnStatSystem.
    if (!stats) return;
    const float seconds = control.Of(*stats);
    // Both fields of Duration start with the same number of seconds.
    commands.Add(effect, Duration{seconds, seconds}, DurationEffect{});
    commands.Remove<Control>(effect);
}

struct ApplyAffectedTargetStatToDurationSystem final : System {
    static constexpr auto Order = In<WayfarSimulationGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach([&](Entity effect, const DurationEffectControlByAffectedTargetStat& control,
                    const AffectedTargetComponent& target) {
            StartDuration(world, commands, effect, control, target.Value);
        });
    }
};

struct ApplyCasterStatToDurationSystem final : System {
    static constexpr auto Order = In<GameAbilityBeginSimulationSystemGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach([&](Entity effect, const DurationEffectControlByCasterStat& control, const CasterComponent& caster) {
            StartDuration(world, commands, effect, control, caster.Value);
        });
    }
};

struct LifeTimeBaseOnStatSystem final : System {
    // PassStatFromAffectedTargetSystem writes stats directly into the world, so a caster that
    // receives its stats there can be read here in the same frame.
    static constexpr auto Order =
        In<AbilityVisualEffectGroup>.After<PassStatFromAffectedTargetSystem>().Before<WaitOnStatClampedChangeSystem>();

    void OnUpdate() override {
        auto& commands = Commands<BeginPresentation>();
        // An entity that already has an end time is left out, so that time is not overwritten.
        ForEach<With<LifeTimeBaseOnStat>, Without<EndTimeComponent>>([&](Entity who, const CasterComponent& caster) {
            const StatDataElement* stat = FindStat(world, caster.Value, StatName::LifeTime);
            // Waits for the stat itself, not just for the caster's stat map.
            if (!stat) return;
            commands.Add(who, EndTimeComponent{stat->CurrentValue()});
            commands.Remove<LifeTimeBaseOnStat>(who);
        });
        ForEach<Without<EndTimeComponent>>(
            [&](Entity who, const LifeTimeChangeBaseOnStat& request, const CasterComponent& caster) {
                const StatDataElement* stat = FindStat(world, caster.Value, request.StatName);
                if (!stat) return;
                // Here the stat modifies BaseLifeTime, whereas LifeTimeBaseOnStat above uses the
                // stat's value as it is.
                commands.Add(who, EndTimeComponent{Combine(request.BaseLifeTime, request.ModifierOperatorType,
                                                           stat->CurrentValue())});
                commands.Remove<LifeTimeChangeBaseOnStat>(who);
            });
    }
};

} // namespace

void RegisterStatTimes(SystemList& systems) {
    systems.Add<ApplyAffectedTargetStatToDurationSystem, ApplyCasterStatToDurationSystem, LifeTimeBaseOnStatSystem>();
    CombatWords()
        .Add<ActionWord<DurationEffectControlByAffectedTargetStat>>("DurationEffectControlByAffectedTargetStat+_")
        .Add<ActionWord<DurationEffectControlByCasterStat>>("DurationEffectControlByCasterStat+_")
        .Add<MarkWord<LifeTimeBaseOnStat>>("LifeTimeBaseOnStat+_")
        .Add<ActionWord<LifeTimeChangeBaseOnStat>>("LifeTimeChangeBaseOnStat+_");
}

} // namespace Game
