// Effects of abilities that spawn enemies, or make one walk to a random place.

#include "Engine/Base/Log.h"
#include "Engine/Navigation/Agents.h"
#include "Foundation/EntityCore/GlobalRandom.h"
#include "Game/Play/Bosses/Systems.h"
#include "Game/World/CommonSystems/EnemyPrefabFactory.h"
#include "Game/World/CommonSystems/NavMeshUtils.h"

namespace Game {

namespace {

// Components of effects.
struct SpawnEnemyAtAffectedTarget {
    // Key into EnemyBlueprint. An unknown id logs an error and spawns nothing.
    Name EnemyId;
    int Level = 0; // below 1: that of the target
    // Values below 1 count as 1, so an effect with 0 still spawns one enemy.
    int Amount = 1;
    // At 0 or less the enemies appear exactly at the origin. The radius is also handed to the home
    // of the new enemy.
    float SpawnRadius = 0;
    REFLECT(SpawnEnemyAtAffectedTarget, EnemyId, Level, Amount, SpawnRadius)
};
struct MoveEnemyToRandomOffset {
    // Corners of a box of offsets along the world's axes. The facing of the enemy plays no part.
    Vector3 Min, Max;
    REFLECT(MoveEnemyToRandomOffset, Min, Max)
};
// On the walking enemy. Its AI is off until it has arrived.
struct MoveEnemyToRandomOffsetTag {
    Vector3 Destination;
};

class SpawnEnemyAtAffectedTargetSystem final : public System {
public:
    static constexpr auto Order = In<SimulationGroup>;

    SpawnEnemyAtAffectedTargetSystem(const EnemyBlueprint& enemies, EnemyPrefabFactory& factory)
        : enemies(enemies), factory(factory) {}

    // The request is removed even when Spawn gave up with an error, so an effect spawns at most
    // once and a wrong id isn't logged again on each update.
    void OnUpdate() override {
        ForEach([&](Entity effect, const SpawnEnemyAtAffectedTarget& request, const AffectedTargetComponent& target) {
            Spawn(effect, request, target.Value);
            world.Remove<SpawnEnemyAtAffectedTarget>(effect);
        });
    }

private:
    void Spawn(Entity effect, const SpawnEnemyAtAffectedTarget& request, Entity target) {
        const EnemyRecord* enemy = enemies.TryGetValue(request.EnemyId.ToString());
        if (!enemy)
            return Log::Error("SpawnEnemyAtAffectedTargetSystem: enemy id '{0}' not found in EnemyBlueprint",
                              request.EnemyId);
        // A target without a transform is replaced by the effect itself as the place to spawn at.
        const Entity place = world.Has<LocalTransform>(target) ? target : effect;
        if (!world.Has<LocalTransform>(place))
            return Log::Error("SpawnEnemyAtAffectedTargetSystem: no transform to spawn at");
        const Vector3 origin = ComputeWorldMatrix(world, place).T;
        const EnemyTag* master = world.Find<EnemyTag>(target);
        // A requested level of 3 gives 3. With 0, a target that is an enemy of level 7 gives 7,
        // and a target without EnemyTag gives 1.
        const int level = request.Level >= 1 ? request.Level : master ? master->Level : 1;
        for (int i = 0; i < std::max(request.Amount, 1); ++i) {
            const Vector3 position = request.SpawnRadius > 0
                                         ? NavMeshUtils::GetValidPositionInRange(world, origin, request.SpawnRadius,
                                                                                 origin, {.MinEdgeDistance = 1.5f})
                                         : origin;
            // The home is the position drawn for this enemy, not the shared origin.
            const EnemyHome home{request.EnemyId, position, request.EnemyId, request.SpawnRadius};
            world.Edit<LocalTransform>(factory.CreateEntity(world, {*enemy, level}, home)).Position = position;
        }
    }

    const EnemyBlueprint& enemies;
    EnemyPrefabFactory& factory;
};

struct MoveEnemyToRandomOffsetSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach([&](const MoveEnemyToRandomOffset& range, const AffectedTargetComponent& target) {
            const Entity enemy = target.Value;
            const WorldTransform* place = world.Find<WorldTransform>(enemy);
            // An enemy whose AI is already switched off passes this test too, since Has looks for
            // the component and not for its switch.
            if (!place || !world.Has<EnemyAggroComponent>(enemy) || !world.Has<AgentBody>(enemy)) return;
            // For an enemy at x = 10 with Min.x = -3 and Max.x = 3, the destination lies between x
            // = 7 and x = 13.
            const Vector3 destination = place->Position() + GlobalRandom::Thread().NextFloat3(range.Min, range.Max);
            commands.Switch<EnemyAggroComponent>(enemy, false);
            // The tag and the destination are applied in the same playback.
            // EnableEnemyAggroWhenReachDestinationSystem takes a stopped agent for one that has
            // arrived, so it must not meet the tag before the agent has been sent off.
            commands.Add(enemy, MoveEnemyToRandomOffsetTag{destination});
            // Looks the agent up again at playback, because the enemy may have lost it or be gone
            // by then.
            commands.Run([enemy, destination](World& world) {
                if (auto* body = world.TryEdit<AgentBody>(enemy)) body->SetDestination(destination);
            });
        });
    }
};

struct EnableEnemyAggroWhenReachDestinationSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>;

    // The limit is a squared distance, with height included: 0.3 m away gives 0.09 and counts as
    // arrived, 0.4 m gives 0.16 and the walk goes on.
    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach([&](Entity enemy, const MoveEnemyToRandomOffsetTag& walk, const WorldTransform& place,
                    const AgentBody& body) {
            // An unreachable destination counts as reached when the agent stops.
            if (DistanceSquared(walk.Destination, place.Position()) >= 0.1f && !body.IsStopped) return;
            commands.Switch<EnemyAggroComponent>(enemy, true);
            commands.Remove<MoveEnemyToRandomOffsetTag>(enemy);
        });
    }
};

} // namespace

void RegisterPlacedEnemies(SystemList& systems) {
    systems.Add<EnableEnemyAggroWhenReachDestinationSystem, MoveEnemyToRandomOffsetSystem,
                SpawnEnemyAtAffectedTargetSystem>();
    CombatWords()
        .Add<ActionWord<MoveEnemyToRandomOffset>>("MoveEnemyToRandomOffset+_")
        .Add<ActionWord<SpawnEnemyAtAffectedTarget>>("SpawnEnemyAtAffectedTarget+_");
}

} // namespace Game
