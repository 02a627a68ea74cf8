// Building slots, and entering and leaving the town.
#include "Game/Play/Town/Components.h"

#include "Engine/Base/Clock.h"
#include "Engine/Physics/Physics.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Testing.h"
#include "Foundation/EntityCore/ViewAssets.h"
#include "Foundation/REDIzar/VisualEffectSystems/Bodies.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Play/Main/MainScreen.h"
#include "Game/Rules/Services/RewardVfxCollectServices.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/Settings/SettingPopup.h"
#include "Game/Rules/TownModel/Signals.h"
#include "Game/Rules/TownModel/TownManager.h"
#include "Game/Rules/TownModel/WorkerManager.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/GameMode/Components.h"
#include "Game/World/InteractivePoint/InteractiveButton.h"
#include "Game/World/View/CameraController.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

// These tests change a town through TownManager and read from the entity world what a player would
// see. AddPlot creates the entity of a building slot, and HouseOn and SignOver follow its links to
// a second entity whose path names the view. A new plot needs some frames before it has those
// links, while starting or finishing a building shows without waiting for one. Other tests cover
// signs that depend on the camera, the workers' toast, flying rewards, damaged saves and the
// hero's visits to the town.
struct TownPlacesTest : WorldsTest {
    // The index ties the plot to the slot that TownManager keeps in town "1" under the same
    // number. The entity starts without a house or a sign, so run Frames before asking for either.
    Entity AddPlot(int index) {
        return World().Create(BuildingSlotComponent{"plot", "1", index}, LocalTransform{}, WorldTransform{});
    }
    // Takes two steps: VisualComponent holds another entity, and that one carries the name of the
    // view. The plot must have its VisualComponent by then.
    Name HouseOn(Entity plot) {
        return World().Get<AddressablePathComponent>(World().Get<VisualComponent>(plot).Value).Value;
    }
    Name SignOver(Entity plot) {
        return World().Get<AddressablePathComponent>(World().Get<InteractiveComponent>(plot).Value).Value;
    }
    // Looks through the whole world and not just at what plots link to, so a view that was
    // replaced but left behind is counted too. Each comparison adds 0 or 1.
    int CountOf(Name view) {
        int count = 0;
        World().ForEach([&](const AddressablePathComponent& path) { count += path.Value == view; });
        return count;
    }
};

} // namespace

// Follows one slot from empty ground to level 2. The house changes when a level is finished, the
// sign as soon as work starts.
TEST_F(TownPlacesTest, APlotShowsWhatBecomesOfIt) {
    auto& towns = Get<TownManager>();
    // Slot 0 can be built on, slot 5 cannot yet: it gets the foundation but no
    // InteractiveComponent, so SignOver must not be used on it.
    const Entity plot = AddPlot(0), free = AddPlot(5);
    Frames(2);
    EXPECT_EQ(HouseOn(plot), "SlotFoundation");
    EXPECT_EQ(SignOver(plot), "BuildInteractiveButton");
    EXPECT_EQ(HouseOn(free), "SlotFoundation");
    EXPECT_FALSE(World().Has<InteractiveComponent>(free)) << "nothing asks to be built there";

    // Result takes the outcome of the asynchronous start here, so the checks below see the slot
    // already under construction.
    towns.StartBuildBuilding("1", 0, "Town_Center", 1, true, true).Result();
    EXPECT_EQ(HouseOn(plot), "SlotFoundation");
    EXPECT_EQ(SignOver(plot), "InBuildInteractiveButton");

    towns.FinishBuildBuilding("1", 0);
    // During the work on level 2 the plot keeps the house of level 1. The new house comes with
    // FinishBuildBuilding.
    towns.StartBuildBuilding("1", 0, "Town_Center", 2, true, true).Result();
    EXPECT_EQ(HouseOn(plot), "Building_house_Town_Center_1");
    towns.FinishBuildBuilding("1", 0);
    EXPECT_EQ(HouseOn(plot), "Building_house_Town_Center_2");
    EXPECT_EQ(SignOver(plot), "BuildingInteract_Center");
    // Two levels were finished, and each could have brought a sign. A count of one shows that none
    // was left behind.
    EXPECT_EQ(CountOf("BuildingInteract_Center"), 1);

    Frames(90);
    EXPECT_EQ(CountOf("Building_Done"), 0); // the effect is over
}

// The building time runs out before the plot exists, so the plot's first frames have to complete
// the work.
TEST_F(TownPlacesTest, WhatEndedWhileNobodyPlayedIsFinishedOnce) {
    auto& towns = Get<TownManager>();
    towns.AddTown("1", false);
    towns.StartBuildBuilding("1", 0, "Town_Center", 1, true, true).Result();
    // One tick before now is enough for the work to count as over.
    towns.GetBuildingSlotFromTown("1", 0)->buildFinishTime = Clock::UtcNow().Ticks - 1;
    const Entity plot = AddPlot(0);
    // Three frames would give a repeated finish the chance to show itself, in the worker count
    // checked below.
    Frames(3);
    EXPECT_EQ(HouseOn(plot), "Building_house_Town_Center_1");
    EXPECT_EQ(Get<WorkerManager>().GetMaxWorkerCount(ResourceBuildingType::Mining), 1);
}

