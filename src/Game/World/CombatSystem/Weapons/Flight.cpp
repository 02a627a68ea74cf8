// Flight of a weapon: leaves its holder, attacks from its attack range, and returns.
// Flies straight at the target, or to its nearer side.

#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/World/CombatSystem/Weapons/Systems.h"

namespace Game {

namespace {

// Requests on effects whose source is the weapon. The flight restarts in each frame in which the request exists.
struct MoveToAffectedTargetAttackableRange {
    float WaitDuration = 0;     // seconds at the attack point
    float EarlyTriggerTime = 0; // the arrival is reported so many seconds early
    REFLECT(MoveToAffectedTargetAttackableRange, WaitDuration, EarlyTriggerTime)
};
// Stops beside the target along the world x axis, whichever side is nearer. The distance is the
// weapon's AttackRange plus ExtraDistanceFromAttackableRange.
struct ForceMoveToAttackableRangePoint {
    float WaitDuration = 0, OffsetZ = 0, ExtraDistanceFromAttackableRange = 0, EarlyTriggerTime = 0;
    REFLECT(ForceMoveToAttackableRangePoint, WaitDuration, OffsetZ, ExtraDistanceFromAttackableRange, EarlyTriggerTime)
};

// On the weapon during its flight.
struct MovingToAffectedTargetAttackableRange {
    // World positions, computed once by Start. They follow a moving target only as long as the
    // request restarts the flight.
    Vector3 Destination, LookPosition;
    bool IsMovingToDestination = true; // false: on its way back
    // Keeps the arrival from being reported twice in one flight. A restart clears it.
    bool IsTriggered = false;
    float Cooldown = 0; // remaining seconds at the attack point
    float EarlyTriggerTime = 0, MovementSpeed = 0;
    REFLECT(MovingToAffectedTargetAttackableRange, Destination, LookPosition, IsMovingToDestination, IsTriggered,
            Cooldown, EarlyTriggerTime, MovementSpeed)
};

// Start turns a request into the flight component, and Fly moves each weapon that has one until
// Return removes it. Structural changes go through the command buffer, so a flight requested in
// this frame moves in a later one.
struct WeaponMoveToAffectedTargetAttackableRangeSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginPresentation>();
        Fly(commands); // first, so that a weapon that returns in this frame can be sent out again
        ForEach([&](const ForceMoveToAttackableRangePoint& request, const SourceComponent& weapon,
                    const AffectedTargetComponent& target) {
            Start(commands, request, weapon.Value, target.Value, [&](Vector3 from, Vector3 to, float range) {
                // With a range of 3 and an extra distance of 1, a target at x = 10 gives the
                // points x = 6 and x = 14, and a weapon at x = 0 takes 6. If both are equally far,
                // the point on the +x side is taken.
                const Vector3 side{range + request.ExtraDistanceFromAttackableRange, 0, 0};
                to.z -= request.OffsetZ;
                return DistanceSquared(from, to - side) < DistanceSquared(from, to + side) ? to - side : to + side;
            });
        });
        ForEach([&](const MoveToAffectedTargetAttackableRange& request, const SourceComponent& weapon,
                    const AffectedTargetComponent& target) {
            Start(commands, request, weapon.Value, target.Value, [](Vector3 from, Vector3 to, float range) {
                // Stops short of the target by the range: from x = 0 to a target at x = 10 with
                // range 3, the point is x = 7. A weapon already closer than its range backs away.
                // If both positions coincide there is no direction, and the weapon stays where it
                // is.
                const Vector3 way = Normalize(to - from);
                return way == Vector3() ? from : to - way * range;
            });
        });
    }

private:
    // Shared by both requests, which differ only in `pointOf`: it gets the weapon position, the
    // target position and the attack range, and returns the destination.
    template<class Request, class PointOf>
    void Start(CommandBuffer& commands, const Request& request, Entity weapon, Entity target, PointOf&& pointOf) {
        // Aims at the weak point if the target has one with a transform, otherwise at the target
        // itself.
        const WeakPoint* weak = world.Find<WeakPoint>(target);
        const WorldTransform* to = weak ? world.Find<WorldTransform>(weak->WeakPointEntity) : nullptr;
        if (!to) to = world.Find<WorldTransform>(target);
        const WorldTransform* from = world.Find<WorldTransform>(weapon);
        const StatHashMap* stats = world.Find<StatHashMap>(weapon);
        if (!to || !from || !stats || !world.Has<WeaponInfo>(weapon)) return; // tried again while the request exists
        // IsMovingToDestination and IsTriggered keep their defaults, so a weapon on its way back
        // turns round and reports its arrival anew.
        commands.Add(
            weapon, StopAimComponentTag{},
            MovingToAffectedTargetAttackableRange{
                .Destination = pointOf(from->Position(), to->Position(), stats->Current(StatName::AttackRange)),
                .LookPosition = to->Position(),
                .Cooldown = request.WaitDuration,
                .EarlyTriggerTime = request.EarlyTriggerTime,
                .MovementSpeed = stats->Current(StatName::MovementSpeed)});
    }

