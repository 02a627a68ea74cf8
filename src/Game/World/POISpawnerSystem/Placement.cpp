// Places pending spawns on the navigation mesh and creates their entities.

#include "Foundation/EntityCore/DeferredDestroy.h"
#include "Foundation/EntityCore/ViewAssets.h"
#include "Game/Rules/Services/SpawnVfx.h"
#include "Game/World/CommonSystems/NavMeshUtils.h"
#include "Game/World/NpcLogic/NpcLogic.h"
#include "Game/World/POIModule/Components.h"
#include "Game/World/POISpawnerSystem/POISpawnerSystem.h"

namespace Game {

namespace {
// Each pending spawn is an entity of its own that counts down, gets a position once, and is then
// replaced by an instance of its prefab. The instance receives its own copies of the components
// that depend on the place, and is linked to its spawner in both directions. Most changes are
// queued for EndSimulation, but the count of living enemies is written at once. The second system
// finishes what the first one starts: it switches on the AI of wave enemies after their delay, and
// removes effects whose time is over.
constexpr float noticeTime = 0.5f, noticeScale = 2;    // of the mark on the ground before a spawn
constexpr int mostInOneFrame = 6;                      // the others follow in the next frames
constexpr float arrivalTime = 0.55f, arrivalScale = 4; // of the effect with which enemies of a wave appear
constexpr auto arrivalEffect = StaticValue::EnemySpawnVfxId;
} // namespace

struct PendingSpawnSystem final : System {
    static constexpr auto Order = In<InPauseAndInGameWayfarStateGroup>.After<EntitySpawnerSystem>();

    void OnUpdate() override {
        int arrived = 0;
        // Requests already marked for destruction are skipped, so none of them is carried out
        // twice.
        ForEach<Without<DeferredDestroyEntityTag>>([&](Entity who, PendingSpawnComponent& pending) {
            // Cancelled when its spawner is gone.
            const bool isOrphan = pending.Spawner && !world.Exists(pending.Spawner);
            if (isOrphan || world.Has<DeferredDestroyEntityTag>(pending.Spawner))
                return RequestDeferredDestroy(Commands<EndSimulation>(), who);
            // The delay hasn't been reduced for this frame yet, hence the added Delta. With a
            // delay of 0.51 and a frame of 0.02 the mark appears now, with 0.49 s left.
            if (pending.CanSpawnVfxBefore && pending.Delay <= Time().Delta + noticeTime) {
                Resolve(pending);
                ShowEffect(pending.SpawnVfxPath, pending.CachePosition, noticeTime, noticeScale);
                pending.CanSpawnVfxBefore = false;
            }
            // The delay is reduced even when the limit is reached, so a request that is turned
            // away stays due. Fourteen requests due at once arrive as 6, 6 and 2.
            if ((pending.Delay -= Time().Delta) > 0 || arrived == mostInOneFrame) return;
            ++arrived;
            // Does nothing if the mark was shown before, so the entity appears exactly on its
            // mark.
            Resolve(pending);
            Appear(pending);
            RequestDeferredDestroy(Commands<EndSimulation>(), who);
        });
    }

private:
    // Runs once for each request. The spawner's present position replaces the one copied when the
    // request was made; that copy is used only if the spawner or its transform is missing.
    void Resolve(PendingSpawnComponent& pending) {
        if (std::exchange(pending.PositionResolved, true)) return;
        if (world.Exists(pending.Spawner)) {
            // For a child the local position is relative to its parent, so the world position is
            // needed.
            if (const auto* place = world.Find<WorldTransform>(pending.Spawner);
                place && world.Has<Parent>(pending.Spawner))
                pending.SpawnerData.Position = place->Value.T;
            else if (const auto* local = world.Find<LocalTransform>(pending.Spawner))
                pending.SpawnerData.Position = local->Position;
        }
        // The updated centre also stays in SpawnerData, where Appear reads it for patrols and
        // nested wave spawners.
        const Vector3 middle = pending.SpawnerData.Position;
        pending.CachePosition = NavMeshUtils::GetValidPositionInRange(world, middle, pending.SpawnRange, middle);
    }

