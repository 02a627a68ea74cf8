// Wave spawners: the next wave starts when all enemies of the last one are dead.

#include "Foundation/EntityCore/GlobalRandom.h"
#include "Game/Data/Blueprints/Units.h"
#include "Game/World/POISpawnerSystem/POISpawnerSystem.h"

namespace Game {

// Turns the current wave of an active spawner into pending spawns, then switches the spawner off.
// HandleSpawnerTimelineSystem switches it on again once the wave is dead, so the two take turns
// through ActivedPOIComponent and ThisWaveSpawned.
class WaveSpawnSystem final : public System {
public:
    static constexpr auto Order = In<WayfarSimulationGroup>;

    explicit WaveSpawnSystem(const EnemyBlueprint& enemies) {
        // The mark on the ground before a spawn shows the enemy's type.
        for (const auto& [id, enemy] : enemies) marks.emplace(id, Format("EnemyTypeIndicator_{0}", enemy.EnemyType));
    }

    void OnUpdate() override {
        const Entity holder = world.SingleOrNone<Present<PoiPrefabPool>>();
        // Until the pool exists the spawners stay active and wait.
        if (!holder) return;
        const auto& pool = world.Get<PoiPrefabPool>(holder);
        uint32_t place = 0;
        ForEach<With<SpawnPointInitedTag, ActivedPOIComponent>>(
            [&](Entity who, WaveSpawnerComponent& spawner, const Buffer<WaveSpawnerInfoBuffer>& rows,
                SpawnerTimelineComponent& timeline, Switch<ActivedPOIComponent> active) {
                const uint32_t index = place++;
                // Three waves have the indexes 0 to 2, so at 3 nothing is left to spawn.
                if (rows.empty() || rows.back().WaveIndex < spawner.CurrentWaveIndex) return active.Off();
                RandomStream random = StreamOf(spawner.CurrentWaveIndex, index);
                // Counts on across the rows of a wave: rows of 3 and 2 enemies get the numbers 0
                // to 4.
                int number = 0;
                for (const WaveSpawnerInfoBuffer& row : rows) {
                    const Entity prefab = pool.Find(row.PrefabId);
                    // A row without a prefab is left out, and the rest of the wave still comes.
                    if (row.WaveIndex != spawner.CurrentWaveIndex || !prefab) continue;
                    for (int i = 0; i < row.Count; ++i) Ask(who, spawner, row, prefab, number++, random);
                }
                spawner.ThisWaveSpawned = true;
                timeline.WaitingNextWave = false;
                // From here the index names the next wave. It must change after the loop, which
                // compares the rows with it.
                ++spawner.CurrentWaveIndex;
                active.Off();
            });
    }

private:
    // Seeded by wave and spawner: a wave has the same positions every time.
    static RandomStream StreamOf(int wave, uint32_t place) {
        // Wave index 2 at place 1 gives 2 + 397 + 1 = 400. Seeds of different places stay apart
        // while wave indexes are below 397.
        return RandomStream::FromIndex(static_cast<uint32_t>(wave) + 397 * place + 1);
    }

    void Ask(Entity who, const WaveSpawnerComponent& spawner, const WaveSpawnerInfoBuffer& row, Entity prefab,
             int number, RandomStream& random) {
        const float range = spawner.SpawnRangeOverride > 0 ? spawner.SpawnRangeOverride : row.Range;
        PendingSpawnComponent pending{.Prefab = prefab,
                                      .SpawnRange = range,
                                      .Delay = row.Time + 0.5f, // for the mark on the ground
                                      .Spawner = who,
                                      .Index = number,
                                      .SourceType = PendingSpawnSourceType::WaveSpawner,
                                      .SpawnerData = spawner.CommonSpawnerData,
                                      .CanSpawnVfxBefore = true,
                                      .ForceAggro = spawner.ForceAggroOnSpawn};
        auto mark = marks.find(row.EnemyId);
        if (mark != marks.end()) pending.SpawnVfxPath = mark->second;
        if (spawner.SpawnRangeOverride > 0 || spawner.SpawnRangeMin > 0) {
            // A minimum larger than the range is cut down to it, so the ring never turns inside
            // out. With 3 and 8, a random 0.5 gives a radius of 5.5.
            const float inner = std::min(spawner.SpawnRangeMin, range);
            // The angle is drawn first, then the radius; swapping the two draws would change the
            // repeatable positions.
            const float angle = random.NextFloat() * 2 * Pi, radius = inner + (range - inner) * random.NextFloat();
            pending.CachePosition =
                spawner.CommonSpawnerData.Position + Vector3{radius * std::cos(angle), 0, radius * std::sin(angle)};
            pending.PositionResolved = true;
        }
        // Both commands go to the same buffer, because the entity does not exist until that buffer
        // is played back. The pending entry tells HandleSpawnerTimelineSystem that the wave is
        // still coming.
        const Entity asked = Commands<EndSimulation>().Create(pending);
        Commands<EndSimulation>().Append(who, PendingBufferElement{asked, number});
    }

    std::unordered_map<Name, Name> marks;
};

namespace {

struct HandleSpawnerTimelineSystem final : System {
    static constexpr auto Order = In<WayfarInitializationGroup>;

    void OnUpdate() override {
        ForEach<Present<ActivedPOIComponent>>(
            [&](Entity who, WaveSpawnerComponent& spawner, const Buffer<WaveSpawnerInfoBuffer>& rows,
                SpawnerTimelineComponent& timeline, const Buffer<PendingBufferElement>& pending) {
                // CurrentWaveIndex has already moved on when a wave is out, so after the last one
                // this returns and no further wave is started.
                if (rows.empty() || rows.back().WaveIndex < spawner.CurrentWaveIndex) return;
                if (spawner.ThisWaveSpawned) {
                    // The pending list has to be empty too, since during the delay before a spawn
                    // the enemy may not be in the count yet.
                    const auto* state = world.Find<SpawnerStateComponent>(who);
                    // Without a state nobody of the wave could be created, and it is over.
                    if ((state && state->EntitySpawnedCount != 0) || !pending.empty()) return;
                    // No seconds are left to wait, so the next update takes the other branch and
                    // starts the wave.
                    timeline = {0, true};
                    spawner.ThisWaveSpawned = false;
                } else if (timeline.WaitingNextWave && (timeline.RemainTime -= Time().Delta) <= 0) {
                    timeline.WaitingNextWave = false;
                    world.Switch<ActivedPOIComponent>(who, true);
                }
            });
    }
};

} // namespace

void RegisterWaves(SystemList& systems) { systems.Add<WaveSpawnSystem, HandleSpawnerTimelineSystem>(); }

} // namespace Game
