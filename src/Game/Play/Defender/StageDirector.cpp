// Runs a Defender stage: activates its spawners, keeps their waves in step, and ends the stage when all enemies are
// defeated.

#include "Game/Data/Blueprints/Units.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Play/Defender/Components.h"
#include "Game/Play/Defender/Signals.h"
#include "Game/Play/Defender/Stages.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/UserData/ModeProgress.h"
#include "Game/World/GameMode/DungeonGameState.h"
#include "Game/World/POISpawnerSystem/POISpawnerSystem.h"

namespace Game {

namespace {

// Drives a run through its phases: WaitingStage counts down, StageRunning ticks the spawners, and
// a cleared stage leads back to WaitingStage or on to Done. All progress lives in
// DefenderRunContext and its StageSpawners list; the system itself holds nothing but references to
// tables and services.
class DefenderStageDirectorSystem final : public System {
public:
    // Activations and holds made here are in place before WaveSpawnSystem runs in the same update.
    static constexpr auto Order = In<WayfarSimulationGroup>.Before<WaveSpawnSystem>();

    DefenderStageDirectorSystem(const WaveSpawnerBlueprint& waves, const EnemyBlueprint& enemies,
                                DungeonGameState& dungeon, DefenderUserDataService& progress,
                                ToastMessageService& toasts, SignalBus& signals)
        : waves(waves), enemies(enemies), dungeon(dungeon), progress(progress), toasts(toasts), signals(signals) {}

    // OnUpdate asks for the single run without a check, so the system is tied to the existence of
    // one.
    void OnCreate() override { Require<DefenderRunContext>(); }

    void OnUpdate() override {
        const Entity who = world.Single<Present<DefenderRunContext>>();
        auto& run = world.Edit<DefenderRunContext>(who);
        // One phase is handled per update: a stage started by TickWaitingStage gets its first
        // TickStageRunning in the next update. In phase Done neither branch applies and the run
        // entity just remains.
        if (run.Phase == DefenderRunPhase::WaitingStage) TickWaitingStage(run);
        // A stage whose spawners were destroyed cannot be won any more.
        else if (run.Phase == DefenderRunPhase::StageRunning && !TickStageRunning(run))
            world.Destroy(who);
    }

private:
    // ---- Start

    void TickWaitingStage(DefenderRunContext& run) {
        run.DelayTimer -= Time().Delta;
        const DefenderStageRecord* stage = run.Stage();
        if (run.DelayTimer > 0 || !stage) return;
        if (stage->StartDelaySec > 2)
            toasts.ShowText(Texts::DefenderToastStageStarting, stage->Stage, stage->StartDelaySec);
        // The spawner list must be filled before the phase changes, because TickStageRunning gives
        // up on an empty list.
        CreateStageSpawners(run, *stage);
        run.StageTimer = 0;
        run.Phase = DefenderRunPhase::StageRunning;
        // Must be set before FireWaveChanged, which copies it into the signal.
        run.TotalWavesThisStage = DefenderStageUtility::CountStageWaves(*stage, waves);
        FireWaveChanged(run, 0);
    }

    // The spawners stay inactive until their start time.
    void CreateStageSpawners(DefenderRunContext& run, const DefenderStageRecord& stage) {
        run.StageSpawners.clear();
        // Without this reset, a second stage would stay silent until its wave number passed the
        // last one told in the stage before.
        run.LastToldWave = 0;
        for (const auto& [id, row] : stage.Spawners) {
            if (id.empty()) continue;
            const Entity spawner =
                world.Create(LocalTransform{run.Position}, WorldTransform{}, DungeonRuntimeSpawnerTag{},
                             WaveSpawnerComponent{.CommonSpawnerData = {id, run.Position},
                                                  .SpawnRangeOverride = run.Defender->RangeSpawnOverride,
                                                  .SpawnRangeMin = run.Defender->ExclusionRange,
                                                  .ForceAggroOnSpawn = true},
                             DungeonEntitySpawner{run.OwnerRoomId, run.HasBoss}, DungeonCountPreCachedTag{});
            // The delay counts from the start of the stage, not from the spawner before: with
            // delays of 0 and 10, the second spawner is tried once StageTimer reaches 10.
            run.StageSpawners.push_back({spawner, row.WaveDelaySec});
        }
    }

    // ---- Waves

