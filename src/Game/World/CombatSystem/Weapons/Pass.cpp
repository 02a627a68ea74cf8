// Sweeping attack: a weapon flies to the side of its target, crosses it in a straight line, and returns.

#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/World/CombatSystem/Weapons/Systems.h"

namespace Game {

// Turns a request on an effect into a three-phase flight of one weapon. Begin computes the whole
// path in world space, detaches the weapon and stores everything in the flight component, so the
// effect isn't needed afterwards. Fly then advances the phase stored there: approach at movement
// speed, a sweep timed by its duration, and a return to the holder's current position. At the end
// the weapon is attached again, if its holder still exists.
struct ForceRotationSystem;

namespace {

struct MoveWeaponOverAffectedTargetStraightForward {
    float StartOffsetX = -2, StartOffsetZ = 2; // from the target, in the holder's local space
    float PassDistance = 10, PassDuration = 1; // metres along +x, seconds
    Vector3 FixedRotationEuler{90, 0, 0};      // degrees, during the sweep
    Vector3 MoveToSpotLookRotationOffsetEuler; // degrees, on the way there
    // false: aims at the target's own position even if it has a weak point.
    bool UseWeakPoint = true;
    REFLECT(MoveWeaponOverAffectedTargetStraightForward, StartOffsetX, StartOffsetZ, PassDistance, PassDuration,
            FixedRotationEuler, MoveToSpotLookRotationOffsetEuler, UseWeakPoint)
};

// Passed through in this order. Fly handles one phase per frame, so a new phase first moves the
// weapon in the next frame.
enum class PassPhase { Approach, Sweep, Return };
REFLECT_ENUM(PassPhase, Approach, Sweep, Return)

struct MovingWeaponOverAffectedTargetStraightForward {
    // World positions, fixed when the flight begins. The sweep doesn't follow a target that moves.
    Vector3 PassStartPosition, PassEndPosition;
    Vector3 ReturnPosition; // only for a weapon that has lost its holder
    Quaternion FixedRotation, MoveToSpotLookRotationOffset;
    // PassTimer counts up from 0 during the sweep. Begin keeps MovementSpeed above 0 and
    // PassDuration at 0.01 or more, so Fly can divide by the duration.
    float MovementSpeed = 0, PassDuration = 0, PassTimer = 0;
    PassPhase Phase = PassPhase::Approach;
};

struct MoveWeaponOverAffectedTargetStraightForwardSystem final : System {
    // Later in the frame than ForceRotationSystem, so that system can't replace a rotation written
    // here before the next frame.
    static constexpr auto Order = In<AbilityVisualEffectGroup>.After<ForceRotationSystem>();

    void OnUpdate() override {
        auto& commands = Commands<BeginPresentation>();
        ForEach<With<LocalTransform>>([&](Entity effect, const MoveWeaponOverAffectedTargetStraightForward& request,
                                          const CasterComponent& caster, const SourceComponent& source,
                                          const AffectedTargetComponent& target) {
            // The request is kept and tried again until the target has a transform.
            if (!world.Has<WorldTransform>(target.Value)) return;
            // The first of these that is a weapon flies: the source, then the caster, then the
            // effect itself.
            for (Entity weapon : {source.Value, caster.Value, effect}) {
                if (!world.Has<WeaponInfo>(weapon)) continue;
                Begin(commands, effect, request, weapon, caster.Value, target.Value);
                break;
            }
            // Removed even if no weapon was found or the weapon is already in flight, so such a
            // request is lost and doesn't start later.
            commands.Remove<MoveWeaponOverAffectedTargetStraightForward>(effect);
        });
        ForEach([&](Entity weapon, MovingWeaponOverAffectedTargetStraightForward& flight, LocalTransform& own) {
            Fly(commands, weapon, flight, own);
        });
    }

private:
    // Returns the weapon's current position on its ring.
    std::optional<Vector3> HomeOf(Entity weapon) const {
        const WeaponHolderOwner* hangs = world.Find<WeaponHolderOwner>(weapon);
        const WorldTransform* holder = hangs ? world.Find<WorldTransform>(hangs->Value) : nullptr;
        const WeaponInfo* info = world.Find<WeaponInfo>(weapon);
        // No value means that the weapon has lost its holder or isn't a weapon; callers then use a
        // stored or current position.
        if (!holder || !info) return std::nullopt;
        return holder->Value.Point(info->WeaponLocalPosition);
    }

    // 0 stands for "unknown" too; Begin then tries the effect, and at last uses 10.
    float SpeedOf(Entity entity) const {
        const StatHashMap* stats = world.Find<StatHashMap>(entity);
        return stats ? stats->Current(StatName::MovementSpeed) : 0;
    }

