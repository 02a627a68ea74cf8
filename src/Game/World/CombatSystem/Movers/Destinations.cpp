// Destinations for movement: beside the target, the first found target, a random point nearby.

#include "Foundation/EntityCore/GlobalRandom.h"
#include "Foundation/REDIzar/TargetDetectionSystems/Targets.h"
#include "Game/World/CombatSystem/Movers/Systems.h"

namespace Game {

namespace {

// Moves the effect's source to an offset from the target.
struct MoveToAffectedTargetOffsetPosition {
    Vector3 Offset; // from the target, along the world's axes
    // Distance at which the mover has arrived; negative values count as 0.
    float Radius = 0.5f;
    Vector3 LookRotationOffsetEuler; // degrees, added to the direction of movement
    REFLECT(MoveToAffectedTargetOffsetPosition, Offset, Radius, LookRotationOffsetEuler)
};
// Looked up on the mover, not on the effect that carries the request.
struct TriggerWhenMoveToAffectedTargetOffsetPositionComplete {};
struct MoveToTargetables {};
struct RandomTargetPositionAroundAffectedTarget {
    // Put in order when used: a negative minimum counts as 0, a maximum below the minimum as the
    // minimum.
    float MinRadius = 0, MaxRadius = 4;
    REFLECT(RandomTargetPositionAroundAffectedTarget, MinRadius, MaxRadius)
};

// Compared with squared lengths, to tell a real distance from none.
constexpr float nothing = std::numeric_limits<float>::epsilon();

struct MoveToAffectedTargetOffsetPositionSystem final : System {
    static constexpr auto Order =
        In<AbilityVisualEffectGroup>.After<PassStatFromCasterSystem>().Before<ForceRotationSystem>();

    void OnUpdate() override {
        auto& commands = Commands<BeginPresentation>();
        ForEach([&](Entity effect, const MoveToAffectedTargetOffsetPosition& request,
                    const AffectedTargetComponent& target, const SourceComponent& mover) {
            // Not arrived, or not able to move yet: the request stays for the next update.
            if (!Step(request, target.Value, mover.Value)) return;
            CompleteTriggersOf<TriggerWhenMoveToAffectedTargetOffsetPositionComplete>(world, commands, mover.Value);
            commands.Remove<MoveToAffectedTargetOffsetPosition>(effect);
        });
    }

private:
    bool Step(const MoveToAffectedTargetOffsetPosition& request, Entity target, Entity mover) { // true: arrived
        const WorldTransform* place = world.Find<WorldTransform>(target);
        const StatHashMap* stats = world.Find<StatHashMap>(mover);
        const float speed = stats ? stats->Current(StatName::MovementSpeed) : 0;
        // Written as a negation so that a speed that is not a number is rejected too.
        if (!place || !world.Has<LocalTransform>(mover) || !(speed > 0)) return false;

        Vector3 goal = place->Position() + request.Offset;
        const Parent* parent = world.Find<Parent>(mover);
        // A child's LocalTransform is relative to its parent, so the goal has to be brought into
        // the parent's space before the two are compared.
        if (const WorldTransform* above = parent ? world.Find<WorldTransform>(parent->Value) : nullptr)
            goal = Inverse(above->Value).Point(goal);

        const Vector3 way = goal - world.Get<LocalTransform>(mover).Position;
        // Despite its name, distance is a squared length. It may only be compared with squares,
        // such as reach or step * step.
        const float distance = LengthSquared(way), radius = std::max(0.f, request.Radius);
        const float reach = radius * radius, step = speed * Time().Delta;
        // Arrives without moving or turning. With the default radius of 0.5, reach is 0.25, so a
        // mover 0.4 away (0.16) is done. Radii up to about 0.1 do not end here; the mover is then
        // placed exactly on the goal below.
        if (distance > nothing && distance <= reach && reach > 0.01f) return true; // near enough

        LocalTransform& own = world.Edit<LocalTransform>(mover);
        const Vector3 flat{way.x, 0, way.z};
        const Quaternion offset = Quaternion::Euler(request.LookRotationOffsetEuler);
        // An ordinary step, taken only if it is shorter than the way left. With speed 4 and 0.05
        // seconds it is 0.2 units; a longer one would overshoot, so the code below sets the goal
        // itself.
        if (distance > std::max(nothing, reach) && step * step < distance) {
            own.Position += Normalize(way) * step;
            own.Rotation = Quaternion::LookRotation(flat) * offset;
            return false;
        }
        // On arrival a forced rotation takes precedence. Otherwise the mover looks along its last
        // way, or keeps its rotation if that has no horizontal part.
        if (const ForceRotation* forced = world.Find<ForceRotation>(mover)) {
            own.Rotation = Quaternion::Euler(forced->TargetEulerAngles);
        } else if (LengthSquared(flat) > nothing) {
            own.Rotation = Quaternion::LookRotation(flat) * offset;
        }
        own.Position = goal;
        return true;
    }
};

struct MoveToTargetablesSystem final : System {
    static constexpr auto Order = In<AbilityCommonSystemGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginPresentation>();
        // Leaving out entities that already have a direction means it is set once and does not
        // follow the target afterwards.
        ForEach<With<MoveToTargetables>, Without<MovementDirection>>(
            [&](Entity who, const Buffer<TargetableElement>& targets, const WorldTransform& own) {
                // Waits until a target is found.
                auto isThere = [&](TargetableElement target) { return world.Has<WorldTransform>(target.Value); };
                // The first in the order of the buffer, not the nearest; entries without a
                // WorldTransform are passed over.
                auto first = std::ranges::find_if(targets, isThere);
                const WorldTransform* to = first != targets.end() ? world.Find<WorldTransform>(first->Value) : nullptr;
                const Vector3 way = to ? Normalize(to->Position() - own.Position()) : Vector3();
                // A zero way means there was nothing to aim at, so the entity stays in the query
                // and tries again.
                if (way != Vector3()) commands.Add(who, MovementDirection{way});
            });
    }
};

struct RandomTargetPositionAroundAffectedTargetSystem final : System {
    // Runs first so that the parabola mover finds the shifted position.
    static constexpr auto Order = In<AbilityVisualEffectGroup>.Before<MoveParabolaToTargetSystem>();

