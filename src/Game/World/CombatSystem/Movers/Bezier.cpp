// Projectiles on a Bézier curve with random offsets.

#include "Foundation/EntityCore/GlobalRandom.h"
#include "Game/World/CombatSystem/Movers/Systems.h"

namespace Game {

namespace {

// Flies an entity along a cubic curve towards the target it chases. The curve component is put on
// by the authoring converter, or on an effect's target by an attach request, and starts without
// points. The first update that finds a target draws the control points; later ones move only the
// end, advance the parameter by the movement speed and place the entity. On landing, the waiting
// triggers are completed and the curve is removed.
struct OffsetRange {
    float Min = 0, Max = 0;
    float Draw() const { return GlobalRandom::NextFloat(Min, Max); }
    REFLECT(OffsetRange, Min, Max)
};

struct MoveBezierToTarget {
    OffsetRange UpOffsetRange, RightOffsetRange;
    bool UseTargetFowardAsOffsetDirection = false; // the offsets depend on the projectile's initial direction
    // Stays false until a target has been found; the system relies on this to tell a curve without
    // points from a running one.
    bool IsInitialized = false;
    float TimeElapsed = 0; // curve parameter, 0 to 1
    Vector3 Start, ControlPoint1, ControlPoint2, End;
    REFLECT(MoveBezierToTarget, UpOffsetRange, RightOffsetRange, UseTargetFowardAsOffsetDirection, IsInitialized,
            TimeElapsed, Start, ControlPoint1, ControlPoint2, End)

    void InitPosition(Vector3 start, Vector3 end, Vector3 forward) {
        Start = start;
        End = end;
        TimeElapsed = 0;
        IsInitialized = true;
        float up = UpOffsetRange.Draw(), right = RightOffsetRange.Draw();
        // Along z only the upward offset remains, along x only the sideways one: with forward (1,
        // 0, 0), up becomes 0 and a right of 3 becomes -3.
        if (UseTargetFowardAsOffsetDirection) up *= std::abs(forward.z), right *= -forward.x;
        const Vector3 way = Normalize(End - Start);
        // Up is the world's axis, right is relative to the flight. For a flight along +z with up 2
        // and right 3 the bulge is (3, 2, 0).
        const Vector3 bulge = Vector3::Up() * up + Quaternion::LookRotation(way) * Vector3::Right() * right;
        // Both control points get the same bulge, so the path bends to one side. They carry 3/8 of
        // the weight each at the middle of the curve, so a bulge of 4 shifts it by 3 there. The
        // random shift along the way varies the shape, not the side.
        ControlPoint1 = Start + bulge + way * GlobalRandom::NextFloat(-2, 2);
        ControlPoint2 = End + bulge + way * GlobalRandom::NextFloat(-2, 2);
    }
    // Repeated linear interpolation between the four points; gives Start at 0 and End at 1.
    Vector3 GetCubicBezier() const {
        const float t = TimeElapsed;
        const Vector3 middle = Lerp(ControlPoint1, ControlPoint2, t);
        const Vector3 early = Lerp(Lerp(Start, ControlPoint1, t), middle, t);
        return Lerp(early, Lerp(middle, Lerp(ControlPoint2, End, t), t), t);
    }
};

// Moves the target of an effect along such a curve.
struct AttachMoveBezierToTarget {
    OffsetRange UpOffset, RightOffset;
    REFLECT(AttachMoveBezierToTarget, UpOffset, RightOffset)
};

// Completed for the flyer when its curve ends, also when it never had a target.
struct TriggerWhenBezierLand {};

struct MoveBezierToTargetSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginInitialization>();
        ForEach([&](Entity flyer, MoveBezierToTarget& curve, LocalTransform& own, const StatHashMap& stats,
                    const ChaseTargetEntity& chase) {
            const WorldTransform* target = world.Find<WorldTransform>(chase.Value);
            if (target) {
                if (!curve.IsInitialized) curve.InitPosition(own.Position, target->Position(), own.Forward());
                // Follows a moving target. Once the target is gone, the last known position stays
                // the end.
                curve.End = target->Position();
            }
            // Still uninitialised here means that no target was ever found, which counts as
            // landing at once. The limit is a squared distance, so about 0.32 units.
            if (!curve.IsInitialized || DistanceSquared(own.Position, curve.End) < 0.1f) {
                CompleteTriggersOf<TriggerWhenBezierLand>(world, commands, flyer);
                commands.Remove<MoveBezierToTarget>(flyer);
                // Without a target, a projectile flies on until its life time is over.
                if (!target && world.Has<EndTimeComponent>(flyer)) commands.Add(flyer, MovementDirection{Ahead(own)});
                return;
            }
            // The speed sets the duration, not the pace along the path: 10 takes one second for
            // the whole curve and 5 takes two, however long it is.
            curve.TimeElapsed += Time().Delta * stats.Current(StatName::MovementSpeed) / 10;
            const Vector3 next = curve.GetCubicBezier();
            // The rotation follows the step just made, so it needs the old position, which is
            // still in place while the new value is built.
            own = {next, Quaternion::LookRotation(next - own.Position), own.Scale};
        });

        auto& now = Commands<BeginPresentation>();
        ForEach([&](const AttachMoveBezierToTarget& request, const AffectedTargetComponent& target,
                    const ChaseTargetEntity& chase) {
            // Only the two ranges are given, in the order of the fields. The rest keeps its
            // defaults, so the curve starts from wherever the target is when the system first
            // meets it.
            now.Add(target.Value, MoveBezierToTarget{request.UpOffset, request.RightOffset}, chase);
        });
    }

private:
    // Drops the vertical part, so that the flight goes on level.
    static Vector3 Ahead(const LocalTransform& own) {
        const Vector3 forward = own.Forward();
        return Normalize(Vector3{forward.x, 0, forward.z});
    }
};

struct MoveBezierToTargetAuthoring : IAbilityActionComponentConverter {
    OffsetRange UpOffset, RightOffset;
    bool UseTargetFowardAsOffsetDirection = false;
    // The points cannot be set yet; IsInitialized stays false and the system fills them in.
    void Convert(CommandBuffer& commands, Entity entity) const override {
        commands.Add(entity, MoveBezierToTarget{UpOffset, RightOffset, UseTargetFowardAsOffsetDirection});
    }
    REFLECT(MoveBezierToTargetAuthoring, UpOffset, RightOffset, UseTargetFowardAsOffsetDirection)
};

} // namespace

void RegisterBezierMover(SystemList& systems) {
    systems.Add<MoveBezierToTargetSystem>();
    CombatWords()
        .Add<ActionWord<AttachMoveBezierToTarget>>("AttachMoveBezierToTarget+_")
        .Add<MoveBezierToTargetAuthoring>("MoveBezierToTargetAuthoring")
        .Add<ConditionWord<TriggerWhenBezierLand>>("TriggerWhenBezierLand+_");
}

} // namespace Game