    void Begin(CommandBuffer& commands, Entity effect, const MoveWeaponOverAffectedTargetStraightForward& request,
               Entity weapon, Entity caster, Entity target) {
        const LocalTransform* own = world.Find<LocalTransform>(weapon);
        // A running flight isn't disturbed by a second request.
        if (!own || world.Has<MovingWeaponOverAffectedTargetStraightForward>(weapon)) return;
        const WeakPoint* weak = request.UseWeakPoint ? world.Find<WeakPoint>(target) : nullptr;
        const WorldTransform* aim = weak ? world.Find<WorldTransform>(weak->WeakPointEntity) : nullptr;
        // The caller has checked the target's transform, so `aim` is not null from here on.
        if (!aim) aim = world.Find<WorldTransform>(target);

        const WeaponHolderOwner* hangs = world.Find<WeaponHolderOwner>(weapon);
        // The path is oriented by the weapon's holder, otherwise by the caster, and without both
        // by the world axes.
        const WorldTransform* base = hangs ? world.Find<WorldTransform>(hangs->Value) : nullptr;
        if (!base) base = world.Find<WorldTransform>(caster);
        // Projects an axis onto the ground and restores its length, so a tilted holder doesn't
        // tilt the path: (0.6, 0.8, 0) becomes (1, 0, 0). A vertical axis, or the zero axis of a
        // hidden holder, has no such direction and gives the fallback.
        auto level = [](Vector3 axis, Vector3 fallback) {
            const Vector3 flat = Normalize(Vector3{axis.x, 0, axis.z});
            return flat == Vector3() ? fallback : flat;
        };
        const Vector3 right = level(base ? base->Value.X : Vector3(), Vector3::Right());
        const Vector3 forward = level(base ? base->Value.Z : Vector3(), Vector3::Forward());
        // With the default values, an unrotated holder and a target at (10, 0, 5), the sweep
        // starts at (8, 0, 7) and ends at (18, 0, 7).
        const Vector3 start = aim->Position() + right * request.StartOffsetX + forward * request.StartOffsetZ;

        const WorldTransform* place = world.Find<WorldTransform>(weapon);
        const Vector3 home = HomeOf(weapon).value_or(place ? place->Position() : own->Position);
        float speed = SpeedOf(weapon);
        if (speed <= 0) speed = SpeedOf(effect);
        commands.Remove<Parent>(weapon);
        // Position and rotation are given in world space because the weapon has no parent from now
        // on. The scale is carried over, and StopAimComponentTag stays until the return is
        // complete.
        commands.Add(weapon, LocalTransform{home, place ? place->Value.Rotation() : own->Rotation, own->Scale},
                     StopAimComponentTag{},
                     MovingWeaponOverAffectedTargetStraightForward{
                         .PassStartPosition = start,
                         .PassEndPosition = start + right * request.PassDistance,
                         .ReturnPosition = home,
                         .FixedRotation = Quaternion::Euler(request.FixedRotationEuler),
                         .MoveToSpotLookRotationOffset = Quaternion::Euler(request.MoveToSpotLookRotationOffsetEuler),
                         .MovementSpeed = speed > 0 ? speed : 10,
                         .PassDuration = request.PassDuration > 0.01f ? request.PassDuration : 0.01f});
    }

    void Fly(CommandBuffer& commands, Entity weapon, MovingWeaponOverAffectedTargetStraightForward& flight,
             LocalTransform& own) {
        const float delta = Time().Delta, step = flight.MovementSpeed * delta;
        const Vector3 start = flight.PassStartPosition;
        switch (flight.Phase) {
        case PassPhase::Approach:
            own.Position = MoveTowards(own.Position, start, step);
            // Squared, so the approach ends 0.1 units from the start. Until then the weapon faces
            // the start, turned by the offset.
            if (DistanceSquared(own.Position, start) > 0.01f) {
                own.Rotation = Quaternion::LookRotation(start - own.Position) * flight.MoveToSpotLookRotationOffset;
                break;
            }
            // Sets the exact start, so the small rest of the approach doesn't shift the sweep.
            own = {start, flight.FixedRotation, own.Scale};
            flight.Phase = PassPhase::Sweep;
            // Reported on the change of phase, hence once per flight and before the sweep moves
            // the weapon.
            CompleteTriggersOf<TriggerWhenCasterReachAttackRange>(world, commands, weapon);
            break;
        case PassPhase::Sweep: {
            flight.PassTimer += delta;
            // Time alone decides the position, not MovementSpeed. With a duration of 1 and frames
            // of 0.25 seconds, the shares are 0.25, 0.5, 0.75 and 1, and the last one ends the
            // sweep exactly at PassEndPosition.
            const float share = Clamp01(flight.PassTimer / flight.PassDuration);
            own = {Lerp(start, flight.PassEndPosition, share), flight.FixedRotation, own.Scale};
            if (share >= 1) flight.Phase = PassPhase::Return;
            break;
        }
        case PassPhase::Return: {
            // Asked for in each frame, since the holder may move, change its ring or disappear
            // during the return.
            const std::optional<Vector3> home = HomeOf(weapon);
            const Vector3 goal = home.value_or(flight.ReturnPosition);
            own = {MoveTowards(own.Position, goal, step), flight.FixedRotation, own.Scale};
            if (DistanceSquared(own.Position, goal) > 0.1f) break;
            commands.Remove<MovingWeaponOverAffectedTargetStraightForward>(weapon);
            commands.Remove<StopAimComponentTag>(weapon);
            // A value proves that the holder link and WeaponInfo exist, so both can be read
            // without a check. A weapon without a home stays detached at ReturnPosition.
            if (home)
                commands.Add(
                    weapon, Parent{world.Get<WeaponHolderOwner>(weapon).Value},
                    LocalTransform{world.Get<WeaponInfo>(weapon).WeaponLocalPosition, own.Rotation, own.Scale});
            break;
        }
        }
    }
};

} // namespace

void RegisterWeaponPass(SystemList& systems) {
    systems.Add<MoveWeaponOverAffectedTargetStraightForwardSystem>();
    CombatWords().Add<ActionWord<MoveWeaponOverAffectedTargetStraightForward>>(
        "MoveWeaponOverAffectedTargetStraightForward+_");
}

} // namespace Game
