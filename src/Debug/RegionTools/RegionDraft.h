#pragma once
// Generator of the first draft of a region's scene, from the tables "ZoneBP" and "POISpawner": `tools/region ID`.
// A zone's `ZonePrefabId` names its place, such as "Hills": its land is lands/Hills.land, and its spawners are all rows
// "Spawner_Hills_…". They stand on the land's areas of the same name, or else in a circle.

#include "Game/Data/Blueprints/Places.h"

namespace Debug {

struct PoiTypeToPrefab {
    std::string Type, Prefab; // the first words of a `Type` in the table "MapEventPoi", or "Dungeon"
    REFLECT(PoiTypeToPrefab, Type, Prefab)
};

// Settings, in assets/RegionGenerateToolConfig.json. A prefab is the rest of a scene line behind the object's name; {0} is
// replaced by an id, {1} by the position.
struct RegionGenerateToolConfig {
    std::vector<PoiTypeToPrefab> poiTypeToPrefab; // all others are plain spawners
    std::string zonePrefab;                       // lamp of a zone that has to be unlocked
    std::string zoneActivePrefab;                 // lamp of a zone that is open from the start
    REFLECT(RegionGenerateToolConfig, poiTypeToPrefab, zonePrefab, zoneActivePrefab)
};

struct RegionTables {
    const Game::POISpawnerBlueprint& Spawners;
    const Game::MapEventPoiBlueprint& Pois;
    const Game::DungeonBlueprint& Dungeons;
};
std::string DraftRegion(const Game::RegionRecord& region, const RegionTables& tables,
                        const RegionGenerateToolConfig& config);

// Writes the draft to assets/scenes. Returns the program's exit code: 1 if there is no such region, or a scene already.
int WriteRegionDraft(const std::string& regionId);

} // namespace Debug