// Signs that stayed behind the camera once took all touches.
TEST_F(SeenWorldsTest, TheOverviewsSignsGoWithIt) {
    auto& towns = Get<TownManager>();
    towns.AddTown("1", false);
    // Starts a building of level 1 in the given slot and adds its plot. The work stays unfinished
    // unless the caller ends it, as happens for slot 0 but not for slot 1.
    const auto build = [&](int index, const char* house) {
        towns.StartBuildBuilding("1", index, house, 1, true, true).Result();
        return World().Create(BuildingSlotComponent{"plot", "1", index}, LocalTransform{}, WorldTransform{});
    };
    const Entity house = build(0, "Town_Center");
    towns.FinishBuildBuilding("1", 0);
    const Entity underway = build(1, "Mining_Building");
    // A sign counts as shown when its entity has a view link, the link holds a button and that
    // button is switched on. A missing link or view gives false instead of a crash.
    const auto isShown = [&](Entity plot) {
        const auto* sign = World().Find<ViewLink<InteractiveButton>>(World().Get<InteractiveComponent>(plot).Value);
        return sign && sign->Value && sign->Value->button->Owner().IsSetActive();
    };
    Frames(10);
    auto& mode = cameras->Get<CameraController>()->CurrentMode;
    // Copied before the mode is changed, because mode refers to the live value and could not tell
    // later what it was.
    const CameraMode usual = mode.Get();
    // In the usual mode the finished house hides its sign, while the building under way keeps its
    // own. The free camera brings the first one back.
    EXPECT_FALSE(isShown(house));
    EXPECT_TRUE(isShown(underway));
    mode = CameraMode::Free;
    Frames(2);
    EXPECT_TRUE(isShown(house));
    mode = usual;
    Frames(2);
    EXPECT_FALSE(isShown(house));
    EXPECT_TRUE(isShown(underway)) << "shows the time that is left";
}

// Toasts overlap: only the last worker's could be read. After a night's work it came over the loading screen.
TEST_F(SeenWorldsTest, AllWorkersReportInOneToastWhenThePlayerIsBack) {
    auto& screens = Get<ScreenManager>();
    AddHero();
    auto& signals = Get<SignalBus>();
    // Builds one entry of what workers made. Their costs are written directly into the signals
    // below.
    const auto output = [](const char* id, int amount) {
        PayoutRecord payout;
        payout.PayoutAssetId = id;
        payout.AssetType = PaymentTypes::Currency;
        payout.PayoutAmount = amount;
        return payout;
    };
    // The first list is what was used up, the second what was made. Two signals are fired before a
    // screen is open, so both have to wait and be merged.
    signals.Fire(WorkersPaidSignal{{{"gold", 60, PaymentTypes::Currency}}, {output("stone", 120)}});
    signals.Fire(WorkersPaidSignal{{{"stone", 100, PaymentTypes::Currency}}, {output("iron_ore", 25)}});
    const auto isTold = [] { return Engine::Testing::FindShown("TextOnlyToastView/text") != nullptr; };
    EXPECT_FALSE(Comes(isTold, 2)) << "the game still loads";
    screens.OpenScreen<MainScreenPresenter>().Forget();
    // Opening runs on its own after Forget, so the test waits for an active screen before it puts
    // a popup on top.
    ASSERT_TRUE(Comes([&] { return screens.CurrentActiveScreen.Get() != nullptr; }, 1));
    screens.OpenScreen<SettingPopupPresenter>().Forget();
    EXPECT_FALSE(Comes(isTold, 3)) << "a popup covers the screen";
    screens.CloseCurrentScreen().Forget();
    EXPECT_TRUE(Comes(isTold, 3));
    // Stone is made by one worker and used by the other: 120 - 100 leaves 20. Iron ore has no cost
    // and gold no income, so they are told as 25 and 60.
    EXPECT_EQ(Engine::Testing::TextOf("TextOnlyToastView/text"),
              "Your workers brought 20 Stone, 25 Iron Ore and used up 60 Gold");
    screens.CloseAllScreen<>();
}

// Compares two places on the screen: the centre of a sign that stands in the world and the coin
// that starts its flight on the screen's canvas.
TEST_F(SeenWorldsTest, WhatABuildingsSignGivesFliesFromThere) {
    Frames(10);
    Object& sign = Object::Create("sign");
    sign.Add<Canvas>().Mode = ECanvasMode::World;
    // The point is given relative to the camera and lies off its axis, so a coin that started at
    // the centre of the screen would fail the test.
    sign.SetPosition(Camera::Main()->Owner().WorldMatrix().Point({1, 0, 10}));
    const Vector2 seen = sign.Require<RectTransform>().ScreenRect().Center();
    auto& flights = Get<RewardVfxCollectServices>();
    Object& counter = Object::Create("gold", canvas.Get());
    counter.Add<RectTransform>();
    const Subscription target =
        flights.RegisterAssetFlyingTarget(PaymentTypes::Currency, "gold", counter.Add<ButtonAnimation>());
    // No frame runs between this call and the measurement, so the coin is still where its flight
    // begins.
    flights.PlayRewardAnimation({std::make_shared<Asset>("gold", 1, PaymentTypes::Currency)}, sign).Forget();
    // The coin was added last and is therefore the last child. Anything added to the canvas after
    // it would be measured instead.
    const Vector2 coin = canvas->Children().back()->Require<RectTransform>().ScreenRect().Center();
    EXPECT_NEAR(coin.x, seen.x, 2);
    EXPECT_NEAR(coin.y, seen.y, 2);
    sign.DestroyNow();
}

