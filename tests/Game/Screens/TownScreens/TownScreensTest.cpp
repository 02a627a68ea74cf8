/*
 * Drives the popups of the town's buildings through a running game, from construction and
 * production to workers, salvage, funds and collections. The fixture installs the modules, starts
 * the game and adds town "1", on whose plots the tests put buildings, either directly through the
 * managers or by pressing buttons. A test then opens a popup, presses controls by name and
 * compares what the screen shows with the wallet and the managers behind it. Game time jumps with
 * the clock while the interface catches up in frames, so a test often needs both before it looks
 * at the result.
 */
#include "Game/Screens/TownScreens/TownScreens.h"

#include "Engine/Base/Clock.h"
#include "Engine/UI/EventSystem.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/Services/DeepLinks.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/Shop/ShopManager.h"
#include "Game/Rules/TownModel/ResourceGeneratorManager.h"
#include "Game/Rules/TownModel/TownModel.h"
#include "Game/Screens/ClaimReward/RewardService.h"
#include "Game/Screens/HeroScreens/HeroPanel.h"
#include "Game/Screens/InventoryModule/InventoryModule.h"
#include "Game/Screens/InventoryScreens/InventoryScreen.h"
#include "Game/Screens/ItemUpgrades/ItemUpgrades.h"
#include "Game/Screens/TownScreens/BookPopups.h"
#include "Game/Screens/TownScreens/BuildPopups.h"
#include "Game/Screens/TownScreens/GeneratorPopup.h"
#include "Game/Screens/TownScreens/HallPopups.h"
#include "Game/Screens/TownScreens/SalvagePopups.h"
#include "Support/GameScreens.h"

using namespace Game;

struct TownScreensTest : GameScreensTest {
    TownScreensTest() {
        InstallInventoryModuleScene(project);
        InstallInventoryScreens(project);
        InstallItemUpgrades(project);
        InstallClaimReward(project);
        InstallShop(project);
        InstallTownModel(project);
        InstallTownScreens(project);
        project.DeclareSignal<DeepLinkSignal>();
        Start();
        Towns().AddTown("1", true);
    }
    TownManager& Towns() { return project.Resolve<TownManager>(); }
    WorkerManager& Workers() { return project.Resolve<WorkerManager>(); }
    ResourceGeneratorManager& Production() { return project.Resolve<ResourceGeneratorManager>(); }
    const BuildingSlot& Plot(int index) { return *Towns().GetBuildingSlotFromTown("1", index); }
    // Puts up a finished building without any popup. The result of the start is taken before the
    // finish is called, and no construction time has to pass in between.
    void Raise(int plot, const std::string& building, int level) {
        Towns().StartBuildBuilding("1", plot, building, level, true, true).Result();
        Towns().FinishBuildBuilding("1", plot);
    }
    // The 30 frames let the popup finish opening. A press that comes too early can be ignored, as
    // the double tap test shows with only 15 frames.
    void Visit(int plot) {
        OpenBuildingPopup(*screens, Towns(), {"1", plot});
        Frames(30);
    }
    // Advancing the clock only moves the time; the frames after it let the popups notice and
    // redraw.
    void Pass(float seconds) { // of game time
        Clock::Advance(seconds);
        Frames(60);
    }
};

