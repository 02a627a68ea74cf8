// Deep links into the open world: enemies, POIs, lamps and buildings.

#include "Engine/Scene/Camera.h"
#include "Game/Play/Map/Components.h"
#include "Game/Play/Map/RegionMapScreen.h"
#include "Game/Play/Map/WorldMapScreen.h"
#include "Game/Play/Town/Components.h"
#include "Game/Rules/Services/DeepLinks.h"
#include "Game/Rules/TownModel/TownManager.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/Screens/TownScreens/BuildPopups.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/POIModule/Components.h"
#include "Game/World/POISpawnerSystem/Components.h"
#include "Game/World/View/CameraController.h"
#include "Game/World/WorldMap/WorldMap.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Support/Worlds.h"

namespace Game {

// Builds a small region by hand: a lamp, spawners and building plots. The places that the tests
// expect the camera to reach differ in x, so the x of the camera is enough to tell which target a
// link has chosen.
struct WorldLinksTest : SeenWorldsTest {
    WorldLinksTest() {
        AddHero();
        const Entity marsh = World().Create();
        World().Add(marsh, ZoneBlobComponent{"1", "5"});
        World().Ensure<UnlockPointPlace>(marsh).push_back({{-70, 0, 0}});
        auto& spawners = World().Ensure<SpawnerInfo>(marsh);
        spawners.push_back({"Spawner_Meadow_2", "", {-90, 0, 0}});
        spawners.push_back({"Spawner_Meadow_1", "", {40, 0, 0}});
        spawners.push_back({"Spawner_Mill_Wagon", "", {20, 0, 0}});
        spawners.push_back({"Spawner_Quarry_Stone_1", "3", {-80, 0, 80}}); // in a locked zone
        Get<TownManager>().AddTown("1", true);
        auto& plots = World().Ensure<PlotPlace>(marsh);
        // The plots share one position, so it doesn't matter for the camera which of them a
        // building stands on.
        for (int i = 0; i < 6; ++i) plots.push_back({"1", i, {60, 0, 0}});
    }
    CameraController& Eye() { return *cameras->Get<CameraController>(); }
    float Seen() { return Eye().tutorialCamera->Owner().Position().x; }
    // Sends the link as a signal, so it passes through the same processing as a link followed in
    // the game.
    void Follow(std::string link) { Get<SignalBus>().Fire(DeepLinkSignal{std::move(link)}); }
    bool IsAtHouse() {
        // The cast also gives null when no screen is open, so the answer is then simply no.
        return dynamic_cast<BuildScreenPresenter*>(Get<ScreenManager>().CurrentActiveScreen.Get().get()) != nullptr;
    }
};

TEST_F(WorldLinksTest, TheCameraGoesToEnemiesPlacesAndLamps) {
    const std::pair<const char*, float> places[] = {{"to_slime", 40}, {"to_wagon", 20}, {"to_marsh", -70}};
    for (const auto& [link, place] : places) {
        Follow(link);
        // Waits for two things: the camera reaches the target, then the flight as a whole ends.
        // Without the second wait the next link would interrupt this one.
        EXPECT_TRUE(Comes([&] { return std::abs(Seen() - place) < 0.5f; }, 2)) << link << " " << Seen();
        ASSERT_TRUE(Comes([&] { return !Eye().IsDeepLink; }, 5)) << link;
    }
}

// The tutorial about red areas waits at Spawner_Meadow_1, which isn't always the nearest.
TEST_F(WorldLinksTest, TheFirstPuddlesAreThoseOfTheTutorial) {
    World().ForEach([](Buffer<SpawnerInfo>& spawners) { spawners.push_back({"Spawner_Meadow_3", "", {10, 0, 0}}); });
    // The first round expects the tutorial's spawner at 40 although another one stands at 10. The
    // kill recorded at the end of that round makes the second go to 10.
    for (const float place : {40, 10}) {
        Follow("to_slime");
        EXPECT_TRUE(Comes([&] { return std::abs(Seen() - place) < 0.5f; }, 2)) << place << " " << Seen();
        ASSERT_TRUE(Comes([&] { return !Eye().IsDeepLink; }, 5));
        Get<UserCommonManager>().Data->EnemyNameToKillCount["Slime"] = 1;
    }
}

// The tables and the scenes of other regions say where a target is that isn't in this region, or not available.
TEST_F(WorldLinksTest, TellsWhereElseATargetIs) {
    const auto hasText = [&](std::string_view text) {
        return std::ranges::any_of(canvas->GetAllInChildren<Text>(true), [&](Text* one) { return one->Value == text; });
    };
    // The rows for region 1 have to stay in front. Changing the region destroys the section built
    // by the fixture, and nothing in the loop puts it back.
    const struct {
        const char *Region, *Link, *Toast, *FocusRegion; // no focus: the map of the current region
    } cases[] = {
        {"1", "to_puffer", "Go to Ebbmarsh to follow it", "2"},
        {"1", "to_wagon_pier", "Go to Ebbmarsh to follow it", "2"},
        {"1", "to_quay", "Go to Ebbmarsh to follow it", "2"},
        {"1", "to_deposit", "Look here: The Old Quarry", nullptr},
        {"2", "to_deposit", "Go to Dawnmeadow to follow it", "1"},
        {"2", "to_town_hall", "Go to Little Hearth to follow it", "1"},
    };
    for (const auto& [region, link, toast, focus] : cases) {
        if (Get<UserCommonManager>().CurrentRegionId() != region) { // an empty one
            Get<UserCommonManager>().SetCurrentRegionId(region);
            World().ForEach<With<ZoneBlobComponent>>([&](Entity section) { World().Destroy(section); });
        }
        Follow(link);
        Frames(20);
        EXPECT_TRUE(hasText(toast)) << link;
        const auto screen = Get<ScreenManager>().CurrentActiveScreen.Get();
        // With a focus region the world map must be open and point to it. If a focus is given but
        // that map isn't open, the other branch runs and fails, so a missing screen is noticed as
        // well.
        if (const auto* map = dynamic_cast<WorldMapScreenPresenter*>(screen.get()); focus && map)
            EXPECT_EQ(map->Model->FocusRegionId, focus) << link;
        else
            EXPECT_TRUE(!focus && dynamic_cast<RegionMapScreenPresenter*>(screen.get())) << link;
        Get<ScreenManager>().CloseAllScreen<>();
        // Several rows expect the same toast. Without this pause one left over from the row before
        // could satisfy the check.
        Frames(200);
    }
}

TEST_F(WorldLinksTest, ALinkToNoScreenSaysSo) {
    Log::Capture log;
    // Takes the handler straight from the container by its type, so the link needs no row in the
    // tables.
    for (auto& handle : InjectionUtils::GetCurrentContainer().ResolveAll<IActionHandle>()) {
        if (handle->Type() == "screen") handle->Process(R"({"ScreenName": "MoonPresenter"})").Forget();
    }
    EXPECT_TRUE(log.Contains("A link leads to \"MoonPresenter\""));
}

TEST_F(WorldLinksTest, AnArrowLeadsHimUntilHeIsThere) {
    Follow("to_slime");
    ASSERT_TRUE(Comes([&] { return std::abs(Seen() - 40) < 0.01f; }, 2));
    Frames(2);
    // The viewport runs from 0 to 1, so 0.5 in both directions is the middle of the picture.
    const Vector3 seen = Camera::Main()->WorldToViewport({40, 0, 0});
    EXPECT_NEAR(seen.x, 0.5f, 0.02f);
    EXPECT_NEAR(seen.y, 0.5f, 0.02f) << "it stands in the middle";
    ASSERT_TRUE(Comes([&] { return !Eye().IsDeepLink; }, 5));
    auto marks = [&] { return World().CountOf<With<TrackingIndicatorTargetTag>>(); };
    Frames(60);
    EXPECT_EQ(marks(), 1);
    // Puts the hero two units from the target at 40, which is near enough for the arrow to vanish.
    World().ForEach<With<CharacterTag>>([](LocalTransform& hero) { hero.Position = {38, 0, 0}; });
    Frames(5);
    EXPECT_EQ(marks(), 0);

    // After progress of the task it leads to the next enemies, but not to those around him.
    auto progress = [&] {
        Get<SignalBus>().Fire(NextTargetSignal{});
        return marks();
    };
    // The hero still stands beside the puddles at 40, so no arrow is set.
    EXPECT_EQ(progress(), 0);
    // Turns the spawner at 40 into one of another kind. The puddles at -90 are then the next ones,
    // far enough away for an arrow.
    World().ForEach([](Buffer<SpawnerInfo>& spawners) { spawners[1].SpawnerId = "Spawner_Mill_Wagon"; });
    EXPECT_EQ(progress(), 1);
    Get<WorldMapRuntimeManager>().AddTrackingPoint(World(), {"Lamp_2", {}});
    // Progress may replace the arrow of a link, but not a mark that the player has set himself.
    progress();
    EXPECT_TRUE(Get<WorldMapRuntimeManager>().HasTrackPoint("Lamp_2")) << "chosen by the player";
    Get<WorldMapRuntimeManager>().RemoveTrackingPoint(World());
    // This link has no place in the world, so the progress after it must not bring back the arrow
    // to the puddles of the earlier link.
    Follow("pack"); // opens a screen
    EXPECT_EQ(progress(), 0);
}

TEST_F(WorldLinksTest, AHouseOpensWhenTheCameraIsThere) {
    Follow("to_town_hall");
    Frames(20);
    // The camera is still busy with the first link. When it is replaced, the opening of the house
    // planned for its arrival has to be dropped too, or the screen would appear during or after
    // the second flight.
    Follow("to_slime"); // replaces the first link
    ASSERT_TRUE(Comes([&] { return !Eye().IsDeepLink; }, 6));
    EXPECT_FALSE(IsAtHouse());
    Follow("to_town_hall");
    EXPECT_TRUE(Comes([&] { return IsAtHouse(); }, 3));
    Get<ScreenManager>().CloseAllScreen<>();
}

} // namespace Game
