// The two timers of effects, cooldowns and triggers (Duration, EndTimeComponent), and the source of an effect.

#include "Foundation/REDIzar/Groups.h"
#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"

namespace Foundation {

struct CountdownTimeSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        ForEach([delta = Time().Delta](Duration& duration, Switch<Duration> running) {
            duration.Value -= delta;
            if (duration.Value <= 0) running.Off();
        });
    }
};

// Runs before the clean-up, which must see expired timers. After a pause, end times are postponed by its length,
// because the world clock doesn't stop.
struct WaitEndTimeSystem final : System {
    static constexpr auto Order = In<AbilityCleanupSystemGroup>.Before<CleanupUnusedAbilityEntitiesSystem>();

    void OnUpdate() override {
        const double now = Time().Elapsed, missed = now - Time().Delta - std::exchange(last, now);
        ForEach([&](EndTimeComponent& end, Switch<EndTimeComponent> running) {
            if (end.NextEndTimeValue <= 0) {
                end.NextEndTimeValue = now + end.AmountTime;
            } else if (missed > 1e-6) {
                end.NextEndTimeValue += missed;
            }
            if (now < end.NextEndTimeValue) return;
            end.NextEndTimeValue = -1;
            running.Off();
        });
    }

    double last = 0; // world time of the last update
};

struct SetSourceEntitySystem final : System {
    static constexpr auto Order = In<GameAbilityBeginSimulationSystemGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginSimulation>();
        ForEach<With<AbilityEffectId>, Without<SourceComponent>>([&](Entity effect, const SourceTypeComponent* type,
                                                                     const CasterComponent* caster,
                                                                     const AffectedTargetComponent* target) {
            Entity source = effect;
            if (type && type->Value == SourceType::Caster && caster) source = caster->Value;
            if (type && type->Value == SourceType::AffectedTarget && target) source = target->Value;
            commands.Add(effect, SourceComponent{source});
        });
    }
};

void RegisterTimers(SystemList& systems) {
    systems.Add<CountdownTimeSystem, WaitEndTimeSystem, SetSourceEntitySystem>();
}

} // namespace Foundation
