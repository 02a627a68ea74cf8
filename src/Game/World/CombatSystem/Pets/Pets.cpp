/*
 * Runs the AI of pets, which steers their agent bodies in the fixed update. It first gathers the
 * units that can be chosen as targets, once for all pets. Each pet then keeps or replaces its
 * enemy, has its follow or aggro state brought in line with that choice, and either chases the
 * enemy, holds at attack range or follows the hero. The two states also serve as a lock: a pet
 * with both on or both off is left alone. The converter supplies the pet's own components, and the
 * install function registers the AI with the other pet effects.
 */
#include "Game/World/CombatSystem/Pets/Pets.h"

#include "Game/World/CombatSystem/Pets/Systems.h"

namespace Game {

struct SummonedEntityPetBehaviorSystem final : System {
    static constexpr auto Order = In<GameAbilityFixedUpdateSystemGroup>;

    void OnUpdate() override {
        if (!world.Any<With<SummonedEntityPetBehavior>>()) return;
        const Entity hero = world.SingleOrNone<Present<CharacterTag>>();
        targets.clear();
        // This list limits new choices only. An enemy the pet already has is checked by IsEnemy
        // alone, without the filters used here.
        ForEach<With<AgentBody, WorldTransform>, Without<UntargetableTag, DeathTag>>(
            [&](Entity who, const TeamOwnerId&) { targets.push_back(who); });

        // Present matches the two states whether they are on or off, so that the body can compare
        // them itself.
        ForEach<Present<SummonedEntityFollowStateTag, SummonedEntityAggroStateTag>, Without<DeathTag>>(
            [&](Entity pet, SummonedEntityPetBehavior& mind, const CasterComponent& master, const TeamOwnerId& team,
                const StatHashMap& stats, ChaseTargetEntity& chase, AgentBody& body, LocalTransform& own) {
                const bool isAggro = world.IsOn<SummonedEntityAggroStateTag>(pet);
                if (isAggro == world.IsOn<SummonedEntityFollowStateTag>(pet)) return; // another system controls it
                auto isEnemy = [&](Entity who) { return IsEnemy(who, pet, master.Value, team.Value); };
                if (mind.ForceFollowCaster) {
                    // Cleared at each update, so a pet that is forced to follow cannot keep an
                    // enemy set from elsewhere.
                    mind.CurrentEnemyTarget = {};
                } else if (!isEnemy(mind.CurrentEnemyTarget)) { // a pet keeps its target at any distance
                    mind.CurrentEnemyTarget = FindNearest(own.Position, mind.EnemySearchRange, isEnemy);
                }
                const Entity enemy = mind.CurrentEnemyTarget;
                // Switched only when state and choice disagree. The world takes the place of the
                // command buffer, so the new state holds at once.
                if (isAggro != static_cast<bool>(enemy)) SetPetState(world, world, pet, static_cast<bool>(enemy));
                if (enemy) {
                    const StatDataElement* speed = stats.Find(StatName::MovementSpeed);
                    // A pet without the stat counts as able to move; a speed of 0 keeps the body
                    // from being given a velocity.
                    ChaseOrStopAtRange(pet, enemy, chase, body, own, !speed || speed->CurrentValue() > 0);
                } else {
                    FollowCharacter(hero, mind, chase, body, own.Position);
                }
            });
    }

private:
    // The square of 0.2 units.
    static constexpr float destinationUpdateDistanceSq = 0.04f;

