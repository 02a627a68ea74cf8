#pragma once
// What puts enemies and places into the world. A spawner follows a row of the table "POISpawner" or "WaveSpawner"; it
// sleeps until the camera comes near, then asks for what its row names:
//
//     set up from its row → templates made → woken by its trigger → pending spawns → entities, linked to it
//
// An entity spawner gives one batch (Group), or keeps a number of each element alive (SingleElement). A wave spawner
// gives the next wave when the last one is gone.

#include "Game/World/CommonSystems/Components.h"

namespace Game {

struct CommonSpawnerData {
    Name Id; // its row; its cooldown is saved under it
    Vector3 Position;
    bool EnableOnCreated = false; // else it waits for its trigger
    REFLECT(CommonSpawnerData, Id, Position, EnableOnCreated)
};

struct EntitySpawnerComponent {
    Game::CommonSpawnerData CommonSpawnerData;
    Name ZoneId;                   // that must be open; empty: none
    float ElementCooldownTime = 0; // seconds until somebody takes the place of one who fell
    bool IsFtue = false, ClearBeforeSpawn = false, HasSpawned = false;
    REFLECT(EntitySpawnerComponent, CommonSpawnerData, ZoneId, ElementCooldownTime, IsFtue, ClearBeforeSpawn,
            HasSpawned)
};
struct WaveSpawnerComponent {
    Game::CommonSpawnerData CommonSpawnerData;
    int CurrentWaveIndex = 0;
    bool ThisWaveSpawned = false;
    float SpawnRangeOverride = 0, SpawnRangeMin = 0; // a ring around it, in place of the rows' ranges
    bool ForceAggroOnSpawn = false;
    REFLECT(WaveSpawnerComponent, CommonSpawnerData, CurrentWaveIndex, ThisWaveSpawned, SpawnRangeOverride,
            SpawnRangeMin, ForceAggroOnSpawn)
};

struct ElementInfoBuffer {
    using Kind = BufferElement;
    Name Id;
    int Level = 0;
    float SpawnRange = 0;
    int Weight = 0, MinCount = 0, MaxCount = 0;
    Name PrefabId; // id and level: its template's key
};
struct WaveSpawnerInfoBuffer {
    using Kind = BufferElement;
    int WaveIndex = 0;
    float Time = 0;
    Name EnemyId;
    int Count = 0, Level = 0;
    float Range = 0;
    Name PrefabId;
};
struct SpawnerTimelineComponent {
    float RemainTime = 0;
    bool WaitingNextWave = false;
};

struct CoolDownComponent {
    bool CanCd = false; // it is running
    bool AutoCd = false;
    float CoolDownTime = 0; // seconds
    int64_t StarTime = 0;   // ticks, UTC

    float SecondsLeft(int64_t now) const {
        return std::max(CoolDownTime - static_cast<float>(static_cast<double>(now - StarTime) / 1e7), 0.f);
    }
    REFLECT(CoolDownComponent, CanCd, AutoCd, CoolDownTime, StarTime)
};
struct SyncTimeTag { // on: its times have changed and want to be saved
    using Kind = Enableable;
};
struct ActivedPOIComponent { // off while it cools down
    using Kind = Enableable;
};
struct SingleElementSpawnerTag {};
struct GroupSpawnerTag {};
struct FirstSpawnDoneTag {};
struct TemporarySpawnerTag {};
struct OneTimeTriggerTag {};
struct IgnoreTag {}; // its trigger leaves it alone

// Whom it has put into the world. It outlives the spawner until they are gone, too.
struct PoiEntityRef {
    using Kind = CleanupBuffer;
    Engine::Entity Entity;
};
struct SpawnerStateComponent {
    int EntitySpawnedCount = 0; // enemies that live
    bool IsCleared = false;
};
struct CachedElementCountBuffer { // counts that are settled already
    using Kind = BufferElement;
    Name ElementId;
    int Count = 0;
};

// On what was spawned: by whom, and which of his places it fills.
struct PoiOwnerComponent {
    Entity Owner;
    int IndexInOwner = 0;
    REFLECT(PoiOwnerComponent, Owner, IndexInOwner)
};
// On an entity that stands for a spawner elsewhere, such as the trigger that wakes it.
struct SpawnerOwnerTag {
    Name SpawnerId;
    Entity Spawner;
    REFLECT(SpawnerOwnerTag, SpawnerId, Spawner)
};

// A place that will be filled again when its time has come.
struct SpawnRequestBufferInfo {
    using Kind = BufferElement;
    Name ElementId;
    int IndexInQ = 0;
    int64_t StartTime = 0;
    float CooldownTime = 0;
    bool CanSpawn = false;
};

enum class PendingSpawnSourceType : uint8_t { EntitySpawner, WaveSpawner };
// Somebody who is about to appear.
struct PendingSpawnComponent {
    Entity Prefab;
    float SpawnRange = 0, Delay = 0;
    Entity Spawner;
    int Index = 0;
    PendingSpawnSourceType SourceType = PendingSpawnSourceType::EntitySpawner;
    CommonSpawnerData SpawnerData;
    Name SpawnVfxPath; // tells where, half a second before
    bool CanSpawnVfxBefore = false, ForceAggro = false;
    Vector3 CachePosition;
    bool PositionResolved = false;
    REFLECT(PendingSpawnComponent, Prefab, SpawnRange, Delay, Spawner, Index, SourceType, SpawnerData, SpawnVfxPath,
            CanSpawnVfxBefore, ForceAggro, CachePosition, PositionResolved)
};
struct PendingBufferElement {
    using Kind = CleanupBuffer;
    Engine::Entity Entity;
    int Index = 0;
};
struct EnableAggroAfter {
    float Delay = 0;
};

// On the entity of a scene's section: which spawners stand there, also while the section sleeps. Links and maps ask it.
struct SpawnerInfo {
    using Kind = BufferElement;
    Name SpawnerId, ZoneId;
    Vector3 Position;
};

// Templates of everything that spawners can make, by id and level.
struct PoiPrefabPool {
    std::unordered_map<Name, Entity> EntityNameToPrefab;
    Entity Find(Name key) const {
        auto found = EntityNameToPrefab.find(key);
        return found == EntityNameToPrefab.end() ? Entity() : found->second;
    }
};

} // namespace Game
