// Straight movement, towards a target or through it, and its speed.

#include "Engine/Navigation/Agents.h"
#include "Game/World/CombatSystem/Movers/Systems.h"

namespace Game {

namespace {

struct MoveForwardToTargetPosition {
    // If set, the target position is dropped once the direction is known, and the entity keeps
    // nothing but that direction. Otherwise the target position and this request stay on it.
    bool ContinueThroughTarget = false;
    REFLECT(MoveForwardToTargetPosition, ContinueThroughTarget)
};
// A one-time request: MovementSpeedBaseOnStatSystem turns it into the entity's MovementSpeed stat
// and then removes it.
struct MovementSpeedBaseOnStat {
    Name StatName;
    float BaseMovementSpeed = 0;
    Foundation::ModifierOperatorType ModifierOperatorType = Foundation::ModifierOperatorType::Override;
    REFLECT(MovementSpeedBaseOnStat, StatName, BaseMovementSpeed, ModifierOperatorType)
};
struct MoveAffectedTargetStraightForward {}; // moves the target forward for the duration of the effect
struct StraightForwardCleanup {              // … and stops it, also when the ability is cancelled
    using Kind = Cleanup;
    // A copy of the affected target, so that the movement can be stopped without reading the other
    // components of the effect.
    Entity Target;
};
struct StopMoveStraightForwardAfterSecond {
    float RemainingTime = 0;
};

struct MoveStraightForwardToTargetPositionSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginPresentation>();
        // The direction is chosen once. After MovementDirection has been added, this filter leaves
        // the entity out, so a target position that changes later does not bend its way.
        ForEach<Without<MovementDirection>>([&](Entity who, const TargetPosition& target,
                                                const MoveForwardToTargetPosition& request, LocalTransform& own) {
            // From (0, 0, 0) to a target at (3, 0, 4) the direction is (0.6, 0, 0.8). If it comes
            // out as zero, because the entity already stands on the target, its own forward
            // direction is used, since a zero vector gives neither a rotation nor a movement.
            Vector3 way = Normalize(target.Value - own.Position);
            if (way == Vector3()) way = own.Forward();
            own.Rotation = Quaternion::LookRotation(way);
            commands.Add(who, MovementDirection{way});
            if (!request.ContinueThroughTarget) return;
            commands.Remove<TargetPosition>(who);
            commands.Remove<MoveForwardToTargetPosition>(who);
        });
    }
};

struct MovementSpeedBaseOnStatSystem final : System {
    static constexpr auto Order =
        In<AbilityVisualEffectGroup>.After<PassStatFromCasterSystem, PassStatFromAffectedTargetSystem>();

    void OnUpdate() override {
        ForEach([&](Entity who, const MovementSpeedBaseOnStat& speed, StatHashMap& stats) {
            // Computed before MovementSpeed is written, because StatName may name that same stat.
            const float value =
                CombineWithStat(speed.BaseMovementSpeed, speed.ModifierOperatorType, &stats, speed.StatName);
            StatDataElement* own = stats.Find(StatName::MovementSpeed);
            // The result replaces the base value of an existing stat, or creates the stat if the
            // entity has none.
            own ? own->SetBaseValueWithoutNotify(value) : stats.Add(StatName::MovementSpeed, value);
            world.Remove<MovementSpeedBaseOnStat>(who);
        });
    }
};

struct SetAffectedTargetMoveStraightForwardSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach<With<MoveAffectedTargetStraightForward, Duration>>(
            [&](Entity effect, const AffectedTargetComponent& target) {
                // Recorded once per effect, and directly in the world, while the movement itself
                // goes through the command buffer. The record therefore exists before the target
                // starts to move.
                if (!world.Has<StraightForwardCleanup>(effect)) world.Add(effect, StraightForwardCleanup{target.Value});
                commands.Add(target.Value, MoveStraightForward{});
            });
    }
};

