// Movement: knockback, and entities that move to a position or chase a target. No physics velocity: entities have a
// direction and the stat "MovementSpeed".

#include "Foundation/REDIzar/Groups.h"
#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"

namespace Foundation {

// Moves entities by writing their LocalTransform. A knockback puts its target at a new position in
// one step. Other movement goes through MovementDirection: it is added to entities that have a
// target position and MoveTowardTarget, set from the way left to go, then read for turning and for
// stepping. The order in the fixed update group, steering before turning before stepping, lets
// both readers use the direction of the same update.
struct MovementBackSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        ForEach(
            [&](const MoveBackComponent& push, const AffectedTargetComponent& affected, const CasterComponent& caster) {
                const LocalTransform* from = world.Find<LocalTransform>(caster.Value);
                const LocalTransform* target = world.Find<LocalTransform>(affected.Value);
                if (!from || !target || world.IsOn<IgnoreKnockBackTag>(affected.Value)) return;
                Vector3 away = Normalize(target->Position - from->Position);
                if (away == Vector3()) return; // at the same position there is no direction to push in
                // The height difference counts in the unit vector but not in the result, which
                // takes the caster's height. With the caster at (0, 0, 0), the target at (3, 4, 0)
                // and a force of 5, the direction is (0.6, 0.8, 0) and the target lands at (6, 0,
                // 0).
                Vector3 position = target->Position + away * push.PushBackForce;
                world.Edit<LocalTransform>(affected.Value).Position = {position.x, from->Position.y, position.z};
            });
    }
};

// ---- Moving entities

struct AddMoveDirComponentSystem final : System {
    static constexpr auto Order = In<GameAbilityBeginSimulationSystemGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginSimulation>();
        // Once the component is there, Without no longer matches, so a direction in use isn't
        // reset to zero.
        ForEach<With<TargetPosition, MoveTowardTarget>, Without<MovementDirection>>(
            [&](Entity who) { commands.Add(who, MovementDirection{}); });
    }
};

struct MoveTowardTargetSystem final : System {
    static constexpr auto Order =
        In<GameAbilityFixedUpdateSystemGroup>.Before<OrientTowardSystem, MovementInDirSystem>();

    void OnUpdate() override {
        // Runs before the steering pass below, so that a chaser steers by its target's present
        // place.
        ForEach([&](const LocalTransform& own, const ChaseTargetEntity& chase, TargetPosition& target) {
            const WorldTransform* followed = world.Find<WorldTransform>(chase.Value);
            if (!followed) return; // the target is gone: keep its last position
            Vector3 place = followed->Position();
            // A locked axis takes the entity's own coordinate, so the way along it is zero and it
            // never moves on that axis.
            target.Value = {chase.LockAxis[0] ? own.Position.x : place.x, chase.LockAxis[1] ? own.Position.y : place.y,
                            chase.LockAxis[2] ? own.Position.z : place.z};
        });
        ForEach([](const TargetPosition& target, MovementDirection& direction, LocalTransform& own) {
            Vector3 way = target.Value - own.Position;
            if (LengthSquared(way) > target.RadiusSq) {
                direction.Value = Normalize(way);
                return;
            }
            // A zero direction tells the two later systems to stand still.
            direction.Value = {};
            // A tiny radius, up to 0.1 units, means arriving exactly; a larger one is a distance
            // to keep.
            if (target.RadiusSq <= 0.01f) own.Position = target.Value;
        });
    }
};

struct OrientTowardSystem final : System {
    static constexpr auto Order = In<GameAbilityFixedUpdateSystemGroup>.Before<MovementInDirSystem>();

    void OnUpdate() override {
        ForEach([delta = Time().Delta](const MovementDirection& direction, const StatHashMap& stats,
                                       LocalTransform& own) {
            const StatDataElement* speed = direction.Value == Vector3() ? nullptr : stats.Find(StatName::RotateSpeed);
            // a vertical direction has no heading
            if (!speed || LengthSquared(Cross(Normalize(direction.Value), Vector3::Up())) < 1e-10f) return;
            // Turns by a fraction of the remaining angle: a RotateSpeed of 6 and a step of 0.02 s
            // give 12%. The clamp prevents turning past the heading.
            own.Rotation =
                Slerp(own.Rotation, Quaternion::LookRotation(direction.Value), Clamp01(speed->CurrentValue() * delta));
        });
    }
};

struct MovementInDirSystem final : System {
    static constexpr auto Order = In<GameAbilityFixedUpdateSystemGroup>;

    void OnUpdate() override {
        ForEach(
            [delta = Time().Delta](const MovementDirection& direction, const StatHashMap& stats, LocalTransform& own) {
                if (direction.Value == Vector3()) return;
                float speed = stats.Current(StatName::MovementSpeed);
                if (speed > 0) own.Position += direction.Value * (speed * delta);
            });
    }
};

void RegisterMotion(SystemList& systems) {
    systems.Add<MovementBackSystem, AddMoveDirComponentSystem, MoveTowardTargetSystem, OrientTowardSystem,
                MovementInDirSystem>();
}

} // namespace Foundation
