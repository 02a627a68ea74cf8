// Effects that mark their target: immune, untargetable, dead, to be destroyed.

#include "Foundation/EntityCore/DeferredDestroy.h"
#include "Foundation/REDIzar/Groups.h"
#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"

namespace Foundation {

// Declared early because the system below names it in its Before.
struct AddIgnoreKnockBackTagSystem;

// Runs before new marks are set, so that an effect that ends doesn't remove the mark of one that begins.
struct RemoveIgnoreKnockBackTagSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>.Before<AddIgnoreKnockBackTagSystem>();

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        // Matches effects that were marked as applied but no longer have the tag. The target is
        // read from the cleanup component, since the effect may have lost its other components by
        // then.
        ForEach<Without<IgnoreKnockBackTag>>([&](Entity effect, const IgnoreKnockBackTagCleanup& marked) {
            commands.Switch<IgnoreKnockBackTag>(marked.AffectedTargetEntity, false);
            // Without this the effect would match again in each update and keep switching off
            // marks that other effects set.
            commands.Remove<IgnoreKnockBackTagCleanup>(effect);
        });
    }
};

// The cleanup component has two uses: it remembers the target for the removal, and it keeps the
// effect from being handled twice. Both commands go to the same buffer, so the mark and its record
// appear together.
struct AddIgnoreKnockBackTagSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach<With<IgnoreKnockBackTag>, Without<IgnoreKnockBackTagCleanup>>(
            [&](Entity effect, const AffectedTargetComponent& target) {
                commands.Add(effect, IgnoreKnockBackTagCleanup{target.Value});
                commands.AddSwitched(target.Value, IgnoreKnockBackTag{}, true);
            });
    }
};

// Declared early for the Before below, as with the knockback pair.
struct AddUntargetableTagSystem;

// Runs before new marks are set, so that an effect that ends doesn't remove the mark of one that begins.
struct RemoveUntargetableTagSystem final : System {
    static constexpr auto Order = In<GameAbilityBeginSimulationSystemGroup>.Before<AddUntargetableTagSystem>();

    void OnUpdate() override {
        auto& commands = Commands<BeginSimulation>();
        // The effect carries MarkUntargetable and the target UntargetableTag, so an entity that is
        // merely untargetable itself is not taken for an effect.
        ForEach<Without<MarkUntargetable>>([&](Entity effect, const WaitMarkUntargetableCleanup& marked) {
            commands.Switch<UntargetableTag>(marked.AffectedTargetEntity, false);
            commands.Remove<WaitMarkUntargetableCleanup>(effect);
        });
    }
};

// Works like AddIgnoreKnockBackTagSystem, but its group runs just before BeginSimulation, so the
// mark is applied early in the simulation of the same frame.
struct AddUntargetableTagSystem final : System {
    static constexpr auto Order = In<GameAbilityBeginSimulationSystemGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginSimulation>();
        ForEach<With<MarkUntargetable>, Without<WaitMarkUntargetableCleanup>>(
            [&](Entity effect, const AffectedTargetComponent& target) {
                commands.Add(effect, WaitMarkUntargetableCleanup{target.Value});
                commands.AddSwitched(target.Value, UntargetableTag{}, true);
            });
    }
};

// Keeps no record of handled targets: the tag is enabled again in each update while the effect
// exists, even if something disabled it in between.
struct AttachDeathTagSystem final : System {
    static constexpr auto Order = In<GameAbilityBeginSimulationSystemGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginSimulation>();
        ForEach<With<AttachDeathTagComponent>>(
            [&](const AffectedTargetComponent& target) { commands.AddSwitched(target.Value, DeathTag{}, true); });
    }
};

// Runs last in its group, so systems before it can still disable the tag and save the entity. The
// group runs only in the state "InBattle"; during a pause, entities with the tag stay.
struct DestroyDeathEntitySystem final : System {
    static constexpr auto Order = In<AbilityCleanupSystemGroup>.Last();

    void OnUpdate() override {
        auto& commands = Commands<BeginInitialization>();
        ForEach<With<DeathTag>>([&](Entity who) { commands.Destroy(who); });
    }
};

// Only requests the destruction of the target and doesn't destroy it here. The request is repeated
// in each update while the effect exists.
struct PrepareDestroyAffectedTargetSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>.Last();

    void OnUpdate() override {
        auto& commands = Commands<BeginPresentation>();
        ForEach<With<DestroyTargetTag>>(
            [&](const AffectedTargetComponent& target) { RequestDeferredDestroy(commands, target.Value); });
    }
};

// The sequence of this list doesn't express the order of execution; each system states that in its
// Order.
void RegisterMarks(SystemList& systems) {
    systems.Add<RemoveIgnoreKnockBackTagSystem, AddIgnoreKnockBackTagSystem, RemoveUntargetableTagSystem,
                AddUntargetableTagSystem, AttachDeathTagSystem, DestroyDeathEntitySystem,
                PrepareDestroyAffectedTargetSystem>();
}

} // namespace Foundation
