// Triggers of a timeline: counts met conditions, completes triggers, and starts those that waited for them.

#include "Foundation/REDIzar/Groups.h"
#include "Foundation/REDIzar/LogicEffectSystems/Components.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Foundation/REDIzar/TimelineSystems/Components.h"

namespace Foundation {

// Completes a trigger when the number of its met conditions reaches the required amount. Only
// triggers whose set has changed are looked at, and a completed one drops out of the query, so
// completion is signalled once until the tags are switched back.
struct TrackingTriggerConditionProgressSystem final : System {
    static constexpr auto Order = In<AbilityMainFlowGroup>;

    void OnUpdate() override {
        ForEach<Changed<CompletedTriggerHashSet>, Off<CompletedAllTriggerConditionTag>,
                With<InTriggerConditionResolveProcessTag>>([](const CompletedTriggerHashSet& met,
                                                              const TriggerConditionAmount& amount,
                                                              Switch<CompletedAllTriggerConditionTag> complete,
                                                              Switch<InTriggerConditionResolveProcessTag> resolving) {
            // The set holds each kind of condition once, so reporting the same one twice does not
            // bring completion closer. With an amount of 3, two met conditions return here and the
            // third goes on.
            if (static_cast<int>(met.Value.Count()) != amount.Value) return;
            complete.On();
            resolving.Off();
        });
    }
};

// Starts the triggers that waited for a completed one.
struct TriggerAttachedTriggerSystem final : System {
    // Placed after the counting system so that a trigger completed in this update starts its
    // followers without a frame of delay.
    static constexpr auto Order =
        In<AbilityMainFlowGroup>.After<TrackingTriggerConditionProgressSystem>().Before<InstantiateAbilityEffectFromPoolSystem>();

    void OnUpdate() override {
        // New triggers and the destruction of earlier ones go into separate buffers, which are
        // carried out at different points of the frame.
        auto& starts = Commands<BeginInitialization>();
        auto& ends = Commands<EndInitialization>();
        ForEach<With<CompletedAllTriggerConditionTag>>(
            [&](const Buffer<WaitToTrigger>& waiting, const ActivatedStateEntityOwner& owner,
                const CasterComponent& caster, const Buffer<TargetableElement>& targets,
                const Buffer<ExcludeAffectedTargetElement>& excluded) {
                for (WaitToTrigger next : waiting) {
                    // Each prefab in the waiting list is expected to have this component, as it is
                    // read without a check.
                    const auto& link = world.Get<TriggerByAnotherTrigger>(next.TriggerEntity);
                    // The members to destroy are picked now, from the group as it stands. The new
                    // trigger is not created yet, so it cannot be among them.
                    if (link.IsDestroyPreviousTrigger) EndEarlier(ends, owner.Value, next.TriggerEntity);
                    // The trigger exists only once `starts` is carried out. Everything else meant
                    // for it is recorded in the same buffer, behind this call.
                    Entity trigger = StartTrigger(starts, next.TriggerEntity, owner.Value, caster.Value);
                    // The exclusions go along with the targets, so the follower continues with the
                    // same selection as the trigger that completed.
                    if (link.IsCloneTarget) starts.Add(trigger, targets, excluded);
                    // If the caster dies before the next frame, no other system would end this trigger.
                    starts.Run([trigger, state = owner.Value](World& world) {
                        if (!world.Exists(state)) world.Destroy(trigger);
                    });
                }
            });
    }

    // Ends the members of the activation that have the same timeline index as the prefab. For a
    // prefab with index 2, all members with index 2 go, while members without an index, such as
    // effects, stay. Nothing happens if the activation has no group or the prefab no index. The
    // destruction is only recorded, so the group does not change during the loop.
    void EndEarlier(CommandBuffer& commands, Entity state, Entity prefab) {
        const Buffer<LinkedEntity>* group = world.Find<LinkedEntity>(state);
        const TriggerIndex* place = world.Find<TriggerIndex>(prefab);
        if (!group || !place) return;
        for (LinkedEntity member : *group) {
            const TriggerIndex* other = world.Find<TriggerIndex>(member.Value);
            if (other && other->Value == place->Value) commands.Destroy(member.Value);
        }
    }
};

// ---- Conditions

struct WaitOnTimeSystem final : System {
    static constexpr auto Order = In<AbilityTimelineGroup>;

