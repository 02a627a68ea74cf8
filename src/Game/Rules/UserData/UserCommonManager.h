#pragma once
// How far the player has come in the world: regions, zones and points that are open, when spawners were used last, whom
// he has slain.

#include "Engine/Inject/SignalBus.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Data/Blueprints/Places.h"
#include "Game/Rules/Services/DropTableService.h"
#include "Game/Rules/UserData/Progress.h"
#include "Kit/DataManager/BaseDataManager.h"

namespace Kit {
class IHandleLocalDataServices;
}

namespace Game {

// The hero has left a region: what was built for it goes.
struct CleanupRegionSceneHolderSignal {};

class UserCommonManager : public BaseDataManager<UserCommonData>, public IOneTimeDropTracker {
public:
    static constexpr auto FirstRegion = "1", MainStoryHolder = "MainStoryHolder", FirstRegionHolder = "Region1Holder";

    UserCommonManager(SignalBus& signals, const MiscParam& params, const RegionBlueprint& regions,
                      IHandleLocalDataServices& saves)
        : signals(signals), params(params), regions(regions), saves(saves) {}
    void OnDataInitialized() override;
    void SaveCurrentProfile(); // nobody waits for it

    // ---- Regions and zones
    Observable<std::string>& CurrentRegionIdProperty() { return Data->CurrentRegionId; }
    const std::string& CurrentRegionId() const { return Data->CurrentRegionId; }
    void SetCurrentRegionId(const std::string& regionId) { Data->CurrentRegionId = regionId; }
    bool CheckRegionUnlock(const std::string& regionId) const;
    void UnlockRegion(const std::string& regionId, bool isSave);
    bool IsZoneUnlock(const std::string& zoneId, const std::string& regionId) const;
    void UnlockZone(const std::string& zoneId, const std::string& regionId); // saves
    std::string GetRegionHolderSceneName(const std::string& regionId) const;
    std::string GetCurrentRegionHolderSceneName() const { return GetRegionHolderSceneName(CurrentRegionId()); }

    // ---- Points of the map, and where the hero comes back
    bool IsPointUnlock(const std::string& pointId) const { return Data->UnlockPoint.contains(pointId); }
    void UnlockPoint(const std::string& pointId) { Data->UnlockPoint.insert(pointId); }
    bool TryUnlockPoint(const std::string& pointId) { return Data->UnlockPoint.insert(pointId).second; }
    void SetLastSpawnPoint(Vector3 position);
    Vector3 GetLastTeleportPosition() const;
    bool IsStartPosition() const { return !Data->IsGetDefaultCharacterPosition; }
    void SaveDefaultPosition(bool isSaved) { Data->IsGetDefaultCharacterPosition = isSaved; }
    const std::string& GetCurrentNearPOI() const { return Data->CurrentNearPOIId; }
    void UpdateCurrentNearPOI(const std::string& poiId) { Data->CurrentNearPOIId = poiId; }

    // ---- Spawners. Times are ticks of the local clock.
    void UpdateSpawnerTime(const std::string& spawnerId, int64_t ticks) {
        Data->SpawnerIdToStartTime[spawnerId] = ticks;
    }
    std::optional<int64_t> TryGetSpawnerTime(const std::string& spawnerId) const;
    bool TryAddSpawnerTime(const std::string& spawnerId, int64_t ticks);
    void SetSpawnerTimeAndSave(const std::string& spawnerId, int64_t ticks);
    bool TryRemoveSpawnerTime(const std::string& spawnerId) { return Data->SpawnerIdToStartTime.erase(spawnerId) > 0; }
    bool CheckSpawnerAvailable(const std::string& spawnerId, float cooldown) const; // seconds

    // ---- The first hours
    bool IsMainStoryFTUEFinished() const { return Data->MainStoryFTUEData.IsFinished; }
    void SetCompleteMainStoryFTUE() { Data->MainStoryFTUEData.IsFinished = true; }
    bool IsFTUEPointDone(const std::string& poiId) const;
    void CompleteFTUE(const std::string& poiId) { Data->UsedFtuePoiSpawner.push_back(poiId); }
    bool IsOwnerItemOnstart() const { return Data->IsOwnerItemOnstart; }
    void OwnerItemOnStart() { Data->IsOwnerItemOnstart = true; }

    // ---- Deeds
    void AddKillCount(const std::string& enemyName) { ++Data->EnemyNameToKillCount[enemyName]; }
    int GetTotalKillEnemyWithName(const std::string& enemyName) const; // empty: of all enemies
    bool IsDropTableUsed(const std::string& id) const override { return Data->UsedOneTimeDropTableIds.contains(id); }
    void MarkDropTableUsed(const std::string& id) override { Data->UsedOneTimeDropTableIds.insert(id); }
    void Clear(); // deeds and points

private:
    SignalBus& signals;
    const MiscParam& params;
    const RegionBlueprint& regions;
    IHandleLocalDataServices& saves;
};

} // namespace Game
