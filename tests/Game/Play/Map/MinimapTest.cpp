// Off-screen indicator of the tracked point: one at a time, hidden while the point is visible.

#include "Game/Play/Map/Minimap.h"

#include "Engine/Render/VirtualCamera.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/WorldMap/WorldMap.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

struct MinimapTest : SeenWorldsTest {
    MinimapTest() {
        // The test places the camera by hand, so the brain must not drive it meanwhile.
        cameras->Get<CameraBrain>()->SetEnabled(false);
        cameras->SetPosition({0, 20, 0});
        cameras->SetRotation(Quaternion::Euler({90, 0, 0}));
        hero = AddHero();
        map = Object::Create("minimap", canvas);
        // The object stays inactive until its size and the boss sprite are set, so the handler
        // wakes up with both in place.
        map->SetActive(false);
        map->Require<RectTransform>().Pin({0.5f, 0.5f}, {}, {1000, 1000});
        map->Add<MinimapHandler>().boss = "skull";
        map->SetActive(true);
    }
    void Follow(const std::string& id, Vector3 place) {
        Get<WorldMapRuntimeManager>().AddTrackingPoint(World(), {id, place, "Boss"});
        Frames(2);
    }
    std::vector<IndicatorHandler*> Marks() { return map->GetAllInChildren<IndicatorHandler>(true); }

    Entity hero;
    Ref<Object> map;
};

} // namespace

TEST_F(MinimapTest, LeadsToTheNewestPointUntilHeIsThere) {
    Follow("oak", {0, 0, 300});
    Follow("king", {300, 0, 0});
    // Two points were added, yet one mark is expected: the newer point takes the place of the
    // older one.
    ASSERT_EQ(Marks().size(), 1u);
    IndicatorHandler& mark = *Marks()[0];
    EXPECT_EQ(mark.icon->Sprite, "skull");
    EXPECT_TRUE(mark.Owner().IsActive());
    // The map is 1000 wide and centred, so its right edge is at 500 and the mark stops 50 short of
    // it. "king" lies along x and "oak" along z, so a large x also proves which point is followed.
    EXPECT_NEAR(mark.Owner().Get<RectTransform>()->AnchoredPosition.x, 450, 1);
    EXPECT_NEAR(mark.arrow->AnchoredPosition.x, 25, 0.1f);

    // The camera moves and the hero stays: seeing the point hides the mark but must not end the
    // tracking.
    cameras->SetPosition({300, 20, 0});
    Frames(2);
    EXPECT_FALSE(mark.Owner().IsActive()) << "he sees it";

    World().Edit<LocalTransform>(hero).Position = {300, 0, 0};
    Frames(5);
    EXPECT_TRUE(Marks().empty());
    EXPECT_FALSE(Get<WorldMapRuntimeManager>().HasTrackPoint("king"));
}

} // namespace Game
