// Stun: stops an enemy and disables its AI. For the hero it only blocks the joystick.

#include "Engine/Navigation/Agents.h"
#include "Game/World/CombatSystem/Damage/Systems.h"

namespace Game {

namespace {

// Clean-up component: the enemy to release, also when the ability is cancelled.
struct StunCleanup {
    using Kind = Cleanup;
    Entity Enemy;
};

// Runs before StunSystem, so that of two stuns the longer one counts.
struct CancelStunSystem final : System {
    static constexpr auto Order = In<AbilityCleanupSystemGroup>;

    void OnUpdate() override {
        ForEach<Without<Duration>>([&](Entity stun, const StunCleanup& held) {
            if (AgentBody* body = world.TryEdit<AgentBody>(held.Enemy)) body->IsStopped = false;
            world.Switch<EnemyAggroComponent>(held.Enemy, true);
            world.Remove<StunCleanup>(stun);
        });
    }
};

struct StunSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>;

    void OnUpdate() override {
        ForEach<With<StunComponent, Duration>>([&](Entity stun, const AffectedTargetComponent& target) {
            if (!world.Has<EnemyAggroComponent>(target.Value)) return;
            if (!world.Has<StunCleanup>(stun)) world.Add(stun, StunCleanup{target.Value});
            if (AgentBody* body = world.TryEdit<AgentBody>(target.Value)) body->Stop();
            world.Switch<EnemyAggroComponent>(target.Value, false);
        });
    }
};

} // namespace

void RegisterStun(SystemList& systems) {
    systems.Add<CancelStunSystem, StunSystem>();
    CombatWords().Add<MarkWord<StunComponent>>("StunComponent");
}

} // namespace Game
