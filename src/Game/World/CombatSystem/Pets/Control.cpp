// Effects that suspend a pet's AI, or turn a unit into a pet.

#include "Game/World/CombatSystem/Pets/Systems.h"
#include "Game/World/CombatSystem/Summons/Components.h"

namespace Game {

namespace {

// On an effect: suspends the AI of its target for its duration. The pet stops at once, or finishes its way first.
struct StopSummonedPetBehavior {};
// The variant that stops the pet's body at once; StopSummonedPetBehavior leaves the body alone and
// switches off just the AI.
struct DisableSummonedPetBehavior {};
// Clean-up component of that effect: the pet whose AI must be enabled again.
struct StopSummonedPetBehaviorCleanup {
    using Kind = Cleanup;
    // EnableSummonedPetBehaviorSystem reads the pet from here, so it does not need the effect's
    // AffectedTargetComponent.
    Entity AffectedTarget;
};

// Both loops run at each update for as long as the effect has a Duration, so whatever they do must
// bear repetition.
struct StopSummonedPetBehaviorSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach<With<StopSummonedPetBehavior, Duration>>(
            [&](Entity effect, const AffectedTargetComponent& target) { Suspend(commands, effect, target.Value); });
        ForEach<With<DisableSummonedPetBehavior, Duration>>([&](Entity effect, const AffectedTargetComponent& target) {
            const Entity pet = target.Value;
            // A pet on its way to the side of a target keeps walking; that movement is controlled
            // by SideMoves.cpp.
            if (!world.Has<SummonedEntityMovingToAffectedTargetSide>(pet)) {
                // The body is looked up when the command runs, not now, because the pet may have
                // lost it by then.
                commands.Run([pet](World& world) {
                    if (auto* body = world.TryEdit<AgentBody>(pet)) body->Stop();
                });
            }
            Suspend(commands, effect, pet);
        });
    }

private:
    void Suspend(CommandBuffer& commands, Entity effect, Entity pet) {
        if (!pet) return;
        // Tested at each update, so an AI that was switched on again in the meantime is switched
        // off once more.
        if (world.IsOn<SummonedEntityPetBehavior>(pet)) commands.Switch<SummonedEntityPetBehavior>(pet, false);
        // Recorded once per effect, even if the pet's AI was already off, so that the end of the
        // effect is noticed.
        if (!world.Has<StopSummonedPetBehaviorCleanup>(effect))
            commands.Add(effect, StopSummonedPetBehaviorCleanup{pet});
    }
};

struct EnableSummonedPetBehaviorSystem final : System {
    static constexpr auto Order = In<AbilityCleanupSystemGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        // the effect has expired or was destroyed
        ForEach<Without<Duration>>([&](Entity effect, const StopSummonedPetBehaviorCleanup& suspended) {
            const Entity pet = suspended.AffectedTarget;
            // During a side move the AI stays off, as that move switches it on itself when it
            // ends. A unit without pet AI has nothing to restore.
            if (world.Has<SummonedEntityPetBehavior>(pet) &&
                !world.Has<SummonedEntityMovingToAffectedTargetSide>(pet)) {
                // The state must agree with the remembered enemy: aggro if there is one, follow
                // otherwise. SummonedEntityPetBehaviorSystem ignores a pet whose two states are
                // both on or both off.
                SetPetState(commands, world, pet,
                            static_cast<bool>(world.Get<SummonedEntityPetBehavior>(pet).CurrentEnemyTarget));
                commands.Switch<SummonedEntityPetBehavior>(pet, true);
                // Undoes the stop. A body still marked as stopped would be left standing by
                // FollowCharacter while it is just outside the follow distance.
                commands.Run([pet](World& world) {
                    if (auto* body = world.TryEdit<AgentBody>(pet)) body->IsStopped = false;
                });
            }
            // Removed whether or not the AI was restored, so this happens once per effect. If
            // another effect still suspends the same pet, its Suspend switches the AI off again at
            // its next update.
            commands.Remove<StopSummonedPetBehaviorCleanup>(effect);
        });
    }
};

// ---- One-time effects: add a navigation agent to the target, or turn it into a pet.

struct AddSummonedEntityAgentNavigationToAffectedTarget : SummonedEntityAgentNavigation {
    REFLECT_DERIVED(AddSummonedEntityAgentNavigationToAffectedTarget, SummonedEntityAgentNavigation)
};
struct AddSummonedEntityPetBehaviorToAffectedTarget {
    float EnemySearchRange = 10, FollowDistance = 2;
    REFLECT(AddSummonedEntityPetBehaviorToAffectedTarget, EnemySearchRange, FollowDistance)
};

struct AddSummonedEntityComponentsToAffectedTargetSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach([&](Entity effect, const AddSummonedEntityAgentNavigationToAffectedTarget& how,
                    const AffectedTargetComponent& target) {
            // A unit that already has an AgentBody keeps it. The cast passes on the base part
            // alone, so the target receives plain navigation settings and not the component that
            // marks the effect.
            if (!world.Has<AgentBody>(target.Value))
                commands.Add(target.Value, static_cast<const SummonedEntityAgentNavigation&>(how));
            commands.Remove<AddSummonedEntityAgentNavigationToAffectedTarget>(effect);
        });
        ForEach([&](Entity effect, const AddSummonedEntityPetBehaviorToAffectedTarget& how,
                    const AffectedTargetComponent& target) {
            const Entity pet = target.Value;
            // The remaining fields keep their defaults: no enemy, and no forced following.
            commands.AddSwitched(pet, SummonedEntityPetBehavior{how.EnemySearchRange, how.FollowDistance}, true);
            // The query of the pet AI requires this component; an existing one keeps its value.
            if (!world.Has<ChaseTargetEntity>(pet)) commands.Add(pet, ChaseTargetEntity{});
            // The new pet has no enemy yet, so it starts with follow on and aggro off.
            commands.AddSwitched(pet, SummonedEntityFollowStateTag{}, true);
            commands.AddSwitched(pet, SummonedEntityAggroStateTag{}, false);
            if (!world.Has<CasterStopActivateAbilityTag>(pet)) commands.Add(pet, CasterStopActivateAbilityTag{});
            // Without the request the loop no longer matches the effect, which makes it a one-time
            // change.
            commands.Remove<AddSummonedEntityPetBehaviorToAffectedTarget>(effect);
        });
    }
};

} // namespace

void RegisterPetControl(SystemList& systems) {
    systems.Add<AddSummonedEntityComponentsToAffectedTargetSystem, EnableSummonedPetBehaviorSystem,
                StopSummonedPetBehaviorSystem>();
    CombatWords()
        .Add<ActionWord<AddSummonedEntityAgentNavigationToAffectedTarget>>(
            "AddSummonedEntityAgentNavigationToAffectedTargetAuthoring")
        .Add<ActionWord<AddSummonedEntityPetBehaviorToAffectedTarget>>(
            "AddSummonedEntityPetBehaviorToAffectedTargetAuthoring")
        .Add<MarkWord<DisableSummonedPetBehavior>>("DisableSummonedPetBehavior")
        .Add<MarkWord<StopSummonedPetBehavior>>("StopSummonedPetBehavior");
}

} // namespace Game
