#pragma once
// Power score of an enemy, comparable with the player's power.

#include "Game/Data/Blueprints/Items.h"
#include "Game/Data/Blueprints/Places.h"
#include "Game/Data/Blueprints/Units.h"

namespace Game {

class EnemyPowerService {
public:
    EnemyPowerService(const EnemyBlueprint& enemies, const EnemyLevelModifierBlueprint& levels,
                      const StatBlueprint& stats, const DungeonRoomBlueprint& rooms,
                      const POISpawnerBlueprint& spawners)
        : enemies(enemies), levels(levels), stats(stats), rooms(rooms), spawners(spawners) {}

    int CalculateEnemyPower(const EnemyRecord& enemy, int level) const;
    int CalculateBossPower(const std::string& dungeonRoomId) const; // of the rooms' first boss; 0: no boss

private:
    const EnemyBlueprint& enemies;
    const EnemyLevelModifierBlueprint& levels;
    const StatBlueprint& stats;
    const DungeonRoomBlueprint& rooms;
    const POISpawnerBlueprint& spawners;
};

// First boss of these rooms. Null when there is none.
const ElementInfoRecord* FindBoss(const DungeonRoomRecord& rooms, const POISpawnerBlueprint& spawners,
                                  const EnemyBlueprint& enemies);

} // namespace Game
