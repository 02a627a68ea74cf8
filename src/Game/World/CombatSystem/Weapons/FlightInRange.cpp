// Thrown weapon: flies to the target's position, stays there for a moment,
// and returns to its holder, even if he has moved.

#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/World/CombatSystem/Weapons/Systems.h"

namespace Game {

namespace {

// Sends a weapon to where its target stood at the moment of the throw, and brings it back. Throw
// turns a request into a flight component and detaches the weapon; FlyOut moves it in world space
// until it is within its attack range, and lets it wait there. FlyOut then attaches it to the
// holder again, and FlyBack moves it in the holder's local space to its place on the ring. The
// presence of Parent separates the two ways, and both report to the waiting triggers.
struct WeaponMoveToAffectedTargetInRange {
    float WaitDuration = 0; // seconds at the target position
    REFLECT(WeaponMoveToAffectedTargetInRange, WaitDuration)
};

// While weapons are hidden, their holder has scale 0, and local positions can't be computed.
bool IsShown(const Matrix4& holder) { return LengthSquared(holder.X) > 1e-6f; }

struct WeaponMoveToAffectedTargetInRangeSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginPresentation>();
        ForEach([&](Entity request, const WeaponMoveToAffectedTargetInRange& wish, const CasterComponent& caster,
                    const SourceComponent& source, const AffectedTargetComponent& target) {
            // The source is preferred, and the caster is the fallback. If neither is a weapon, the
            // request is left untouched.
            const Entity weapon = world.Has<WeaponInfo>(source.Value) ? source.Value : caster.Value;
            if (!world.Has<WeaponInfo>(weapon)) return;
            const bool isOut =
                world.Has<WeaponMovingToAffectedTargetInRange>(weapon) || world.Has<WeaponMovingBackToLocal>(weapon);
            // A request for a weapon that is already out is dropped, not queued. If Throw fails,
            // the request stays and is tried again in the next frame.
            if (isOut || Throw(commands, weapon, target.Value, wish.WaitDuration))
                commands.Remove<WeaponMoveToAffectedTargetInRange>(request);
        });
        FlyOut(commands);
        FlyBack(commands);
    }

private:
    // Returns false if a component is missing, which may still be added.
    bool Throw(CommandBuffer& commands, Entity weapon, Entity target, float waitDuration) {
        const WorldTransform* to = world.Find<WorldTransform>(target);
        const Parent* parent = world.Find<Parent>(weapon);
        const WorldTransform* holder = parent ? world.Find<WorldTransform>(parent->Value) : nullptr;
        const StatHashMap* stats = world.Find<StatHashMap>(weapon);
        const StatDataElement* speed = stats ? stats->Find(StatName::MovementSpeed) : nullptr;
        const StatDataElement* range = stats ? stats->Find(StatName::AttackRange) : nullptr;
        // A holder with scale 0 has no usable inverse matrix, so the throw waits until the weapons
        // are shown.
        if (!to || !holder || !speed || !range || !IsShown(holder->Value)) return false;
        // Nothing here updates the destination later, so a target that moves away is not followed.
        const Vector3 seen = Inverse(holder->Value).Point(to->Position());
        commands.Add(weapon, WeaponMovingToAffectedTargetInRange{seen, holder->Value.Point(seen), 0, waitDuration,
                                                                 speed->CurrentValue(), range->CurrentValue()});
        commands.Remove<Parent>(weapon);
        // Once detached, the weapon needs its ring place in world space: a holder at x = 5 without
        // rotation or scaling and a place at x = 2 give x = 7.
        commands.Add(weapon, LocalTransform{holder->Value.Point(world.Get<WeaponInfo>(weapon).WeaponLocalPosition)});
        return true;
    }

    void FlyOut(CommandBuffer& commands) {
        arrived.clear();
        ForEach<Without<Parent>>([&, delta = Time().Delta](Entity weapon, WeaponMovingToAffectedTargetInRange& flight,
                                                           LocalTransform& own, const WeaponInfo& info,
                                                           const WeaponHolderOwner& hangs) {
            const Vector3 way = flight.localToWorldDestination - own.Position;
            // A squared distance, hence the comparison with the squared range: with range 3 the
            // weapon flies on while this is 9 or more.
            const float left = LengthSquared(way);
            if (left >= flight.AttackRange * flight.AttackRange) {
                own.Position = MoveTowards(own.Position, flight.localToWorldDestination, flight.MovementSpeed * delta);
                // LookRotation needs a finite direction that isn't zero; otherwise the old
                // rotation stays.
                if (std::isfinite(left) && left > 1e-6f) own.Rotation = Quaternion::LookRotation(way);
                return;
            }
            // Added in each frame of the wait, so a trigger that begins to wait after the arrival
            // is completed too.
            arrived.push_back(weapon);
            flight.CurrentWaitDuration += delta;
            const WorldTransform* holder = world.Find<WorldTransform>(hangs.Value);
            // Without a holder transform there is nowhere to return to, so the weapon stays until
            // there is one.
            if (flight.CurrentWaitDuration < flight.WaitDuration || !holder) return;
            // Converts the world position into the space of the new parent, so that the weapon
            // doesn't jump when attached. Under a hidden holder this can't be computed, and the
            // weapon goes straight to its place.
            const Vector3 place =
                IsShown(holder->Value) ? Inverse(holder->Value).Point(own.Position) : info.WeaponLocalPosition;
            commands.Remove<WeaponMovingToAffectedTargetInRange>(weapon);
            commands.Add(weapon, WeaponMovingBackToLocal{flight.MovementSpeed}, Parent{hangs.Value},
                         LocalTransform{place});
        });
        CompleteTriggersOf<TriggerWhenCasterReachAttackRange>(world, commands, arrived);
    }

    void FlyBack(CommandBuffer& commands) {
        arrived.clear();
        ForEach<With<Parent>>([&, delta = Time().Delta](Entity weapon, const WeaponMovingBackToLocal& flight,
                                                        LocalTransform& own, const WeaponInfo& info) {
            // Both positions are local to the holder, so its movement carries the weapon along and
            // needs no correction here.
            own.Position = MoveTowards(own.Position, info.WeaponLocalPosition, flight.MovementSpeed * delta);
            // Squared limit, about 0.32 units. The rest is skipped by setting the exact place, so
            // no error remains on the ring.
            if (DistanceSquared(own.Position, info.WeaponLocalPosition) >= 0.1f) return;
            own.Position = info.WeaponLocalPosition;
            commands.Remove<WeaponMovingBackToLocal>(weapon);
            arrived.push_back(weapon);
        });
        CompleteTriggersOf<TriggerWhenWeaponCompleteReturn>(world, commands, arrived);
    }

    std::vector<Entity> arrived; // in this frame
};

} // namespace

// The two conditions completed by this system get their words in RegisterWeaponFlight.
void RegisterWeaponFlightInRange(SystemList& systems) {
    systems.Add<WeaponMoveToAffectedTargetInRangeSystem>();
    CombatWords().Add<ActionWord<WeaponMoveToAffectedTargetInRange>>("WeaponMoveToAffectedTargetInRange+_");
}

} // namespace Game