TEST_F(TownScreensTest, AHouseComesFromAnEmptyPlot) {
    Own("gold", 40);
    Visit(0);
    Press("BuildScreenView/buildButton");
    Frames(40);
    // 40 of the 50 gold needed are there, so the button has to stay disabled.
    EXPECT_EQ(TextOf("requirementAmount"), "40/50");
    EXPECT_FALSE(Find<Button>("BuildOrUpgradeBuildingView/buildButton").Interactable);
    Press("BuildOrUpgradeBuildingView/exitButton");
    Frames(30);
    // Own sets the amount and doesn't add to it: 60 less the price of 50 leaves the 10 checked
    // below, where 40 + 60 would leave 50.
    Own("gold", 60);
    Visit(0);
    Press("BuildScreenView/buildButton");
    Frames(40);
    EXPECT_FALSE(IsShown("BuildScreenView"));
    Press("BuildOrUpgradeBuildingView/buildButton");
    Frames(30);
    EXPECT_EQ(Plot(0).SlotState, SlotState::Building);
    EXPECT_EQ(Owned("gold"), 10);
    EXPECT_EQ(Towns().GetBuildingCount("Town_Center", false), 1) << "There is only one, also while it is built";

    Visit(0);
    // Only the beginning is compared, because the last digits run down while the frames of Visit
    // pass.
    EXPECT_TRUE(TextOf("InBuildView/finishTimeText").starts_with("00m0"));
    EXPECT_FALSE(IsShown("BuildOrUpgradeBuildingView"));
    // The construction ends through the manager and not through a button, so the open popup has to
    // hear of it and close by itself.
    Towns().FinishBuildBuilding("1", 0); // while its popup is open
    Frames(30);
    EXPECT_FALSE(IsShown("InBuildView"));
    Visit(0);
    EXPECT_TRUE(IsShown("CentralCommandView/upgradeButton"));
}

// In the overview of the town, a construction site's sign can lie anywhere on the screen.
TEST_F(TownScreensTest, ADoubleTapOnASignFinishesNoConstruction) {
    Own("gem", 100);
    Towns().StartBuildBuilding("1", 0, "Town_Center", 1, true, true).Result();
    Visit(0);
    // The popup is opened once just to learn where its button lies, then closed again, so that the
    // taps below can hit that very place.
    const Vector2 place = Find<Button>("InBuildView/fastFinishButton").Transform().ScreenRect().Center();
    screens->GoBack();
    Frames(60);
    // Down and up are fed at a position instead of pressing a named button, so whatever lies there
    // at that moment gets the tap.
    auto tap = [&] {
        for (auto phase : {PointerInput::Down, PointerInput::Up}) EventSystem::Current().Feed({phase, 0, place, {}});
        Frame();
    };
    tap();
    OpenBuildingPopup(*screens, Towns(), {"1", 0}); // as the sign does
    // The second tap comes 15 frames after the popup was opened and must cost nothing. After 30
    // more frames the same tap counts, and gems are paid.
    Frames(15);
    tap();
    EXPECT_EQ(Owned("gem"), 100);
    Frames(30);
    tap();
    EXPECT_LT(Owned("gem"), 100);
}

TEST_F(TownScreensTest, AReloadWhileABuildingPopupOpens) {
    bool isCalled = false;
    // Asking takes longer than one frame. The callback belongs to a popup that the clean-up
    // removes, so it must not run afterwards, even when 60 more frames pass.
    AskToBuild(Towns(), *screens, {"1", 0}, "Town_Center", [&] { isCalled = true; });
    Frame();
    screens->CleanUpAllScreen(); // and the popup that has asked is gone
    Frames(60);
    EXPECT_FALSE(isCalled);
}

TEST_F(TownScreensTest, TheHeroListFollowsPromotions) {
    Open<BastionBuildingPresenter>(BuildingPlotModel{"1", 0});
    Frames(30);
    EXPECT_EQ(TextOf("heroItemListAdapter/Luna/heroLevel"), "0");
    // The hero's screen opens over the list, which stays underneath and is not opened again. Its
    // level must go from 0 to 1 by itself once the promotion is done.
    Open<HeroDetailScreenPresenter>(HeroModel{"Luna"});
    Own("luna_heroshard", 1000);
    Press("upgradeHeroButton");
    Frames(60);
    Press("HeroDetailView/closeButton");
    Frames(30);
    EXPECT_EQ(TextOf("heroItemListAdapter/Luna/heroLevel"), "1");
}

