// Effects that take a pet's mind away and give it back, and those that make a pet of somebody.

#include "Game/World/CombatSystem/Pets/Systems.h"
#include "Game/World/CombatSystem/Summons/Components.h"

namespace Game {

namespace {

// On an effect, for as long as it lasts: the pet finishes its way and does nothing else, or stands still at once.
struct StopSummonedPetBehavior {};
struct DisableSummonedPetBehavior {};
// On the same effect. It stays when the effect has gone, so that no pet sits there for ever.
struct StopSummonedPetBehaviorCleanup {
    using Kind = Cleanup;
    Entity AffectedTarget;
};

struct StopSummonedPetBehaviorSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach<With<StopSummonedPetBehavior, Duration>>(
            [&](Entity effect, const AffectedTargetComponent& target) { Suspend(commands, effect, target.Value); });
        ForEach<With<DisableSummonedPetBehavior, Duration>>([&](Entity effect, const AffectedTargetComponent& target) {
            const Entity pet = target.Value;
            if (!world.Has<SummonedEntityMovingToAffectedTargetSide>(pet)) {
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
        if (world.IsOn<SummonedEntityPetBehavior>(pet)) commands.Switch<SummonedEntityPetBehavior>(pet, false);
        if (!world.Has<StopSummonedPetBehaviorCleanup>(effect))
            commands.Add(effect, StopSummonedPetBehaviorCleanup{pet});
    }
};

struct EnableSummonedPetBehaviorSystem final : System {
    static constexpr auto Order = In<AbilityCleanupSystemGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        // Its time is over, or somebody has ended it before.
        ForEach<Without<Duration>>([&](Entity effect, const StopSummonedPetBehaviorCleanup& suspended) {
            const Entity pet = suspended.AffectedTarget;
            if (world.Has<SummonedEntityPetBehavior>(pet) &&
                !world.Has<SummonedEntityMovingToAffectedTargetSide>(pet)) {
                SetPetState(commands, world, pet,
                            static_cast<bool>(world.Get<SummonedEntityPetBehavior>(pet).CurrentEnemyTarget));
                commands.Switch<SummonedEntityPetBehavior>(pet, true);
                commands.Run([pet](World& world) {
                    if (auto* body = world.TryEdit<AgentBody>(pet)) body->IsStopped = false;
                });
            }
            commands.Remove<StopSummonedPetBehaviorCleanup>(effect);
        });
    }
};

// ---- On an effect, once: its target can walk, or is a pet from now on.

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
            if (!world.Has<AgentBody>(target.Value))
                commands.Add(target.Value, static_cast<const SummonedEntityAgentNavigation&>(how));
            commands.Remove<AddSummonedEntityAgentNavigationToAffectedTarget>(effect);
        });
        ForEach([&](Entity effect, const AddSummonedEntityPetBehaviorToAffectedTarget& how,
                    const AffectedTargetComponent& target) {
            const Entity pet = target.Value;
            commands.AddSwitched(pet, SummonedEntityPetBehavior{how.EnemySearchRange, how.FollowDistance}, true);
            if (!world.Has<ChaseTargetEntity>(pet)) commands.Add(pet, ChaseTargetEntity{});
            commands.AddSwitched(pet, SummonedEntityFollowStateTag{}, true);
            commands.AddSwitched(pet, SummonedEntityAggroStateTag{}, false);
            if (!world.Has<CasterStopActivateAbilityTag>(pet)) commands.Add(pet, CasterStopActivateAbilityTag{});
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
