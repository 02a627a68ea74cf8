// Minions: enemies that an enemy's ability spawns. They die with their owner.
#include "Engine/Base/Log.h"
#include "Foundation/EntityCore/GlobalRandom.h"
#include "Foundation/REDIzar/EntityGeneratorSystems/Spawning.h"
#include "Foundation/REDIzar/Groups.h"
#include "Game/Rules/Services/SpawnVfx.h"
#include "Game/World/CombatSystem/Summons/Summons.h"
#include "Game/World/CommonSystems/Combat.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/EnemyPrefabFactory.h"
#include "Game/World/POISpawnerSystem/Components.h"

namespace Game {

namespace {

constexpr float markTime = 0.5f, arrivalTime = 0.55f, usualScale = 4;

// Works in two steps. A request either creates its minions at once or leaves a placeholder on the
// ground for each of them; the second loop counts the placeholders down and replaces them with
// minions.
class CreateMinionMonsterSystem final : public System {
public:
    CreateMinionMonsterSystem(const EnemyBlueprint& enemies, EnemyPrefabFactory& factory)
        : enemies(enemies), factory(factory) {}

    void OnUpdate() override {
        ForEach([&](Entity who, const SpawnMinionMonster& call, const CasterComponent& caster, const WorldTransform&) {
            const Entity owner = OwnerOf(caster.Value);
            // Checked once for the whole request, not for each minion: with a limit of 3, two
            // alive and an Amount of 4, all four are spawned. Placeholders have no MinionTag and
            // don't count yet.
            if (call.MaxActiveMinionCount > 0 && CountOf(owner) >= call.MaxActiveMinionCount) return; // tried again
            const EnemyRecord* enemy = enemies.TryGetValue(call.MinionId.ToString());
            if (enemy) {
                for (int i = 0; i < call.Amount; ++i) Call(who, call, *enemy, owner);
            } else {
                Log::Error("Blueprint {0} doesn't contain Id {1}", enemies.Table, call.MinionId);
            }
            // Also removed after an unknown id, so that the error is logged once and not in each
            // frame.
            world.Remove<SpawnMinionMonster>(who);
        });
        ForEach([&](Entity who, PendingMinionMonsterSpawn& pending) {
            if (!world.Exists(pending.Owner)) return world.Destroy(who); // the owner has died meanwhile
            // A delay of 0.5 at 0.2 seconds per frame goes 0.3, 0.1, -0.1: the minion appears on
            // the third update. With a delay of 0 it appears on the first one that has time
            // passing.
            if ((pending.Delay -= Time().Delta) > 0) return;
            const Entity minion = Create(enemies.GetDataById(pending.MinionId.ToString()), pending);
            CreateVfx(world, StaticValue::EnemySpawnVfxId, minion, arrivalTime, pending.VfxScale);
            world.Destroy(who);
        });
    }

private:
    // Returns the caster if the entity belongs to an ability.
    Entity OwnerOf(Entity caster) const {
        // Climbs one step only. A caster without a CasterComponent, or whose own caster no longer
        // exists, counts as the owner itself.
        const auto* above = world.Find<CasterComponent>(caster);
        return above && world.Exists(above->Value) ? above->Value : caster;
    }
    // The group may link other entities too, so the tag picks out the minions. An owner without a
    // group gives 0, and a limit then never holds the request back.
    int CountOf(Entity owner) const {
        const auto* group = world.Find<LinkedEntity>(owner);
        if (!group) return 0;
        return static_cast<int>(
            std::ranges::count_if(*group, [&](const LinkedEntity& one) { return world.Has<MinionTag>(one.Value); }));
    }

