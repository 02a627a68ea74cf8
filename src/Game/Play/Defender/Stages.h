#pragma once
// What the tables say of the stages of a defence.

#include "Game/Data/Blueprints/Modes.h"
#include "Game/Data/Blueprints/Places.h"

namespace Game::DefenderStageUtility {

// The mode plays the first row of its table; none when that is empty.
const DefenderRecord* FirstDefender(const DefenderBlueprint& defenders);
// The stage of that number; the last one when there is none. None when there are no stages.
const DefenderStageRecord* ResolveStage(const DefenderRecord& defender, int stage);
int GetMaxStage(const DefenderRecord& defender); // 0 when there are none
// Its longest spawner decides.
int CountStageWaves(const DefenderStageRecord& stage, const WaveSpawnerBlueprint& spawners);
int CountEnemies(const DefenderStageRecord& stage, const WaveSpawnerBlueprint& spawners);

} // namespace Game::DefenderStageUtility