    bool IsEnemy(Entity who, Entity pet, Entity master, int team) const {
        if (!who || who == pet || who == master || world.IsOn<DeathTag>(who)) return false;
        const TeamOwnerId* other = world.Find<TeamOwnerId>(who);
        // Team 0 is nobody's enemy, and neither is a unit without a team.
        return other && other->Value != 0 && other->Value != team && world.Has<WorldTransform>(who);
    }
    template<class F> Entity FindNearest(Vector3 from, float range, F&& isEnemy) const {
        Entity nearest;
        // Distances are compared as squares, so a range of 10 starts at 100 and a unit exactly at
        // the range still counts. Of two equally near enemies the first one found wins. IsEnemy
        // comes last because it needs several look-ups.
        float best = range * range;
        for (Entity who : targets) {
            const float distance = DistanceSquared(world.Get<WorldTransform>(who).Position(), from);
            if (distance > best || (nearest && distance == best) || !isEnemy(who)) continue;
            nearest = who;
            best = distance;
        }
        return nearest;
    }

    void ChaseOrStopAtRange(Entity pet, Entity enemy, ChaseTargetEntity& chase, AgentBody& body, LocalTransform& own,
                            bool canMove) {
        const Vector3 place = world.Get<WorldTransform>(enemy).Position();
        const float range = GetAttackRange(world, pet);
        chase.Value = enemy;
        if (DistanceSquared(place, own.Position) > range * range) return body.SetDestination(place);
        body.Stop();
        if (canMove) body.Velocity = place - own.Position; // stands still and faces the target
        LookAt(own, place);
    }

    // Follows the hero at a distance; ignores small movements.
    void FollowCharacter(Entity hero, const SummonedEntityPetBehavior& mind, ChaseTargetEntity& chase, AgentBody& body,
                         Vector3 own) {
        const WorldTransform* place = world.Find<WorldTransform>(hero);
        if (!place) {
            // Without a hero in the world the pet stops where it is.
            chase.Value = {};
            return body.Stop();
        }
        chase.Value = hero;
        const float ring = mind.FollowDistance;
        const Vector3 way = own - place->Position();
        const float distance = Length(way);
        // A pet exactly on the hero's position has no direction to divide by its length, so a
        // fixed one is used.
        const Vector3 side = distance > std::numeric_limits<float>::min() ? way / distance : Vector3{0, 0, -1};
        // The nearest point on a circle around the hero. With a FollowDistance of 2, the hero at
        // (0, 0, 0) and the pet at (6, 0, 0), it is (2, 0, 0).
        const Vector3 point = place->Position() + side * ring;
        // Inside the circle the pet rests. With ForceFollowCaster it walks out to the circle
        // instead, unless it is within 0.2 units of the point.
        if (distance <= ring) {
            if (!mind.ForceFollowCaster || DistanceSquared(point, own) <= destinationUpdateDistanceSq)
                return body.Stop();
        } else if (body.IsStopped && distance <= ring + std::max(ring * 0.25f, 0.25f)) {
            // A resting pet starts again only beyond a margin, or it would stop and go with each
            // small step of the hero. For a FollowDistance of 2 the margin is 0.5, so at 2.4 it
            // stays and at 2.6 it follows.
            return;
        }
        if (body.IsStopped || DistanceSquared(point, body.Destination) > destinationUpdateDistanceSq)
            body.SetDestination(point);
    }

    // Filled anew at each update; a member so that its memory is reused.
    std::vector<Entity> targets;
};

namespace {

struct PetConverter : IAbilityActionComponentConverter {
    float EnemySearchRange = 10, FollowDistance = 2;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        commands.Add(entity, SummonedEntityPetBehavior{EnemySearchRange, FollowDistance},
                     SummonedEntityFollowStateTag{});
        // Follow is added above and aggro is off, which gives the AI the one enabled state it
        // expects.
        commands.AddSwitched(entity, SummonedEntityAggroStateTag{}, false);
        commands.Add(entity, ChaseTargetEntity{});
    }
    REFLECT(PetConverter, EnemySearchRange, FollowDistance)
};

} // namespace

void InstallPets(Container& project) {
    auto& systems = project.Resolve<SystemList>();
    systems.Add<SummonedEntityPetBehaviorSystem>();
    RegisterPetControl(systems);
    RegisterSideMoves(systems);
    CombatWords().Add<PetConverter>("SummonedEntityPetBehaviorAuthoring");
}

} // namespace Game
