#pragma once
// Queries on the table of Defender stages.

#include "Game/Data/Blueprints/Modes.h"
#include "Game/Data/Blueprints/Places.h"

namespace Game::DefenderStageUtility {

// The mode uses the first row of its table. Null when the table is empty.
const DefenderRecord* FirstDefender(const DefenderBlueprint& defenders);
// The stage with this number, or else the last stage. Null when there are no stages.
const DefenderStageRecord* ResolveStage(const DefenderRecord& defender, int stage);
int GetMaxStage(const DefenderRecord& defender); // 0: no stages
// Number of waves of the spawner that has the most.
int CountStageWaves(const DefenderStageRecord& stage, const WaveSpawnerBlueprint& spawners);
int CountEnemies(const DefenderStageRecord& stage, const WaveSpawnerBlueprint& spawners);

} // namespace Game::DefenderStageUtility
