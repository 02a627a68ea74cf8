// Movement patterns of projectiles and units: curve, leap, straight, chasing, random position. Some move the entity
// themselves; others set a target position for the movement systems (LogicEffectSystems/Motion.cpp).

#include "Foundation/EntityCore/EntityViews.h"
#include "Foundation/EntityCore/GlobalRandom.h"
#include "Foundation/REDIzar/EntityGeneratorSystems/Spawning.h"
#include "Foundation/REDIzar/Groups.h"
#include "Foundation/REDIzar/VisualEffectSystems/Triggers.h"

namespace Foundation {

namespace {
// State of one curved flight. Speeds are per second, angles in radians. RemainingRotateAngle is
// first the deflection from the straight line and then counts down to 0 while the entity turns
// back. Destination has no meaning until Clockwise is 1 or -1.
struct CurveForward {
    float Distance = 10, MoveSpeed = 10, RotateSpeed = 2 * Pi, RemainingRotateAngle = Pi / 2;
    Vector3 Destination;
    int Clockwise = 0; // 0: not started yet
};
// A jump can be described in two ways: by TimeToTarget, from which the start velocity is computed,
// or by a ready InitialVelocityVector with IsInitialized set to true.
struct JumpToTargetData {
    float TimeToTarget = 0;
    bool IsInitialized = false;
    Vector3 InitialVelocityVector;
    static constexpr float Gravity = 10.5f;
    REFLECT(JumpToTargetData, TimeToTarget, IsInitialized, InitialVelocityVector)
};
// Tag without data: SendMoversSystem sends the source entity in the direction of the affected
// target.
struct MoveToAffectedTarget {};
struct SimpleBool3 {
    bool x = false, y = false, z = false;
    REFLECT(SimpleBool3, x, y, z)
};
// By default the source follows the affected target; ReverseOrder makes the target follow the
// source. LockAxis is handed on to ChaseTargetEntity, with y locked by default.
struct FollowAffectedTarget {
    bool ReverseOrder = false;
    float Radius = 1;
    SimpleBool3 LockAxis{false, true, false};
    REFLECT(FollowAffectedTarget, ReverseOrder, Radius, LockAxis)
};
// Picks a position around the affected target and makes that target walk there, unlike
// RandomTargetPositionInRange, which gives a position to the entity that carries it.
struct MoveToRandomTargetInRange {
    float Range = 0;
    REFLECT(MoveToRandomTargetInRange, Range)
};
struct RandomTargetPositionInRange {
    float Range = 0;
    REFLECT(RandomTargetPositionInRange, Range)
};

// Multiplying on the right turns about the entity's own up axis, not the world's. AngleAxis takes
// degrees, hence the conversion.
void Turn(LocalTransform& who, float radians) {
    who.Rotation = who.Rotation * Quaternion::AngleAxis(radians * RadToDeg, Vector3::Up());
}
} // namespace

// Curved flight: starts off the straight line, turns back, then homes in on the target position.
struct CurveForwardSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        ForEach([delta = Time().Delta](CurveForward& curve, LocalTransform& own) {
            // First update. The destination has to be fixed before Turn, since it lies straight
            // ahead of the original heading. The entity is then deflected by the whole angle to a
            // random side, and later steps with the opposite sign undo it.
            if (curve.Clockwise == 0) {
                curve.Destination = own.Position + own.Forward() * curve.Distance;
                curve.Clockwise = GlobalRandom::NextBool() ? 1 : -1;
                Turn(own, -curve.RemainingRotateAngle * curve.Clockwise);
            }
            // Closer than about 0.32 units counts as arrived: the entity stays where it is, and
            // this system doesn't remove it.
            if (DistanceSquared(own.Position, curve.Destination) < 0.1f) return;
            if (curve.RemainingRotateAngle > 0) {
                // The minimum keeps the last step from turning too far. With 1.57 radians left,
                // speed 6.28 and a delta of 0.1, the steps are 0.628, 0.628 and 0.314, so the
                // turns add up to the initial deflection and the original heading is restored.
                float step = std::min(curve.RemainingRotateAngle, curve.RotateSpeed * delta);
                curve.RemainingRotateAngle -= step;
                Turn(own, step * curve.Clockwise);
            } else {
                // By now the heading is the original one but the position is off the line, so the
                // entity must aim at the destination anew in each update.
                Vector3 way = Normalize(curve.Destination - own.Position);
                // a vertical direction has no heading: keep the rotation
                if (LengthSquared(Cross(way, Vector3::Up())) > 1e-10f) own.Rotation = Quaternion::LookRotation(way);
            }
            // Runs in both phases, after the rotation, so the move already uses this frame's
            // heading.
            own.Position += own.Forward() * (curve.MoveSpeed * delta);
        });
    }
};