    void Call(Entity from, const SpawnMinionMonster& call, const EnemyRecord& enemy, Entity owner) {
        // The position is fixed now, so a minion that appears later doesn't follow the entity that
        // called it. A negative delay becomes 0, and a scale of 0 or less becomes the usual one.
        PendingMinionMonsterSpawn minion{call.MinionId,
                                         call.MinionLevel,
                                         owner,
                                         std::max(call.SpawnDelay, 0.f),
                                         call.SpawnVfxScale > 0 ? call.SpawnVfxScale : usualScale,
                                         ComputeWorldMatrix(world, from).T};
        // Without the effect the delay is ignored too: the minion is created in this update.
        if (!call.UseSpawnVfx) {
            Create(enemy, minion);
            return;
        }
        // The entity's own position already contains its random offset. It is taken out before a
        // new one is drawn, or the two would add up: at x = 5 with an offset of 2, a new draw of
        // -1 gives 5 - 2 - 1 = 2.
        const auto* offset = world.Find<PositionOffset>(from);
        const auto* around = world.Find<RandomPositionOffset>(from);
        if (offset && around) // each minion has an offset of its own
            minion.Position =
                minion.Position - offset->Value + GlobalRandom::Thread().NextFloat3(around->Min, around->Max);
        // The placeholder carries the pending data, by which the second loop of OnUpdate finds it.
        const Entity place = world.Create(LocalTransform{minion.Position}, WorldTransform{}, minion);
        CreateVfx(world, Format("EnemyTypeIndicator_{0}", enemy.EnemyType), place, markTime, minion.VfxScale);
    }

    Entity Create(const EnemyRecord& enemy, const PendingMinionMonsterSpawn& call) {
        const Entity minion =
            factory.CreateEntity(world, {enemy, call.MinionLevel}, {call.MinionId, call.Position, call.MinionId});
        // The record may be that of a boss; as a minion it must not count as one.
        world.Remove<BossTag>(minion);
        world.Edit<LocalTransform>(minion).Position = call.Position;
        world.Add(minion, MinionTag{});
        // CountOf reads this group. If the owner has none, the minion is still created but isn't
        // counted toward the limit.
        if (auto* group = world.TryEdit<LinkedEntity>(call.Owner)) group->push_back({minion});
        return minion;
    }

    const EnemyBlueprint& enemies;
    EnemyPrefabFactory& factory;
};

// Starts a wave of the table "WaveSpawner". Requested once: the spawner continues by itself.
struct SpawnWaveMonster {
    Name WaveSpawnerId;
    REFLECT(SpawnWaveMonster, WaveSpawnerId)
};
// The request stays on its entity. The added WaveSpawnerComponent takes the entity out of the
// query, so that the wave isn't started again in the next frame.
struct SpawnWaveMonsterSystem final : System {
    static constexpr auto Order = In<GameAbilityBeginSimulationSystemGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginSimulation>();
        ForEach<Without<WaveSpawnerComponent>>(
            [&](Entity who, const SpawnWaveMonster& call, const WorldTransform& place) {
                commands.Add(who, WaveSpawnerComponent{{call.WaveSpawnerId, place.Position(), true}});
            });
    }
};

// Works on the minions of all owners, and for as long as one DestroyAllMinion exists, so minions
// that appear meanwhile die as well. Those that already have a DeathTag are passed over.
struct DestroyAllMinionMonsterSystem final : System {
    static constexpr auto Order = In<GameAbilityLateSimulationSystemGroup>;

    void OnUpdate() override {
        if (!world.Any<With<DestroyAllMinion>>()) return;
        auto& commands = Commands<BeginPresentation>();
        ForEach<With<MinionTag>, Without<DeathTag>>(
            [&](Entity minion) { commands.AddSwitched(minion, DeathTag{}, true); });
    }
};

} // namespace

void RegisterMinions(SystemList& systems) {
    systems.Add<CreateMinionMonsterSystem, DestroyAllMinionMonsterSystem, SpawnWaveMonsterSystem>();
    CombatWords()
        .Add<MarkWord<DestroyAllMinion>>("DestroyAllMinion")
        .Add<ActionWord<SpawnMinionMonster>>("SpawnMinionMonster+_")
        .Add<ActionWord<SpawnWaveMonster>>("SpawnWaveMonster+_");
}

} // namespace Game