TEST_F(TownScreensTest, PopupsWithGemPricesShowTheGems) {
    // Each signal overwrites the list, so after a visit it holds what was announced last. The
    // vectors are compared whole, so the order of the currencies matters too.
    std::vector<std::string> header;
    const Subscription listening = project.Signals().Subscribe<HandleManuallyCurrencyHeaderSignal>(
        [&](const HandleManuallyCurrencyHeaderSignal& signal) { header = signal.CurrencyNames; });
    Raise(0, "Town_Center", 1);
    Raise(1, "Mining_Building", 1);
    Raise(2, "Smelting_Building", 1);
    Raise(3, "Salvage_Building", 1);
    const std::vector<std::string> mine{"gold", "gem"}, smelter{"iron_ore", "stone", "gold_ore", "gem"}, salvage{"gem"};
    Visit(1);
    EXPECT_EQ(header, mine) << "it lists its products itself";
    Visit(2);
    EXPECT_EQ(header, smelter);
    Visit(3);
    EXPECT_EQ(header, salvage);
}

TEST_F(TownScreensTest, SomebodyGoesToWorkAndMakesStone) {
    Raise(0, "Town_Center", 1);
    Raise(1, "Mining_Building", 1);
    for (int i = 0; i < 3; ++i) Workers().AddRandomWorker();
    Own("gold", 30);
    Own("stone", 0);
    Visit(1);
    EXPECT_TRUE(IsShown("stone/noWorkerView"));
    Press("tabWorker/changeTabButton");
    Frames(5);
    Press("stone/manageWorkerButton");
    Frames(30);
    const int room = Workers().GetMaxWorkerCount(ResourceBuildingType::Mining);
    EXPECT_EQ(TextOf("limitWorkerText"), Format("0/{0}", room));
    // The buttons in the list share one name, so all buttons of the view are searched. Filling the
    // room this way needs at least as many workers as there are places, which is why three were
    // added.
    for (auto* worker : screens->CurrentActiveScreen.Get()->CurrentView()->Owner().GetAllInChildren<Button>()) {
        if (worker->Owner().Name == "removeOrAddButton") Press(worker->Owner());
    }
    EXPECT_EQ(TextOf("limitWorkerText"), Format("{0}/{0}", room));
    // The choice takes effect with the confirmation: only after it does the test expect the
    // workers in the production data.
    Press("WorkerArrangeView/confirmButton");
    Frames(30);
    EXPECT_EQ(Production().GetResourceCrafterData("stone")->WorkerCount, room);
    // The workers are random, so their skill is too, and any of the three endings is right.
    const std::string skill = TextOf("stone/workerListAdapter/productionText");
    EXPECT_TRUE(skill.ends_with("production") || skill.ends_with("speed") || skill.ends_with("cost")) << skill;
    EXPECT_EQ(TextOf("workerCountText"), Format("{0}/{0}", room));

    Press("tabBuilding/changeTabButton");
    Frames(5);
    EXPECT_FALSE(Find<Button>("stone/startButton").Interactable);
    // Two units are chosen at 1 gold each: 30 goes down to 28, and cancelling brings it back to
    // 30.
    Press("stone/addButton");
    Press("stone/addButton");
    Press("stone/startButton");
    Frames(5);
    EXPECT_EQ(Owned("gold"), 28);
    ASSERT_TRUE(IsShown("stone/generatingView"));
    Press("stone/cancelButton");
    Frames(5);
    EXPECT_EQ(Owned("gold"), 30) << "All that was paid comes back";

    Press("stone/addButton");
    // The promise is read before the start, because it is compared with what is really claimed at
    // the end: 2 stones, for example, need a text beginning with "+2 in ".
    const std::string promised = TextOf("stone/outputText");
    Press("stone/startButton");
    Frames(5);
    Clock::Advance(-3600); // The clock is set back: the cycle starts again.
    Frames(60);
    EXPECT_TRUE(IsShown("stone/generatingView"));
    // Had the cycle kept its old start time, it would now be waiting for the lost hour as well.
    // Since it began anew, 31 seconds are enough.
    Pass(31);
    ASSERT_TRUE(IsShown("stone/readyToClaimView"));
    Press("stone/claimButton");
    Frames(5);
    EXPECT_GE(Owned("stone"), 2);
    EXPECT_TRUE(promised.starts_with(Format("+{0} in ", Owned("stone")))) << promised;
    EXPECT_TRUE(IsShown("stone/settingView"));
    // Gives back the hour taken above, so that the clock is not left behind.
    Clock::Advance(3600);
}

