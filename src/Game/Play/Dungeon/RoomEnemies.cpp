// Registers spawned enemies with their room, which counts them.

#include "Game/Data/Blueprints/Places.h"
#include "Game/Play/Dungeon/Rooms.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/GameMode/DungeonGameState.h"
#include "Game/World/POISpawnerSystem/Components.h"

namespace Game {

namespace {

class EnemyTrackerSystem final : public System {
public:
    static constexpr auto Order = In<WayfarSimulationGroup>;

    EnemyTrackerSystem(DungeonGameState& dungeon, const WaveSpawnerBlueprint& waves) : dungeon(dungeon), waves(waves) {}

    void OnUpdate() override {
        // The enemies of an EntitySpawner are counted when they exist …
        ForEach<IncludeDisabled, With<FirstSpawnDoneTag>, Without<DungeonCountingSpawnerTag>>(
            [&](Entity who, const DungeonEntitySpawner& spawner, const Buffer<PoiEntityRef>& spawned) {
                if (!spawned.empty()) Count(who, spawner, Mark(spawner, spawned));
            });
        // … those of a WaveSpawner before its first wave.
        ForEach<IncludeDisabled, Without<DungeonCountingSpawnerTag>>(
            [&](Entity who, const DungeonEntitySpawner& spawner, const WaveSpawnerComponent& data) {
                int total = 0;
                if (const auto* rows = world.Find<WaveSpawnerInfoBuffer>(who)) {
                    for (const WaveSpawnerInfoBuffer& row : *rows) total += row.Count;
                } else if (const auto* row = waves.TryGetValue(data.CommonSpawnerData.Id.ToString())) {
                    for (const WaveInfoRecord& wave : row->WaveInfoRecords) total += wave.Count;
                }
                Count(who, spawner, total);
            });
        // Spawning is spread over several frames.
        ForEach<With<DungeonCountingSpawnerTag>>(
            [&](const DungeonEntitySpawner& spawner, const Buffer<PoiEntityRef>& spawned) { Mark(spawner, spawned); });
    }

private:
    void Count(Entity who, const DungeonEntitySpawner& spawner, int enemies) {
        world.Add(who, DungeonCountingSpawnerTag{});
        if (!world.Has<DungeonCountPreCachedTag>(who))
            dungeon.CountingEnemyInDungeon(spawner.OwnerRoomId.ToString(), enemies);
    }

    // Tags enemies at once, since one hit may defeat them. Returns the number of enemies.
    int Mark(const DungeonEntitySpawner& spawner, const Buffer<PoiEntityRef>& spawned) {
        int enemies = 0;
        for (const PoiEntityRef& one : spawned) {
            if (!world.Has<EnemyTag>(one.Entity)) continue;
            ++enemies;
            if (world.Has<EnemyInDungeonTag>(one.Entity)) continue;
            world.Add(one.Entity, EnemyInDungeonTag{spawner.OwnerRoomId}, DungeonRuntimeSpawnerTag{});
            // All enemies of a boss room count as bosses, ordinary ones included.
            if (spawner.HasBoss) world.Add(one.Entity, DungeonEnemyBossTag{}, BossTag{});
        }
        return enemies;
    }

    DungeonGameState& dungeon;
    const WaveSpawnerBlueprint& waves;
};

} // namespace

void RegisterRoomEnemies(SystemList& systems) { systems.Add<EnemyTrackerSystem>(); }

} // namespace Game
