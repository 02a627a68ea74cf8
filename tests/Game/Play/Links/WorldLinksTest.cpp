// Deep links into the open world: enemies, POIs, lamps and buildings.

#include "Engine/Scene/Camera.h"
#include "Game/Play/Map/Components.h"
#include "Game/Play/Town/Components.h"
#include "Game/Rules/Services/DeepLinks.h"
#include "Game/Rules/TownModel/TownManager.h"
#include "Game/Screens/TownScreens/BuildPopups.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/POIModule/Components.h"
#include "Game/World/POISpawnerSystem/Components.h"
#include "Game/World/View/CameraController.h"
#include "Game/World/WorldMap/Components.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Support/Worlds.h"

namespace Game {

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
        Get<TownManager>().AddTown("1", true);
        auto& plots = World().Ensure<PlotPlace>(marsh);
        for (int i = 0; i < 6; ++i) plots.push_back({"1", i, {60, 0, 0}});
    }
    CameraController& Eye() { return *cameras->Get<CameraController>(); }
    float Seen() { return Eye().tutorialCamera->Owner().Position().x; }
    void Follow(std::string link) { Get<SignalBus>().Fire(DeepLinkSignal{std::move(link)}); }
    bool IsAtHouse() {
        return dynamic_cast<BuildScreenPresenter*>(Get<ScreenManager>().CurrentActiveScreen.Get().get()) != nullptr;
    }
};

TEST_F(WorldLinksTest, TheCameraGoesToEnemiesPlacesAndLamps) {
    const std::pair<const char*, float> places[] = {{"to_slime", 40}, {"to_wagon", 20}, {"to_marsh", -70}};
    for (const auto& [link, place] : places) {
        Follow(link);
        EXPECT_TRUE(Comes([&] { return std::abs(Seen() - place) < 0.5f; }, 2)) << link << " " << Seen();
        ASSERT_TRUE(Comes([&] { return !Eye().IsDeepLink; }, 5)) << link;
    }
}

TEST_F(WorldLinksTest, ALinkToNoScreenSaysSo) {
    Log::Capture log;
    for (auto& handle : InjectionUtils::GetCurrentContainer().ResolveAll<IActionHandle>()) {
        if (handle->Type() == "screen") handle->Process(R"({"ScreenName": "MoonPresenter"})").Forget();
    }
    EXPECT_TRUE(log.Contains("A link leads to \"MoonPresenter\""));
}

TEST_F(WorldLinksTest, AnArrowLeadsHimUntilHeIsThere) {
    Follow("to_slime");
    ASSERT_TRUE(Comes([&] { return std::abs(Seen() - 40) < 0.01f; }, 2));
    Frames(2);
    const Vector3 seen = Camera::Main()->WorldToViewport({40, 0, 0});
    EXPECT_NEAR(seen.x, 0.5f, 0.02f);
    EXPECT_NEAR(seen.y, 0.5f, 0.02f) << "it stands in the middle";
    ASSERT_TRUE(Comes([&] { return !Eye().IsDeepLink; }, 5));
    auto marks = [&] { return World().CountOf<With<TrackingIndicatorTargetTag>>(); };
    Frames(60);
    EXPECT_EQ(marks(), 1);
    World().ForEach<With<CharacterTag>>([](LocalTransform& hero) { hero.Position = {38, 0, 0}; });
    Frames(5);
    EXPECT_EQ(marks(), 0);
}

TEST_F(WorldLinksTest, AHouseOpensWhenTheCameraIsThere) {
    Follow("to_town_hall");
    Frames(20);
    Follow("to_slime"); // replaces the first link
    ASSERT_TRUE(Comes([&] { return !Eye().IsDeepLink; }, 6));
    EXPECT_FALSE(IsAtHouse());
    Follow("to_town_hall");
    EXPECT_TRUE(Comes([&] { return IsAtHouse(); }, 3));
    Get<ScreenManager>().CloseAllScreen<>();
}

} // namespace Game
