#pragma once
// Components of the game mode and of the current run. A run is a chain of request entities; the system that serves one
// creates the next:
//
//     EnterDungeonRequest → mode changed, scene loading              → LoadDungeonSceneRequest
//     scene loaded                                                   → InitializeDungeonLayoutRequest
//     layout and first room chosen                                   → LoadRoomRequest
//     the room's scene section loaded                                → PlayerEnterRoomRequest
//     hero moved there, portals connected                            → DungeonPoiMappingData
//     spawners created, portals locked                               → LockPortalRequest
//     all enemies of the room dead                                   → UnlockPortalRequest
//     the hero leaves                                                → UnloadDungeonRequest → PendingUnloadDungeonRequest

#include "Engine/Base/Math.h"
#include "Engine/Base/Name.h"
#include "Engine/Base/Reflect.h"
#include "Engine/Entities/Entity.h"

namespace Game {

struct LayoutRecord;

// ---- Game mode

// The names are keys of the tables "GameMode" and "ModeLevel".
enum class EGameMode : int32_t { Normal, Dungeon, Expedition, Tower, Defender };
REFLECT_ENUM(EGameMode, Normal, Dungeon, Expedition, Tower, Defender)

struct GameModeStateData {
    EGameMode Current = EGameMode::Normal, Previous = EGameMode::Normal;
    REFLECT(GameModeStateData, Current, Previous)
};

// The current run; empty in the open world.
struct TravelStateData {
    Name ModeId; // id of the dungeon, tower floor …
    Name ThemeId;
    Vector3 DestinationPosition; // where the hero returns to
    Name SceneId;
    Name SpawnerId; // gate through which he entered; empty: started from a screen
    Name RewardPoolId;
    float GoldBonusPercent = 0, XpBonusPercent = 0, ExpDeductionPercent = 0; // 0.15: 15 % more
    bool DisableEnemyDrop = false;
    REFLECT(TravelStateData, ModeId, ThemeId, DestinationPosition, SceneId, SpawnerId, RewardPoolId, GoldBonusPercent,
            XpBonusPercent, ExpDeductionPercent, DisableEnemyDrop)
};

struct GameModeTransitionRequest {
    using Kind = BufferElement;
    EGameMode TargetMode = EGameMode::Normal;
    Name Reason; // for debugging
    REFLECT(GameModeTransitionRequest, TargetMode, Reason)
};

// Changes a stat of all enemies of this run. Goes on the entity of the EnterDungeonRequest.
struct EnterModeEnemyModifier {
    using Kind = BufferElement;
    Name StatName;
    bool IsMultiply = false; // true: stat · (1 + Value); false: stat + Value
    float Value = 0;
    REFLECT(EnterModeEnemyModifier, StatName, IsMultiply, Value)
};

// ---- Entering and leaving a dungeon

struct EnterDungeonRequest {
    Name DungeonId; // of the run: gate, dungeon room or map; becomes TravelStateData::ModeId
    Name LayoutId;  // empty: any layout
    Entity GateEntity;
    Name SceneId, RewardPoolId;
    Name DungeonBlueprintMapping; // row of the table "DungeonRoom"
    bool CanRandom = false;       // choose a random layout
    float GoldBonusPercent = 0, XpBonusPercent = 0, ExpDeductionPercent = 0;
    EGameMode FromEGameMode = EGameMode::Normal; // mode of the run
    Name FromSpawnerId;
    bool IsRoomSwap = false; // continues a run: next floor, next stage
    REFLECT(EnterDungeonRequest, DungeonId, LayoutId, GateEntity, SceneId, RewardPoolId, DungeonBlueprintMapping,
            CanRandom, GoldBonusPercent, XpBonusPercent, ExpDeductionPercent, FromEGameMode, FromSpawnerId, IsRoomSwap)
};
struct PendingDungeonRoomSwap { // waits until the old scene is unloaded
    Entity OldSceneEntity;
    EnterDungeonRequest Request;
};
struct LoadDungeonSceneRequest {
    Entity SceneEntity;
    Name DungeonBlueprintMapping, LayoutId;
    bool CanRandom = false;
    Name DungeonId;
    bool IsRoomSwap = false;
    REFLECT(LoadDungeonSceneRequest, SceneEntity, DungeonBlueprintMapping, LayoutId, CanRandom, DungeonId, IsRoomSwap)
};
struct InitializeDungeonLayoutRequest {
    Entity SceneEntity;
    Name DungeonBlueprintMapping;
    bool CanRandom = false;
    Name LayoutId;
    bool IsRoomSwap = false;
    REFLECT(InitializeDungeonLayoutRequest, SceneEntity, DungeonBlueprintMapping, CanRandom, LayoutId, IsRoomSwap)
};
// Also kept as `CachedRequestRoom`: the hero's current room.
struct PlayerEnterRoomRequest {
    using Kind = SharedObject;
    int SubSceneIndex = 0;          // scene section of the room
    std::string PortalId;           // where the hero arrives
    std::string DungeonBlueprintId; // row of the table "DungeonRoom"
    const Game::LayoutRecord* LayoutRecord = nullptr;
    bool IsRoomSwap = false;
};
struct LoadRoomRequest {
    Entity SectionEntity;
    std::shared_ptr<Game::PlayerEnterRoomRequest> PlayerEnterRoomRequest;
    bool IsRoomSwap = false;
};
struct UnloadDungeonRequest {
    Entity DungeonRoomSectionEntity;
};
struct DungeonRewardTag {}; // on an UnloadDungeonRequest: the run was completed
struct PendingUnloadDungeonRequest {
    Name DungeonId; // of the run
};
struct LockPortalRequest {
    Name OwnerRoomId;
};
struct UnlockPortalRequest {
    Name OwnerRoomId;
};

// ---- The dungeon gate in the open world

struct DungeonGateConfig {
    Name Id, DungeonSceneId, RewardPoolId; // of its row in the table "Dungeon"
    Name DungeonBlueprintMapping, LayoutId;
    bool CanRandom = false;
    float TriggerTime = 0;
    REFLECT(DungeonGateConfig, Id, DungeonSceneId, RewardPoolId, DungeonBlueprintMapping, LayoutId, CanRandom,
            TriggerTime)
};
struct DungeonGateProgress {
    float IntervalTimer = 0; // seconds that the hero has stood in the gate's ring
    bool HasAddedTriggerTag = false;
    REFLECT(DungeonGateProgress, IntervalTimer, HasAddedTriggerTag)
};
struct ReadyCheckEnterDungeon {
    bool IsChecked = false;      // the hero has entered the ring and was checked
    bool IsInterrupted = false;  // by enemies
    bool IsEnterDungeon = false; // the hero is entering the dungeon
    bool IsShowToast = false;
    REFLECT(ReadyCheckEnterDungeon, IsChecked, IsInterrupted, IsEnterDungeon, IsShowToast)
};
struct DungeonSyncTag {}; // its cooldown was read from the save

// ---- A dungeon room

struct DungeonRoomTag { // on the room's scene section, and on an object in it
    Name RoomId;
    REFLECT(DungeonRoomTag, RoomId)
};
struct PortalComponent { // arrival point
    using Kind = BufferElement;
    Name PortalId;
    Vector3 Position;
    REFLECT(PortalComponent, PortalId, Position)
};
// Only the portal's id comes from the scene; the rest is set when the hero enters the room.
struct PortalElementComponent {
    Name DungeonBlueprintId, LayoutId, PortalId;
    Name RoomId, TargetRoomId, TargetPortalId;
    bool IsOut = false; // leads out of the dungeon
    Entity RoomSectionEntity;
    REFLECT(PortalElementComponent, DungeonBlueprintId, LayoutId, PortalId, RoomId, TargetRoomId, TargetPortalId, IsOut,
            RoomSectionEntity)
};
struct PortalLockComponent {};  // the portal is locked
struct DungeonPoiComponent {    // position for enemies
    using Kind = BufferElement; // of the room
    Name PoiId;
    Vector3 Position;
    Name PoiLinkedId; // spawner created there
    REFLECT(DungeonPoiComponent, PoiId, Position, PoiLinkedId)
};
struct DungeonPoiMappingData { // request to create the room's spawners
    Name RoomId;
    bool HasBoss = false;
    Entity RoomSectionEntity;
    Vector3 PlayerEnterPosition;
    REFLECT(DungeonPoiMappingData, RoomId, HasBoss, RoomSectionEntity, PlayerEnterPosition)
};
struct DungeonPoiLinkElement { // on the same entity: which spawner at which position
    using Kind = BufferElement;
    Name PoiId, PoiLinkedId;
    REFLECT(DungeonPoiLinkElement, PoiId, PoiLinkedId)
};

// ---- Enemies of a room

struct DungeonEntitySpawner { // on a room's spawner
    Name OwnerRoomId;
    bool HasBoss = false;
    REFLECT(DungeonEntitySpawner, OwnerRoomId, HasBoss)
};
struct EnemyInDungeonTag { // the enemy counts for this room
    Name OwnerRoomId;
    REFLECT(EnemyInDungeonTag, OwnerRoomId)
};
struct DungeonEnemyBossTag {};       // its boss fight starts as soon as it is spawned
struct DungeonRuntimeSpawnerTag {};  // destroyed together with the dungeon
struct DungeonPackSizeAppliedTag {}; // on a spawner: an expedition has enlarged its packs
struct DungeonCountPreCachedTag {};  // on a spawner: its enemies were counted before they are spawned
struct DungeonCountingSpawnerTag {}; // on a spawner: its enemies were counted
struct DungeonEnemyPoiPointerTag {}; // an off-screen arrow points to the spawner's last enemies
struct DungeonPortalPointerTag {};   // an off-screen arrow points to the open portal
struct DungeonTeleportTag {};        // portal home, opened when the boss is dead

} // namespace Game
