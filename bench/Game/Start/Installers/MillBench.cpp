// The largest wave of the defence mode (`DefendObject`), compared with the same enemies fighting the hero in an open
// field. The difference is the mill, its attackers and the hero's limits.

#include "Engine/Entities/Worlds.h"
#include "Foundation/EntityCore/GameState.h"
#include "Game/Data/Blueprints/Places.h"
#include "Game/Play/Defender/Components.h"
#include "Game/Play/Defender/DefendObject.h"
#include "Game/Play/Defender/Stages.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/CommonSystems/EnemyPrefabFactory.h"
#include "Game/World/CommonSystems/HeroFactory.h"
#include "Game/World/GameMode/GameMode.h"
#include "Game/World/WorldController/Groups.h"
#include "Ratio.h"
#include "Session.h"

namespace Game {
namespace {

// Compares frames of a world where the fullest wave meets the mill and the hero with frames of one
// where the same wave meets the hero alone. The constructor places the hero, adds the mill in
// Defender mode, rings the origin with the enemies FullestWave chose, raises their health and runs
// 240 frames. The game mode is a global that both worlds read, so each world remembers its own and
// has to be advanced through Frames.
struct Defence {
    std::unique_ptr<World> world;
    EGameMode mode;

    explicit Defence(EGameMode mode) : mode(mode) {
        Container& services = *Session::Get().Scene;
        world = std::make_unique<World>(std::string(WayfarWorldName), services.Resolve<SystemList>(), &services);
        CreateGameState(*world, "InBattle");
        const Character& character = *services.Resolve<UserDataManager>().GetSelectedCharacter();
        const Entity hero =
            services.Resolve<HeroFactory>().CreateEntity(*world, {*character.StaticData, character.CurrentLevel});
        world->Edit<LocalTransform>(hero).Position = {0, 0, -2.5f};
        // The record is needed on the lawn as well, because it decides which wave is taken.
        const DefenderRecord& mill = *DefenderStageUtility::FirstDefender(services.Resolve<DefenderBlueprint>());
        if (mode == EGameMode::Defender) {
            DefenderRunContext run;
            run.Defender = &mill;
            run.Phase = DefenderRunPhase::Done;
            run.DefendRange = mill.DefendRange;
            // Spawn receives only the world and a flag, so the run with the mill's record is put
            // into the world before the call.
            world->Create(std::move(run));
            services.Resolve<DefendObject>().Spawn(*world, false);
        }
        int place = 0;
        for (const WaveInfoRecord* row : FullestWave(services.Resolve<WaveSpawnerBlueprint>(), mill)) {
            const EnemyRecord& enemy = services.Resolve<EnemyBlueprint>().GetDataById(row->EnemyId);
            // Bosses are left out of the fight, though their rows still count when the fullest
            // wave is chosen.
            for (int i = 0; i < row->Count && !enemy.IsBoss; ++i) {
                // The counter runs on across rows, so a new row doesn't start on spots already
                // taken. The first three enemies stand at 0, 2.4 and 4.8 radians on a circle of
                // radius 6.
                const float angle = 2.4f * static_cast<float>(place++);
                const Vector3 at = Vector3{std::cos(angle), 0, std::sin(angle)} * 6;
                const Entity who = services.Resolve<EnemyPrefabFactory>().CreateEntity(*world, {enemy, row->Level},
                                                                                       {"Bench", at, row->EnemyId, 2});
                // The spot is also written to the transform, so the starting place doesn't depend
                // on how the factory uses the spawn data.
                world->Edit<LocalTransform>(who).Position = at;
            }
        }
        // Nobody dies.
        world->ForEach([](StatHashMap& stats) {
            for (Name health : {StatName::MaxHealth, StatName::Health}) stats.SetStatValue(health, 1e9f);
        });
        Frames(240);
    }

    static std::vector<const WaveInfoRecord*> FullestWave(const WaveSpawnerBlueprint& spawners,
                                                          const DefenderRecord& mill) {
        std::map<int, std::vector<const WaveInfoRecord*>> waves; // of all spawners together
        // Only the mill's highest stage is searched.
        const auto* last = DefenderStageUtility::ResolveStage(mill, DefenderStageUtility::GetMaxStage(mill));
        for (const auto& [id, spawner] : last->Spawners) {
            int wave = 0;
            std::string_view name;
            for (const WaveInfoRecord& row : spawners.GetDataById(id).WaveInfoRecords) {
                // A wave's number is its position within its spawner, counted by changes of
                // WaveId: ids a, a, b give waves 1, 1, 2. Rows of one wave therefore have to be
                // adjacent. Equal numbers from different spawners are merged.
                if (std::exchange(name, row.WaveId) != row.WaveId) ++wave;
                waves[wave].push_back(&row);
            }
        }
        auto size = [](const auto& wave) {
            int count = 0;
            for (const WaveInfoRecord* row : wave.second) count += row->Count;
            return count;
        };
        // Among equally full waves the lowest number wins. The stage must have at least one row,
        // and the returned pointers refer to records owned by the blueprint.
        return std::ranges::max_element(waves, {}, size)->second;
    }

    void Frames(int count) {
        GameModeManager::CurrentGameMode = mode;
        while (count-- > 0) world->Update(1 / 60.f);
        // The mode is put back after each batch, so the other world and later benchmarks don't run
        // in Defender mode.
        GameModeManager::CurrentGameMode = EGameMode::Normal;
    }
};

RATIO("The mill's fullest wave against the same enemies on a lawn", 1.2, [] {
    auto mill = std::make_shared<Defence>(EGameMode::Defender), lawn = std::make_shared<Defence>(EGameMode::Normal);
    return Ratio{[=] { mill->Frames(30); }, [=] { lawn->Frames(30); }};
});

} // namespace
} // namespace Game
