#pragma once
// Creates enemies: stats by level, home spawner, untargetable until their abilities are ready.

#include "Game/World/CommonSystems/UnitEntityFactory.h"

namespace Game {

class MiscParam;

// The spawner of an enemy, and the enemy's id there.
struct EnemyHome {
    Name SpawnPointId; // id of the spawner
    Vector3 Position;
    Name Id; // id of the spawner's element or wave
    float SpawnRange = 0;
    bool IsWave = false;
};

class EnemyPrefabFactory final : public UnitFactoryBase {
public:
    EnemyPrefabFactory(const MiscParam& params, const EnemyLevelModifierBlueprint& levels)
        : params(params), levels(levels) {}

    // With `canAggro = false` the enemy never attacks.
    Entity CreateEntity(World& world, const UnitData<EnemyRecord>& data, const EnemyHome& home, bool canAggro = true);

private:
    void AddEnemyBehaviour(World& world, Entity enemy, const UnitData<EnemyRecord>& data, const EnemyHome& home,
                           bool canAggro);
    void ApplyStatModifiers(World& world, Entity enemy, const EnemyLevelModRecord& factors);

    const MiscParam& params;
    const EnemyLevelModifierBlueprint& levels;
};

} // namespace Game
