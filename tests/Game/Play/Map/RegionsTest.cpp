// Streaming of zones and regions, teleporting between regions, and the region gate.

#include "Engine/Data/JsonObjects.h"
#include "Engine/Navigation/NavMesh.h"
#include "Engine/Render/Dim.h"
#include "Engine/Render/LandPlan.h"
#include "Engine/Render/VirtualCamera.h"
#include "Engine/Scene/EntityScene.h"
#include "Engine/Scene/SceneManager.h"
#include "Engine/Services/Reports.h"
#include "Engine/UI/Testing.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/REDIzar/EntityGeneratorSystems/Spawning.h"
#include "Game/Play/Map/RegionGate.h"
#include "Game/Play/Map/RegionMapScreen.h"
#include "Game/Play/Map/WorldMapScreen.h"
#include "Game/Play/Map/ZoneLocks.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/WorldStart.h"
#include "Game/World/WorldMap/Components.h"
#include "Kit/DataManager/HandleLocalDataServices.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

struct RegionsTest : SeenWorldsTest {
    RegionsTest() { hero = AddHero(); }
    void Load() {
        LoadRegion(World(), SceneId::Of("Region1Holder"));
        Frames(5);
    }
    // Moves the hero and puts the camera 20 above him, looking straight down. It runs no frames,
    // so the caller has to do that before anything can react.
    void GoTo(Vector3 place) {
        World().Edit<LocalTransform>(hero).Position = place;
        cameras->SetPosition(place + Vector3{0, 20, 0});
        cameras->SetRotation(Quaternion::Euler({90, 0, 0}));
    }
    // Each id is followed by a space, so a check for "1 " at the start can't be met by a zone such
    // as "10".
    std::string Zones() { // loaded ones
        std::string zones;
        World().ForEach<With<SectionLoaded>>(
            [&](const ZoneBlobComponent& zone) { zones += zone.ZoneId.ToString() + " "; });
        return zones;
    }
    // Counts section entities whether or not they are loaded, disabled ones included. A region
    // that was loaded twice or not fully removed shows up as a different number.
    size_t Parts() {
        size_t count = 0;
        World().ForEach<IncludeDisabled>([&](const SceneSection&) { ++count; });
        return count;
    }

    Entity hero;
};

} // namespace

// The state at home is noted first and compared at the end. Equal zone lists show that nothing is
// missing or doubled, and equal section counts show that no spare sections were left behind.
TEST_F(RegionsTest, AZoneIsThereOnceHoweverFastOneTurnsBack) {
    Load();
    GoTo({0, 0, 0});
    Frames(10);
    const std::string home = Zones();
    const size_t parts = Parts();
    EXPECT_TRUE(home.starts_with("1 ")) << home;
    for (int i = 0; i < 6; ++i) {
        GoTo(i % 2 ? Vector3{0, 0, 0} : Vector3{0, 0, 240});
        // The pauses are 1, 2, 3, 1, 2 and 3 frames, so the hero turns back at different stages of
        // loading and unloading.
        Frames(1 + i % 3);
    }
    GoTo({0, 0, 240});
    Frames(10);
    EXPECT_FALSE(Zones().starts_with("1 ")) << Zones();
    GoTo({0, 0, 0});
    Frames(10);
    EXPECT_EQ(Zones(), home);
    EXPECT_EQ(Parts(), parts);
}

// The lamp in town is on the map from the beginning.
TEST_F(RegionsTest, OnlyDiscoveredLampsAreAnnounced) {
    Load();
    for (auto [place, isNew] : {std::pair(Vector3{1, 0, 2}, false), {{1, 0, 32}, true}}) {
        GoTo(place);
        Frames(20);
        // isNew is compared as a number: false asks for no toast and true for exactly one.
        EXPECT_EQ(Scene::FindComponents<TextOnlyToastView>().size(), isNew) << place.z;
    }
}

// Borders limit random destinations of abilities: in each region, and in each room of the dungeons.
TEST_F(RegionsTest, EveryRegionAndRoomHasABorder) {
    LoadRegion(World(), SceneId::Of("Region1Holder"));
    LoadRegion(World(), SceneId::Of("Region2Holder"));
    const Entity dungeon = LoadRegion(World(), SceneId::Of("DungeonHolder"));
    const Buffer<SectionElement> rooms = World().Get<SectionElement>(dungeon);
    // Element 0 is skipped, as the rooms start at index 1. Their sections have to be requested by
    // hand because no hero walks through the dungeon here.
    for (size_t i = 1; i < rooms.size(); ++i) World().Add(Entity(rooms[i].Section), RequestSection{});
    Frames(5);
    // One border for each of the two regions and one for each room: with 4 elements in the buffer
    // that makes at least 2 + 3 = 5.
    EXPECT_GE(World().CountOf<With<WorldBorderComponent>>(), 2 + rooms.size() - 1);
}

