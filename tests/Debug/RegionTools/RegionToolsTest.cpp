/*
 * Checks two tools for building regions without starting a game. One turns point objects into a
 * mesh, the other writes the text of a scene from the tables of a region. Both tests build their
 * input in place, so they need no asset files.
 */
#include "Debug/RegionTools/ConvertPointsToMesh.h"
#include "Debug/RegionTools/RegionDraft.h"

#include "Engine/Base/Log.h"
#include "Engine/Scene/Template.h"

#include <gtest/gtest.h>

using namespace Engine;
using namespace Game;

namespace Debug {
namespace {

TEST(RegionTools, PointsBecomeAMesh) {
    // Comes before Parse, whose text names this component.
    RegisterComponents<ConvertPointsToMesh>();
    const auto shape = Template::Parse("shape position=10,0,0  ConvertPointsToMesh points=a,b,c triangles=0,1,2,0,1,3\n"
                                       "    a position=0,0,0\n    b position=4,0,0\n    c position=0,0,3\n",
                                       "shape");
    auto& mesh = *shape->Root().Get<ConvertPointsToMesh>();
    // The list is now a, nothing, b, c. The empty entry is skipped and the indices count what is
    // left, so vertex 1 is b at 4,0,0. The shape's own position of 10,0,0 is not part of it.
    mesh.points.insert(mesh.points.begin() + 1, Ref<Object>()); // a point that was deleted
    mesh.GenerateMesh();
    ASSERT_EQ(mesh.SharedMesh().Vertices.size(), 3);
    EXPECT_LT(Distance(mesh.SharedMesh().Vertices[1], {4, 0, 0}), 1e-4f);
    // The second triangle, 0,1,3, is dropped because the vertices end at index 2.
    EXPECT_EQ(mesh.SharedMesh().Triangles, (std::vector{0, 1, 2})) << "there is no fourth point";

    // Capturing starts before the call whose message is checked. Two indices cannot make a
    // triangle.
    Log::Capture log;
    mesh.triangles = {0, 1};
    mesh.GenerateMesh();
    EXPECT_TRUE(log.Contains("Cần ít nhất 3 điểm"));
    EXPECT_EQ(mesh.SharedMesh().Vertices.size(), 3) << "nothing has changed";
}

TEST(RegionTools, ARegionIsDraftedFromItsTables) {
    POISpawnerBlueprint spawners;
    // Spawners find their zone by the prefab's name inside their own: two belong to "Hills", and
    // none of the region's zones is called "Wood".
    spawners.DeserializeFromCsv(
        "Id,ElementId\nSpawner_Hills_1,Slime\nSpawner_Hills_Iron,IronOre\nSpawner_Wood_1,Slime\n");
    MapEventPoiBlueprint pois;
    pois.DeserializeFromCsv("Id,Type\nIronOre,deposit_iron_1\n");
    RegionRecord region{.RegionId = "3", .RegionSceneName = "Region3Holder"};
    region.ZoneRecords["1"] = {.ZoneId = "1", .ZonePrefabId = "Hills"};
    // The price makes this lamp a locked one; the first zone costs nothing and gets the lit form.
    region.ZoneRecords["2"] = {.ZoneId = "2", .ZonePrefabId = "Peak", .CostRecords = {{"gold", 10, "Currency"}}};
    const RegionGenerateToolConfig config{{{"deposit", "PointMono Id={0} PointType=Miner"}}, "Locked {0}", "Lit {0}"};
    const std::string scene = DraftRegion(region, {spawners, pois, DungeonBlueprint()}, config);
    // The zones stand 80 apart, at 0 and 80, and the right border lies 40 beyond the last, at 120.
    // IronOre has the type deposit_iron_1, which matches "deposit" in the config and so adds a
    // PointMono with the Id Hills_Iron. Slime is not in that table and gets a plain spawner.
    for (auto line :
         {"right position=120,0,0\n    back position=0,0,-40\n    front position=0,0,40\n",
          "Zone_1 section=1 position=0,0,0  ZoneDefinitionAuthoring RegionId=3 ZoneId=1\n    Hills  Scenery  Land",
          "lamp Lit Lamp_3_1", "Spawner_Hills_1 position=24,0,0  SpawnerAuthoring ZoneId=1\n",
          "SpawnerAuthoring ZoneId=1  PointMono Id=Hills_Iron PointType=Miner\n", "Zone_2 section=2 position=80,0,0",
          "lamp Locked Lamp_3_2"})
        EXPECT_NE(scene.find(line), std::string::npos) << line << " in\n" << scene;
    EXPECT_EQ(scene.find("Spawner_Wood"), std::string::npos);
}

} // namespace
} // namespace Debug
