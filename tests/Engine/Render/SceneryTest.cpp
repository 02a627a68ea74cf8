// Lands and decoration in scenes that are converted to entities.
#include "Engine/Render/Scenery.h"

#include "Engine/Data/Files.h"
#include "Engine/Entities/System.h"
#include "Engine/Navigation/Agents.h"
#include "Engine/Navigation/Ground.h"
#include "Engine/Render/Land.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Scene/Scene.h"

#include <filesystem>
#include <gtest/gtest.h>

using namespace Engine;

// Its position, its floor, and its removal with the section.
TEST(Scenery, ComesAndGoesWithItsSection) {
    // The assets folder is a setting outside this test, so the old one is noted here and set again
    // at the end.
    const std::string folder = testing::TempDir() + "assets-of-scenery", before = Assets::Folder();
    std::filesystem::remove_all(folder);
    // Zone and Meadow add up to the middle (10, 0, 25), so a land of size 8 by 8 covers x from 6
    // to 14 and z from 21 to 29.
    WriteFileWhole(folder + "/Region.scene",
                   "Zone section=1 position=10,0,20\n    Meadow position=0,0,5  Scenery  Land\n");
    WriteFileWhole(folder + "/lands/Meadow.land", "size 8 8\n");
    Assets::SetFolder(folder);
    RegisterRender();
    Scene scene("Test");
    scene.MakeActive();
    SystemList systems;
    RegisterEntityScenes(systems);
    RegisterNavigation(systems);
    World world("Test", systems);

    Entity region = LoadEntityScene(world, SceneId::Of("Region"));
    for (int frame = 0; frame < 10; ++frame) world.Update(1 / 60.f);
    ASSERT_EQ(scene.Roots().size(), 1u);
    EXPECT_EQ(scene.Roots()[0]->GetInChildren<Land>()->Middle(), (Vector2{10, 25}));
    // The first point is inside that square. The second is 2 beyond its edge at z = 29, out of the
    // reach of 0.2.
    EXPECT_TRUE(Navigation(world).Nearest({13, 0, 28}, 0.2f));
    EXPECT_FALSE(Navigation(world).Nearest({13, 0, 31}, 0.2f));

    // Without its request the section is unloaded by the next update. EndFrame then carries out
    // pending destruction before the roots are counted.
    world.Remove<RequestSection>(world.Get<SectionElement>(region)[1].Section);
    world.Update(1 / 60.f);
    Scene::EndFrame();
    EXPECT_TRUE(scene.Roots().empty());
    Assets::SetFolder(before);
    std::filesystem::remove_all(folder);
}
