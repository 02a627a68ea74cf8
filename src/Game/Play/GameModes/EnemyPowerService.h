#pragma once
// How strong an enemy is, as one number that the player can compare with his own.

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
    int CalculateBossPower(const std::string& dungeonRoomId) const; // of its first boss; 0: there is none

private:
    const EnemyBlueprint& enemies;
    const EnemyLevelModifierBlueprint& levels;
    const StatBlueprint& stats;
    const DungeonRoomBlueprint& rooms;
    const POISpawnerBlueprint& spawners;
};

// Null when nobody is the boss of these rooms.
const ElementInfoRecord* FindBoss(const DungeonRoomRecord& rooms, const POISpawnerBlueprint& spawners,
                                  const EnemyBlueprint& enemies);

} // namespace Game
