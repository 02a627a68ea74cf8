// A stunned enemy stands where it is and has no mind of its own. The hero feels it by his stick alone.

#include "Engine/Navigation/Agents.h"
#include "Game/World/CombatSystem/Damage/Systems.h"

namespace Game {

namespace {

// Who is to wake up again, also when the ability that holds him is broken off.
struct StunCleanup {
    using Kind = Cleanup;
    Entity Enemy;
};

// Before new ones take hold in the same frame: of two, the longer one counts.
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