// A second tap while the screen still shows what the first one has bought.
TEST_F(TownScreensTest, NobodyPaysTwiceForTheSameHour) {
    Raise(0, "Town_Center", 1);
    Raise(1, "Mining_Building", 1);
    Workers().AddRandomWorker();
    Production().AutoAssignWorkerToTask(ResourceBuildingType::Mining);
    Own("gold", 30);
    Own("stone", 0);
    Own("gem", 100);
    Visit(1);
    Press("stone/addButton");
    // The place is remembered, not the button, because the second tap has to hit whatever the
    // popup shows there after the production has started.
    const Vector2 start = Find<Button>("stone/startButton").Transform().ScreenRect().Center();
    for (int tap = 0; tap < 2; ++tap) {
        for (auto phase : {PointerInput::Down, PointerInput::Up}) EventSystem::Current().Feed({phase, 0, start, {}});
        Frames(20);
    }
    EXPECT_EQ(Owned("gem"), 100) << "a double tap starts, and doesn't finish for gems";
    Frames(20);
    ASSERT_TRUE(IsShown("stone/speedUpButton"));
    // The object is kept so that it can be pressed again after the purchase, with no frame in
    // between for the popup to change. The second press must leave the gems as they are.
    Object& hurry = FindControl("stone/speedUpButton");
    Press(hurry);
    const int left = Owned("gem");
    EXPECT_LT(left, 100);
    Press(hurry);
    EXPECT_EQ(Owned("gem"), left);
    Frames(5);
    EXPECT_TRUE(IsShown("stone/settingView"));

    Press("stone/addButton");
    Press("stone/startButton");
    Frames(20);
    ASSERT_TRUE(IsShown("stone/speedUpButton"));
    // The cycle runs out while the button for gems is still on the screen, and within 3 frames the
    // claim view has to take over.
    Clock::Advance(60);
    Frames(3);
    EXPECT_TRUE(IsShown("stone/readyToClaimView")) << "gems for what is done would buy nothing";
}

TEST_F(TownScreensTest, WhatOnePitGivesTheNextOneTakes) {
    Raise(0, "Town_Center", 1);
    Raise(1, "Mining_Building", 1);
    Workers().AddRandomWorker();
    const std::string worker = Workers().GetInactiveWorkers().front()->Id;
    Production().AssignWorkerToTask(worker, "iron_ore", ResourceBuildingType::Mining);
    Own("stone", 0);
    Visit(1);
    auto& wallet = project.Resolve<WalletManager>();
    // The wallet changes behind the open page, and no frame passes before the check: the list of
    // stored resources must follow the wallet at once.
    wallet.Add("stone", 8); // claimed in the cell above
    auto* page = screens->CurrentActiveScreen.Get()
                     ->CurrentView()
                     ->Owner()
                     .GetAllInChildren<ManualResourceGeneratorBuildingView>(true)
                     .front();
    EXPECT_EQ(page->storageItemAdapter->Models().front().Value, 8);
    Press("iron_ore/addButton");
    Press("iron_ore/addButton");
    EXPECT_TRUE(Find<Button>("iron_ore/startButton").Interactable);
    // One of the 8 stones is left, which is too little for even one unit of ore. The amount chosen
    // before therefore falls to 0, and both buttons are disabled.
    wallet.Pay("stone", 7); // spent elsewhere
    EXPECT_EQ(Find<Slider>("iron_ore/amountSlider").Value, 0);
    EXPECT_FALSE(Find<Button>("iron_ore/startButton").Interactable);
    EXPECT_FALSE(Find<Button>("iron_ore/finishButton").Interactable) << "He would pay for nothing";
}

