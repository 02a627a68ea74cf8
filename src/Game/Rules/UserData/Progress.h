#pragma once
// Saved records: regions and zones, quest counters, event passes, settings.

#include "Engine/Async/Observable.h"
#include "Engine/Base/Clock.h"
#include "Engine/Base/Math.h"
#include "Engine/Base/Ordered.h"

namespace Game {

// ---- World

struct Vector3s {
    float x = 0, y = 0, z = 0;
    REFLECT(Vector3s, x, y, z)

    Vector3s() = default;
    Vector3s(Vector3 place) : x(place.x), y(place.y), z(place.z) {}
    Vector3 ToVector3() const { return {x, y, z}; }
    bool Equals(Vector3 other) const {
        return Approximately(x, other.x) && Approximately(y, other.y) && Approximately(z, other.z);
    }
};

struct RegionProgressionData {
    std::string RegionId;
    Vector3s LastSpawnPoint; // position where the hero respawns
    OrderedSet<std::string> UnlockedZone;
    REFLECT(RegionProgressionData, RegionId, LastSpawnPoint, UnlockedZone)
};

struct MainStoryFTUEData {
    bool IsFinished = false;
    REFLECT(MainStoryFTUEData, IsFinished)
};

struct UserCommonData {
    OrderedMap<std::string, int> EnemyNameToKillCount;
    OrderedSet<std::string> UnlockPoint; // "[Region1] TransitGate"
    std::vector<std::string> UsedFtuePoiSpawner;
    Game::MainStoryFTUEData MainStoryFTUEData;
    std::string CurrentNearPOIId;
    bool IsOwnerItemOnstart = false; // the starting items were granted
    bool IsGetDefaultCharacterPosition = false;
    OrderedMap<std::string, int64_t> SpawnerIdToStartTime; // ticks, UTC
    OrderedSet<std::string> UsedOneTimeDropTableIds;
    Observable<std::string> CurrentRegionId = "1";
    OrderedMap<std::string, RegionProgressionData> RegionIdToProgressionData;
    // Obsolete fields from before there were regions. Only migrations read them.
    Vector3s LastSavePoint;
    OrderedMap<std::string, bool> RegionIdToUnlockStatus;
    std::vector<std::string> UnlockedZone;
    std::vector<std::pair<std::string, std::string>> UnlockedRegionId_Zone;
    REFLECT(UserCommonData, EnemyNameToKillCount, UnlockPoint, UsedFtuePoiSpawner, MainStoryFTUEData, CurrentNearPOIId,
            IsOwnerItemOnstart, IsGetDefaultCharacterPosition, SpawnerIdToStartTime, UsedOneTimeDropTableIds,
            CurrentRegionId, RegionIdToProgressionData, LastSavePoint, RegionIdToUnlockStatus, UnlockedZone,
            UnlockedRegionId_Zone)
};

// ---- Quests

// Totals for quest requirements: type → id → count.
struct TrackingQuestData {
    OrderedMap<std::string, OrderedMap<std::string, int>> TrackingCached;
    REFLECT(TrackingQuestData, TrackingCached)
};

struct BaseQuestData {
    std::vector<std::string> ListQuestId; // in the order of being added
    DateTime SaveSpawnTime;               // time of the last check for new quests
    bool IsFirstTimeOpenGame = false;     // the first quests were added
    bool IsSavedTime = false;             // SaveSpawnTime was set
    REFLECT(BaseQuestData, ListQuestId, SaveSpawnTime, IsFirstTimeOpenGame, IsSavedTime)
};
struct DailyQuestData : BaseQuestData {
    REFLECT_DERIVED(DailyQuestData, BaseQuestData)
};
struct BattlePassData : BaseQuestData {
    std::vector<std::string> ListExpandedQuestId; // expanded on the screen
    REFLECT_DERIVED(BattlePassData, BaseQuestData, ListExpandedQuestId)
};

struct EventPassState {
    std::string LastCycleKey;
    DateTime CycleStartUtc, EndTime;
    DateTime ShiftedStartUtc; // the start while the device's date is before CycleStartUtc
    int LastUnlockedChapter = 0;
    int Points = 0; // of an elite pass that has ended
    REFLECT(EventPassState, LastCycleKey, CycleStartUtc, EndTime, ShiftedStartUtc, LastUnlockedChapter, Points)
};
struct NewbieEventData {
    OrderedMap<std::string, EventPassState> EventStates;
    REFLECT(NewbieEventData, EventStates)
};

struct ElitePassData {
    OrderedMap<std::string, EventPassState> EventStates;
    OrderedSet<std::string> PurchasedEvents;
    OrderedMap<std::string, EventPassState> EndedPasses; // the last one of each event
    REFLECT(ElitePassData, EventStates, PurchasedEvents, EndedPasses)
};

// ---- Settings and downloads

struct GameSettingData {
    std::string language;
    bool isVibration = true, isCameraShake = true, isFloatingText = true;
    bool isAutoLanguage = false; // use the device's language
    REFLECT(GameSettingData, language, isVibration, isCameraShake, isFloatingText, isAutoLanguage)
};

// Hashes of the downloaded tables.
struct BlueprintWorkFlowData {
    OrderedMap<std::string, std::string> HashUrlToLocalHash;
    std::string Version;
    REFLECT(BlueprintWorkFlowData, HashUrlToLocalHash, Version)
};

} // namespace Game
