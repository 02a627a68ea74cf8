// Time triggers, whose waiting time may depend on the caster's stats.
// A met condition stays met until its trigger is recycled.

#include "Game/World/CombatSystem/Activation/Systems.h"

namespace Game {

namespace {

// Met after the caster's attack interval. Uses the world clock, which doesn't stop in a pause.
struct TriggerAfterCasterCooldown {
    // Skips the wait once: the system clears the flag on use, so later rounds wait in full.
    bool TriggerImmediatelyOnFirstRun = false;
    double EndTime = 0; // world time; 0: not started
    REFLECT(TriggerAfterCasterCooldown, TriggerImmediatelyOnFirstRun)
};
// Met after the duration of the caster's skill.
struct TriggerAfterCasterSkillDuration {
    // A factor for the SkillDuration stat, not seconds: 0.5 with a stat of 2 waits 1 second.
    float Duration = 0;
    // World time; 0 means that the wait hasn't started.
    double EndTime = 0;
    REFLECT(TriggerAfterCasterSkillDuration, Duration)
};
// Met after as many seconds of battle as a stat of the caster says.
struct TriggerAfterCasterStatDuration {
    Name StatName;
    bool TriggerImmediatelyOnFirstRun = false;
    std::optional<float> RemainingTime; // empty: not started
    REFLECT(TriggerAfterCasterStatDuration, StatName, TriggerImmediatelyOnFirstRun)
};

// Starts the wait at the first update that finds the stat, then compares the clock with the stored
// end. A change of attack speed during a wait counts only from the next round on.
struct TriggerAfterCasterCooldownSystem final : System {
    static constexpr auto Order = In<AbilityTimelineGroup>;

    void OnUpdate() override {
        ForEach([&](Entity trigger, const CasterComponent& caster, TriggerAfterCasterCooldown& wait,
                    const CompletedTriggerHashSet& met) {
            // While the condition is met, no new wait starts.
            if (IsMet<TriggerAfterCasterCooldown>(met)) return;
            if (!std::exchange(wait.TriggerImmediatelyOnFirstRun, false)) {
                if (wait.EndTime == 0) {
                    const StatDataElement* speed = FindStat(world, caster.Value, StatName::AttackSpeed);
                    // Nothing has been stored yet, so the next update tries again.
                    if (!speed) return;
                    // 2 attacks per second wait 0.5 seconds: started at 10, the wait ends at 10.5.
                    // At speed 0 the end is infinite and isn't reached.
                    wait.EndTime = Time().Elapsed + 1 / speed->CurrentValue();
                }
                if (!(Time().Elapsed >= wait.EndTime)) return;
                // Back to not started, so that the next round reads the speed again.
                wait.EndTime = 0;
            }
            CompleteTrigger<TriggerAfterCasterCooldown>(world, trigger);
        });
    }
};

struct TriggerAfterCasterSkillDurationSystem final : System {
    static constexpr auto Order = In<AbilityTimelineGroup>;

    void OnUpdate() override {
        ForEach([&](Entity trigger, const CasterComponent& caster, TriggerAfterCasterSkillDuration& wait,
                    const CompletedTriggerHashSet& met) {
            if (IsMet<TriggerAfterCasterSkillDuration>(met)) return;
            if (wait.EndTime == 0) {
                const StatDataElement* length = FindStat(world, caster.Value, StatName::SkillDuration);
                if (!length) return;
                // The stat is read once per round. A product of 0 ends the wait in this same
                // update.
                wait.EndTime = Time().Elapsed + length->CurrentValue() * wait.Duration;
            }
            if (!(Time().Elapsed >= wait.EndTime)) return;
            wait.EndTime = 0;
            CompleteTrigger<TriggerAfterCasterSkillDuration>(world, trigger);
        });
    }
};

struct TriggerAfterCasterStatDurationSystem final : System {
    static constexpr auto Order = In<AbilityTimelineGroup>;

    void OnUpdate() override {
        ForEach([&](Entity trigger, const CasterComponent& caster, TriggerAfterCasterStatDuration& wait,
                    const CompletedTriggerHashSet& met) {
            if (IsMet<TriggerAfterCasterStatDuration>(met)) return;
            if (!wait.RemainingTime) {
                // The stat comes from the resolved owner, unlike in the two systems above, which
                // read it from the caster itself.
                const Entity owner = TargetOwnerProxy::Resolve(world, caster.Value);
                const StatDataElement* length = FindStat(world, owner, wait.StatName);
                if (!length) return;
                wait.RemainingTime = std::fmax(length->CurrentValue(), 0.f); // fmax also turns NaN into 0
            }
            // A skipped first wait leaves RemainingTime filled: with a stat of 3 the condition is
            // met at once, and the next round counts down from that 3 without reading the stat
            // again.
            if (!std::exchange(wait.TriggerImmediatelyOnFirstRun, false)) {
                // 0.25 seconds at steps of 0.1 leave 0.15, 0.05 and -0.05, so the third update
                // meets the condition. The excess isn't carried over.
                if ((*wait.RemainingTime -= Time().Delta) > 0) return;
                wait.RemainingTime.reset();
            }
            CompleteTrigger<TriggerAfterCasterStatDuration>(world, trigger);
        });
    }
};

struct TriggerAfterFixedCooldownSystem final : System {
    static constexpr auto Order = In<AbilityTimelineGroup>;

    void OnUpdate() override {
        ForEach([&](Entity trigger, TriggerAfterFixedCooldown& wait, const CompletedTriggerHashSet& met) {
            if (IsMet<TriggerAfterFixedCooldown>(met)) return;
            // The first update meets the condition without a wait, since && stops before the
            // subtraction. Later rounds count down.
            if (std::exchange(wait.HasTriggeredOnce, true) && (wait.RemainingTime -= Time().Delta) > 0) return;
            // Cooldown 5 and duration 2 give 7 seconds. They start to run only after the trigger
            // is recycled, because the check above returns until then.
            wait.RemainingTime = wait.CooldownSeconds + wait.DurationSeconds;
            CompleteTrigger<TriggerAfterFixedCooldown>(world, trigger);
        });
    }
};

template<class Condition> using SetsCondition = Sets<Condition, ITriggerConditionActionConverter>;

} // namespace

void RegisterTimeTriggers(SystemList& systems) {
    systems.Add<TriggerAfterCasterCooldownSystem, TriggerAfterCasterSkillDurationSystem,
                TriggerAfterCasterStatDurationSystem, TriggerAfterFixedCooldownSystem>();
    CombatWords()
        .Add<SetsCondition<TriggerAfterCasterCooldown>>("TriggerAfterCasterCooldown+_")
        .Add<SetsCondition<TriggerAfterCasterSkillDuration>>("TriggerAfterCasterSkillDuration+_")
        .Add<SetsCondition<TriggerAfterCasterStatDuration>>("TriggerAfterCasterStatDuration+_")
        .Add<SetsCondition<TriggerAfterFixedCooldown>>("TriggerAfterFixedCooldown+_");
}

} // namespace Game