// Shows a marker at the landing position.
struct UpdateTargetProjectileSystem final : System {
    // Must run after CurveForwardSystem: Destination is set in that system's first update, and an
    // earlier read would put the marker at the default position.
    static constexpr auto Order = In<AbilityVisualEffectGroup>.After<CurveForwardSystem>();

    void OnUpdate() override {
        ForEach([](const CurveForward& curve, const GameObjectHybridLink& view) {
            // The view may not be there yet, or may have no marker component; both cases are
            // skipped.
            auto* marker = view.Value ? view.Value->Get<TargetViewOfProjectile>() : nullptr;
            if (marker) marker->UpdateTargetPosition(curve.Destination);
        });
    }
};

// Flies a parabola to the TargetPosition on the same entity. Entities with a MovementDirection are
// left out, so that the two ways of moving don't add up.
struct JumpToTargetSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>.Last();

    void OnUpdate() override {
        ForEach<Without<MovementDirection>>(
            [delta = Time().Delta](JumpToTargetData& jump, const TargetPosition& target, LocalTransform& own) {
                // Half the gravity, as in the distance formula v * t - g / 2 * t * t.
                constexpr float Fall = JumpToTargetData::Gravity / 2;
                if (jump.TimeToTarget <= 0 && !jump.IsInitialized) return; // neither time nor speed is given
                if (DistanceSquared(own.Position, target.Value) <= 0.1f) return;
                Vector3& velocity = jump.InitialVelocityVector;
                // The exchange sets the flag and returns its old value, so the velocity is
                // computed once. For a target 10 units ahead at equal height and a time of 2
                // seconds it is 5 forward and 5.25 * 2 = 10.5 up; the height after 2 seconds is
                // 10.5 * 2 - 5.25 * 4 = 0.
                if (!std::exchange(jump.IsInitialized, true)) {
                    velocity =
                        (target.Value - own.Position) / jump.TimeToTarget + Vector3::Up() * (Fall * jump.TimeToTarget);
                }
                // Position first, then velocity: the step uses the velocity at the start of the
                // frame, which makes it exact for constant gravity at any frame rate. In the other
                // order the arc would sink lower with each frame.
                own.Position += velocity * delta - Vector3::Up() * (Fall * delta * delta);
                velocity -= Vector3::Up() * (JumpToTargetData::Gravity * delta);
            });
    }
};

// ---- Systems that only set a target position or direction
struct SendMoversSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        // The changes below are recorded in this buffer, not made while the loops iterate.
        auto& commands = Commands<BeginPresentation>();
        // The direction is taken from the rotation once. After that the filter excludes the
        // entity, so other systems may change the direction without it being reset here.
        ForEach<With<MoveStraightForward>, Without<MovementDirection>>(
            [&](Entity who, const LocalTransform& own) { commands.Add(who, MovementDirection{own.Forward()}); });
        // Computed when the target changes, not while it moves: the source keeps a straight
        // course.
        ForEach<With<MoveToAffectedTarget>, Changed<AffectedTargetComponent>>(
            [&](const AffectedTargetComponent& target, const SourceComponent& source) {
                const WorldTransform *from = world.Find<WorldTransform>(source.Value),
                                     *to = world.Find<WorldTransform>(target.Value);
                // A zero vector stands for no direction, here when either entity has no
                // WorldTransform; nothing is sent then.
                Vector3 way = from && to ? Normalize(to->Position() - from->Position()) : Vector3();
                if (way != Vector3()) commands.Add(source.Value, MovementDirection{way});
            });
        // Has no Changed filter, so the target position is renewed in each update and tracks a
        // moving leader.
        ForEach([&](const FollowAffectedTarget& follow, const SourceComponent& source,
                    const AffectedTargetComponent& target) {
            Entity follower = source.Value, leader = target.Value;
            if (follow.ReverseOrder) std::swap(follower, leader);
            const WorldTransform* place = world.Find<WorldTransform>(leader);
            if (!place) return; // the target is gone: keep its last position
            const SimpleBool3& lock = follow.LockAxis;
            // The radius is passed squared: a Radius of 3 becomes 9.
            commands.Add(follower, ChaseTargetEntity{leader, {lock.x, lock.y, lock.z}},
                         TargetPosition{place->Position(), follow.Radius * follow.Radius}, MoveTowardTarget{});
        });
        borders.clear();
        ForEach([&](const WorldBorderComponent& border) { borders.push_back(border); });
        // Near dereferences the nearest border and so needs at least one. Code that works without
        // borders belongs above this line.
        if (borders.empty()) return;
        ForEach<Changed<MoveToRandomTargetInRange>>(
            [&](const MoveToRandomTargetInRange& wander, const AffectedTargetComponent& target) {
                const LocalTransform* place = world.Find<LocalTransform>(target.Value);
                if (place)
                    commands.Add(target.Value, TargetPosition{Near(place->Position, wander.Range), 0.5f},
                                 MoveTowardTarget{});
            });
        // No MoveTowardTarget is added here: the entity gets a position, which JumpToTargetSystem
        // for example can use, but no order to walk.
        ForEach<Changed<RandomTargetPositionInRange>>(
            [&](Entity who, const RandomTargetPositionInRange& range, const LocalTransform& own) {
                commands.Add(who, TargetPosition{Near(own.Position, range.Range), 0.5f});
            });
    }