    void OnUpdate() override {
        ForEach([&](Entity who, const RandomTargetPositionAroundAffectedTarget& ring, TargetPosition& target) {
            // The share is a part of the ring's area. From 0 to 4, a share of 0.25 gives a radius
            // of 2, since the inner circle of radius 2 holds a quarter of the area.
            const float angle = GlobalRandom::NextFloat(0, 2 * Pi), share = GlobalRandom::NextFloat();
            const float least = std::max(0.f, ring.MinRadius), most = std::max(least, ring.MaxRadius);
            // uniform over the area, not over the radius
            const float radius = std::sqrt(Lerp(least * least, most * most, share));
            // Added to what is there, so TargetPosition must already hold the centre. The height
            // is unchanged.
            target.Value += Vector3{radius * std::cos(angle), 0, radius * std::sin(angle)};
            // Makes it a single draw; otherwise the position would be shifted again on every
            // update.
            world.Remove<RandomTargetPositionAroundAffectedTarget>(who);
        });
    }
};

} // namespace

void RegisterDestinations(SystemList& systems) {
    systems.Add<MoveToAffectedTargetOffsetPositionSystem, MoveToTargetablesSystem,
                RandomTargetPositionAroundAffectedTargetSystem>();
    CombatWords()
        .Add<ActionWord<MoveToAffectedTargetOffsetPosition>>("MoveToAffectedTargetOffsetPosition+_")
        .Add<MarkWord<MoveToTargetables>>("MoveToTargetables+_")
        .Add<ActionWord<RandomTargetPositionAroundAffectedTarget>>("RandomTargetPositionAroundAffectedTarget+_")
        .Add<ConditionWord<TriggerWhenMoveToAffectedTargetOffsetPositionComplete>>(
            "TriggerWhenMoveToAffectedTargetOffsetPositionComplete+_");
}

} // namespace Game