    // False when the stage cannot continue.
    bool TickStageRunning(DefenderRunContext& run) {
        // With no spawners the loop below would leave isAllDone true and the stage would count as
        // cleared. Returning false makes OnUpdate destroy the run instead.
        if (run.StageSpawners.empty()) return false;
        run.StageTimer += Time().Delta;
        bool isAllDone = true;
        for (DefenderStageSpawner& spawner : run.StageSpawners) {
            if (!world.Exists(spawner.Entity)) return false;
            // One such spawner holds up the whole tick: later spawners, the lockstep and the check
            // for a cleared stage all wait. StageTimer has already moved on, so start offsets keep
            // running meanwhile.
            if (!world.Has<SpawnPointInitedTag>(spawner.Entity)) return true; // its table row is not applied yet
            if (spawner.Activated) {
                HandleWaveTransition(run, spawner);
                isAllDone &= IsSpawnerDone(spawner.Entity);
            } else {
                isAllDone = false;
                // Activated stays false if the prefab is not ready, so the attempt is repeated in
                // each update. Even on success the spawner counts as not done in this tick.
                spawner.Activated = run.StageTimer >= spawner.StartOffsetSec && TryActivateSpawner(spawner.Entity);
            }
        }
        // Runs after the loop because it relies on the LastSeenWaveIndex values that
        // HandleWaveTransition has just stored.
        EnforceLockstep(run);
        WakeBosses();
        // Comes last, since it destroys the spawners and empties the list that the steps above
        // use.
        if (isAllDone) OnStageCleared(run);
        return true;
    }

    // False until the prefab of the first wave's enemies is ready.
    bool TryActivateSpawner(Entity spawner) {
        const auto& rows = world.Get<WaveSpawnerInfoBuffer>(spawner);
        if (rows.empty()) return false;
        // The entity is enabled on every attempt, ready or not. ActivedPOIComponent carries the
        // actual decision and is switched off while the pool or the prefab is absent.
        world.SetEnabled(spawner, true);
        const Entity pool = world.SingleOrNone<Present<PoiPrefabPool>>();
        const bool isReady = pool && world.Get<PoiPrefabPool>(pool).Find(rows.front().PrefabId);
        world.Switch<ActivedPOIComponent>(spawner, isReady);
        return isReady;
    }

    // The first spawner that sends a wave announces it.
    void HandleWaveTransition(DefenderRunContext& run, DefenderStageSpawner& spawner) {
        const int wave = world.Get<WaveSpawnerComponent>(spawner.Entity).CurrentWaveIndex;
        // The exchange records the wave for this spawner even when nothing is announced. Example:
        // spawner A reaches 2 first and sets LastToldWave to 2; when B reaches 2 later, 2 <= 2
        // ends the call silently.
        if (std::exchange(spawner.LastSeenWaveIndex, wave) == wave || wave <= run.LastToldWave) return;
        run.LastToldWave = wave;
        // CurrentWaveIndex is already one past the wave just sent: when it turns 1, the rows with
        // WaveIndex 0 have gone out. A boss wave sends its own signal in place of the toast, while
        // the wave change below is sent in both cases.
        if (!CheckBossWave(spawner.Entity, wave - 1))
            toasts.ShowText(Texts::DefenderToastStageWave, run.Stage()->Stage, wave);
        FireWaveChanged(run, wave);
    }

    // Not a pure check: it fires DefenderBossWaveSignal when it finds a boss. Each matching row
    // adds an id, so a boss listed in two rows of the wave appears twice, and rows with an unknown
    // enemy id are skipped.
    bool CheckBossWave(Entity spawner, int firedWaveIndex) {
        DefenderBossWaveSignal bosses;
        for (const WaveSpawnerInfoBuffer& row : world.Get<WaveSpawnerInfoBuffer>(spawner)) {
            const EnemyRecord* enemy = enemies.TryGetValue(row.EnemyId.ToString());
            if (row.WaveIndex == firedWaveIndex && enemy && enemy->IsBoss) bosses.BossEnemyIds.push_back(enemy->Id);
        }
        if (bosses.BossEnemyIds.empty()) return false;
        signals.Fire(bosses);
        return true;
    }

    // Bosses are created inactive until their introduction. This mode has none.
    void WakeBosses() {
        ForEach<With<BossTag, ForceCancelQueuedAbility, PoiOwnerComponent>>([&](Entity boss) {
            // Removing this component also takes the boss out of the query, so a boss is handled
            // once although the query runs in every tick.
            world.Remove<ForceCancelQueuedAbility>(boss);
            world.Add(boss, UntargetableUntilAbilitiesReadyTag{});
        });
    }

    // Needs a current stage, so call it before CurrentStageIndex moves past the last one.
    void FireWaveChanged(const DefenderRunContext& run, int wave) {
        signals.Fire(DefenderWaveChangedSignal{run.Stage()->Stage, wave, run.TotalWavesThisStage});
    }