private:
    // Returns a random position within the nearest border: a region and dungeon rooms may be loaded at the same time.
    Vector3 Near(Vector3 place, float range) const {
        // Each axis is drawn separately, so the area is a square: with range 10 a corner is about
        // 14.1 units away.
        const float z = place.z + GlobalRandom::NextFloat(-range, range),
                    x = place.x + GlobalRandom::NextFloat(-range, range);
        // The distance to a border is that to the clamped place, so it is 0 for a border that
        // contains the place; on a tie the first one wins. The start position decides, not the
        // drawn one, so a point that falls into a neighbouring area is pulled back.
        const WorldBorderComponent& nearest = *std::ranges::min_element(
            borders, {}, [&](const auto& border) { return DistanceSquared(place, Clamp(place, border)); });
        // With Right at 50, a place at x 48 and an offset of 5, the drawn 53 becomes 50.
        return Clamp({x, place.y, z}, nearest);
    }
    // Limits x and z and keeps the height. std::clamp requires Left <= Right and Back <= Front.
    static Vector3 Clamp(Vector3 place, const WorldBorderComponent& border) {
        return {std::clamp(place.x, border.Left, border.Right), place.y,
                std::clamp(place.z, border.Back, border.Front)};
    }

    // Refilled in each update before Near is called; as a member it keeps its memory between
    // updates.
    std::vector<WorldBorderComponent> borders;
};

// ---- Converters

namespace {
template<class Component> using Mark = Adds<Component, IAbilityActionComponentConverter>;

struct CurveConverter : IAbilityActionComponentConverter {
    float Distance = 10, MoveSpeedMultiplier = 1, RotateSpeedMultiplier = 1, CurveAngleDegree = 90;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        commands.Add(entity, CurveForward{Distance, MoveSpeedMultiplier * 10, RotateSpeedMultiplier * 2 * Pi,
                                          CurveAngleDegree * DegToRad});
    }
    REFLECT(CurveConverter, Distance, MoveSpeedMultiplier, RotateSpeedMultiplier, CurveAngleDegree)
};
} // namespace

// Defined in Turns.cpp.
void RegisterTurns(SystemList& systems);

void RegisterMovers(SystemList& systems) {
    systems.Add<CurveForwardSystem, UpdateTargetProjectileSystem, JumpToTargetSystem, SendMoversSystem>();
    RegisterTurns(systems);
    ConverterNames("REDIzar.Systems.VisualEffectSystems.Components", "REDIzar")
        .Add<CurveConverter>("CurveForward+_")
        .Add<Mark<MoveStraightForward>>("MoveStraightForward+_")
        .Add<Mark<MoveToAffectedTarget>>("MoveToAffectedTarget+_")
        .Add<Sets<FollowAffectedTarget, IAbilityActionComponentConverter>>("FollowAffectedTarget+_")
        .Add<Sets<MoveToRandomTargetInRange, IAbilityActionComponentConverter>>("MoveToRandomTargetInRange+_");
    ConverterNames("REDIzar.Systems.VisualEffectSystems.Systems", "REDIzar")
        .Add<Sets<JumpToTargetData, IAbilityActionComponentConverter>>("JumpToTargetData")
        .Add<Sets<RandomTargetPositionInRange, IAbilityActionComponentConverter>>("RandomTargetPositionInRange");
}

} // namespace Foundation