// Region 3 has no scene; the hero must still be able to return to region 1.
TEST_F(RegionsTest, ARegionThatIsMissingKeepsNobodyFromComingBack) {
    Load();
    auto fogs = [] { return Scene::FindComponents<Dim>(true).size(); };
    const size_t dark = fogs();
    EXPECT_EQ(dark, 8u);
    Log::Capture log;
    // Changing the current region id is enough to start the switch; the test doesn't call
    // LoadRegion for it.
    Get<UserCommonManager>().SetCurrentRegionId("3");
    Frames(3);
    EXPECT_TRUE(log.Contains("There is no scene"));
    // The old region must be gone completely even though nothing could take its place, or its
    // sections and fogs would mix with the next region.
    EXPECT_EQ(Parts(), 0u);
    EXPECT_EQ(fogs(), 0u);
    Get<UserCommonManager>().SetCurrentRegionId("1");
    Frames(40); // it is read in parts
    EXPECT_TRUE(Zones().starts_with("1 ")) << Zones();
    // The same number as at the start: the fogs are neither lost nor created a second time on the
    // way back.
    EXPECT_EQ(fogs(), dark);
}

// The program may crash before the next regular save.
TEST_F(RegionsTest, ALampIsPaidAndOnTheMapInTheSameSave) {
    Load();
    Get<WalletManager>().Add("gold", 1000);
    GoTo({-46, 0, 77.4f});
    InteractiveButton* sign = nullptr;
    // The lamp and its view appear only after streaming, so the search is repeated until the
    // button is linked and active. The assertion also guards the use of sign below, which is null
    // until then.
    ASSERT_TRUE(Comes([&] {
        World().ForEach([&](const UnlockZonePointComponent& lamp, const ViewLink<InteractiveButton>& view) {
            if (lamp.ZoneId == Name("3")) sign = view.Value;
        });
        return sign && sign->button->Owner().IsActive();
    }));
    sign->button->Press();
    // No frame runs between the press and this backup. Payment and unlocked point must therefore
    // both be in the data at once; if one came a frame later, a crash could keep the payment and
    // lose the lamp, or the reverse.
    const BackupData saved = Get<IHandleLocalDataServices>().GetProfileDataForBackupAsync().Result();
    EXPECT_LT(ReadJson<WalletData>(saved.at("LD-WalletData")).Balances.at("gold")->Get(), 1000);
    EXPECT_TRUE(ReadJson<UserCommonData>(saved.at("LD-UserCommonData")).UnlockPoint.contains("Lamp_3"));
    Frames(20);
    EXPECT_EQ(Scene::FindComponents<TextOnlyToastView>().size(), 1u) << "and it is announced";
}

// Both regions use the coordinates around 0,0: after a teleport nothing of the old one may be left.
TEST_F(RegionsTest, LampsCarryHimOverAndBack) {
    Load();
    auto& common = Get<UserCommonManager>();
    common.UnlockZone("1", "2");
    // Both teleport points are unlocked beforehand, because the test travels through them in both
    // directions.
    common.UnlockPoint("Lamp_2_1");
    common.UnlockPoint("[Region1] teleport_town_region_1");
    // Makes one complete trip: opens the map of the target region, picks its teleport point,
    // confirms, and waits for the arrival. Then it checks that the zones and the report belong to
    // the new region.
    auto cross = [&](const std::string& region) {
        Get<ScreenManager>().OpenScreen<RegionMapScreenPresenter>(RegionMapScreenModel{region}).Forget();
        Frames(30);
        Testing::Press("TeleportPoint/btnPoint");
        Frames(60);
        Testing::Press("TeleportPoint/btnInteract");
        ASSERT_TRUE(Comes([&] { return common.CurrentRegionId() == region; }));
        // The region id changes before the journey is over. The position is read only after this
        // tag is off, otherwise it could still be the old one.
        ASSERT_TRUE(Comes([&] { return !World().IsOn<InitInteractingTag>(hero); }));
        const Vector3 place = World().Get<LocalTransform>(hero).Position;
        // The camera is put over the hero by hand, as in GoTo, before the zones get 60 frames to
        // stream.
        cameras->SetPosition(place + Vector3{0, 20, 0});
        Frames(60);
        // Zones of both regions overlap in space, so a leftover can't be told by its position. The
        // region id on each remaining zone gives it away.
        World().ForEach([&](const ZoneBlobComponent& zone) { EXPECT_EQ(zone.RegionId.ToString(), region); });
        const Report* report = Get<LocalAnalytics>().Find("campaign_area_enter");
        ASSERT_TRUE(report);
        EXPECT_EQ(report->Parameters["area_id"].AsInt(), region == "1" ? 1001 : 2001) << "zone 1 of its region";
        EXPECT_EQ(report->Parameters["entry_method"].AsText(), "teleport");
    };
    cross("2");
    EXPECT_NEAR(World().Get<LocalTransform>(hero).Position.x, -28.8f, 1);
    EXPECT_NEAR(common.GetLastTeleportPosition().x, -28.8f, 1) << "he wakes up by the lamp";
    // Counted after the first arrival in region 2. Each round below ends in region 2 as well, so
    // the same region is compared with itself after ten more trips.
    const size_t parts = Parts(), all = World().Count();
    for (int i = 0; i < 5; ++i) {
        cross("1");
        cross("2");
    }
    EXPECT_EQ(Parts(), parts);
    // The section count has to match exactly, but the entity count may differ by up to 40, since
    // it includes enemies. A leak that grows with every trip would exceed this.
    EXPECT_NEAR(static_cast<double>(World().Count()), static_cast<double>(all), 40) << "enemies come and go";
}

