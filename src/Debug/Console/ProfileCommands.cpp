/*
 * Gives the console its commands for zones, features, the town, deep links, profile presets and
 * the source sheet of the data tables. Quick changes are plain functions, while work that has to
 * be waited for returns a Task. The sheet commands share TableSheet, which loads the stored
 * settings anew each time, so a change lasts only once it has been saved.
 */
#include "Debug/Console/Commands.h"
#include "Debug/Console/UserProfilePreset.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Data/Blueprints/Places.h"
#include "Game/Rules/Services/DeepLinks.h"
#include "Game/Rules/TownModel/TownManager.h"
#include "Game/Rules/TownModel/WorkerManager.h"
#include "Game/Rules/UserData/UnlockManager.h"
#include "Game/Start/Installers/GameSceneDirector.h"
#include "Kit/DataManager/TableSync.h"

namespace Debug {

namespace {

void UnlockAllZones() {
    for (const auto& [id, region] : Get<RegionBlueprint>()) {
        std::vector<std::string> zones;
        for (const auto& [zoneId, zone] : region.ZoneRecords) zones.push_back(zoneId);
        // One call per region, with all its zone ids gathered first.
        UserProfilePresetService::UnlockZoneAndTeleportPoint(region.RegionId, zones);
    }
}

void UnlockOneZone(const std::string& regionId, const std::string& zoneId) {
    // Checked before anything is unlocked, so a mistyped zone changes nothing.
    if (!Get<RegionBlueprint>().GetDataById(regionId).ZoneRecords.contains(zoneId))
        throw Error("The region {0} has no zone \"{1}\"", regionId, zoneId);
    UserProfilePresetService::UnlockZoneAndTeleportPoint(regionId, {zoneId});
}

Task<> RaiseTownCenter() {
    auto& towns = Get<TownManager>();
    const CentralCommandPlace& hall = towns.Data->CentralCommandModel;
    const std::string town = hall.townId.empty() ? towns.currentTownId : hall.townId; // no Town Hall yet
    // Asks for one level above the present one, so level 3 requests 4. The build's own task is
    // handed on, so waiting for this command means waiting for that call.
    return towns.StartBuildBuilding(town, hall.buildingSlotIndex, "Town_Center", towns.GetTownCenterLevel() + 1, true,
                                    true);
}

Task<> LoadPreset(int presetId) {
    const bool isApplied = co_await UserProfilePresetService::ApplyPreset(presetId);
    // Turns a plain false into an error, so that a failed preset is not reported as applied.
    if (!isApplied) throw Error("[CheatTool] Failed to apply user profile preset {0}.", presetId);
    Log::Info("[CheatTool] User profile preset {0} applied successfully. Please RESTART the game.", presetId);
}

// Yields an empty optional when loading throws, after logging it, so callers just test the result.
std::optional<FeatureSyncCsvWithGoogleDriver> TableSheet() {
    try {
        return FeatureSyncCsvWithGoogleDriver::Load();
    } catch (const Error&) {
        Log::Error("[CheatTool] SyncGoogleDriver asset not found in Resources.");
        return {};
    }
}

// The id is taken by value because the coroutine can be suspended after a caller's string is gone.
Task<> SetTableSheet(std::string sheetId, bool reloadAfter) {
    auto sheet = TableSheet();
    if (!sheet) co_return;
    sheet->syncDataInfo.SpreadSheetId = sheetId;
    Log::Info("[CheatTool] Google sheet id set to {0}", sheetId);
    // Saved before the early return, so the new id is kept even without a reload.
    sheet->Save();
    Log::Info("[CheatTool] Sheet id saved to persistent storage.");
    if (!reloadAfter) co_return;
    // Without an address no tables are fetched, but the game still reloads below.
    if (sheet->Address.empty()) {
        Log::Warning("assets/SyncGoogleDriver.json has no Address, so the tables stay as they are");
    } else {
        auto tables = InjectionUtils::GetCurrentContainer().ResolveAll<IGenericBlueprintReader>();
        // Waited for, so that the reload begins only after the tables have been synced.
        co_await sheet->SyncTables(Get<INetwork>(), std::move(tables));
    }
    Log::Info("[CheatTool] Reloading game to apply new Google Sheet ID...");
    co_await Get<GameSceneDirector>().ReloadGame();
    Log::Info("[CheatTool] Game reloaded successfully.");
}

} // namespace

// OpenDeeplink puts the configured prefix before the id, whereas CallDeeplink sends the link
// exactly as typed.
Commands ProfileCommands() {
    return {
        {"UnlockAllZoneAndTeleportPoint", "", UnlockAllZones},
        {"UnlockZoneAndTeleportPoint", "regionId:ZoneBP zoneId", UnlockOneZone},
        {"UnlockFeature", "featureName:Feature",
         [](const std::string& feature) { Get<UnlockManager>().TryAddNewUnlockFeature(feature); }},
        {"LevelUpTownCenter", "", RaiseTownCenter},
        {"AddRandomWorker", "", [] { Get<WorkerManager>().AddRandomWorker(); }},
        {"OpenDeeplink", "id",
         [](const std::string& id) { Fire(DeepLinkSignal{Get<MiscParam>().DeeplinkPrefix + id}); }},
        {"CallDeeplink", "deeplink", [](const std::string& link) { Fire(DeepLinkSignal{link}); }},
        {"LoadUserProfile", "presetId:UserProfilePreset", LoadPreset},
        {"GetGoogleSheetId", "",
         [] {
             if (auto sheet = TableSheet())
                 Log::Info("[CheatTool] Current Google sheet id: {0}", sheet->syncDataInfo.SpreadSheetId);
         }},
        {"SetGoogleSheetId", "sheetId reloadAfter=true", SetTableSheet},
        {"ForceReloadGame", "", [] { return Get<GameSceneDirector>().ReloadGame(); }},
    };
}

} // namespace Debug
