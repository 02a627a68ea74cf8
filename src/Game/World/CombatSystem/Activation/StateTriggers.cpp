// Triggers on states: AI state, stats, distance to the hero, joystick.
// A condition stays met until its trigger is recycled.

#include "Game/World/CombatSystem/Activation/Systems.h"

namespace Game {

namespace {

// Met while a stat of the caster, or its relation to another stat, is at or beyond `Value`.
struct TriggerOnMatchingStat {
    // `ClampStatName` matters only if `IsCompareToClampStat` is set; otherwise `Value` is compared
    // with the stat itself.
    Name StatName, ClampStatName;
    bool IsCompareToClampStat = false;
    float Value = 0;
    bool Percent = false; // true: share of the other stat, false: difference to it
    bool Above = false;
    REFLECT(TriggerOnMatchingStat, StatName, ClampStatName, IsCompareToClampStat, Value, Percent, Above)
};
// Like TriggerOnMatchingStat, but only checked when the stat changes.
struct TriggerOnStatClampedChanged {
    Name StatName, ClampStatName;
    float Value = 0;
    bool Percent = false, Above = false;
    REFLECT(TriggerOnStatClampedChanged, StatName, ClampStatName, Value, Percent, Above)
};
// Measured from the caster to the hero, with the border itself outside the range.
struct TriggerWhenCloseCharacter {
    float Range = 0;
    REFLECT(TriggerWhenCloseCharacter, Range)
};
struct TriggerByTouchJoyStick {};
struct TriggerByStopTouchJoyStick {};
struct SelfAbilityTrigger {}; // on a trigger: requests its own ability again when it completes

// For 30 of 100, the share is 0.3 and the difference is 70. The difference is what is missing up
// to the limit, so it grows as the value falls, and `Above` then means far below the limit.
float Compare(float value, float limit, bool isShare) { return isShare ? value / limit : limit - value; }
// The threshold itself counts as reached in both directions.
bool Reaches(float value, float threshold, bool isAbove) { return isAbove ? value >= threshold : value <= threshold; }

// Asks for the caster's present state in each update, so a trigger that begins to wait while the
// state is already on completes too.
struct TriggerOnCasterStateSystem final : System {
    static constexpr auto Order = In<AbilityTimelineGroup>;

    void OnUpdate() override {
        Wait<TriggerOnCasterAggro, AggroStateTag>();
        Wait<TriggerOnCasterGuard, GuardStateTag>();
    }

private:
    template<class Condition, class State> void Wait() {
        ForEach<With<Condition>>([&](Entity trigger, const CasterComponent& caster) {
            if (world.IsOn<State>(caster.Value)) CompleteTrigger<Condition>(world, trigger);
        });
    }
};

struct TriggerOnMatchingStatSystem final : System {
    static constexpr auto Order = In<WayfarSimulationGroup>;

    void OnUpdate() override {
        ForEach([&](Entity trigger, const TriggerOnMatchingStat& wait, const CasterComponent& caster) {
            const StatHashMap* stats = world.Find<StatHashMap>(caster.Value);
            if (!stats) return;
            float value = stats->Current(wait.StatName);
            // With `Percent`, a `Value` of 0.3 and `Above` off, a health of 25 out of 100 gives
            // 0.25 <= 0.3 and the condition is met.
            if (wait.IsCompareToClampStat) value = Compare(value, stats->Current(wait.ClampStatName), wait.Percent);
            if (Reaches(value, wait.Value, wait.Above)) CompleteTrigger<TriggerOnMatchingStat>(world, trigger);
        });
    }
};

} // namespace

// Works from the recorded changes rather than the present value, so a stat that is beyond the
// threshold but does not change completes nothing.
struct WaitOnStatClampedChangeSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        ForEach([&](Entity trigger, const TriggerOnStatClampedChanged& wait, const CasterComponent& caster) {
            // The tag decides whether the recorded changes count; the presence of the buffer alone
            // is not enough.
            if (!world.IsOn<OnStatChangeTag>(caster.Value)) return;
            const StatHashMap* stats = world.Find<StatHashMap>(caster.Value);
            const Buffer<StatChangeElement>* changes = world.Find<StatChangeElement>(caster.Value);
            if (!stats || !changes) return;
            // The limit is the present value of the other stat, even for changes recorded earlier.
            // A change of that stat alone is not noticed, because only changes of `StatName` are
            // compared.
            const float limit = stats->Current(wait.ClampStatName);
            // One matching change is enough. With a limit of 100 and a threshold share of 0.25
            // from below, changes to 20 and then 60 meet the condition through the 20.
            const bool isMet = std::ranges::any_of(*changes, [&](const StatChangeElement& change) {
                return change.Value.StatName == wait.StatName &&
                       Reaches(Compare(change.Value.CurrentValue(), limit, wait.Percent), wait.Value, wait.Above);
            });
            if (isMet) CompleteTrigger<TriggerOnStatClampedChanged>(world, trigger);
        });
    }
};