    void OnUpdate() override {
        // The wait is taken by reference because the remaining time is kept in the component
        // between updates.
        ForEach<With<CompletedTriggerHashSet>>([&, delta = Time().Delta](Entity who, TriggerAfterSecond& wait) {
            // A finished countdown leaves 0 behind, which also means "not begun". Without this
            // check, the countdown would start over after the condition has been met.
            if (world.Get<CompletedTriggerHashSet>(who).Value.Contains(ComponentIdOf<TriggerAfterSecond>())) return;
            // The first update both loads the time and subtracts from it. With Second at 0.5 and
            // steps of 0.2 seconds, 0.3 and 0.1 remain, and the third update meets the condition.
            // A Second of 0 is met in the first update.
            if (wait.EndTime == 0) wait.EndTime = wait.Second;
            wait.EndTime -= delta;
            if (wait.EndTime > 0) return;
            // Drops the overshoot below zero, so that a trigger whose conditions are cleared for
            // another round begins with the full time.
            wait.EndTime = 0;
            CompleteTrigger<TriggerAfterSecond>(world, who);
        });
    }
};

// Works from the effect to the trigger: an effect with new events looks up its listener in the
// activation's group, hands over what it touched, and completes the condition.
struct WaitOnHitSystem final : System {
    static constexpr auto Order = In<AbilityTimelineGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginPresentation>();
        ForEach<With<OnStatefulTriggerTag>, Changed<StatefulTriggerEvent>>(
            [&](Entity effect, const AbilityEffectId& id, const ActivatedStateEntityOwner& owner,
                const Buffer<StatefulTriggerEvent>& events) {
                // Only the first trigger of an activation that listens to this effect is completed.
                Entity listener = events.empty() ? NoEntity : FindListener(owner.Value, id.Value);
                if (!listener) return;
                const auto& condition = world.Get<TriggerOnHit>(listener);
                bool counted = false;
                for (const StatefulTriggerEvent& event : events) {
                    if (uint8_t(event.State) & ~uint8_t(condition.StateType)) continue;
                    // The effect can be on either side of the event, so the other side is taken as
                    // the target.
                    Entity other = event.EntityA == effect ? event.EntityB : event.EntityA;
                    if (world.IsOn<UntargetableTag>(other)) continue;
                    // Recorded before the completion in the same buffer, so the targets are in
                    // place when the condition counts as met.
                    commands.Append(listener, TargetableElement{other});
                    counted = true;
                }
                // If all events were passed over, the condition stays open and the effect lives
                // on.
                if (!counted) return;
                CompleteTrigger<TriggerOnHit>(commands, listener);
                if (condition.IsDestroyAbilityEffectOnHit) commands.AddSwitched(effect, ForceCleanupTag{}, true);
            });
    }

    // Returns the listener with the lowest entity value, so the choice does not depend on the
    // order of the group. Without a group or a match, the result is the empty entity, which the
    // caller tests for.
    Entity FindListener(Entity state, Name effect) {
        Entity found;
        if (const Buffer<LinkedEntity>* group = world.Find<LinkedEntity>(state)) {
            for (LinkedEntity member : *group) {
                const TriggerOnHit* condition = world.Find<TriggerOnHit>(member.Value);
                if (condition && condition->FromAbilityEffectId == effect && (!found || member.Value < found))
                    found = member.Value;
            }
        }
        return found;
    }
};

// Checks the stat conditions of triggers against the changes recorded on their caster. One
// matching change is enough, and several matches in one update still complete the condition once.
struct WaitOnStatChangeSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginPresentation>();
        // Saves the pass over all waiting triggers in updates in which no stat has changed.
        if (!world.Any<With<StatChangeElement, OnStatChangeTag>>()) return;
        ForEach([&](Entity who, const TriggerOnStatChanged& condition, const CasterComponent& caster) {
            if (!world.IsOn<OnStatChangeTag>(caster.Value)) return;
            const Buffer<StatChangeElement>* changes = world.Find<StatChangeElement>(caster.Value);
            if (changes && std::any_of(changes->begin(), changes->end(),
                                       [&](auto& change) { return IsMet(condition, change.Value); })) {
                CompleteTrigger<TriggerOnStatChanged>(commands, who);
            }
        });
    }

    // Tests the value after the change, not whether the limit was crossed: a stat already beyond
    // it meets the condition with its next change. The limit itself counts in both directions.
    static bool IsMet(const TriggerOnStatChanged& condition, const StatDataElement& stat) {
        if (!condition.AnyStat && condition.StatName != stat.StatName) return false;
        // With Percent, the limit is a fraction and not a number up to 100. A stat at 50 with a
        // base of 200 gives 0.25, which meets a limit of 0.3 when Above is false.
        float value = condition.Percent ? stat.CurrentValue() / stat.BaseValue : stat.CurrentValue();
        return condition.Above ? value >= condition.Value : value <= condition.Value;
    }
};

void RegisterAbilityTimeline(SystemList& systems) {
    systems.Add<TrackingTriggerConditionProgressSystem, TriggerAttachedTriggerSystem, WaitOnTimeSystem, WaitOnHitSystem,
                WaitOnStatChangeSystem>();
    // Types with reflected fields are registered through Sets and the empty tags through Adds. The
    // second argument separates actions on completion from conditions. The strings are lookup
    // names and partly differ from the C++ names, so renaming a type here does not call for
    // changing them.
    ConverterNames("REDIzar.Systems.TimelineSystems.Components", "REDIzar")
        .Add<CreateAbilityEffectElement::_>("CreateAbilityEffectElement+_")
        .Add<Sets<TriggerByAnotherTrigger, ITimelineActionComponentConverter>>("TriggerByAnotherTrigger+_")
        .Add<Adds<RecycleTriggerEntityTag, ITimelineActionComponentConverter>>("RecycleTriggerEntityTag+_")
        .Add<Adds<ForceCleanupActivatedAbilityTag, ITimelineActionComponentConverter>>(
            "ForceCleanupActivatedAbilityTag+_")
        .Add<Sets<ForceCleanupTriggerEntity, ITimelineActionComponentConverter>>("ForceCleanupTriggerEntity")
        .Add<Sets<TriggerAfterSecond, ITriggerConditionActionConverter>>("TriggerAfterSecond+_")
        .Add<Sets<TriggerOnHit, ITriggerConditionActionConverter>>("TriggerOnHit+_")
        .Add<Sets<TriggerOnStatChanged, ITriggerConditionActionConverter>>("TriggerOnStatChanged+_");
}

} // namespace Foundation
