#pragma once
// For deep links whose target can't be reached from here: finds the target's region, and shows the player the way on the
// map.
//
//     const std::string region = regions.Find([&](World& sections) { return HasSpawnerOf(sections, enemy); });
//     if (!region.empty()) regions.ShowRegion(region);

#include "Engine/Entities/World.h"

namespace Kit {
class ScreenManager;
}

namespace Game {

class RegionBlueprint;
class ToastMessageService;
class UserCommonManager;

class OtherRegions {
public:
    OtherRegions(const RegionBlueprint& regions, const UserCommonManager& common, ScreenManager& screens,
                 ToastMessageService& toasts)
        : regions(regions), common(common), screens(screens), toasts(toasts) {}

    // The first region, other than the current one, for which `contains` returns true; empty when there is none. It gets
    // a temporary world with the section entities of the region's scene.
    std::string Find(const std::function<bool(World&)>& contains) const;

    // Toast "Go to … to follow it", with the name of the region or of a place in it, and the world map.
    void ShowRegion(const std::string& regionId, const std::string& placeName = "") const;
    // Toast with the zone's name, and the map of the current region.
    void ShowZone(const std::string& zoneId) const;

private:
    const RegionBlueprint& regions;
    const UserCommonManager& common;
    ScreenManager& screens;
    ToastMessageService& toasts;
};

} // namespace Game
