/*
 * Loads the entity scenes of other regions one after another to look for a target, and tells the
 * player where to go with a toast and a map screen. A caller passes a non-empty result of the
 * search on to be shown on the world map, while a zone of the current region leads to the region
 * map.
 */
#include "Game/Play/Links/OtherRegions.h"

#include "Engine/Scene/EntityScene.h"
#include "Game/Data/Blueprints/Places.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Play/Map/RegionMapScreen.h"
#include "Game/Play/Map/WorldMapScreen.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Kit/Localization/StringTables.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

std::string OtherRegions::Find(const std::function<bool(World&)>& contains) const {
    for (const auto& [id, region] : regions) {
        if (id == common.CurrentRegionId() || region.RegionSceneName.empty()) continue;
        World sections("Abroad"); // one for each: all regions use the coordinates around 0,0
        LoadEntityScene(sections, SceneId::Of(region.RegionSceneName), false);
        if (contains(sections)) return id;
    }
    return "";
}

void OtherRegions::ShowRegion(const std::string& regionId, const std::string& placeName) const {
    const RegionRecord* region = regions.TryGetValue(regionId);
    // The given place wins, then the region's own name; a region without a row is named by its raw
    // id.
    const std::string& name = !placeName.empty() ? placeName : region ? region->RegionName : regionId;
    // The name serves as both the key and the fallback.
    toasts.ShowText(Texts::ToastMesGoToRegionToTrackZone,
                    LocalizationHelper::GetLocalizedStringWithFallback(DefaultTable, name, name));
    screens.OpenScreen<WorldMapScreenPresenter>(WorldMapScreenModel{regionId}).Forget();
}

void OtherRegions::ShowZone(const std::string& zoneId) const {
    const auto& zones = regions.GetDataById(common.CurrentRegionId()).ZoneRecords;
    // An id without a zone record is shown as it is, untranslated.
    const auto zone = zones.find(zoneId);
    toasts.ShowText("toast_mes_look_in_zone",
                    zone == zones.end() ? zoneId : StringTables::Find(DefaultTable, zone->second.ZoneName));
    screens.OpenScreen<RegionMapScreenPresenter>(RegionMapScreenModel{}).Forget();
}

} // namespace Game
