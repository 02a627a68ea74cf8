/*
 * Turns the tables of a region into the text of a scene file. WriteRegionDraft reads the tables
 * and settings, makes sure that the scene doesn't exist yet, and writes what DraftRegion returns.
 * DraftRegion itself touches no scene file: it lays the zones on a grid, asks a ZoneMap for the
 * place of each spawner and picks the prefab by the type from TypeOf. Errors are thrown up to
 * WriteRegionDraft, which prints them and returns 1.
 */
#include "Debug/RegionTools/RegionDraft.h"

#include "Engine/Data/Files.h"
#include "Engine/Data/JsonObjects.h"
#include "Engine/Render/LandPlan.h"
#include "Engine/Scene/Assets.h"
#include "Kit/DataManager/Blueprints.h"

#include <cstdio>

namespace Debug {

using namespace Game;

namespace {

constexpr float ZoneSize = 80; // metres; two zones abreast

// A table that can't be found is parsed as empty text. The first mistake ends the draft, so no
// scene is made from half-read tables.
void Read(IGenericBlueprintReader& table) {
    const auto mistakes = table.DeserializeFromCsv(ReadBuiltInBlueprint(table.Table).value_or(""));
    if (!mistakes.empty()) throw Error("{0}", mistakes.front());
}

// Only the first item of a spawner decides. An element in neither table gives an empty type.
std::string TypeOf(const POISpawnerRecord& spawner, const RegionTables& tables) {
    const std::string element = spawner.ItemRecords.empty() ? "" : spawner.ItemRecords.front().ElementId;
    if (const PoiBlueprintRecord* poi = tables.Pois.TryGetValue(element)) return poi->Type;
    return tables.Dungeons.TryGetValue(element) ? "Dungeon" : "";
}

// The second coordinate of the plan becomes z in the scene, with height 0: (80, 2.5) gives
// "80,0,2.5".
std::string Position(Vector2 at) { return Format("{0:0.#},0,{1:0.#}", at.x, at.y); }

// Positions of a zone's spawners.
class ZoneMap {
public:
    explicit ZoneMap(const std::string& place) {
        if (!Assets::FindFile("lands/" + place, {"land"}).empty()) plan = LandPlan::Read(place);
    }
    Vector2 PlaceOf(const std::string& spawner) {
        for (const LandStroke& stroke : plan.Strokes) {
            if (stroke.Name == spawner) return stroke.Bounds.Center();
        }
        // Only spawners without an area of their name advance the counter. The first stands at
        // 24,0, the second at about -17.7,16.2; a radius of 24 stays inside the zone, which
        // reaches 40 from its middle.
        const float angle = 2.4f * static_cast<float>(next++); // the golden angle: neighbours are far apart
        return Vector2{std::cos(angle), std::sin(angle)} * 24;
    }

private:
    LandPlan plan;
    int next = 0;
};

} // namespace

std::string DraftRegion(const RegionRecord& region, const RegionTables& tables,
                        const RegionGenerateToolConfig& config) {
    std::string scene = Format("# Region {0}: first draft, written by tools/region.\n"
                               "# As a scene of its own it shows any place: ./play --scene {1} --at 0,0\n\n"
                               "eye position=0,20,-16.4 rotation=45,0,0  Camera OrthographicSize=8.8  CameraBrain\n"
                               "view rotation=45,0,0  VirtualCamera Follow=Hero Distance=28.3 Offset=0,0,0\n"
                               "Hero position=0,0,3.6  SkeletonView Address=Arthur Scale=1.25,1.25\n",
                               region.RegionId, region.RegionSceneName);
    // The border lies half a zone outside the outer middles. Three zones fill two columns and two
    // rows: left and back are at -40, right at 80 * 1.5 = 120 and front at 80 * (2 - 0.5) = 120.
    const auto zones = static_cast<float>(region.ZoneRecords.size());
    scene += Format("\nborder  WorldBorder\n"
                    "    left position=-{0},0,0\n    right position={1},0,0\n"
                    "    back position=0,0,-{0}\n    front position=0,0,{2}\n",
                    ZoneSize / 2, ZoneSize * (std::min(zones, 2.f) - 0.5f), ZoneSize * (std::ceil(zones / 2) - 0.5f));
    int number = 0;
    for (const auto& [zoneId, zone] : region.ZoneRecords) {
        // Fills rows of two: the third zone has number 2 and lies at 0,80. Sections count from 1,
        // as the number is raised before it is written.
        const Vector2 middle{ZoneSize * static_cast<float>(number % 2), ZoneSize * static_cast<float>(number / 2)};
        ++number;
        const std::string& place = zone.ZonePrefabId;
        scene += Format("\nZone_{0} section={1} position={2}  ZoneDefinitionAuthoring RegionId={3} ZoneId={0}\n"
                        "    {4}  Scenery  Land SortingLayer=Background\n",
                        zoneId, number, Position(middle), region.RegionId, place);
        const std::string& lamp = zone.CostRecords.empty() ? config.zoneActivePrefab : config.zonePrefab;
        scene += Format("    lamp {0}\n", Format(lamp, Format("Lamp_{0}_{1}", region.RegionId, zoneId), "2,0,3"));
        ZoneMap map(place);
        for (const auto& [id, spawner] : tables.Spawners) {
            // The last underscore keeps "Hills" from taking the spawners of a place such as
            // "HillsWest".
            if (!id.starts_with("Spawner_" + place + "_")) continue;
            // The underscore at the end of both texts makes whole words match: "Boss" fits
            // "Boss_Big" and "Boss", but not "Bossy". The first fitting entry wins, so longer
            // types must stand before their shorter beginnings.
            const std::string type = TypeOf(spawner, tables) + "_";
            const auto prefab = std::ranges::find_if(
                config.poiTypeToPrefab, [&](const PoiTypeToPrefab& one) { return type.starts_with(one.Type + "_"); });
            const std::string position = Position(map.PlaceOf(id));
            scene += Format("    {0} position={1}  SpawnerAuthoring ZoneId={2}", id, position, zoneId);
            // Cuts off the 8 characters of "Spawner_": "Spawner_Hills_1" becomes "Hills_1".
            if (prefab != config.poiTypeToPrefab.end()) scene += "  " + Format(prefab->Prefab, id.substr(8), position);
            scene += '\n';
        }
    }
    return scene;
}

int WriteRegionDraft(const std::string& regionId) {
    try {
        RegionBlueprint regions;
        POISpawnerBlueprint spawners;
        MapEventPoiBlueprint pois;
        DungeonBlueprint dungeons;
        IGenericBlueprintReader* const all[] = {&regions, &spawners, &pois, &dungeons};
        for (IGenericBlueprintReader* table : all) Read(*table);
        const RegionRecord& region = regions.GetDataById(regionId);
        if (region.RegionSceneName.empty()) throw Error("Region {0} has no RegionSceneName in \"ZoneBP\"", regionId);
        const std::string file = Format("{0}/scenes/{1}.scene", Assets::Folder(), region.RegionSceneName);
        if (FileExists(file)) throw Error("{0} exists already", file);
        const std::string settings = Assets::FindFile("RegionGenerateToolConfig", {"json"});
        const auto config = ReadJson<RegionGenerateToolConfig>(
            Assets::ReadText(settings), {.Strict = true, .RefuseUnknown = true, .Name = settings});
        WriteFileWhole(file, DraftRegion(region, {spawners, pois, dungeons}, config));
        std::printf("%s\n", file.c_str());
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}

} // namespace Debug