    void Fly(CommandBuffer& commands) {
        arrived.clear();
        returned.clear();
        ForEach([&, delta = Time().Delta](Entity weapon, MovingToAffectedTargetAttackableRange& flight,
                                          LocalTransform& own, const WorldTransform& place, const WeaponInfo& info,
                                          const WeaponHolderOwner& hangs) {
            const WorldTransform* holder = world.Find<WorldTransform>(hangs.Value);
            if (!holder) return;
            // Home is recomputed in each frame, so the weapon follows a moving holder and a
            // changed ring place. Only the holder's position counts here, not its rotation or
            // scale.
            const Vector3 at = place.Position(), home = holder->Position() + info.WeaponLocalPosition;
            const float step = flight.MovementSpeed * delta;
            // Without a parent the local transform is the world transform, so the position has to
            // be replaced by the world one together with the removal. Otherwise the weapon would
            // jump to its small local offset near the world origin.
            if (world.Has<Parent>(weapon)) { // first detaches from its holder
                commands.Remove<Parent>(weapon);
                commands.Add(weapon, LocalTransform{home, own.Rotation});
            }
            if (!flight.IsMovingToDestination) {
                own.Position = MoveTowards(own.Position, home, step);
                // The limit is a squared distance, so the weapon is taken back from about 0.32
                // units away.
                if (DistanceSquared(at, home) < 0.1f) Return(commands, weapon, hangs.Value, info, own.Rotation);
                return;
            }
            const float left = Distance(at, flight.Destination);
            const bool isThere = left < 0.01f;
            // Compares the remaining flight time with the early time: 2 units at speed 10 are 0.2
            // seconds, which triggers for an EarlyTriggerTime of 0.25 but not for 0.1. With 0 the
            // weapon must really be there.
            if (!flight.IsTriggered &&
                (left / flight.MovementSpeed < flight.EarlyTriggerTime || (isThere && flight.EarlyTriggerTime == 0))) {
                flight.IsTriggered = true;
                arrived.push_back(weapon);
            }
            if (isThere) {
                flight.Cooldown -= delta;
            } else {
                own.Position = MoveTowards(own.Position, flight.Destination, step);
                const Vector3 look = flight.LookPosition - at;
                // A zero vector gives no direction to look in, so the old rotation is kept.
                if (look != Vector3()) own.Rotation = Quaternion::LookRotation(look);
            }
            if (flight.Cooldown <= 0) flight.IsMovingToDestination = false;
        });
        CompleteTriggersOf<TriggerWhenCasterReachAttackRange>(world, commands, arrived);
        CompleteTriggersOf<TriggerWhenWeaponCompleteReturn>(world, commands, returned);
    }

    // Ends the flight: without its component, Fly no longer finds the weapon. As a child of the
    // holder again, it gets its ring place as local position.
    void Return(CommandBuffer& commands, Entity weapon, Entity holder, const WeaponInfo& info, Quaternion turn) {
        commands.Remove<MovingToAffectedTargetAttackableRange>(weapon);
        commands.Remove<StopAimComponentTag>(weapon);
        commands.Remove<Cooldown>(weapon);
        commands.Add(weapon, Parent{holder}, LocalTransform{info.WeaponLocalPosition, turn});
        returned.push_back(weapon);
    }

    std::vector<Entity> arrived, returned; // in this frame
};

} // namespace

void RegisterWeaponFlight(SystemList& systems) {
    systems.Add<WeaponMoveToAffectedTargetAttackableRangeSystem>();
    CombatWords()
        .Add<ActionWord<ForceMoveToAttackableRangePoint>>("ForceMoveToAttackableRangePoint+_")
        .Add<ActionWord<MoveToAffectedTargetAttackableRange>>("MoveToAffectedTargetAttackableRange+_")
        .Add<ConditionWord<TriggerWhenCasterReachAttackRange>>("TriggerWhenCasterReachAttackRange+_")
        .Add<ConditionWord<TriggerWhenWeaponCompleteReturn>>("TriggerWhenWeaponCompleteReturn+_");
}

} // namespace Game
