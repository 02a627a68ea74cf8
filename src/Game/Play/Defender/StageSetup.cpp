// Sets up a Defender run when the hero enters its room: stages, defended object, enemy count.

#include "Engine/Scene/EntityScene.h"
#include "Game/Play/Defender/Components.h"
#include "Game/Play/Defender/DefendObject.h"
#include "Game/Play/Defender/Stages.h"
#include "Game/Play/Dungeon/Rooms.h"
#include "Game/Rules/UserData/ModeProgress.h"
#include "Game/World/CommonSystems/Hits.h"
#include "Game/World/GameMode/DungeonGameState.h"
#include "Game/World/GameMode/GameMode.h"
#include "Game/World/GameMode/ModeLevel.h"
#include "Game/World/POISpawnerSystem/Components.h"

namespace Game {

namespace {

// Waits for a room's DungeonPoiMappingData and turns it into one run entity, which the stage
// director then drives. It also removes the run when the mode is left or another room arrives.
class DefenderStageSetupSystem final : public System {
public:
    static constexpr auto Order = In<InPauseAndInGameWayfarStateGroup>.After<SetupPortalSystem>();

    DefenderStageSetupSystem(const DefenderBlueprint& defenders, const WaveSpawnerBlueprint& waves,
                             const MapEventPoiBlueprint& places, const AbilityDefenderBlueprint& ideas,
                             DungeonGameState& dungeon, DefenderUserDataService& progress, SignalBus& signals,
                             DefendObject& defended)
        : defenders(defenders), waves(waves), places(places), ideas(ideas), dungeon(dungeon), progress(progress),
          signals(signals), defended(defended) {}

    // Three cases matter. Outside Defender, a leftover run is aborted. A room without a run starts
    // one. A room while a run exists aborts the old run, resets the experience and starts anew.
    // With no room in Defender mode, a current run goes on untouched.
    void OnUpdate() override {
        const bool isDefender = GameModeManager::CurrentGameMode == EGameMode::Defender;
        const Entity run = world.SingleOrNone<Present<DefenderRunContext>>();
        if (!isDefender && !run) return;
        std::optional<DungeonPoiMappingData> room;
        // value_or keeps the first room found if several are present.
        if (isDefender) ForEach([&](const DungeonPoiMappingData& ready) { room = room.value_or(ready); });
        // The old run must go before TryCaptureRoom creates the next, as the code reading
        // DefenderRunContext expects a single one.
        if (run && (room || !isDefender)) AbortRun(run);
        if (run && room) ResetModeLevelExp();
        if (room) TryCaptureRoom(*room);
    }

private:
    // Creates nothing when the table is empty, the defender has no stages or the room has no
    // point. These checks come before the saved progress is asked for a stage.
    void TryCaptureRoom(const DungeonPoiMappingData& room) {
        const DefenderRecord* defender = DefenderStageUtility::FirstDefender(defenders);
        const std::optional<DungeonPoiComponent> point = FindPoint(room.RoomSectionEntity);
        if (!defender || defender->Stages.empty() || !point) return;
        // ResolveStage returns null only without stages, which was ruled out above. The run keeps
        // pointers to these records, so the tables must outlive it.
        const DefenderStageRecord& stage =
            *DefenderStageUtility::ResolveStage(*defender, progress.TakeCurrentStage(defender->DefenderId));

        DefenderRunContext run;
        run.Defender = defender;
        run.Stages = {&stage};
        run.DelayTimer = stage.StartDelaySec;
        run.Position = point->Position;
        const PoiBlueprintRecord* place = places.TryGetValue(point->PoiId.ToString());
        // A positive range of the place wins over the defender's; an unknown place or a range of 0
        // falls back to the defender's.
        run.DefendRange = place && place->ActiveRange > 0 ? place->ActiveRange : defender->DefendRange;
        run.OwnerRoomId = room.RoomId;
        run.HasBoss = room.HasBoss;

        Buffer<AbilityIdElement> skills; // active skills: the stage's damage bonus applies to them
        for (const auto& [id, idea] : ideas) {
            if (idea.Type == DefenderAbilityType::ActiveSkill) skills.push_back({id});
        }
        // The percentage becomes a factor: 25 gives 1.25, and a negative value is raised to 0 and
        // gives 1. The run is moved from here, so it must not be read afterwards.
        world.Create(EntityName{"DefenderRun"}, DungeonRuntimeSpawnerTag{}, std::move(run),
                     AbilityDamageBonusData{1 + std::max(stage.AbilityDamageBonusPercent, 0.f) / 100},
                     std::move(skills));
        dungeon.CountingEnemyInDungeon(room.RoomId.ToString(), DefenderStageUtility::CountEnemies(stage, waves));
        defended.Spawn(world, false);
    }

    // Takes the first point of the first matching section. Sections with an empty buffer are
    // passed over.
    std::optional<DungeonPoiComponent> FindPoint(Entity section) {
        std::optional<DungeonPoiComponent> first;
        ForEach([&](const SceneSection& from, const Buffer<DungeonPoiComponent>& points) {
            if (!first && from.Section == section && !points.empty()) first = points.front();
        });
        return first;
    }

    // Destroys the run and its spawners. Enemies that are already there stay.
    void AbortRun(Entity run) {
        // A copy, because the original list belongs to the run entity destroyed at the end.
        const auto spawners = world.Get<DefenderRunContext>(run).StageSpawners;
        auto isMine = [&](Entity who) {
            return std::ranges::find(spawners, who, &DefenderStageSpawner::Entity) != spawners.end();
        };
        // Spawns still pending for these spawners go too, or enemies of the aborted run could
        // appear in the next one.
        ForEach([&](Entity who, const PendingSpawnComponent& pending) {
            if (isMine(pending.Spawner)) world.Destroy(who);
        });
        for (const DefenderStageSpawner& spawner : spawners) world.Destroy(spawner.Entity);
        world.Destroy(run);
    }

    // Keeps the level and clears only the progress towards the next. Levels already at 0 send no
    // signal.
    void ResetModeLevelExp() {
        ForEach([&](ModeLevelData& level, const Buffer<ModeLevelThresholdElement>& levels) {
            if (level.CurrentExp <= 0) return;
            level.CurrentExp = 0;
            signals.Fire(ModeExpChangedSignal{level.Level, 0, RequiredExpOf(levels, level.Level)});
        });
    }

    const DefenderBlueprint& defenders;
    const WaveSpawnerBlueprint& waves;
    const MapEventPoiBlueprint& places;
    const AbilityDefenderBlueprint& ideas;
    DungeonGameState& dungeon;
    DefenderUserDataService& progress;
    SignalBus& signals;
    DefendObject& defended;
};

} // namespace

// Adds the system to the list; its class cannot be reached from elsewhere.
void RegisterStageSetup(SystemList& systems) { systems.Add<DefenderStageSetupSystem>(); }

} // namespace Game