TEST_F(RegionsTest, EachPinHasItsOwnName) {
    Load();
    auto& common = Get<UserCommonManager>();
    for (const char* point : {"[Region1] teleport_town_region_1", "Lamp_1", "Lamp_2"}) common.UnlockPoint(point);
    Get<UserDataManager>().AddCharacter("Luna");
    Get<UserDataManager>().SelectCharacter("Luna");
    Get<ScreenManager>().OpenScreen<RegionMapScreenPresenter>(RegionMapScreenModel{}).Forget();
    Frames(30);
    std::set<std::string> names;
    // The names go into a set and the whole set is compared, so two pins sharing a name would
    // leave it one short, and an extra or unnamed pin would add an entry.
    for (auto* pin : canvas->GetAllInChildren<WorldMapInteractivePoint>(true)) names.insert(pin->txtZoneName->Value);
    EXPECT_EQ(names, (std::set<std::string>{"Buttercup Fields", "Grumble Wood", "Little Hearth"}));
    EXPECT_EQ(Testing::FindControl("PlayerPoint/pin/face").Require<Image>().Sprite, "Avatar/Luna|round");
    Get<ScreenManager>().OpenScreen<WorldMapScreenPresenter>(WorldMapScreenModel{}).Forget();
    Frames(30);
    // The hero's face is checked on both maps, as each shows it in a control of its own.
    EXPECT_EQ(Testing::FindControl("markCurrent_1/face_1").Require<Image>().Sprite, "Avatar/Luna|round");
}

TEST_F(RegionsTest, TheBridgeOpensWhenItIsEarned) {
    // The gate is created directly, without loading a region, so nothing but this entity and the
    // unlocked points decides what the sign does.
    const Entity gate = World().Create(LocalTransform{{2, 0, 0}}, WorldTransform{}, RegionTransitGateTag{1},
                                       AddressablePathComponent{"Region_Bridge"});
    ASSERT_TRUE(Comes([&] { return World().Has<ViewLink<InteractiveButton>>(gate); }));
    InteractiveButton& sign = *World().Get<ViewLink<InteractiveButton>>(gate).Value;
    ASSERT_TRUE(Comes([&] { return sign.button->Owner().IsActive(); }));
    // Returns null when the screen in front is not the world map, which is how a refused press is
    // recognised.
    auto openMap = [&] {
        Frames(2);
        sign.button->Press();
        Frames(30);
        return std::dynamic_pointer_cast<WorldMapScreenPresenter>(Get<ScreenManager>().CurrentActiveScreen.Get());
    };
    EXPECT_FALSE(openMap());
    // Unlocking the point is the only change between the two presses, so it alone must make the
    // difference.
    Get<UserCommonManager>().UnlockPoint("[Region1] TransitGate");
    auto map = openMap();
    ASSERT_TRUE(map);
    // The gate carries region 1, and the map has to open at the region on the other side.
    EXPECT_EQ(map->Model->FocusRegionId, "2");

    // From far away the sign can still be tapped.
    const Object& board = *sign.button->Owner().Parent();
    const float before = board.LocalScale().x;
    // Twice the orthographic size shows twice as much of the world, which would halve the sign on
    // screen. Its scale has to double to make up for that.
    VirtualCamera::Highest()->Lens.OrthographicSize *= 2;
    Frames(3);
    EXPECT_NEAR(board.LocalScale().x, before * 2, 1e-4f);
}

// The unfinished bridge to region 3 has its deck from x 30.7 to 38. The walkable area must not go on over the water.
TEST(RegionGate, WalkableAreaEndsWithTheDeck) {
    Floor floor;
    const LandPlan plan = LandPlan::Read("Light");
    // The plan is two-dimensional: its y becomes z, and the floor lies at height 0.
    for (Vector2 corner : plan.Floor()) floor.Outline.push_back({corner.x, 0, corner.y});
    const NavMesh mesh({&floor, 1});
    // The walk starts on the deck at x 33 and aims at 40, past its end. It must get beyond 36.5,
    // so the deck is really walkable, and stop before 38.
    const Vector3 end = mesh.Slide(mesh.Locate({33, 0, 4}, {1, 1, 1}), {40, 0, 4}).Position;
    EXPECT_GT(end.x, 36.5f);
    EXPECT_LT(end.x, 38);
}

} // namespace Game
