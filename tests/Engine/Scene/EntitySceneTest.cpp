// Entity scenes: objects of scene files become entities, which are loaded and unloaded with their section.

#include "Engine/Scene/EntityScene.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Files.h"
#include "Engine/Entities/System.h"
#include "Engine/Scene/Assets.h"

#include <filesystem>
#include <gtest/gtest.h>

using namespace Engine;

namespace {

struct TownMark : Component {
    int Region = 0;
    Ref<Object> gate;
    REFLECT(TownMark, Region, gate)
};
struct ZoneMark : Component {
    std::string Zone;
    REFLECT(ZoneMark, Zone)
};
struct Town {
    Name Id;
    int Region = 0;
    Entity Gate, Post;
};
struct Zone {
    Name Id;
};

struct EntitySceneTest : testing::Test {
    std::string folder = testing::TempDir() + "assets-of-entity-scenes";
    std::string before = Assets::Folder();
    // Built before the constructor's body writes the scene file, so Systems() is static and must
    // not rely on the files.
    World world{"Test", Systems()};

    static SystemList Systems() {
        SystemList systems;
        RegisterEntityScenes(systems);
        RegisterTransforms(systems);
        // The static initializer runs once per process, while the list of systems is filled anew
        // for each fixture.
        static bool once = [] {
            // Region 13 stands for a converter that fails. The others yield a Town, linked to the
            // entity of its gate and to an extra entity that no object of the scene file stands
            // for.
            AddConverter<TownMark>([](const TownMark& town, Conversion& to) {
                if (town.Region == 13) throw Error("no luck");
                to.Add(Town{to.Source.Name, town.Region, to.EntityOf(town.gate), to.CreateExtra(Zone{"post"})});
            });
            AddConverter<ZoneMark>([](const ZoneMark& zone, Conversion& to) { to.Add(Zone{zone.Zone}); });
            // Writes to the entity of the section itself, which exists before the section's
            // content is loaded.
            AddSectionConverter<ZoneMark>(
                [](const ZoneMark& zone, World& world, Entity section) { world.Add(section, Zone{zone.Zone}); });
            return true;
        }();
        (void)once;
        return systems;
    }
    EntitySceneTest() {
        std::filesystem::remove_all(folder);
        // Willow names no section and goes to section 0. Far's children go with it to section 2,
        // and nothing is in section 1.
        WriteFileWhole(folder + "/Region1.scene", R"(
Willow  position=10,0,4 rotation=0,90,0  TownMark region=1 gate=gate
    things
        gate  position=0,0,2  ZoneMark zone=inner
Far  section=2 position=5,0,0
    a  ZoneMark zone=Z2
        b  active=false position=1,0,0  ZoneMark zone=Z2b
    Cursed  TownMark region=13
)");
        Assets::SetFolder(folder);
    }
    ~EntitySceneTest() {
        Assets::SetFolder(before);
        std::filesystem::remove_all(folder);
    }
    // Entities of sections carry a Zone too, and the SceneSection filter leaves them out. Disabled
    // ones are included because "b" is inactive. Without a match the result is an empty Entity.
    Entity Find(std::string_view zone) {
        Entity found;
        world.ForEach<IncludeDisabled, With<SceneSection>>([&](Entity entity, const Zone& it) {
            if (it.Id == zone) found = entity;
        });
        return found;
    }
};

TEST_F(EntitySceneTest, SectionsComeAndGoOnRequest) {
    Log::Capture log;
    // The id goes through its text form and back, and must still name the same scene.
    SceneId id = *SceneId::Parse(SceneId::Of("Region1").ToString());
    Entity scene = LoadEntityScene(world, id, false);
    ASSERT_TRUE(scene);
    EXPECT_EQ(LoadEntityScene(world, id), scene);
    auto sections = world.Get<SectionElement>(scene);
    ASSERT_EQ(sections.size(), 3u);
    // The list is indexed by section number, with a place for the empty section 1. Both marks in
    // section 2 write a Zone to its entity, and that of "b" remains.
    Entity home = sections[0].Section, far = sections[2].Section;
    EXPECT_EQ(world.Get<Zone>(far).Id, "Z2b"); // available before its section is loaded

    world.Add(home, RequestSection{});
    world.Update(0.1f);
    EXPECT_TRUE(world.Has<SectionLoaded>(home));
    EXPECT_FALSE(Find("Z2"));
    Town town = world.GetSingle<Town>();
    EXPECT_EQ(town.Id, "Willow");
    EXPECT_EQ(town.Gate, Find("inner"));
    // Willow's turn of 90 degrees takes the gate's offset (0, 0, 2) to (2, 0, 0), which is added
    // to (10, 0, 4).
    EXPECT_LT(Distance(ComputeWorldPosition(world, town.Gate), {12, 0, 4}), 1e-4f);
    // "things" has nothing to convert, so the gate's parent is the next ancestor that became an
    // entity.
    EXPECT_EQ(world.Get<Parent>(town.Gate).Value, world.Single<With<Town>>());
    EXPECT_EQ(world.Get<SceneSection>(town.Post).Section, home);

    world.Add(far, RequestSection{});
    world.Update(0.1f);
    EXPECT_TRUE(log.Contains("TownMark of \"Region1/Far/Cursed\" cannot become a part of an entity: no luck"));
    // The capture began with the test, so this also shows that the steps before logged nothing,
    // and that the failure was told once.
    EXPECT_EQ(log.Lines.size(), 1u);
    EXPECT_FALSE(world.IsEnabled(Find("Z2b")));
    EXPECT_LT(Distance(ComputeWorldPosition(world, Find("Z2b")), {6, 0, 0}), 1e-4f);
    world.Remove<RequestSection>(home);
    world.Update(0.1f);
    EXPECT_FALSE(world.Any<With<Town>>());
    EXPECT_FALSE(world.Has<SectionLoaded>(home));
    EXPECT_TRUE(Find("Z2"));

    UnloadEntityScene(world, id);
    // The scene's own entity and those of its sections are gone as well, not just their content.
    EXPECT_EQ(world.Count(), 0u);
    EXPECT_FALSE(LoadEntityScene(world, SceneId::Of("Nowhere")));
}

} // namespace