namespace {

struct TriggerWhenCloseCharacterSystem final : System {
    static constexpr auto Order = In<WayfarSimulationGroup>;

    void OnCreate() override { Require<TriggerWhenCloseCharacter>(); }
    void OnUpdate() override {
        // The hero is looked up once for all triggers; without one that has a transform, nothing
        // is checked.
        const WorldTransform* hero = world.Find<WorldTransform>(world.OnlyOne<With<CharacterTag>>());
        if (!hero) return;
        ForEach([&](Entity trigger, const TriggerWhenCloseCharacter& wait, const CasterComponent& caster) {
            const WorldTransform* place = world.Find<WorldTransform>(caster.Value);
            // Squares are compared to avoid a root. With a range of 3, a distance of 2.9 gives
            // 8.41 < 9 and completes, while exactly 3 does not; a range of 0 is never met.
            if (place && DistanceSquared(place->Position(), hero->Position()) < wait.Range * wait.Range)
                CompleteTrigger<TriggerWhenCloseCharacter>(world, trigger);
        });
    }
};

// The joystick completes the conditions of all casters.
struct WaitOnTouchJoyStickSystem final : System {
    static constexpr auto Order = In<WayfarSimulationGroup>;

    void OnUpdate() override {
        ForEach([&](const MoveInputComponent& input) {
            // Follows the present state, not the moment of change: the stop condition is also met
            // if the joystick has not been touched at all. Each input completes one of the two
            // kinds, never both.
            input.IsJoystickTouched ? Complete<TriggerByTouchJoyStick>() : Complete<TriggerByStopTouchJoyStick>();
        });
    }

private:
    template<class Condition> void Complete() {
        ForEach<With<Condition>>([&](Entity trigger) { CompleteTrigger<Condition>(world, trigger); });
    }
};

// Repeats an ability by requesting it anew when all conditions of the trigger are met. The path
// goes from the trigger to its activated state and from there to the ability that owns it.
struct SelfAbilityTriggerSystem final : System {
    static constexpr auto Order = In<AbilityTimelineGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach<With<SelfAbilityTrigger, CompletedAllTriggerConditionTag>>([&](const ActivatedStateEntityOwner& state) {
            // A state without an owner is skipped. The request is recorded in the EndSimulation
            // commands, so it is not switched on while this loop runs.
            if (const AbilityOwner* ability = world.Find<AbilityOwner>(state.Value))
                commands.Switch<RequestActivate>(ability->Value, true);
        });
    }
};

} // namespace

void RegisterStateTriggers(SystemList& systems) {
    systems.Add<SelfAbilityTriggerSystem, TriggerOnCasterStateSystem, TriggerOnMatchingStatSystem,
                TriggerWhenCloseCharacterSystem, WaitOnStatClampedChangeSystem, WaitOnTouchJoyStickSystem>();
    // Conditions without settings are registered as ConditionWord, those with reflected fields
    // through Sets, so that their values can be authored. SelfAbilityTrigger is a timeline action
    // instead, because it reacts to completion and is no condition itself.
    CombatWords()
        .Add<Adds<SelfAbilityTrigger, ITimelineActionComponentConverter>>("SelfAbilityTrigger+_")
        .Add<ConditionWord<TriggerByStopTouchJoyStick>>("TriggerByStopTouchJoyStick+_")
        .Add<ConditionWord<TriggerByTouchJoyStick>>("TriggerByTouchJoyStick+_")
        .Add<ConditionWord<TriggerEnterCasterAggro>>("TriggerEnterCasterAggro+_")
        .Add<ConditionWord<TriggerEnterCasterGuard>>("TriggerEnterCasterGuard+_")
        .Add<ConditionWord<TriggerOnCasterAggro>>("TriggerOnCasterAggro+_")
        .Add<ConditionWord<TriggerOnCasterGuard>>("TriggerOnCasterGuard+_")
        .Add<Sets<TriggerOnMatchingStat, ITriggerConditionActionConverter>>("TriggerOnMatchingStat+_")
        .Add<Sets<TriggerOnStatClampedChanged, ITriggerConditionActionConverter>>("TriggerOnStatClampedChanged+_")
        .Add<Sets<TriggerWhenCloseCharacter, ITriggerConditionActionConverter>>("TriggerWhenCloseCharacter+_");
}

} // namespace Game