    // Takes the last row's WaveIndex as the final wave, so the rows must be ordered by wave. If
    // the last row has WaveIndex 2, CurrentWaveIndex must reach 3; the spawner must also be
    // switched off and have no enemies left or pending.
    bool IsSpawnerDone(Entity spawner) const {
        const auto& rows = world.Get<WaveSpawnerInfoBuffer>(spawner);
        if (rows.empty()) return true;
        return world.Get<WaveSpawnerComponent>(spawner).CurrentWaveIndex > rows.back().WaveIndex &&
               !world.IsOn<ActivedPOIComponent>(spawner) && HasNobody(spawner);
    }

    // No enemy of this spawner is alive or about to appear.
    bool HasNobody(Entity spawner) const {
        const auto* waiting = world.Find<PendingBufferElement>(spawner);
        const auto* state = world.Find<SpawnerStateComponent>(spawner);
        // A missing component counts as nothing waiting or nobody alive, so a spawner that has not
        // spawned yet also passes.
        return (!waiting || waiting->empty()) && (!state || state->EntitySpawnedCount <= 0);
    }

    // From the second wave on, a spawner waits until the waves of all spawners are defeated.
    void EnforceLockstep(DefenderRunContext& run) {
        bool areAllReady = true;
        for (DefenderStageSpawner& spawner : run.StageSpawners) {
            // Spawners whose start time has not come neither wait nor make the others wait.
            if (!spawner.Activated) continue;
            const bool isSpawned = world.Get<WaveSpawnerComponent>(spawner.Entity).ThisWaveSpawned;
            // Holds a spawner that has sent at least one wave and has not spawned the next. The
            // first wave is left alone so that each spawner can follow its own start offset.
            if (!spawner.HeldForLockstep && spawner.LastSeenWaveIndex >= 1 && !isSpawned &&
                world.IsOn<ActivedPOIComponent>(spawner.Entity)) {
                world.Switch<ActivedPOIComponent>(spawner.Entity, false);
                spawner.HeldForLockstep = true;
            }
            // Example: A is held after its first wave while B still has ThisWaveSpawned set, so B
            // is not ready and A stays off. Once B's flag clears, B is held in this loop too,
            // everyone is ready, and both are released below. A lone spawner is held and released
            // within one call.
            areAllReady &=
                spawner.HeldForLockstep || IsSpawnerDone(spawner.Entity) || (!isSpawned && HasNobody(spawner.Entity));
        }
        if (!areAllReady) return;
        for (DefenderStageSpawner& spawner : run.StageSpawners) {
            // Only spawners held here are switched on again. A spawner that finished its waves is
            // also off but has no hold flag, so it is not restarted.
            if (std::exchange(spawner.HeldForLockstep, false)) world.Switch<ActivedPOIComponent>(spawner.Entity, true);
        }
    }

    // ---- End

    void OnStageCleared(DefenderRunContext& run) {
        for (const DefenderStageSpawner& spawner : run.StageSpawners) world.Destroy(spawner.Entity);
        run.StageSpawners.clear();
        // Read before CurrentStageIndex is increased below, because Stage() then refers to the
        // next stage.
        const int played = run.Stage()->Stage;
        toasts.ShowText(Texts::DefenderToastStageCleared, played);
        // The signal carries the index before the increment; the Stage() call that follows sees
        // the index after it.
        signals.Fire(DefenderStageClearedSignal{run.CurrentStageIndex++});
        if (const DefenderStageRecord* next = run.Stage()) {
            run.Phase = DefenderRunPhase::WaitingStage;
            run.DelayTimer = next->StartDelaySec;
            return;
        }
        run.Phase = DefenderRunPhase::Done;
        const std::string& id = run.Defender->DefenderId;
        // Replaying an earlier stage must not move progress: with stage 5 saved, clearing 3
        // changes nothing, while clearing 5 advances. The highest stage number is passed along as
        // the limit.
        if (played >= progress.GetSavedStage(id))
            progress.AdvanceStage(id, DefenderStageUtility::GetMaxStage(*run.Defender));
        dungeon.OnComplete();
        // The flag is set as it is read, so the result is requested only if no one has claimed the
        // popup before. The call is not awaited.
        if (!std::exchange(dungeon.IsShowPopup, true)) dungeon.ShowResultSoon().Forget();
    }

    const WaveSpawnerBlueprint& waves;
    const EnemyBlueprint& enemies;
    DungeonGameState& dungeon;
    DefenderUserDataService& progress;
    ToastMessageService& toasts;
    SignalBus& signals;
};

} // namespace

// The only way to the system from outside, since its class is local to this file.
void RegisterStageDirector(SystemList& systems) { systems.Add<DefenderStageDirectorSystem>(); }

} // namespace Game
