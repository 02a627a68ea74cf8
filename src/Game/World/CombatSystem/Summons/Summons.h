#pragma once
// Whoever an ability brings into the world. Enemies call enemies: Auntie Hum's children, the King's guests, who belong to
// whoever called them and go with him. Things of the hero call creatures that live for a while; a row of the table
// "Ability" describes all of one (Pets/Pets.h lets it fight beside him):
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

// On an ability's entity: while it is there, no minion lives.
struct DestroyAllMinion {};

// On an entity that an ability has made, which stands where they are to come.
struct SpawnMinionMonster {
    Name MinionId;
    int MinionLevel = 0, Amount = 0;
    int MaxActiveMinionCount = 0; // while so many live nobody comes; 0: any number
    bool UseSpawnVfx = false;     // a mark on the ground tells where, for `SpawnDelay` seconds
    float SpawnDelay = 0, SpawnVfxScale = 0;
    REFLECT(SpawnMinionMonster, MinionId, MinionLevel, Amount, MaxActiveMinionCount, UseSpawnVfx, SpawnDelay,
            SpawnVfxScale)
};
// One who is on his way.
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