// Stops what SetAffectedTargetMoveStraightForwardSystem has started. The first loop handles
// effects that still carry the mark but have lost their Duration, the second one those that have
// lost the mark. Their filters exclude each other, so no effect is handled by both in one update.
struct RemoveAffectedTargetMoveStraightForwardSystem final : System {
    static constexpr auto Order = In<AbilityCleanupSystemGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginInitialization>();
        auto stop = [&](Entity who) {
            commands.Remove<MoveStraightForward>(who);
            commands.Remove<MovementDirection>(who);
        };
        ForEach<With<MoveAffectedTargetStraightForward>, Without<Duration>>(
            [&](Entity effect, const AffectedTargetComponent& target) {
                stop(target.Value);
                world.Remove<StraightForwardCleanup>(effect);
            });
        // Relies on the stored Target alone. Removing the component afterwards keeps the stop from
        // being repeated at the next update.
        ForEach<Without<MoveAffectedTargetStraightForward>>([&](Entity effect, const StraightForwardCleanup& sent) {
            stop(sent.Target);
            world.Remove<StraightForwardCleanup>(effect);
        });
        // An entity with a Duration stands still until it ends; projectiles have an EndTimeComponent.
        ForEach<With<Duration, MovementDirection>, Without<EndTimeComponent>>([&](Entity who) { stop(who); });
    }
};

// Units with a navigation agent slide along walls.
struct StayOnGroundSystem final : System {
    // Has to follow the movement step: it takes the position reached there and corrects it to what
    // the navigation mesh allows.
    static constexpr auto Order = In<GameAbilityFixedUpdateSystemGroup>.After<MovementInDirSystem>();

    void OnCreate() override { Require<MoveStraightForward, NavMeshPath>(); }
    void OnUpdate() override {
        const Navigation ground(world);
        ForEach<With<MoveStraightForward, MovementDirection>>([&](LocalTransform& own, NavMeshPath& path) {
            // The limit is a squared distance, so it means 2 units. A unit 1.5 away from its last
            // place on the mesh (2.25) has walked there; one 3 away (9) has been carried and is
            // located anew from its present position.
            const bool isCarried = DistanceSquared(own.Position, path.Left) > 4; // moved by something else
            if (isCarried || !ground.Knows(path.Location))
                path.Location = ground.Locate(isCarried ? own.Position : path.Left, path.MappingExtent);
            // If no location is reached, position and path stay as they are. Otherwise Left is set
            // to the corrected position, so that the next distance check measures just the
            // movement made since then.
            if (const NavLocation reached = ground.Slide(path.Location, own.Position)) {
                path.Location = reached;
                own.Position = path.Left = reached.Position;
            }
        });
    }
};

struct StopMoveStraightForwardAfterSecondSystem final : System {
    static constexpr auto Order = In<GameAbilityFixedUpdateSystemGroup>.After<MovementInDirSystem>();

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach<With<MoveStraightForward>>(
            [&](Entity who, StopMoveStraightForwardAfterSecond& stop, MovementDirection& direction) {
                // With 0.05 seconds left and steps of 0.02, the remainder goes to 0.03, 0.01 and
                // then below zero, so the third update stops the entity. A time of 0 stops it at
                // the first update.
                if ((stop.RemainingTime -= Time().Delta) > 0) return;
                // The removals below wait for the command buffer; a zero direction ends the
                // movement until they are carried out.
                direction.Value = {};
                commands.Remove<MoveStraightForward>(who);
                commands.Remove<MovementDirection>(who);
                commands.Remove<StopMoveStraightForwardAfterSecond>(who);
            });
    }
};

struct StopConverter : IAbilityActionComponentConverter {
    float Second = 0;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        // Second is the start value of the countdown in StopMoveStraightForwardAfterSecondSystem.
        commands.Add(entity, StopMoveStraightForwardAfterSecond{Second});
    }
    REFLECT(StopConverter, Second)
};

} // namespace

void RegisterStraightMovers(SystemList& systems) {
    systems.Add<MoveStraightForwardToTargetPositionSystem, MovementSpeedBaseOnStatSystem,
                RemoveAffectedTargetMoveStraightForwardSystem, SetAffectedTargetMoveStraightForwardSystem,
                StayOnGroundSystem, StopMoveStraightForwardAfterSecondSystem>();
    CombatWords()
        .Add<MarkWord<MoveAffectedTargetStraightForward>>("MoveAffectedTargetStraightForward")
        .Add<ActionWord<MoveForwardToTargetPosition>>("MoveForwardToTargetPosition+_")
        .Add<ActionWord<MovementSpeedBaseOnStat>>("MovementSpeedBaseOnStat+_")
        .Add<StopConverter>("StopMoveStraightForwardAfterSecond+_");
}

} // namespace Game
