/*
 * Holds the player's saved progress in the world and answers questions about it. Most methods only
 * read or change Data in memory; saving happens in SaveCurrentProfile, which UnlockZone and
 * SetSpawnerTimeAndSave call themselves and UnlockRegion calls on request. The current region is
 * observable, and OnDataInitialized subscribes to it so that leaving a region triggers the cleanup
 * of its objects. Nothing here may be called before the data is loaded.
 */
#pragma once
// Saved progress in the world: regions, zones, points, spawner cooldowns, kill counts.

#include "Engine/Inject/SignalBus.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Data/Blueprints/Places.h"
#include "Game/Rules/Services/DropTableService.h"
#include "Game/Rules/UserData/Progress.h"
#include "Kit/DataManager/BaseDataManager.h"

namespace Kit {
// A forward declaration is enough, since this header only keeps a reference.
class IHandleLocalDataServices;
}

namespace Game {

// The hero has left a region: its objects are destroyed.
struct CleanupRegionSceneHolderSignal {};

// Also serves as the tracker of one-time drops, so that these are stored with the rest of the
// world progress. The constructor's arguments are kept as references and have to outlive the
// manager.
class UserCommonManager : public BaseDataManager<UserCommonData>, public IOneTimeDropTracker {
public:
    static constexpr auto FirstRegion = "1", MainStoryHolder = "MainStoryHolder", FirstRegionHolder = "Region1Holder";

    UserCommonManager(SignalBus& signals, const MiscParam& params, const RegionBlueprint& regions,
                      IHandleLocalDataServices& saves)
        : signals(signals), params(params), regions(regions), saves(saves) {}
    void OnDataInitialized() override;
    void SaveCurrentProfile(); // fire and forget

    // ---- Regions and zones
    Observable<std::string>& CurrentRegionIdProperty() { return Data->CurrentRegionId; }
    const std::string& CurrentRegionId() const { return Data->CurrentRegionId; }
    // Assigning to the observable is what can fire CleanupRegionSceneHolderSignal. It neither
    // checks that the region is unlocked nor saves.
    void SetCurrentRegionId(const std::string& regionId) { Data->CurrentRegionId = regionId; }
    bool CheckRegionUnlock(const std::string& regionId) const;
    // With isSave false the caller has to save later, as UnlockZone does.
    void UnlockRegion(const std::string& regionId, bool isSave);
    bool IsZoneUnlock(const std::string& zoneId, const std::string& regionId) const;
    void UnlockZone(const std::string& zoneId, const std::string& regionId); // also saves the game
    // The opening story's scene takes precedence over the region id.
    std::string GetRegionHolderSceneName(const std::string& regionId) const;
    std::string GetCurrentRegionHolderSceneName() const { return GetRegionHolderSceneName(CurrentRegionId()); }

    // ---- Map points and respawning
    bool IsPointUnlock(const std::string& pointId) const { return Data->UnlockPoint.contains(pointId); }
    void UnlockPoint(const std::string& pointId) { Data->UnlockPoint.insert(pointId); }
    // Returns true only if the point is new, which lets a caller react once; UnlockPoint does the
    // same without telling.
    bool TryUnlockPoint(const std::string& pointId) { return Data->UnlockPoint.insert(pointId).second; }
    void SetLastSpawnPoint(Vector3 position);
    Vector3 GetLastTeleportPosition() const;
    // The saved flag has the opposite sense: this is true until SaveDefaultPosition(true) is
    // called.
    bool IsStartPosition() const { return !Data->IsGetDefaultCharacterPosition; }
    void SaveDefaultPosition(bool isSaved) { Data->IsGetDefaultCharacterPosition = isSaved; }
    const std::string& GetCurrentNearPOI() const { return Data->CurrentNearPOIId; }
    void UpdateCurrentNearPOI(const std::string& poiId) { Data->CurrentNearPOIId = poiId; }

    // ---- Spawners. Times are in ticks, UTC.
    void UpdateSpawnerTime(const std::string& spawnerId, int64_t ticks) {
        Data->SpawnerIdToStartTime[spawnerId] = ticks;
    }
    // Empty if the spawner has no recorded start. May correct the stored time, see the definition.
    std::optional<int64_t> TryGetSpawnerTime(const std::string& spawnerId) const;
    bool TryAddSpawnerTime(const std::string& spawnerId, int64_t ticks);
    void SetSpawnerTimeAndSave(const std::string& spawnerId, int64_t ticks);
    // Without a recorded start the spawner counts as available at once. Returns false if there was
    // nothing to remove.
    bool TryRemoveSpawnerTime(const std::string& spawnerId) { return Data->SpawnerIdToStartTime.erase(spawnerId) > 0; }
    bool CheckSpawnerAvailable(const std::string& spawnerId, float cooldown) const; // cooldown in seconds

    // ---- Opening story and tutorial
    bool IsMainStoryFTUEFinished() const { return Data->MainStoryFTUEData.IsFinished; }
    void SetCompleteMainStoryFTUE() { Data->MainStoryFTUEData.IsFinished = true; }
    bool IsFTUEPointDone(const std::string& poiId) const;
    // Appends without looking for the id; IsFTUEPointDone only asks whether it occurs, so a
    // repeated id doesn't change the answer.
    void CompleteFTUE(const std::string& poiId) { Data->UsedFtuePoiSpawner.push_back(poiId); }
    bool IsOwnerItemOnstart() const { return Data->IsOwnerItemOnstart; }
    void OwnerItemOnStart() { Data->IsOwnerItemOnstart = true; }

    // ---- Kill counts
    void AddKillCount(const std::string& enemyName) { ++Data->EnemyNameToKillCount[enemyName]; }
    // The name has to match exactly. An enemy that was never killed gives 0.
    int GetTotalKillEnemyWithName(const std::string& enemyName) const; // empty name: all enemies
    // Clear doesn't touch these ids, so a table that was used stays used.
    bool IsDropTableUsed(const std::string& id) const override { return Data->UsedOneTimeDropTableIds.contains(id); }
    void MarkDropTableUsed(const std::string& id) override { Data->UsedOneTimeDropTableIds.insert(id); }
    // Also resets IsOwnerItemOnstart.
    void Clear(); // clears kill counts and map points

private:
    SignalBus& signals;
    const MiscParam& params;
    const RegionBlueprint& regions;
    IHandleLocalDataServices& saves;
};

} // namespace Game
