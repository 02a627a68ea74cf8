/*
 * Stateless lookups and counts over the Defender stage table. Run setup uses them to pick a stage
 * and count its enemies, the stage director to count waves and find the highest stage.
 */
#include "Game/Play/Defender/Stages.h"

namespace Game::DefenderStageUtility {

const DefenderRecord* FirstDefender(const DefenderBlueprint& defenders) {
    return defenders.begin() == defenders.end() ? nullptr : &defenders.begin()->second;
}

const DefenderStageRecord* ResolveStage(const DefenderRecord& defender, int stage) {
    const DefenderStageRecord* last = nullptr;
    for (const auto& [key, record] : defender.Stages) {
        if (record.Stage == stage) return &record;
        // The fallback is the highest number, not the last row: with stages 1 to 3, asking for 7
        // or 0 gives 3.
        if (!last || record.Stage > last->Stage) last = &record;
    }
    return last;
}

int GetMaxStage(const DefenderRecord& defender) {
    int most = 0;
    for (const auto& [key, record] : defender.Stages) most = std::max(most, record.Stage);
    return most;
}

int CountStageWaves(const DefenderStageRecord& stage, const WaveSpawnerBlueprint& spawners) {
    int most = 0;
    for (const auto& [id, spawner] : stage.Spawners) {
        const WaveSpawnerRecord* record = spawners.TryGetValue(id);
        if (!record) continue;
        int waves = 0;
        const std::string* previous = nullptr; // rows of one wave stand together
        for (const WaveInfoRecord& wave : record->WaveInfoRecords) {
            // Compares neighbours only: rows A, A, B count as 2 waves, but A, B, A as 3.
            if (!previous || *previous != wave.WaveId) ++waves;
            previous = &wave.WaveId;
        }
        most = std::max(most, waves);
    }
    return most;
}

// Adds up all spawners, unlike CountStageWaves, which takes the largest. Unknown spawner ids add
// nothing.
int CountEnemies(const DefenderStageRecord& stage, const WaveSpawnerBlueprint& spawners) {
    int enemies = 0;
    for (const auto& [id, spawner] : stage.Spawners) {
        const WaveSpawnerRecord* record = spawners.TryGetValue(id);
        if (!record) continue;
        for (const WaveInfoRecord& wave : record->WaveInfoRecords) enemies += wave.Count;
    }
    return enemies;
}

} // namespace Game::DefenderStageUtility
