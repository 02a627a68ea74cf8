#pragma once
// What the world knows of the game mode that is played, and of the run that the hero is on. A run goes through these
// requests; each lives on an entity of its own, and whoever serves it makes the next one:
//
//     EnterDungeonRequest → the mode changes, the scene is loaded    → LoadDungeonSceneRequest
//     its sections are known                                         → InitializeDungeonLayoutRequest
//     a layout is chosen, and the room where it begins               → LoadRoomRequest
//     the room's section comes                                       → PlayerEnterRoomRequest
//     the hero stands in it, its portals know where they lead        → DungeonPoiMappingData
//     its spawners stand on its places, its portals close            → LockPortalRequest
//     nobody is left                                                 → UnlockPortalRequest
//     the hero leaves                                                → UnloadDungeonRequest → PendingUnloadDungeonRequest

#include "Engine/Base/Math.h"
#include "Engine/Base/Name.h"
#include "Engine/Base/Reflect.h"
#include "Engine/Entities/Entity.h"

namespace Game {

struct LayoutRecord;

// ---- The mode

// Its names are keys of the tables "GameMode" and "ModeLevel".
enum class EGameMode : int32_t { Normal, Dungeon, Expedition, Tower, Defender };
REFLECT_ENUM(EGameMode, Normal, Dungeon, Expedition, Tower, Defender)

struct GameModeStateData {
    EGameMode Current = EGameMode::Normal, Previous = EGameMode::Normal;
    REFLECT(GameModeStateData, Current, Previous)
};

// The run that the hero is on; all empty in the open world.
struct TravelStateData {
    Name ModeId; // what is played: a dungeon, a floor
    Name ThemeId;
    Vector3 DestinationPosition; // where the hero comes back to
    Name SceneId;
    Name SpawnerId; // the gate through which he entered; empty when he came from a screen
    Name RewardPoolId;
    float GoldBonusPercent = 0, XpBonusPercent = 0, ExpDeductionPercent = 0; // 0.15 is 15 % more
    bool DisableEnemyDrop = false;
    REFLECT(TravelStateData, ModeId, ThemeId, DestinationPosition, SceneId, SpawnerId, RewardPoolId, GoldBonusPercent,
            XpBonusPercent, ExpDeductionPercent, DisableEnemyDrop)
};

struct GameModeTransitionRequest {
    using Kind = BufferElement;
    EGameMode TargetMode = EGameMode::Normal;
    Name Reason; // for people who look at the world
    REFLECT(GameModeTransitionRequest, TargetMode, Reason)
};

// How this run changes its enemies. Whoever asks for a run puts it on the entity of his request.
struct EnterModeEnemyModifier {
    using Kind = BufferElement;
    Name StatName;
    bool IsMultiply = false; // the stat times 1 + Value, or plus Value
    float Value = 0;
    REFLECT(EnterModeEnemyModifier, StatName, IsMultiply, Value)
};

// ---- Into a dungeon and out of it

struct EnterDungeonRequest {
    Name DungeonId; // of the run: a gate, a row of rooms, a map; TravelStateData::ModeId
    Name LayoutId;  // unless any of them will do
    Entity GateEntity;
    Name SceneId, RewardPoolId;
    Name DungeonBlueprintMapping; // a row of the table "DungeonRoom"
    bool CanRandom = false;       // any of its layouts
    float GoldBonusPercent = 0, XpBonusPercent = 0, ExpDeductionPercent = 0;
    EGameMode FromEGameMode = EGameMode::Normal; // that it is played in
    Name FromSpawnerId;
    bool IsRoomSwap = false; // goes on with a run: the next floor, the next stage
    REFLECT(EnterDungeonRequest, DungeonId, LayoutId, GateEntity, SceneId, RewardPoolId, DungeonBlueprintMapping,
            CanRandom, GoldBonusPercent, XpBonusPercent, ExpDeductionPercent, FromEGameMode, FromSpawnerId, IsRoomSwap)
};
struct PendingDungeonRoomSwap { // waits until the old scene has gone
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
// Shared with `CachedRequestRoom`, which says where the hero is.
struct PlayerEnterRoomRequest {
    using Kind = SharedObject;
    int SubSceneIndex = 0;          // the room's section
    std::string PortalId;           // where he arrives
    std::string DungeonBlueprintId; // a row of the table "DungeonRoom"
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
struct DungeonRewardTag {}; // on that request: the run was completed
struct PendingUnloadDungeonRequest {
    Name DungeonId; // of the run
};
struct LockPortalRequest {
    Name OwnerRoomId;
};
struct UnlockPortalRequest {
    Name OwnerRoomId;
};

// ---- The gate, in the open world

struct DungeonGateConfig {
    Name Id, DungeonSceneId, RewardPoolId; // of its row in the table "Dungeon"
    Name DungeonBlueprintMapping, LayoutId;
    bool CanRandom = false;
    float TriggerTime = 0;
    REFLECT(DungeonGateConfig, Id, DungeonSceneId, RewardPoolId, DungeonBlueprintMapping, LayoutId, CanRandom,
            TriggerTime)
};
struct DungeonGateProgress {
    float IntervalTimer = 0; // seconds that the hero has stood in it
    bool HasAddedTriggerTag = false;
    REFLECT(DungeonGateProgress, IntervalTimer, HasAddedTriggerTag)
};
struct ReadyCheckEnterDungeon {
    bool IsChecked = false;      // somebody has come, and was looked at
    bool IsInterrupted = false;  // by enemies
    bool IsEnterDungeon = false; // he is on his way in
    bool IsShowToast = false;
    REFLECT(ReadyCheckEnterDungeon, IsChecked, IsInterrupted, IsEnterDungeon, IsShowToast)
};
struct DungeonSyncTag {}; // its rest was taken from the save

// ---- A room

struct DungeonRoomTag { // on the room's section, and on an object in it
    Name RoomId;
    REFLECT(DungeonRoomTag, RoomId)
};
struct PortalComponent { // a point where one arrives
    using Kind = BufferElement;
    Name PortalId;
    Vector3 Position;
    REFLECT(PortalComponent, PortalId, Position)
};
// A portal. The scene knows its id; the rest is known when the hero has come into the room.
struct PortalElementComponent {
    Name DungeonBlueprintId, LayoutId, PortalId;
    Name RoomId, TargetRoomId, TargetPortalId;
    bool IsOut = false; // of the dungeon
    Entity RoomSectionEntity;
    REFLECT(PortalElementComponent, DungeonBlueprintId, LayoutId, PortalId, RoomId, TargetRoomId, TargetPortalId, IsOut,
            RoomSectionEntity)
};
struct PortalLockComponent {};  // it is closed
struct DungeonPoiComponent {    // a place for enemies
    using Kind = BufferElement; // of the room's places
    Name PoiId;
    Vector3 Position;
    Name PoiLinkedId; // the spawner that stands there
    REFLECT(DungeonPoiComponent, PoiId, Position, PoiLinkedId)
};
struct DungeonPoiMappingData { // asks for the room's spawners
    Name RoomId;
    bool HasBoss = false;
    Entity RoomSectionEntity;
    Vector3 PlayerEnterPosition;
    REFLECT(DungeonPoiMappingData, RoomId, HasBoss, RoomSectionEntity, PlayerEnterPosition)
};
struct DungeonPoiLinkElement { // on the same entity: what stands where
    using Kind = BufferElement;
    Name PoiId, PoiLinkedId;
    REFLECT(DungeonPoiLinkElement, PoiId, PoiLinkedId)
};

// ---- Who waits there

struct DungeonEntitySpawner { // on a room's spawner
    Name OwnerRoomId;
    bool HasBoss = false;
    REFLECT(DungeonEntitySpawner, OwnerRoomId, HasBoss)
};
struct EnemyInDungeonTag { // the enemy counts for this room
    Name OwnerRoomId;
    REFLECT(EnemyInDungeonTag, OwnerRoomId)
};
struct DungeonEnemyBossTag {};       // its fight begins as soon as it is there
struct DungeonRuntimeSpawnerTag {};  // goes when the dungeon goes
struct DungeonPackSizeAppliedTag {}; // of a spawner: an expedition has made its packs larger
struct DungeonCountPreCachedTag {};  // of a spawner: its room knows how many will come
struct DungeonCountingSpawnerTag {}; // of a spawner: they were counted
struct DungeonEnemyPoiPointerTag {}; // an arrow points to the spawner's last enemies
struct DungeonPortalPointerTag {};   // an arrow points to the open portal
struct DungeonTeleportTag {};        // the way home that opens behind the boss

} // namespace Game
