#pragma once
// Makes enemies: as strong as their level, at home at the place that spawned them, and not to be hit before they are
// ready to fight.

#include "Game/World/CommonSystems/UnitEntityFactory.h"

namespace Game {

class MiscParam;

// Where an enemy belongs, and as what its place knows it.
struct EnemyHome {
    Name SpawnPointId; // of the spawner
    Vector3 Position;
    Name Id; // of the element or wave that names the enemy
    float SpawnRange = 0;
    bool IsWave = false;
};

class EnemyPrefabFactory final : public UnitFactoryBase {
public:
    EnemyPrefabFactory(const MiscParam& params, const EnemyLevelModifierBlueprint& levels)
        : params(params), levels(levels) {}

    // Without aggro it never turns on anybody.
    Entity CreateEntity(World& world, const UnitData<EnemyRecord>& data, const EnemyHome& home, bool canAggro = true);

private:
    void AddEnemyBehaviour(World& world, Entity enemy, const UnitData<EnemyRecord>& data, const EnemyHome& home,
                           bool canAggro);
    void ApplyStatModifiers(World& world, Entity enemy, const EnemyLevelModRecord& factors);

    const MiscParam& params;
    const EnemyLevelModifierBlueprint& levels;
};

} // namespace Game
