#pragma once
// Summons: entities created by abilities. Enemies spawn minions, which die with their owner. The hero's items spawn
// summons with a life time, described in the table "Ability" (Pets/Pets.h makes them fight beside him):
//
//     {"$type":"….SpawnSummonedEntityAuthoring, Game.Scripts","SpawnDistance":1.5,"EntityPrefab":{"components":[
//         {"$type":"….TimedSummonLifetime+_, Game.Scripts","Value":12}, …]}}

#include "Engine/Base/Math.h"
#include "Engine/Base/Name.h"
#include "Engine/Base/Reflect.h"
#include "Engine/Entities/Entity.h"
#include "Engine/Inject/Container.h"
#include "Game/World/CombatSystem/Summons/Components.h"

namespace Game {

// On an ability's entity: while it exists, its minions are killed.
struct DestroyAllMinion {};

// On an entity created by an ability: spawns minions at its position.
struct SpawnMinionMonster {
    Name MinionId;
    int MinionLevel = 0, Amount = 0;
    int MaxActiveMinionCount = 0; // spawns nothing while that many are alive; 0: no limit
    bool UseSpawnVfx = false;     // marks the position on the ground for `SpawnDelay` seconds
    float SpawnDelay = 0, SpawnVfxScale = 0;
    REFLECT(SpawnMinionMonster, MinionId, MinionLevel, Amount, MaxActiveMinionCount, UseSpawnVfx, SpawnDelay,
            SpawnVfxScale)
};
// A minion that will appear after the delay.
struct PendingMinionMonsterSpawn {
    Name MinionId;
    int MinionLevel = 0;
    Entity Owner;
    float Delay = 0, VfxScale = 0;
    Vector3 Position;
    REFLECT(PendingMinionMonsterSpawn, MinionId, MinionLevel, Owner, Delay, VfxScale, Position)
};

void InstallSummons(Container& project);

} // namespace Game
