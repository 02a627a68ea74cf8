#pragma once
// Tables of regions, zones, dungeons, spawners and points of interest (POI).

#include "Foundation/ToolsCollection/Transactions.h"
#include "Game/Data/Blueprints/Basics.h"

namespace Game {

// ---- Regions

struct ZoneRecord {
    std::string ZoneId, ZoneName, ZonePrefabId;
    std::vector<CostRecord> CostRecords;  // price of unlocking it
    std::vector<std::string> PreloadZone; // ignored
    std::string MapImageAddressable;
    REFLECT(ZoneRecord, ZoneId, ZoneName, ZonePrefabId, CostRecords, PreloadZone, MapImageAddressable)
};
struct RegionRecord {
    std::string RegionId, RegionName, RegionSceneName, RegionIconPath;
    int MinLevelRecommend = 0, MaxLevelRecommend = 0;
    OrderedMap<std::string, ZoneRecord> ZoneRecords;
    REFLECT(RegionRecord, RegionId, RegionName, RegionSceneName, RegionIconPath, MinLevelRecommend, MaxLevelRecommend,
            ZoneRecords)
};
BLUEPRINT(RegionBlueprint, "ZoneBP", std::string, RegionRecord)

// ---- Dungeons

// Dungeon gate in the open world.
struct DungeonRecord {
    std::string Id, DungeonRoomBlueprintId;
    bool RandomGate = false;
    std::string GateId, ModelAssetPath;
    float AgentRadius = 0;
    float TriggerTime = 0; // seconds that the hero must stay in the gate's range
    bool HasCoolDown = false;
    float CoolDownTime = 0;
    std::string DungeonSceneId;
    float Range = 0;
    std::string RewardPool;
    Vector3 StartPosition;
    REFLECT(DungeonRecord, Id, DungeonRoomBlueprintId, RandomGate, GateId, ModelAssetPath, AgentRadius, TriggerTime,
            HasCoolDown, CoolDownTime, DungeonSceneId, Range, RewardPool, StartPosition)
};
BLUEPRINT(DungeonBlueprint, "Dungeon", std::string, DungeonRecord)

struct PortraitRecord { // a portal
    std::string PortalId, TargetPortal, RoomLink;
    REFLECT(PortraitRecord, PortalId, TargetPortal, RoomLink)
};
struct DungeonRoomGroup { // one room
    std::string RoomId, AddressPath;
    Vector2 StartOffset, Position; // on the minimap, and in the layout
    bool IsCenter = false;         // the run begins here
    bool HasBoss = false;
    std::vector<PortraitRecord> Portraits;
    OrderedMap<std::string, std::string> PoiLinked; // by place in the room: the spawner or POI there
    REFLECT(DungeonRoomGroup, RoomId, AddressPath, StartOffset, Position, IsCenter, HasBoss, Portraits, PoiLinked)
};
struct LayoutRecord {
    std::string LayoutId, GroupType, FirstPortal;
    Vector2 MinimapSizePadding;
    std::vector<DungeonRoomGroup> DungeonRooms;
    REFLECT(LayoutRecord, LayoutId, GroupType, FirstPortal, MinimapSizePadding, DungeonRooms)
};
struct DungeonRoomRecord { // layouts, one of which is chosen for a run
    std::string Id;
    OrderedMap<std::string, LayoutRecord> Layouts;
    REFLECT(DungeonRoomRecord, Id, Layouts)
};
BLUEPRINT(DungeonRoomBlueprint, "DungeonRoom", std::string, DungeonRoomRecord)

// ---- Spawners and points of interest (POI)

enum class SpawnType { SingleElement, Group };
REFLECT_ENUM(SpawnType, SingleElement, Group)

struct ElementInfoRecord {
    std::string ElementId; // an enemy, an NPC or a POI
    int Level = 0, MinCount = 0, MaxCount = 0;
    float SpawnRange = 0; // units also stroll within it
    int Weight = 0;
    REFLECT(ElementInfoRecord, ElementId, Level, MinCount, MaxCount, SpawnRange, Weight)
};
struct POISpawnerRecord {
    std::string Id;
    bool HasCoolDown = false;
    float CoolDownTime = 0;
    bool ClearBeforeSpawn = false;
    bool AutoCd = false;                         // the cooldown begins when everything spawned is gone
    bool FTUE = false;                           // for new players; used once
    std::pair<std::string, std::string> QuestId; // quest and task
    Game::SpawnType SpawnType = Game::SpawnType::SingleElement;
    int MinRepeat = 0, MaxRepeat = 0;
    std::vector<ElementInfoRecord> ItemRecords;
    REFLECT(POISpawnerRecord, Id, HasCoolDown, CoolDownTime, ClearBeforeSpawn, AutoCd, FTUE, QuestId, SpawnType,
            MinRepeat, MaxRepeat, ItemRecords)
};
BLUEPRINT(POISpawnerBlueprint, "POISpawner", std::string, POISpawnerRecord)

struct WaveInfoRecord {
    std::string WaveId;
    float Time = 0; // seconds since the spawner's start
    std::string EnemyId;
    int Count = 0, Level = 0;
    float Range = 0;
    REFLECT(WaveInfoRecord, WaveId, Time, EnemyId, Count, Level, Range)
};
struct WaveSpawnerRecord {
    std::string Id;
    std::vector<WaveInfoRecord> WaveInfoRecords;
    REFLECT(WaveSpawnerRecord, Id, WaveInfoRecords)
};
BLUEPRINT(WaveSpawnerBlueprint, "WaveSpawner", std::string, WaveSpawnerRecord)

enum class PoiTriggerType { AutoRange, ManualClick };
REFLECT_ENUM(PoiTriggerType, AutoRange, ManualClick)

struct TaskRewardInfo {
    std::string TaskRewardId, TaskRewardType;
    int TaskRewardValue = 0;
    REFLECT(TaskRewardInfo, TaskRewardId, TaskRewardType, TaskRewardValue)
};
struct PoiOverrideProperty {
    std::string PropertyName, PropertyValue;
    REFLECT(PoiOverrideProperty, PropertyName, PropertyValue)
};
namespace Blueprints {
struct TaskInfo {
    int TaskId = 0; // number of the POI's task
    OrderedMap<std::string, PoiOverrideProperty> OverrideProperties;
    REFLECT(TaskInfo, TaskId, OverrideProperties)
};
} // namespace Blueprints
struct PoiBlueprintRecord {
    std::string Id;
    float ActiveRange = 0, TriggerRange = 0;
    float CancelTime = 0; // the POI is cancelled after so many seconds outside its range
    PoiTriggerType TriggerType = PoiTriggerType::AutoRange;
    float TriggerTime = 0;
    std::string Type;
    bool DestroyOnComplete = false;
    std::string ModelAssetPath;
    std::vector<TaskRewardInfo> TaskRewardInfos;
    std::vector<Blueprints::TaskInfo> TaskInfos;
    REFLECT(PoiBlueprintRecord, Id, ActiveRange, TriggerRange, CancelTime, TriggerType, TriggerTime, Type,
            DestroyOnComplete, ModelAssetPath, TaskRewardInfos, TaskInfos)
};
BLUEPRINT(MapEventPoiBlueprint, "MapEventPoi", std::string, PoiBlueprintRecord)

} // namespace Game
