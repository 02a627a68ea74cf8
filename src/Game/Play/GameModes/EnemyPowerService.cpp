/*
 * Scores enemies by weighted stats and finds the boss of a set of dungeon rooms. The boss score
 * combines both: it looks up the rooms, takes their first boss and scores it at the level given by
 * its spawner.
 */
#include "Game/Play/GameModes/EnemyPowerService.h"

namespace Game {

int EnemyPowerService::CalculateEnemyPower(const EnemyRecord& enemy, int level) const {
    const EnemyLevelRecord* first = enemy.GetLevelRecordOrNull(1);
    // The score is built from the level 1 stats, so without that record it is 0.
    if (!first) return 0;
    StatDictionary growth;
    const auto* type = enemy.LevelModType.empty() ? nullptr : levels.TryGetValue(enemy.LevelModType);
    if (type && !type->LevelModRecords.empty()) growth = type->GetLevelModRecord(level).GetStatDictionary();
    float power = 0;
    for (const auto& [name, value] : first->GetStatDictionary()) {
        const StatRecord* worth = stats.TryGetValue(name.ToString());
        if (!worth) continue;
        auto factor = growth.find(name);
        // A stat without a growth factor keeps its level 1 value. For example, 100 grown by 1.5
        // with weights 2 and 0.5 adds 150.
        const float grown = factor == growth.end() ? value : value * factor->second;
        power += grown * worth->BasePowerMultiplier * worth->ImportantValue;
    }
    // Halves go to the even neighbour: 2.5 becomes 2 and 3.5 becomes 4.
    return static_cast<int>(RoundHalfEven(power));
}

int EnemyPowerService::CalculateBossPower(const std::string& dungeonRoomId) const {
    const DungeonRoomRecord* record = rooms.TryGetValue(dungeonRoomId);
    const ElementInfoRecord* boss = record ? FindBoss(*record, spawners, enemies) : nullptr;
    return boss ? CalculateEnemyPower(enemies.GetDataById(boss->ElementId), boss->Level) : 0;
}

const ElementInfoRecord* FindBoss(const DungeonRoomRecord& rooms, const POISpawnerBlueprint& spawners,
                                  const EnemyBlueprint& enemies) {
    for (const auto& [layoutId, layout] : rooms.Layouts) {
        for (const DungeonRoomGroup& room : layout.DungeonRooms) {
            if (!room.HasBoss) continue;
            for (const auto& [place, spawnerId] : room.PoiLinked) {
                const POISpawnerRecord* spawner = spawners.TryGetValue(spawnerId);
                if (!spawner) continue;
                for (const ElementInfoRecord& element : spawner->ItemRecords) {
                    const EnemyRecord* enemy = enemies.TryGetValue(element.ElementId);
                    // The result points into the spawner's record, so it is valid only as long as
                    // the blueprint.
                    if (enemy && enemy->IsBoss) return &element;
                }
            }
        }
    }
    return nullptr;
}

} // namespace Game