    // Components are read from the prefab, because the new entity exists only once the commands
    // are played. Each one is copied, changed and added to the instance, which leaves the prefab
    // untouched for later spawns.
    void Appear(const PendingSpawnComponent& pending) {
        CommandBuffer& commands = Commands<EndSimulation>();
        const Entity made = commands.Instantiate(pending.Prefab);
        LocalTransform place{pending.CachePosition};
        if (const auto* original = world.Find<LocalTransform>(pending.Prefab)) {
            // Only the position is replaced; the prefab's other transform values, such as its
            // scale, are kept.
            place = *original;
            place.Position = pending.CachePosition;
        }
        commands.Add(made, place);
        commands.Remove<Parent>(made); // the prefab's parent: the pool

        const bool isWave = pending.SourceType == PendingSpawnSourceType::WaveSpawner;
        if (const auto* mind = world.Find<EnemyAggroComponent>(pending.Prefab)) {
            EnemyAggroComponent own = *mind;
            own.SpawnPosition = own.CurrentPosition = pending.CachePosition;
            if (isWave) {
                WakeLater(commands, made, own, pending.ForceAggro);
            } else {
                own.SpawnPointId = pending.SpawnerData.Id;
                commands.Switch<ApplyEnemyPowerModifier>(made, true);
            }
            // Added after WakeLater, which may have raised the threshold in this copy.
            commands.Add(made, own);
        }
        if (isWave) ShowEffect(arrivalEffect, pending.CachePosition, arrivalTime, arrivalScale);
        if (const auto* patrol = world.Find<PatrolComponent>(pending.Prefab); patrol && !isWave) {
            // A patrol belongs to the centre of the spawner but starts at the resolved place,
            // while the aggro data above uses the resolved place for both.
            PatrolComponent own = *patrol;
            own.SpawnPosition = pending.SpawnerData.Position;
            own.CurrentPosition = pending.CachePosition;
            commands.Add(made, own);
        }
        // A prefab may itself be a wave spawner. It takes over the centre of the spawner that
        // created it.
        if (const auto* waves = world.Find<WaveSpawnerComponent>(pending.Prefab); waves && !isWave) {
            WaveSpawnerComponent own = *waves;
            own.CommonSpawnerData.Position = pending.SpawnerData.Position;
            commands.Add(made, own);
        }
        Link(commands, made, pending);
    }

    // Enables the AI after `arrivalTime`. With `isForced` it is aggressive from the start, and at any distance.
    static void WakeLater(CommandBuffer& commands, Entity made, EnemyAggroComponent& mind, bool isForced) {
        commands.Switch<EnemyAggroComponent>(made, false);
        // ProcessEnableAggroAfterSystem counts this down and switches the component on again.
        commands.Add(made, EnableAggroAfter{arrivalTime});
        if (!isForced) return;
        commands.Switch<AggroStateTag>(made, true);
        commands.Switch<GuardStateTag>(made, false);
        mind.OutRangeThreshold = std::numeric_limits<float>::max();
    }

    void Link(CommandBuffer& commands, Entity made, const PendingSpawnComponent& pending) {
        commands.Add(made, PoiOwnerComponent{pending.Spawner, pending.Index});
        if (!world.Exists(pending.Spawner)) return;
        commands.Append(pending.Spawner, PoiEntityRef{made});
        // The spawn is no longer pending. TrackPoiEntitySystem doesn't treat a wave spawner as
        // cleared while this buffer has entries.
        if (auto* waiting = world.TryEdit<PendingBufferElement>(pending.Spawner)) {
            auto found = std::ranges::find(*waiting, pending.Index, &PendingBufferElement::Index);
            if (found != waiting->end()) waiting->erase(found);
        }
        // Spawners of single elements get this tag from EntitySpawnerSystem instead, when their
        // batch is requested.
        if (world.Has<GroupSpawnerTag>(pending.Spawner)) commands.Add(pending.Spawner, FirstSpawnDoneTag{});
        if (world.Has<PoiSpawnerEntityRef>(pending.Prefab)) commands.Append(made, PoiSpawnerEntityRef{pending.Spawner});
        // Only enemies are counted; other entities don't keep a spawner from being cleared.
        if (!world.Has<EnemyTag>(pending.Prefab)) return;
        SpawnerStateComponent state;
        if (const auto* known = world.Find<SpawnerStateComponent>(pending.Spawner)) state = *known;
        // Written directly and not through the commands, since several enemies of one spawner can
        // arrive in the same frame. Each must see the previous count: three arrivals give 1, 2 and
        // 3, where queued writes would all give 1.
        world.Add(pending.Spawner, SpawnerStateComponent{state.EntitySpawnedCount + 1, false});
    }

    void ShowEffect(Name address, Vector3 place, float seconds, float scale) {
        if (address.Empty()) return;
        const Entity effect = Commands<EndSimulation>().Create(LocalTransform{place, {}, scale}, WorldTransform{});
        AddViewAssetPathComponent(Commands<EndSimulation>(), effect, address, true);
        Commands<EndSimulation>().Add(effect, SpawnEffect{seconds});
    }

public:
    // Remaining seconds of an effect entity. Public because the system below counts it down.
    struct SpawnEffect {
        float Left = 0;
    };
};

namespace {

struct ProcessEnableAggroAfterSystem final : System {
    static constexpr auto Order = In<WayfarSimulationGroup>;

    void OnUpdate() override {
        ForEach([&](Entity who, EnableAggroAfter& wait) {
            if ((wait.Delay -= Time().Delta) > 0) return;
            Commands<EndSimulation>().Switch<EnemyAggroComponent>(who, true);
            Commands<EndSimulation>().Remove<EnableAggroAfter>(who);
        });
        ForEach([&](Entity who, PendingSpawnSystem::SpawnEffect& effect) {
            if ((effect.Left -= Time().Delta) <= 0) Commands<EndSimulation>().Destroy(who);
        });
    }
};

} // namespace

void RegisterSpawnPlacement(SystemList& systems) { systems.Add<PendingSpawnSystem, ProcessEnableAggroAfterSystem>(); }

} // namespace Game
