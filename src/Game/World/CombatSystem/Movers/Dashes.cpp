// Dashes: effects that send a unit somewhere, or let it pass through others.

#include "Engine/Navigation/Agents.h"
#include "Game/World/CombatSystem/Movers/Systems.h"

namespace Game {

namespace {

// Two independent effects on a target: one moves it towards a position at a given speed, the other
// takes its AgentShape out of use for a time. The second works as a pair of systems: one switches
// the shape off and leaves a clean-up component on the effect, the other finds that component once
// Duration is gone, switches the shape on again and removes it.
struct AffectedTargetDashToTargetPosition {
    float Speed = 0;
    REFLECT(AffectedTargetDashToTargetPosition, Speed)
};
struct TemporaryDisableAgentShape {}; // removes the target from collision avoidance for the duration of the effect
struct WaitDisableAgentShapeCleanup { // … and restores it afterwards
    using Kind = Cleanup;
    // Kept here so that the release does not depend on the effect's other components.
    Entity AffectedTargetEntity;
};

struct AffectedTargetDashToTargetPositionSystem final : System {
    static constexpr auto Order = In<AbilityTimelineGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach([&](const AffectedTargetDashToTargetPosition& dash, const AffectedTargetComponent& unit,
                    const TargetPosition& goal) {
            const LocalTransform* own = world.Find<LocalTransform>(unit.Value);
            // A unit without a transform gets a zero way and leaves at the next check, before own
            // is used.
            const Vector3 way = own ? goal.Value - own->Position : Vector3();
            // Squared length: the dash rests within 1 unit of the goal.
            if (LengthSquared(way) < 1) return;
            const Vector3 place = own->Position + Normalize(way) * (dash.Speed * Time().Delta);
            // Replaces the whole component, so rotation and scale are carried over.
            commands.Add(unit.Value, LocalTransform{place, own->Rotation, own->Scale});
        });
    }
};

struct DisableAgentShapeSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        // The clean-up component also marks effects already handled, so each switches the shape
        // off once.
        ForEach<With<TemporaryDisableAgentShape, Duration>, Without<WaitDisableAgentShapeCleanup>>(
            [&](Entity effect, const AffectedTargetComponent& unit) {
                // No clean-up is left for such a target, so the other system will not touch it
                // either.
                if (!world.Has<AgentShape>(unit.Value)) return;
                commands.Add(effect, WaitDisableAgentShapeCleanup{unit.Value});
                commands.Switch<AgentShape>(unit.Value, false);
            });
    }
};

struct EnableAgentShapeSystem final : System {
    static constexpr auto Order = In<AbilityCleanupSystemGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginInitialization>();
        ForEach<Without<Duration>>([&](Entity effect, const WaitDisableAgentShapeCleanup& waits) {
            commands.Switch<AgentShape>(waits.AffectedTargetEntity, true);
            commands.Remove<WaitDisableAgentShapeCleanup>(effect);
        });
    }
};

} // namespace

void RegisterDashes(SystemList& systems) {
    systems.Add<AffectedTargetDashToTargetPositionSystem, DisableAgentShapeSystem, EnableAgentShapeSystem>();
    CombatWords()
        .Add<ActionWord<AffectedTargetDashToTargetPosition>>("AffectedTargetDashToTargetPosition+_")
        .Add<MarkWord<TemporaryDisableAgentShape>>("TemporaryDisableAgentShape");
}

} // namespace Game