TEST_F(TownPlacesTest, ADamagedSaveShowsTheNearestLevel) {
    auto& towns = Get<TownManager>();
    towns.AddTown("1", false);
    // Levels 0 and -7 are too low and show the foundation, 99 falls to level 3, and all three keep
    // the sign of the Town Center. The misspelt Town_Centre counts as no building, so the plot
    // offers to build.
    const struct {
        BuildingInfo Saved;
        const char *House, *Sign;
    } cases[] = {
        {{"Town_Center", 0}, "SlotFoundation", "BuildingInteract_Center"},
        {{"Town_Center", -7}, "SlotFoundation", "BuildingInteract_Center"},
        {{"Town_Center", 99}, "Building_house_Town_Center_3", "BuildingInteract_Center"},
        {{"Town_Centre", 1}, "SlotFoundation", "BuildInteractiveButton"},
    };
    // The counter picks a fresh slot for each case, so no plot is left over from the case before.
    // It goes up when the plot is added, after the slot was fetched with the same number.
    for (int i = 0; const auto& one : cases) {
        BuildingSlot& slot = *towns.GetBuildingSlotFromTown("1", i);
        // Written straight into the slot, past the checks of starting and finishing, as a loaded
        // save would be. It must happen before the plot is created.
        slot.SlotState = SlotState::Built;
        slot.BuildingInfo = one.Saved;
        const Entity plot = AddPlot(i++);
        Frames(2);
        EXPECT_EQ(HouseOn(plot), one.House) << one.Saved.Level;
        EXPECT_EQ(SignOver(plot), one.Sign) << one.Saved.Level;
    }
}

// The hero's tag follows his position at once, but the signal of his arrival waits for
// SwitchModeAwaitTime. Whoever leaves earlier has not arrived.
TEST_F(TownPlacesTest, OnlyWhoStaysHasComeHome) {
    const float wait = Get<const MiscParam>().SwitchModeAwaitTime;
    int entered = 0, left = 0;
    // One signal serves both directions, and IsEnter decides which counter goes up.
    const Subscription news = Get<SignalBus>().Subscribe<EnterTownSignal>(
        [&](const EnterTownSignal& town) { ++(town.IsEnter ? entered : left); });
    const Entity hero = AddHero({40, 0, 0});
    // The sphere has a radius of 11 around the origin, so the hero is outside at 40 and inside at
    // 0. It raises trigger events for the Player layer.
    const Entity town =
        World().Create(TownComponent{"1", 1, {}}, LocalTransform{}, WorldTransform{},
                       PhysicsCollider::Sphere({}, 11).With(CollisionResponse::RaiseTriggerEvents, PhysicLayerMask::POI,
                                                            PhysicLayerMask::Player),
                       Buffer<StatefulTriggerEvent>());
    World().AddSwitched(town, OnStatefulTriggerTag{}, false);
    // Sets the place without walking there. The three frames let the trigger and the town react.
    auto go = [&](Vector3 place) {
        World().Edit<LocalTransform>(hero).Position = place;
        Frames(3);
    };

    Log::Capture log; // toasts are logged without a screen
    go({});
    EXPECT_TRUE(World().IsOn<PlayerInTownTag>(hero));
    go({40, 0, 0});
    EXPECT_FALSE(World().IsOn<PlayerInTownTag>(hero));
    // The wait is turned into frames at 60 a second, with 10 more as a margin. A wait of 2 would
    // give 130 frames.
    Frames(static_cast<int>(wait * 60) + 10);
    // The short visit ended before the wait was over, so no arrival is told, though the departure
    // is.
    EXPECT_EQ(entered, 0);
    EXPECT_EQ(left, 1);

    go({});
    Frames(static_cast<int>(wait * 60) + 10);
    EXPECT_EQ(entered, 1);

    // A game mode that begins in town ends the hero's visit, because he needs his weapons.
    GameModeManager::CurrentGameMode = EGameMode::Tower;
    Frames(3);
    EXPECT_FALSE(World().IsOn<PlayerInTownTag>(hero)) << "requested";
    // The requested mode and the running one are kept in different places, and either must keep
    // the hero out of the town's state.
    World().EditSingle<GameModeStateData>().Current = EGameMode::Tower;
    Frames(3);
    EXPECT_FALSE(World().IsOn<PlayerInTownTag>(hero)) << "running";
    // The mode is set on the class and not on this test's world, so it would stay Tower for
    // whatever runs next.
    GameModeManager::CurrentGameMode = EGameMode::Normal;
}

} // namespace Game
