// Effects on the abilities of their target: block, grant, remove, trigger, cancel.

#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Foundation/REDIzar/Groups.h"
#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Foundation/REDIzar/TimelineSystems/Components.h"

namespace Foundation {

namespace {
// Clean-up component: the target whose abilities the effect has blocked.
// It outlives the effect until they are unblocked.
struct CacheBlockedAbilityEntities {
    using Kind = CleanupBuffer;
    // An ability instance that was blocked, one per element; the buffer itself sits on the effect.
    Entity Value;
};
// Carries RestoreOnBlockEndTag past the end of the effect, when the ordinary tag can no longer be
// read.
struct RestoreOnBlockEndCleanupTag {
    using Kind = Cleanup;
};
} // namespace

// Cancels and blocks the target's activated abilities once per effect. The buffer it leaves on the
// effect keeps the effect out of later runs and tells RestoreBlockedAbilitySystem what to undo.
struct CancelAndBlockAbilitySystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginInitialization>();
        ForEach<With<CancelAndBlockAbilityComponent>, Without<CacheBlockedAbilityEntities>>(
            [&](Entity effect, const AffectedTargetComponent& target, const RestoreOnBlockEndTag* restores) {
                const Buffer<AbilityContainerElement>* abilities = world.Find<AbilityContainerElement>(target.Value);
                // Leaves before the buffer is set, so an effect whose target has no ability list
                // is tried again on the next run.
                if (!abilities) return;
                // Set even when nothing ends up blocked: an empty buffer still marks the effect as
                // handled.
                auto& blocked = commands.SetBuffer<CacheBlockedAbilityEntities>(effect);
                if (restores) commands.Add(effect, RestoreOnBlockEndCleanupTag{});
                for (const AbilityContainerElement& held : *abilities) {
                    Entity ability = held.AbilityInstance;
                    // Skipped abilities aren't recorded either, so the end of the effect neither
                    // unblocks nor activates them.
                    if (!world.Has<ActivatedTag>(ability) || world.Has<IgnoreCancelAndBlockAbilityTag>(ability))
                        continue;
                    commands.Switch<RequestCancel>(ability, true);
                    commands.Add(ability, BlockedTag{});
                    blocked.push_back({ability});
                }
            });
    }
};

// Matches an effect that has lost CancelAndBlockAbilityComponent but still holds its clean-up
// buffer, which is the state after the block has ended.
struct RestoreBlockedAbilitySystem final : System {
    static constexpr auto Order = In<AbilityCleanupSystemGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginInitialization>();
        ForEach<Without<CancelAndBlockAbilityComponent>>([&](Entity effect,
                                                             const Buffer<CacheBlockedAbilityEntities>& blocked,
                                                             const RestoreOnBlockEndCleanupTag* restores) {
            for (CacheBlockedAbilityEntities ability : blocked) {
                // Only abilities that had ActivatedTag were recorded, so this asks to start again
                // just what the block interrupted.
                if (restores) commands.Switch<RequestActivate>(ability.Value, true);
                commands.Remove<BlockedTag>(ability.Value);
            }
            // The buffer is what keeps the ended effect matching. If it stayed, the abilities
            // would be unblocked, and perhaps activated, on each run.
            commands.Remove<CacheBlockedAbilityEntities>(effect);
            commands.Remove<RestoreOnBlockEndCleanupTag>(effect);
        });
    }
};

// Only queues requests on the target; the granting itself happens where RequestAddOrUpgradeAbility
// is read.
struct RequestAddAbilityToAffectedTargetSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach([&](const Buffer<AddAbilityToAffectedTargetElement>& abilities, const AffectedTargetComponent& target) {
            // Comes before the appends so that they have a buffer to go to, even on a target that
            // has had no request yet.
            commands.EnsureBuffer<RequestAddOrUpgradeAbility>(target.Value);
            for (auto& ability : abilities)
                commands.Append(target.Value, RequestAddOrUpgradeAbility(ability.AbilityId, ability.Level));
        });
    }
};

// Counterpart of the granting system: each listed id becomes a removal request on the target,
// queued in the same command buffer.
struct RequestRemoveAbilityFromAffectedTargetSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach([&](const Buffer<RemoveAbilityFromAffectedTargetElement>& abilities,
                    const AffectedTargetComponent& target) {
            commands.EnsureBuffer<RequestRemoveAbility>(target.Value);
            for (auto& ability : abilities)
                commands.Append(target.Value, RequestRemoveAbility{ability.AbilityId, -1, {}});
        });
    }
};

struct TriggerAbilityOnAffectedTargetSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach([&](const TriggerAbilityComponent& trigger, const AffectedTargetComponent& target) {
            const Buffer<AbilityContainerElement>* abilities = world.Find<AbilityContainerElement>(target.Value);
            // Slot is an index into the target's own list, whose length depends on the target. In
            // a list of three, slots 0 to 2 work; -1 or 3 triggers nothing.
            if (!abilities || trigger.Slot < 0 || trigger.Slot >= static_cast<int>(abilities->size())) return;
            commands.Switch<RequestActivate>((*abilities)[trigger.Slot].AbilityInstance, true);
        });
    }
};

// Ends an effect on the target by its id, and on request also keeps waiting triggers from creating
// it there. It marks entities and leaves their removal to the clean-up.
struct RemoveEffectOnAffectedTargetSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach([&](const RemoveEffectOnAffectedTarget& end, const ActivatedStateEntityOwner& owner,
                    const AffectedTargetComponent& target) {
            // The search covers only entities linked to this effect's owner, so the same effect id
            // from another owner stays on the target.
            const Buffer<LinkedEntity>* group = world.Find<LinkedEntity>(owner.Value);
            if (!group) return;
            for (LinkedEntity member : *group) {
                const AbilityEffectId* id = world.Find<AbilityEffectId>(member.Value);
                const AffectedTargetComponent* other = world.Find<AffectedTargetComponent>(member.Value);
                // Both id and target must match: the same effect goes on running on other targets.
                if (id && other && id->Value == end.EffectId && other->Value == target.Value) {
                    commands.AddSwitched(member.Value, ForceCleanupTag{}, true);
                }
                // An effect that is still to come has no entity to mark, so the delayed trigger
                // that would create it is looked for instead.
                if (!end.IncludeIntendedToCreate || !world.Has<TriggerAfterSecond>(member.Value)) continue;
                const Buffer<CreateAbilityEffectElement>* planned =
                    world.Find<CreateAbilityEffectElement>(member.Value);
                if (planned && std::any_of(planned->begin(), planned->end(),
                                           [&](auto& element) { return element.EffectId == end.EffectId; })) {
                    // Names only the target, not the effect id. The trigger itself isn't cancelled
                    // and can still serve other targets.
                    commands.Append(member.Value, ExcludeAffectedTargetElement{target.Value});
                }
            }
        });
    }
};

void RegisterTargetAbilities(SystemList& systems) {
    systems.Add<CancelAndBlockAbilitySystem, RestoreBlockedAbilitySystem, RequestAddAbilityToAffectedTargetSystem,
                RequestRemoveAbilityFromAffectedTargetSystem, TriggerAbilityOnAffectedTargetSystem,
                RemoveEffectOnAffectedTargetSystem>();
}

} // namespace Foundation