TEST_F(TownScreensTest, SomebodyNewArrivesWhileWorkersAreChosen) {
    Raise(0, "Town_Center", 1);
    Raise(1, "Mining_Building", 1);
    Workers().AddRandomWorker();
    Open<WorkerArrangePresenter>(WorkerArrangeModel{ResourceBuildingType::Mining, "stone"});
    Frames(30);
    Press("WorkerArrangeView/removeOrAddButton");
    // The list grows by 50 workers between the choice and the confirmation. The one chosen before
    // must still be the one assigned, so the count is 1.
    for (int i = 0; i < 50; ++i) Workers().AddRandomWorker();
    Press("WorkerArrangeView/confirmButton");
    EXPECT_EQ(Production().GetResourceCrafterData("stone")->WorkerCount, 1);
}

// Automatic production starts when its worker is assigned, and not only when the building is next visited.
TEST_F(TownScreensTest, WhatGoesOnByItselfStartsWithItsWorker) {
    Raise(0, "Town_Center", 1);
    Raise(1, "Mining_Building", 1);
    // Stone is made from gold and iron ore from stone, so both productions can pay for their
    // start.
    Own("gold", 10);
    Own("stone", 10);
    ResourceCrafterData &stone = *Production().GetResourceCrafterData("stone"),
                        &iron = *Production().GetResourceCrafterData("iron_ore");
    stone.IsAutoCrafting = iron.IsAutoCrafting = true;
    Workers().AddRandomWorker();
    Visit(1);
    Press("tabWorker/changeTabButton");
    Frames(5);
    // This is the first of two ways to assign a worker; the second, further down, goes through the
    // arrange popup. Both must start the crafting without another visit.
    Press("autoAssignButton");
    EXPECT_EQ(stone.CraftState.Get(), CraftState::Crafting);

    Workers().AddRandomWorker();
    Press("iron_ore/manageWorkerButton");
    Frames(30);
    Press("WorkerArrangeView/removeOrAddButton");
    Press("WorkerArrangeView/confirmButton");
    EXPECT_EQ(iron.CraftState.Get(), CraftState::Crafting);
}

TEST_F(TownScreensTest, TheFundKnowsWhatHeHas) {
    Own("gem", 100);
    Open<AddFundPresenter>(AddFundModel{});
    // All 100 gems may be given, but not one more. The last amount is beyond the 32-bit limit of
    // 2147483647 and must be refused as well, as must an empty field.
    const std::pair<const char*, bool> amounts[] = {{"", false}, {"100", true}, {"101", false}, {"99999999999", false}};
    for (const auto& [amount, canPay] : amounts) {
        Find<InputField>("inputField").Set(amount);
        EXPECT_EQ(Find<Button>("confirmButton").Interactable, canPay) << amount;
    }
}

TEST_F(TownScreensTest, TheShedShowsWhatWasFound) {
    Raise(4, "Armory", 1);
    const auto type = Blueprints::ItemType::Weapon;
    // The numbers come from the inventory itself, so the title is right whatever the collection
    // contains at the start.
    const auto found = Inventory().GetCollectionItemRecords(type).size();
    Visit(4);
    const std::string title = Format("[{0}/{1}] Weapons", found, Inventory().GetTotalItemRecordAmount(type));
    EXPECT_EQ(TextOf("ItemCollectionTypeItemView/description"), title);
    Press("ItemCollectionTypeItemView/showDetailButton");
    Frames(5);
    EXPECT_EQ(TextOf("ItemCollectionTypeDetailView/description"), title);
    // The list of types gives way to the detail view and comes back when that is closed.
    EXPECT_FALSE(IsShown("ItemCollectionTypeAdapter"));
    Press("itemCollectionAdapter/showItemDetailButton");
    Frames(30);
    EXPECT_NE(TextOf("txtLongDescription").find("Critical Chance: 5%"), std::string::npos);
    screens->GoBack();
    Frames(30);
    Press("ItemCollectionTypeDetailView/closeButton");
    EXPECT_TRUE(IsShown("ItemCollectionTypeAdapter"));
}

