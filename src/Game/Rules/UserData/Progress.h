#pragma once
// How far the player has come in the world and in the quests, and his settings.

#include "Engine/Async/Observable.h"
#include "Engine/Base/Clock.h"
#include "Engine/Base/Math.h"
#include "Engine/Base/Ordered.h"

namespace Game {

// ---- The world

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
    Vector3s LastSpawnPoint; // where the hero comes back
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
    bool IsOwnerItemOnstart = false; // the first items were given
    bool IsGetDefaultCharacterPosition = false;
    OrderedMap<std::string, int64_t> SpawnerIdToStartTime; // ticks of the local clock
    OrderedSet<std::string> UsedOneTimeDropTableIds;
    Observable<std::string> CurrentRegionId = "1";
    OrderedMap<std::string, RegionProgressionData> RegionIdToProgressionData;
    // As saves had it before there were regions. Migrations empty these; nobody else looks at them.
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

// Running totals of all deeds that quests can ask for: kind of deed → what → how often.
struct TrackingQuestData {
    OrderedMap<std::string, OrderedMap<std::string, int>> TrackingCached;
    REFLECT(TrackingQuestData, TrackingCached)
};

struct BaseQuestData {
    std::vector<std::string> ListQuestId; // as they were handed out
    DateTime SaveSpawnTime;               // of the last look whether there are new ones
    bool IsFirstTimeOpenGame = false;     // the first ones were handed out
    bool IsSavedTime = false;             // SaveSpawnTime was set
    REFLECT(BaseQuestData, ListQuestId, SaveSpawnTime, IsFirstTimeOpenGame, IsSavedTime)
};
struct DailyQuestData : BaseQuestData {
    REFLECT_DERIVED(DailyQuestData, BaseQuestData)
};
struct BattlePassData : BaseQuestData {
    std::vector<std::string> ListExpandedQuestId; // those that lie open on the screen
    REFLECT_DERIVED(BattlePassData, BaseQuestData, ListExpandedQuestId)
};

struct EventPassState {
    std::string LastCycleKey;
    DateTime CycleStartUtc, EndTime;
    int LastUnlockedChapter = 0;
    REFLECT(EventPassState, LastCycleKey, CycleStartUtc, EndTime, LastUnlockedChapter)
};
struct NewbieEventData {
    OrderedMap<std::string, EventPassState> EventStates;
    REFLECT(NewbieEventData, EventStates)
};

struct ElitePassData {
    OrderedMap<std::string, EventPassState> EventStates;
    OrderedSet<std::string> PurchasedEvents;
    REFLECT(ElitePassData, EventStates, PurchasedEvents)
};

// ---- The device

struct GameSettingData {
    std::string language;
    bool isVibration = true, isCameraShake = true, isFloatingText = true;
    bool isAutoLanguage = false; // the device's own
    REFLECT(GameSettingData, language, isVibration, isCameraShake, isFloatingText, isAutoLanguage)
};

// Which tables were downloaded.
struct BlueprintWorkFlowData {
    OrderedMap<std::string, std::string> HashUrlToLocalHash;
    std::string Version;
    REFLECT(BlueprintWorkFlowData, HashUrlToLocalHash, Version)
};

} // namespace Game
