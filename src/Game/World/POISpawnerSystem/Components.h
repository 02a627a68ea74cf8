#pragma once
// Spawners of enemies and POIs. A spawner follows a row of "POISpawner" or "WaveSpawner" and is inactive until the
// camera is near:
//
//     initialised from its row → prefabs created → activated by its trigger → pending spawns → entities, linked to it
//
// An entity spawner creates one batch (Group), or keeps a number of each element alive (SingleElement). A wave spawner
// creates the next wave when all enemies of the last one are dead.

#include "Game/World/CommonSystems/Components.h"

namespace Game {

struct CommonSpawnerData {
    Name Id; // row of its table, and key of its saved cooldown
    Vector3 Position;
    bool EnableOnCreated = false; // false: its trigger activates it
    REFLECT(CommonSpawnerData, Id, Position, EnableOnCreated)
};

struct EntitySpawnerComponent {
    Game::CommonSpawnerData CommonSpawnerData;
    Name ZoneId;                   // zone that must be unlocked; empty: none
    float ElementCooldownTime = 0; // seconds until a killed element is replaced
    bool IsFtue = false, ClearBeforeSpawn = false, HasSpawned = false;
    REFLECT(EntitySpawnerComponent, CommonSpawnerData, ZoneId, ElementCooldownTime, IsFtue, ClearBeforeSpawn,
            HasSpawned)
};
struct WaveSpawnerComponent {
    Game::CommonSpawnerData CommonSpawnerData;
    int CurrentWaveIndex = 0;
    bool ThisWaveSpawned = false;
    float SpawnRangeOverride = 0, SpawnRangeMin = 0; // outer and inner radius, in place of the rows' ranges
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
    Name PrefabId; // id and level: key of its prefab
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
    bool CanCd = false; // the cooldown is running
    bool AutoCd = false;
    float CoolDownTime = 0; // seconds
    int64_t StarTime = 0;   // ticks, UTC

    float SecondsLeft(int64_t now) const {
        return std::max(CoolDownTime - static_cast<float>(static_cast<double>(now - StarTime) / 1e7), 0.f);
    }
    REFLECT(CoolDownComponent, CanCd, AutoCd, CoolDownTime, StarTime)
};
struct SyncTimeTag { // on: cooldown times have changed and must be saved
    using Kind = Enableable;
};
struct ActivedPOIComponent { // off during the cooldown
    using Kind = Enableable;
};
struct SingleElementSpawnerTag {};
struct GroupSpawnerTag {};
struct FirstSpawnDoneTag {};
struct TemporarySpawnerTag {};
struct OneTimeTriggerTag {};
struct IgnoreTag {}; // its trigger no longer activates it

// Entities created by the spawner. They are destroyed together with it.
struct PoiEntityRef {
    using Kind = CleanupBuffer;
    Engine::Entity Entity;
};
struct SpawnerStateComponent {
    int EntitySpawnedCount = 0; // living enemies
    bool IsCleared = false;
};
struct CachedElementCountBuffer { // counts that were drawn in advance
    using Kind = BufferElement;
    Name ElementId;
    int Count = 0;
};

// On a spawned entity: its spawner, and its slot there.
struct PoiOwnerComponent {
    Entity Owner;
    int IndexInOwner = 0;
    REFLECT(PoiOwnerComponent, Owner, IndexInOwner)
};
// On an entity that refers to a spawner, such as its trigger.
struct SpawnerOwnerTag {
    Name SpawnerId;
    Entity Spawner;
    REFLECT(SpawnerOwnerTag, SpawnerId, Spawner)
};

// Pending respawn of a slot.
struct SpawnRequestBufferInfo {
    using Kind = BufferElement;
    Name ElementId;
    int IndexInQ = 0;
    int64_t StartTime = 0;
    float CooldownTime = 0;
    bool CanSpawn = false;
};

enum class PendingSpawnSourceType : uint8_t { EntitySpawner, WaveSpawner };
// Pending spawn of one entity.
struct PendingSpawnComponent {
    Entity Prefab;
    float SpawnRange = 0, Delay = 0;
    Entity Spawner;
    int Index = 0;
    PendingSpawnSourceType SourceType = PendingSpawnSourceType::EntitySpawner;
    CommonSpawnerData SpawnerData;
    Name SpawnVfxPath; // marks the position half a second before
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

// On the entity of a scene section: its spawners, also while the section isn't loaded. For links and maps.
struct SpawnerInfo {
    using Kind = BufferElement;
    Name SpawnerId, ZoneId;
    Vector3 Position;
};

// Prefabs of everything that spawners can create, by id and level.
struct PoiPrefabPool {
    std::unordered_map<Name, Entity> EntityNameToPrefab;
    Entity Find(Name key) const {
        auto found = EntityNameToPrefab.find(key);
        return found == EntityNameToPrefab.end() ? Entity() : found->second;
    }
};

} // namespace Game
