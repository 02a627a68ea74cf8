/*
 * Answers where something is on the map by searching the spawners and dark zones of the player's
 * world. HomesOf rates spawners and returns up to three, best first, while PlaceOf and LampOf
 * return one position, or nothing when there is no match.
 */
#include "Journey/Guide.h"

#include "Game/Data/Blueprints/Places.h"
#include "Game/Play/Map/Components.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/World/POISpawnerSystem/Components.h"
#include "Game/World/WorldMap/Components.h"

using namespace Game;

std::vector<Vector3> Guide::HomesOf(const std::string& enemy) const {
    struct Home {
        Vector3 Place;
        float Worth;
    };
    std::vector<Home> homes;
    const auto& common = player.Get<UserCommonManager>();
    const auto& spawners = player.Get<POISpawnerBlueprint>();
    player.World().ForEach([&](const Buffer<SpawnerInfo>& infos) {
        for (const SpawnerInfo& info : infos) {
            const auto* row = spawners.TryGetValue(info.SpawnerId.ToString());
            // Spawners without a blueprint row, or in zones still locked, are left out.
            if (!row || !common.IsZoneUnlock(info.ZoneId.ToString(), common.CurrentRegionId())) continue;
            float all = 0, wanted = 0;
            for (const ElementInfoRecord& element : row->ItemRecords) {
                all += static_cast<float>(element.Weight);
                if (element.ElementId == enemy) wanted += static_cast<float>(element.Weight);
                // Without a name, elements with a MaxCount above 1 are rated by level: a row with
                // a single such element gets 1 at level 4 and 2 at level 8, before distance.
                if (enemy.empty() && element.MaxCount > 1) wanted = all * static_cast<float>(element.Level) / 4;
            }
            // Rated by the share of wanted enemies, minus the distance: 150 m weigh as much as the whole share.
            if (wanted > 0)
                homes.push_back({info.Position, wanted / all - Length(info.Position - player.Place()) / 150});
        }
    });
    // A home with half wanted enemies 30 m away (0.5 - 0.2 = 0.3) comes before one with only
    // wanted enemies 120 m away (1 - 0.8 = 0.2).
    std::ranges::stable_sort(homes, std::greater(), &Home::Worth);
    // The minimum matters: growing a shorter list would add empty homes at made-up places.
    homes.resize(std::min<size_t>(homes.size(), 3));
    std::vector<Vector3> places;
    for (const Home& home : homes) places.push_back(home.Place);
    return places;
}

std::optional<Vector3> Guide::PlaceOf(const std::string& id) const {
    std::optional<Vector3> place;
    const auto& spawners = player.Get<POISpawnerBlueprint>();
    player.World().ForEach([&](const Buffer<SpawnerInfo>& infos) {
        for (const SpawnerInfo& info : infos) {
            const auto* row = spawners.TryGetValue(info.SpawnerId.ToString());
            // ForEach cannot be left early, so once a place is found the remaining spawners are
            // skipped here and the first match stays.
            if (!row || place) continue;
            // Either the row's whole id matches, or `id` is part of the first element's id; later
            // elements are not looked at.
            if (row->Id == id || row->ItemRecords.front().ElementId.find(id) != std::string::npos)
                place = info.Position;
        }
    });
    return place;
}

std::optional<Vector3> Guide::LampOf(const std::string& zone) const {
    std::optional<Vector3> lamp;
    player.World().ForEach([&](const ZoneBlobComponent& dark, const Buffer<UnlockPointPlace>& lamps) {
        // A zone without lamps leaves the result empty, and only the first lamp of a zone counts.
        if (dark.ZoneId == Name(zone) && !lamps.empty()) lamp = lamps.front().Position;
    });
    return lamp;
}
