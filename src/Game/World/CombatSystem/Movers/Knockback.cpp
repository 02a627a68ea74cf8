// Knockback: pushes a target away from the attacker, limited to the navigation mesh.

#include "Engine/Navigation/Agents.h"
#include "Foundation/EntityCore/GlobalRandom.h"
#include "Game/World/CombatSystem/Movers/Systems.h"

namespace Game {

namespace {

// Set on an effect. A negative difference does nothing here, while the custom variant below turns
// it into a pull.
struct ForceBackAffectedTarget {}; // distance: the caster's force minus the target's weight
struct CustomForceBackAffectedTarget {
    float Weight = 0, Force = 0; // a force below the weight pulls the target
    REFLECT(CustomForceBackAffectedTarget, Weight, Force)
};

// On a unit that is being pushed.
struct ApplyForceBack {
    float StopTime = 0.3f, CurrentTime = 0; // seconds
    // Length is the distance divided by StopTime. It points towards the caster for a push and away
    // for a pull, and the mover subtracts it.
    Vector3 DeltaDistance;                  // velocity, opposite to the push
    // InitialPosition stays the base of the whole path. LastPosition is what the last step wrote,
    // so a large gap to the real position shows that something else moved the unit.
    Vector3 InitialPosition, LastPosition;
    REFLECT(ApplyForceBack, StopTime, CurrentTime, DeltaDistance, InitialPosition, LastPosition)
};

struct ForceBackAffectedTargetSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginPresentation>();
        uint32_t index = 0;
        ForEach<With<ForceBackAffectedTarget>>(
            [&](const AffectedTargetComponent& target, const CasterComponent& caster) {
                // Counted before the checks, so an effect that is skipped still uses up its
                // number.
                const uint32_t own = index++;
                const StatHashMap *pushed = world.Find<StatHashMap>(target.Value),
                                  *pusher = world.Find<StatHashMap>(caster.Value);
                if (!pushed || !pusher || world.IsOn<IgnoreKnockBackTag>(target.Value)) return;
                const StatDataElement *weight = pushed->Find(StatName::Weight), *force = pusher->Find(StatName::Force);
                // The value of MovementSpeed isn't used: a unit without this stat just can't be
                // pushed.
                if (!weight || !force || !pushed->Find(StatName::MovementSpeed)) return;
                const float distance = force->CurrentValue() - weight->CurrentValue();
                // Force 8 against weight 5 pushes 3 m; force 5 against weight 8 gives -3 and is
                // dropped. Zero still adds a push, which holds the unit in place for StopTime.
                if (distance >= 0) Push(commands, target.Value, caster.Value, distance, own);
            });
        index = 0;
        ForEach([&](Entity effect, const CustomForceBackAffectedTarget& request, const CasterComponent& caster,
                    const AffectedTargetComponent& target) {
            // The request is removed only once a push was queued; with a transform missing it
            // stays and is tried again at the next update. Immunity isn't checked here:
            // ApplyForceBackSystem cancels the push on an immune unit.
            if (Push(commands, target.Value, caster.Value, request.Force - request.Weight, index++))
                commands.Remove<CustomForceBackAffectedTarget>(effect);
        });
    }

private:
    bool Push(CommandBuffer& commands, Entity target, Entity caster, float distance, uint32_t index) {
        const WorldTransform *from = world.Find<WorldTransform>(caster), *at = world.Find<WorldTransform>(target);
        if (!from || !at) return false;
        Vector3 way = from->Position() - at->Position();
        // Caster and target at the same point give no direction, and the division by the length
        // below would fail. A random horizontal direction replaces it, drawn from the effect's
        // number.
        if (std::max({std::abs(way.x), std::abs(way.y), std::abs(way.z)}) <= 1e-6f) {
            const float angle = RandomStream::FromIndex(index).NextFloat() * 2 * Pi;
            way = {std::cos(angle), 0, std::sin(angle)};
        }
        ApplyForceBack push{.InitialPosition = at->Position(), .LastPosition = at->Position()};
        // A distance of 3 over 0.3 s gives 10 m/s. With the caster on the +x side this is (10, 0,
        // 0), and after 0.1 s the unit is 1 m further to -x.
        push.DeltaDistance = way / Length(way) * (distance / push.StopTime);
        commands.Add(target, push);
        return true;
    }
};

// Derives the place from InitialPosition and the elapsed time instead of adding up steps, so a
// step shortened by the mesh doesn't shift the later ones.
struct ApplyForceBackSystem final : System {
    static constexpr auto Order = In<WayfarPresentGroup>;

    void OnCreate() override { Require<ApplyForceBack>(); }

    void OnUpdate() override {
        const Navigation ground(world);
        ForEach<Without<IgnoreKnockBackTag>>(
            [&](Entity unit, ApplyForceBack& push, LocalTransform& own, AgentBody& body, NavMeshPath* path) {
                // A leap can't be pushed: both would set the position.
                if (IsLeaping(world, unit)) return Cancel(unit, push);
                // The unit was teleported: end the push.
                if (DistanceSquared(own.Position, push.LastPosition) > 9) return End(unit);
                body.Stop();
                push.CurrentTime += Time().Delta;
                Vector3 place = push.InitialPosition - push.DeltaDistance * push.CurrentTime;
                if (path) {
                    // The mesh may have been rebuilt, or the unit moved, since its last step.
                    if (!ground.Knows(path->Location) || path->Left != own.Position)
                        path->Location = ground.Locate(own.Position, path->MappingExtent);
                    // A unit without a path component isn't held to the mesh and takes the
                    // calculated place as it is.
                    if (const NavLocation reached = ground.Slide(path->Location, place)) {
                        path->Location = reached;
                        // Left is compared with the position at the next update, to see whether
                        // the stored location still fits.
                        place = path->Left = reached.Position;
                    }
                }
                own.Position = push.LastPosition = place;
                // Must come before the AI is switched off, or the last step would disable it again
                // after End has enabled it. End also removes the component behind push, so push
                // can't be used afterwards.
                if (push.CurrentTime >= push.StopTime) return End(unit);
                if (world.Has<EnemyAggroComponent>(unit)) world.Switch<EnemyAggroComponent>(unit, false);
            });
        // A unit that has become immune stops, and gets its AI back.
        ForEach<With<IgnoreKnockBackTag>>([&](Entity unit, const ApplyForceBack& push) { Cancel(unit, push); });
    }

private:
    // The AI is only disabled once the unit has been moved.
    void Cancel(Entity unit, const ApplyForceBack& push) {
        // At time 0 this push hasn't touched the AI yet, so enabling it could wake an AI that
        // something else has switched off.
        push.CurrentTime > 0 ? End(unit) : world.Remove<ApplyForceBack>(unit);
    }
    void End(Entity unit) {
        if (world.Has<EnemyAggroComponent>(unit)) world.Switch<EnemyAggroComponent>(unit, true);
        world.Remove<ApplyForceBack>(unit);
    }
};

} // namespace

void RegisterKnockback(SystemList& systems) {
    systems.Add<ApplyForceBackSystem, ForceBackAffectedTargetSystem>();
    CombatWords()
        .Add<ActionWord<CustomForceBackAffectedTarget>>("CustomForceBackAffectedTarget+_")
        .Add<MarkWord<ForceBackAffectedTarget>>("ForceBackAffectedTarget");
}

} // namespace Game
