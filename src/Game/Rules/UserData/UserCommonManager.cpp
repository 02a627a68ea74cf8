/*
 * Applies the rules for progress in the world: opening regions and zones, respawn positions,
 * spawner cooldowns and kill counts. All of it lives in Data, so OnDataInitialized has to run
 * first; it opens the starting places and begins to watch the current region. Opening a zone also
 * opens its region, tells the quests and then saves, while opening something twice has no effect.
 */
#include "Game/Rules/UserData/UserCommonManager.h"

#include "Engine/Base/Log.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Kit/DataManager/HandleLocalDataServices.h"
#include "Kit/UIModule/SceneDirector.h"

namespace Game {

SAVED_RECORD(UserCommonData)

void UserCommonManager::OnDataInitialized() {
    // On a later load these zones are in the data already, so UnlockZone returns early and neither
    // signals nor saves again.
    for (const std::string& zone : params.DefaultUnlockZone) UnlockZone(zone, FirstRegion);
    // Needed when the list of default zones is empty; otherwise UnlockZone has created the region
    // and this returns at once.
    UnlockRegion(FirstRegion, true);
    subscriptions += Data->CurrentRegionId.SubscribePairs([this](const std::string& before, const std::string& now) {
        // Fires only when a region from the blueprint is left for another one. The first change
        // from an unknown id, or a change to an empty id, leaves the scene objects alone.
        if (!now.empty() && regions.ContainsKey(before)) signals.Fire(CleanupRegionSceneHolderSignal());
    });
}

void UserCommonManager::SaveCurrentProfile() { saves.SaveInBackground(); }

// ---- Regions and zones. A region with saved progress is unlocked.

bool UserCommonManager::CheckRegionUnlock(const std::string& regionId) const {
    return Data->RegionIdToProgressionData.contains(regionId);
}

void UserCommonManager::UnlockRegion(const std::string& regionId, bool isSave) {
    if (CheckRegionUnlock(regionId)) return;
    // The index operator creates the entry, and its presence is what CheckRegionUnlock tests.
    Data->RegionIdToProgressionData[regionId].RegionId = regionId;
    if (isSave) SaveCurrentProfile();
}

bool UserCommonManager::IsZoneUnlock(const std::string& zoneId, const std::string& regionId) const {
    auto region = Data->RegionIdToProgressionData.find(regionId);
    return region != Data->RegionIdToProgressionData.end() && region->second.UnlockedZone.contains(zoneId);
}

void UserCommonManager::UnlockZone(const std::string& zoneId, const std::string& regionId) {
    if (IsZoneUnlock(zoneId, regionId)) return;
    // The region isn't saved here, because the save at the end covers both region and zone.
    UnlockRegion(regionId, false);
    Data->RegionIdToProgressionData[regionId].UnlockedZone.insert(zoneId);
    // Quests get region and zone as one id: zone "3" of region "1" is reported as "1_3".
    signals.Fire(
        TrackingQuestSignal{StaticValue::RequirementQuestStaticValue::UnlockZone, {regionId + "_" + zoneId}, 1});
    SaveCurrentProfile();
}

std::string UserCommonManager::GetRegionHolderSceneName(const std::string& regionId) const {
    // The opening story has a scene of its own, independent of the saved region.
    if (SceneDirector::CurrentSceneName == "0.MainStoryFtueScene") return MainStoryHolder;
    if (const RegionRecord* region = regions.TryGetValue(regionId)) return region->RegionSceneName;
    // An unknown region is logged and falls back to the first region's holder, so the caller still
    // gets a scene name.
    Log::Error("Region id {0} not found in region blueprint", regionId);
    return FirstRegionHolder;
}

// ---- Respawning

void UserCommonManager::SetLastSpawnPoint(Vector3 position) {
    auto region = Data->RegionIdToProgressionData.find(CurrentRegionId());
    // Without saved progress for the region the position is dropped; creating an entry here would
    // unlock the region.
    if (region != Data->RegionIdToProgressionData.end()) region->second.LastSpawnPoint = position;
}

Vector3 UserCommonManager::GetLastTeleportPosition() const {
    auto region = Data->RegionIdToProgressionData.find(CurrentRegionId());
    return region == Data->RegionIdToProgressionData.end() ? Vector3() : region->second.LastSpawnPoint.ToVector3();
}

// ---- Spawners

std::optional<int64_t> UserCommonManager::TryGetSpawnerTime(const std::string& spawnerId) const {
    auto found = Data->SpawnerIdToStartTime.find(spawnerId);
    if (found == Data->SpawnerIdToStartTime.end()) return std::nullopt;
    // A start in the future is pulled back to now and stored, although the method is const. With a
    // start of 500 and a clock at 300 it becomes 300, so the cooldown doesn't last 200 ticks
    // longer.
    return found->second = std::min(found->second, Clock::UtcNow().Ticks); // the clock may have been set back
}

// Overwrites an existing time as well, so the result is true in each case.
bool UserCommonManager::TryAddSpawnerTime(const std::string& spawnerId, int64_t ticks) {
    UpdateSpawnerTime(spawnerId, ticks);
    return true;
}

void UserCommonManager::SetSpawnerTimeAndSave(const std::string& spawnerId, int64_t ticks) {
    UpdateSpawnerTime(spawnerId, ticks);
    SaveCurrentProfile();
}

// A spawner without a recorded start is available. With a cooldown of 30 seconds it becomes
// available exactly 30 seconds after the start.
bool UserCommonManager::CheckSpawnerAvailable(const std::string& spawnerId, float cooldown) const {
    auto start = TryGetSpawnerTime(spawnerId);
    return !start || *start + TimeSpan::Seconds(cooldown).Ticks <= Clock::UtcNow().Ticks;
}

// ---- Kill counts

bool UserCommonManager::IsFTUEPointDone(const std::string& poiId) const {
    return std::ranges::find(Data->UsedFtuePoiSpawner, poiId) != Data->UsedFtuePoiSpawner.end();
}

int UserCommonManager::GetTotalKillEnemyWithName(const std::string& enemyName) const {
    int total = 0;
    for (auto& [name, count] : Data->EnemyNameToKillCount) {
        if (enemyName.empty() || name == enemyName) total += count;
    }
    return total;
}

// Regions, spawner times and used one-time drop tables stay as they are.
void UserCommonManager::Clear() {
    Data->EnemyNameToKillCount.clear();
    Data->UnlockPoint.clear();
    Data->IsOwnerItemOnstart = false;
}

} // namespace Game