TEST_F(TownScreensTest, ACategoryWithARewardIsMarked) {
    auto& quests = project.Resolve<QuestManager>();
    const auto fights = quests.GetAllQuests(QuestProviderType::Achievement, "Fights");
    // The first quest is used below, so an empty list has to end the test here.
    ASSERT_FALSE(fights.empty());
    Open<AchievementBuildingPresenter>(BuildingPlotModel{});
    EXPECT_FALSE(IsShown("AchievementTypeItemView/news"));
    quests.UpdateTaskStatus(fights[0], fights[0]->TaskProgress[0], QuestStatus::Completed);
    // The screen is opened anew, so that it reads the quests after the change.
    Open<AchievementBuildingPresenter>(BuildingPlotModel{});
    EXPECT_TRUE(IsShown("AchievementTypeItemView/news"));
}

TEST_F(TownScreensTest, OldThingsAreTakenApart) {
    Raise(3, "Salvage_Building", 1);
    for (const char* id : {"old", "older", "packed"})
        Inventory().AddItemToStorage(id, "W_Dagger", 1, 1, Rarity::Common, "test", true, false);
    User().AddItemToPreset("packed", {}); // in a preset that is not in use
    int told = 0;
    Subscription heard = project.Signals().Subscribe<TrackingQuestSignal>(
        [&](const TrackingQuestSignal& deed) { told += deed.RequirementType == "salvage_item"; });
    Visit(3);
    // Presses every visible card once. A press toggles the card, so the first call chooses the two
    // free daggers and the second one puts them back, which gives 2/2 and then 0/2.
    auto pick = [&] {
        Press("add/selectButton");
        Frames(40);
        for (auto* card : Find<ItemSalvageArrangeGridAdapter>("itemSalvageArrangeGridAdapter").VisibleCells())
            Press(card->Get<ItemSalvageArrangeItemView>()->selectButton->Owner());
    };
    pick();
    EXPECT_EQ(TextOf("limitItemText"), "2/2");
    Press("ItemSalvageArrangeView/confirmButton");
    Frames(30);
    EXPECT_EQ(TextOf("itemAmount"), "2/2");
    // Each item taken apart is reported on its own, hence two signals for one confirmation.
    EXPECT_EQ(told, 2);
    EXPECT_FALSE(Inventory().GetSpecificItem("packed")->IsSalvaging);

    // The first item's progress is lost when it is taken back: the second one starts from zero.
    const double period = Production().GetItemSalvageTotalTimeLeft(Clock::UtcNow()) / 2;
    Pass(static_cast<float>(period) / 2);
    pick();
    EXPECT_EQ(TextOf("limitItemText"), "0/2");
    Press("ItemSalvageArrangeView/exitButton"); // not confirmed
    Frames(30);
    EXPECT_EQ(TextOf("itemAmount"), "2/2");
    // Half a period has passed, so 1.5 remain. Taking back the first item leaves the second with
    // its full period; had the progress been passed on, only half would be left.
    Production().RemoveItemSequenceResourceGenerator(Production().GetItemSalvaging().front()->Id);
    EXPECT_NEAR(Production().GetItemSalvageTotalTimeLeft(Clock::UtcNow()), period, 0.5);
    Frames(5);
    EXPECT_EQ(TextOf("itemAmount"), "1/2");
    Clock::Advance(period + 1);
    Frames(3);
    EXPECT_EQ(TextOf("itemAmount"), "0/2");
    EXPECT_FALSE(IsShown("fastFinishButton")) << "gems for what is done would buy nothing";
    Press("claimPayout");
    Frames(5);
    EXPECT_FALSE(IsShown("claimPayout"));
    EXPECT_GT(Owned("gold"), 0);
}
