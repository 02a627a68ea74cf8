// Clean-up of activations: destroys completed triggers and effects, then activated states that own none. Cancelling and
// forced clean-up don't wait for completion; a recycled trigger is reset instead.

#include "Foundation/REDIzar/Groups.h"
#include "Foundation/REDIzar/LogicEffectSystems/Components.h"
#include "Foundation/REDIzar/TimelineSystems/Components.h"

namespace Foundation {

// Turns a completed trigger back into a waiting one. It runs first in the group because
// CleanupUnusedAbilityEntitiesSystem passes over entities in the resolve process; run later, the
// trigger could be destroyed before its reset.
struct RecycleTriggerEntitySystem final : System {
    static constexpr auto Order = In<AbilityCleanupSystemGroup>.First();

    void OnUpdate() override {
        ForEach<With<RecycleTriggerEntityTag, CompletedAllTriggerConditionTag>,
                Off<InTriggerConditionResolveProcessTag>>([](CompletedTriggerHashSet& met,
                                                             Switch<CompletedAllTriggerConditionTag> complete,
                                                             Switch<InTriggerConditionResolveProcessTag> resolving) {
            complete.Off();
            resolving.On();
            // CompleteTrigger ignores a condition that is already in this set, so old entries
            // would keep the next round from being recorded.
            met.Value.Clear();
        });
    }
};

// Ends triggers and effects that have nothing left to wait for: no open condition, end time or
// duration, and no tag that holds them back.
struct CleanupUnusedAbilityEntitiesSystem final : System {
    static constexpr auto Order = In<AbilityCleanupSystemGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginInitialization>();
        auto end = [&](Entity who) {
            // A clean-up component outlives Destroy, so it must be removed as well. Its absence
            // then tells CleanupActivatedStateAbilityEntitiesSystem that this member is gone.
            commands.Remove<ActivatedStateEntityOwner>(who);
            commands.Destroy(who);
        };
        // Triggers created while the game was paused have not been processed yet.
        ForEach<With<ActivatedStateEntityOwner>,
                Without<InTriggerConditionResolveProcessTag, EndTimeComponent, Duration, IgnoreCleanupTag,
                        ForceCleanupTag, AwaitsFirstPassTag>>([&](Entity who) { end(who); });
        // Timers, open conditions and IgnoreCleanupTag don't matter here. The query above leaves
        // out ForceCleanupTag, so the two loops don't end the same entity twice.
        ForEach<With<ActivatedStateEntityOwner, ForceCleanupTag>>([&](Entity who) { end(who); });
    }
};

struct CancelActivatedAbilitySystem final : System {
    static constexpr auto Order = In<AbilityCleanupSystemGroup>.Last();

    void OnUpdate() override {
        auto& commands = Commands<BeginInitialization>();
        ForEach<With<AbilityId, RequestCancel>>(
            [&](Entity ability, Buffer<LinkedEntity>& group, Switch<RequestCancel> request) {
                // Switched off at once, so that one request cancels once.
                request.Off();
                for (LinkedEntity member : group) {
                    if (member.Value != ability) commands.Destroy(member.Value);
                }
                // The group shrinks now, while the destruction waits for the command buffer. With
                // ability A and group {A, S, T}, S and T are destroyed and {A} remains.
                group.assign({{ability}});
            });
    }
};

// Keeps an activated state for as long as its group lists a member that still has its owner
// component.
struct CleanupActivatedStateAbilityEntitiesSystem final : System {
    static constexpr auto Order = In<AbilityMainFlowGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndInitialization>();
        ForEach<With<AbilityOwner>>([&](Entity state, Buffer<LinkedEntity>& group) {
            group.RemoveIf([&](LinkedEntity member) {
                return member.Value != state && !world.Has<ActivatedStateEntityOwner>(member.Value);
            });
            // The state itself may be the last entry. {S, T, E} shrinks to {S, E} when T has
            // ended, and S stays; when E has ended, too, {S} has size 1 and S is destroyed. An
            // empty group counts as finished as well.
            if (group.size() <= 1) commands.Destroy(state);
        });
    }
};

// ---- Forced clean-up

struct ForceCleanupActivatedAbilitySystem final : System {
    static constexpr auto Order = In<AbilityTimelineGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach<With<ForceCleanupActivatedAbilityTag, CompletedAllTriggerConditionTag>>(
            [&](const ActivatedStateEntityOwner& owner) {
                const Buffer<LinkedEntity>* group = world.Find<LinkedEntity>(owner.Value);
                if (!group) return;
                for (LinkedEntity member : *group) {
                    // The group can still list destroyed entities until the main flow drops them,
                    // hence the check. The tag takes effect in CleanupUnusedAbilityEntitiesSystem.
                    if (world.Exists(member.Value)) commands.AddSwitched(member.Value, ForceCleanupTag{}, true);
                }
            });
    }
};

// Ends selected triggers of the same activation, where ForceCleanupActivatedAbilitySystem ends the
// whole group.
struct ForceCleanupTriggerEntitySystem final : System {
    static constexpr auto Order = In<AbilityTimelineGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach<With<CompletedAllTriggerConditionTag>>(
            [&](const ForceCleanupTriggerEntity& end, const ActivatedStateEntityOwner& owner) {
                const Buffer<LinkedEntity>* group = world.Find<LinkedEntity>(owner.Value);
                if (!group) return;
                for (LinkedEntity member : *group) {
                    const TriggerIndex* place = world.Find<TriggerIndex>(member.Value);
                    // Members without a TriggerIndex are left alone. With index 2 requested, each
                    // trigger at 2 is tagged, and those at 0 and 1 go on.
                    if (place && place->Value == end.TriggerIndex)
                        commands.AddSwitched(member.Value, ForceCleanupTag{}, true);
                }
            });
    }
};

void RegisterAbilityCleanup(SystemList& systems) {
    systems.Add<RecycleTriggerEntitySystem, CleanupUnusedAbilityEntitiesSystem, CancelActivatedAbilitySystem,
                CleanupActivatedStateAbilityEntitiesSystem, ForceCleanupActivatedAbilitySystem,
                ForceCleanupTriggerEntitySystem>();
}

} // namespace Foundation
