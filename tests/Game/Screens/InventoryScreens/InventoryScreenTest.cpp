// Drag and drop in the backpack: whatever the player does, each item exists exactly once.

#include "Engine/Entities/Worlds.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Services/DeepLinks.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/UserData/BackpackShapes.h"
#include "Game/Rules/UserData/HeroManager.h"
#include "Game/Rules/UserData/ItemService.h"
#include "Game/Screens/HeroScreens/HeroPanel.h"
#include "Game/Screens/InventoryModule/BonusStatsEffectServices.h"
#include "Game/Screens/InventoryModule/CommonServices.h"
#include "Game/Screens/InventoryModule/InventoryMapController.h"
#include "Game/Screens/InventoryModule/InventorySignals.h"
#include "Game/Screens/InventoryScreens/CharacterTab.h"
#include "Game/Screens/InventoryScreens/InventoryScreens.h"
#include "Game/Screens/InventoryScreens/ItemDetail.h"
#include "Game/Screens/InventoryScreens/ItemSlots.h"
#include "Game/Screens/InventoryScreens/ItemUpgradePreview.h"
#include "Game/Screens/InventoryScreens/ModifierPopups.h"
#include "Game/World/CommonSystems/Components.h"
#include "Kit/Utilities/ApplicationVersionService.h"

namespace Game {

TEST_F(InventoryScreenTest, AThingIsPulledOutOfTheListIntoThePack) {
    const std::string dagger = Add("W_Dagger");
    Show();
    Object& cell = CellOf(dagger);
    // The place is noted before the item is picked up, because its cell leaves the list then.
    // Further down it also serves as a place outside the backpack.
    const Vector2 from = PlaceOf(cell);
    PickUp(cell);
    ASSERT_TRUE(Holder(dagger));
    Carry(from, BelowSlot(41));
    Drop(BelowSlot(41));
    Frames(5);
    EXPECT_TRUE(User().GetCurrentPreset().contains(dagger));
    ExpectOrder();

    // Released right after it has left the list.
    const std::string bomb = Add("W_Bomb");
    Close();
    Show();
    PickUp(CellOf(bomb));
    ASSERT_TRUE(Holder(bomb));
    // Dropped over the list, the bomb goes back to the storage. No selection may remain, otherwise
    // the unlock button would stay hidden.
    Drop(from);
    Frames(5);
    EXPECT_FALSE(Holder(bomb));
    EXPECT_FALSE(User().GetCurrentPreset().contains(bomb));
    EXPECT_FALSE(runtime->CurrentSelectItemView);
    EXPECT_TRUE(IsShown("btnUnlockSlot"));
    ExpectOrder();
}

// Players pull at once, as with everything else on a phone. Only a list that has more to show scrolls instead.
TEST_F(InventoryScreenTest, AQuickPullTakesAnItemOutOfAShortList) {
    const std::string dagger = Add("W_Dagger");
    Show();
    // The finger goes down and moves on without a wait in between, so nothing but the direction
    // and the state of the list can decide between dragging and scrolling.
    auto pull = [&](const std::string& id) {
        const Vector2 from = PlaceOf(CellOf(id));
        Finger(PointerInput::Down, from);
        Carry(from, BelowSlot(41));
        Drop(BelowSlot(41));
        Frames(5);
    };
    pull(dagger);
    EXPECT_TRUE(User().GetCurrentPreset().contains(dagger));
    ExpectOrder();

    Close();
    // Six more items make the list longer than its window. The same gesture must now move the list
    // and leave its first item where it is.
    for (int i = 0; i < 6; ++i) Add("W_Bomb");
    Show();
    auto& list = Find<InventoryTabAdapter>("InventoryScreenView/inventoryTabAdapter");
    const std::string first = list.Models().front().InventoryItem->Id;
    pull(first);
    EXPECT_FALSE(Holder(first));
    EXPECT_GT(list.Position().y, 0);
}

TEST_F(InventoryScreenTest, ALessonMayHoldThePlayersHands) {
    const std::string dagger = Add("W_Dagger");
    Show();
    const auto detail = screens->GetScreenInfo<InventoryItemDetailPresenter>();
    auto& lesson = project.Resolve<GameDataState>();
    // With both flags off, neither a drag nor a tap may have an effect. The default state assigned
    // further down allows both again.
    lesson = {false, false};
    PickUp(CellOf(dagger));
    EXPECT_FALSE(Holder(dagger));
    Drop(PlaceOf(CellOf(dagger)));
    Press(CellOf(dagger));
    Frames(5);
    EXPECT_FALSE(detail->IsOpened());
    lesson = {};
    Press(CellOf(dagger));
    Frames(5);
    EXPECT_TRUE(detail->IsOpened());
}

TEST_F(InventoryScreenTest, ATapStaysATapOnASlowPhone) {
    const std::string bow = Add("W_Bow");
    Show();
    const std::string sword = User().GetCurrentPreset().begin()->first;
    // The bow lies in the list and the sword in the backpack. These are handled by different
    // objects, and a tap must open the details for both.
    for (Object* thing : {&CellOf(bow), &Holder(sword)->Owner()}) {
        EventSystem::Current().Feed({PointerInput::Down, 0, PlaceOf(*thing), {}});
        // The two long frames keep the finger down for 0.22 seconds without moving it. Time alone
        // must not turn this tap into a drag.
        Frame(0.12f);
        Frame(0.1f);
        EventSystem::Current().Feed({PointerInput::Up, 0, PlaceOf(*thing), {}});
        Frame(0.1f);
        Frames(30);
        EXPECT_TRUE(IsShown("InventoryItemDetailView"));
        Press("InventoryItemDetailView/btnBackToInventory");
        Frames(30);
    }
}

TEST_F(InventoryScreenTest, TwoFingersCannotDoubleAThing) {
    const std::string dagger = Add("W_Dagger");
    Show();
    Object& cell = CellOf(dagger);
    const Vector2 from = PlaceOf(cell);
    // Two fingers touch the same cell 4 pixels apart and carry it to different places. If each of
    // them created a holder, the dagger would lie in the backpack twice.
    Finger(PointerInput::Down, from, 1);
    Finger(PointerInput::Down, from + Vector2{4, 0}, 2);
    Frames(15);
    Carry(from, BelowSlot(41), 1);
    Carry(from, BelowSlot(32), 2);
    Drop(BelowSlot(41), 1);
    Drop(BelowSlot(32), 2);
    Frames(5);
    ExpectOrder();
}

TEST_F(InventoryScreenTest, WhatIsHeldWhenTheScreenClosesLiesWhereItWas) {
    const std::string sword = User().GetCurrentPreset().begin()->first;
    // A copy, because the entry is taken out of the preset while the item is held and a reference
    // would point to nothing.
    const BackpackItemData before = User().GetCurrentPreset().at(sword);
    Show();
    PickUp(Holder(sword)->Owner());
    Drop(PlaceOf(Holder(sword)->Owner()));
    ASSERT_EQ(Holder(sword)->State(), EItemState::BackpackSettingState);
    // A held item is missing from the stored backpack. So closing the screen has to put it back,
    // or it would be lost to the preset.
    EXPECT_TRUE(User().GetCurrentPreset().empty());
    // The turn has not been confirmed, so closing must bring back the old rotation along with the
    // old cell.
    Press("btnRotate");
    Close();
    ASSERT_TRUE(User().GetCurrentPreset().contains(sword));
    EXPECT_EQ(User().GetCurrentPreset().at(sword).StarterSlotIndex, before.StarterSlotIndex);
    EXPECT_EQ(User().GetCurrentPreset().at(sword).CurrentRotation, before.CurrentRotation);

    Show();
    ExpectOrder();
    EXPECT_FALSE(IsShown("functionButtonGroup"));

    // During a drag.
    const Vector2 at = PlaceOf(Holder(sword)->Owner());
    Finger(PointerInput::Down, at);
    Carry(at, at + Vector2{0, 400});
    Close();
    // The finger is lifted only after the screen has closed. This late event must not move the
    // sword or add it again.
    Drop(at);
    EXPECT_TRUE(User().GetCurrentPreset().contains(sword));
    ExpectOrder();

    // The screen is shown again during a drag.
    Show();
    Finger(PointerInput::Down, at);
    Carry(at, at + Vector2{0, 400});
    // The pause puts the sword back into the preset while the finger is still down, so that the
    // stored data is complete if the app ends here. The drop that follows must not place it a
    // second time.
    project.Signals().Fire(ApplicationPauseSignal{true});
    EXPECT_TRUE(User().GetCurrentPreset().contains(sword)) << "he may never come back to it";
    Drop(at);
    ExpectOrder();
}

// The sword gets its bonus beside the first six cells, which are 30 to 32 and 39 to 41.
TEST_F(InventoryScreenTest, AHeldItemShowsItsBonusCells) {
    const std::string sword = User().GetCurrentPreset().begin()->first;
    Show();
    // A cell counts as lit as soon as the blue part of its colour is below 1; at rest no cell is
    // tinted like that.
    auto lit = [&] {
        std::vector<int> cells;
        for (const BackpackCell& cell : runtime->InventoryMap) {
            const Color shown = cell.View->Owner().Get<InventoryBackpackSlotView>()->slotImg->Color;
            if (shown.b < 1) cells.push_back(cell.Data.Index);
        }
        return cells;
    };
    EXPECT_EQ(lit(), std::vector<int>());
    PickUp(Holder(sword)->Owner());
    // Rows are nine cells apart. Cells 29 and 33 stand on either side of 30 to 32, and 38 and 42
    // on either side of 39 to 41.
    EXPECT_EQ(lit(), (std::vector{29, 33, 38, 42}));
    Drop(PlaceOf(Holder(sword)->Owner()));
    Press("btnConfirm");
    EXPECT_EQ(lit(), std::vector<int>());
}

TEST_F(InventoryScreenTest, AnItemWithoutRoomIsHeldWhereItCanBeSeen) {
    const std::string oar = Add("W_Oar");
    Show();
    // No turn of the oar can fit two rows and three columns, as it is four cells long. Instead of
    // being refused it is held above the backpack, where the player can reach it.
    project.Resolve<InventoryMapController>().PutOn(*Inventory().GetSpecificItem(oar)); // too long for a new pack
    Frames(3);
    ASSERT_TRUE(Holder(oar));
    EXPECT_EQ(Holder(oar)->State(), EItemState::BackpackSettingState);
    EXPECT_TRUE(runtime->GetBackpackBounds().Contains(PlaceOf(Holder(oar)->Owner())));
    for (int turn = 0; turn < 8; ++turn) Press("btnRotate"); // it never covers the buttons
    Press("functionButtonGroup/btnBack");
    EXPECT_FALSE(Holder(oar));
}

// A new pack has three columns and two rows, so a turned sword easily reaches over the edge.
TEST_F(InventoryScreenTest, ATurnedItemMovesToTheNearestUnlockedCells) {
    const std::string sword = User().GetCurrentPreset().begin()->first;
    Show();
    // Eight quarter turns are two full rounds, so each rotation is also reached from a position
    // that an earlier turn has shifted.
    for (int turn = 0; turn < 8; ++turn) {
        // The grip is worked out anew for each turn from the first cell the sword covers, since
        // confirming may have moved it.
        const Vector2 grip = Slot(Holder(sword)->OverLay().front());
        Finger(PointerInput::Down, grip);
        // Holding still for 15 frames picks the sword up, and letting go at the same place leaves
        // it held with its buttons, ready to be turned.
        Frames(15);
        Drop(grip);
        Press("btnRotate");
        Press("btnConfirm");
        Frames(30);
        EXPECT_EQ(Holder(sword)->State(), EItemState::BackpackPlacedState) << "turn " << turn;
        ExpectOrder();
    }
}

TEST_F(InventoryScreenTest, AHeldThingCanBeTurnedAtTheEdgeAndPushesOthersOut) {
    User().UnlockAllBackpackSlot();
    const std::string sword = User().GetCurrentPreset().begin()->first, oar = Add("W_Oar");
    Show();
    // The oar is 1 wide and 4 high: from the top row it reaches out of the backpack.
    PickUp(CellOf(oar));
    ItemHolderViewController& held = *Holder(oar);
    // Cell 71 is 7 * 9 + 8, the last one in its row, so the oar is at a corner of the grid with
    // the whole backpack unlocked.
    const Vector2 from = PlaceOf(held.Owner()), corner = Slot(71);
    Carry(from, corner);
    Drop(corner);
    Frames(3);
    // The drop may have found a place by itself. Only an oar that is still held has the buttons
    // for turning and confirming.
    if (held.State() == EItemState::BackpackSettingState) {
        // Four quarter turns lead back to the first rotation, and the order is checked after each
        // of them, not just at the end.
        for (int i = 0; i < 4; ++i) {
            Press("btnRotate");
            ExpectOrder();
        }
        Press("btnConfirm");
        EXPECT_EQ(held.State(), EItemState::BackpackPlacedState) << "turning has moved it into the grid";
    }
    Frames(3);
    ExpectOrder();

    // Released on the sword: a button moves the sword to the storage.
    Object& grip = Holder(oar) ? Holder(oar)->Owner() : CellOf(oar);
    const Vector2 finger = PlaceOf(grip);
    PickUp(grip);
    // The finger need not be at the centre of the oar. Moving it by the distance between the two
    // items puts the oar's centre on the sword's.
    const Vector2 there = finger + PlaceOf(Holder(sword)->Owner()) - PlaceOf(Holder(oar)->Owner());
    Carry(finger, there);
    Drop(there);
    Frames(3);
    // Above another item the oar is not placed at once: the player has to confirm first that the
    // sword may leave.
    ASSERT_EQ(Holder(oar)->State(), EItemState::BackpackSettingState);
    Press("btnConfirm");
    Frames(3);
    EXPECT_TRUE(User().GetCurrentPreset().contains(oar));
    EXPECT_FALSE(Holder(sword));
    ExpectOrder();
}

TEST_F(InventoryScreenTest, OpeningCellsEndsWithTheScreen) {
    Own("gold", 1000);
    Unlocks().SaveAdditionalBackpackSlotCap(5);
    const std::string sword = User().GetCurrentPreset().begin()->first;
    Show();
    Press("btnUnlockSlot");
    Frames(20); // the grid zooms
    PickUp(Holder(sword)->Owner());
    Drop(PlaceOf(Holder(sword)->Owner()));
    // While cells are being chosen, the same gesture that lifts an item elsewhere must do nothing.
    EXPECT_EQ(Holder(sword)->State(), EItemState::BackpackPlacedState) << "things lie still meanwhile";
    Press(*runtime->InventoryMap[33].View->Owner().Find("btnUnlock"));
    EXPECT_EQ(runtime->CurrentSelectSlotIndexToCost.size(), 1u);
    // Leaving ends the choice without a purchase. The checks after the next Show look for what it
    // might leave behind: the open panel, items that cannot be moved and a cell that is still
    // selected.
    screens->GoBack();
    Frames(30);

    Show();
    EXPECT_FALSE(IsShown("inventoryUnlockBackpackChooseView"));
    PickUp(Holder(sword)->Owner());
    Drop(PlaceOf(Holder(sword)->Owner()));
    EXPECT_EQ(Holder(sword)->State(), EItemState::BackpackSettingState);
    EXPECT_FALSE(IsShown("btnUnlockSlot")) << "not while something is held";
    // Closing the held item's buttons releases it, and only then can the choice of cells be opened
    // again.
    Press("btnClose");
    Press("btnUnlockSlot");
    Frames(20); // the grid zooms
    EXPECT_EQ(runtime->CurrentSelectSlotIndexToCost.size(), 0u);

    // The first selected cell has the lowest price, whatever the order of selection.
    auto tap = [&](int cell) {
        Press(*runtime->InventoryMap[cell].View->Owner().Find("btnUnlock"));
        Frame();
    };
    // Each tap switches a cell, so 33 is chosen, dropped and chosen again. At the end both cells
    // are selected, and 42 comes before 33.
    for (int cell : {33, 42, 33, 33}) tap(cell);
    EXPECT_EQ(runtime->TotalCostRecord.at(0).CostAmount, 85);
    Press("inventoryUnlockBackpackChooseView/btnConfirm");
    Frames(3);
    // 1000 - 85 leaves 915, and the six cells of a new pack have become eight.
    EXPECT_EQ(Owned("gold"), 915);
    EXPECT_EQ(User().GetBackpack().CurrentBackpackSize.size(), 8u);
}

// The second tap must not press what lies below.
TEST_F(InventoryScreenTest, ADoubleTapOnlyEndsTheChoiceOfCells) {
    Unlocks().SaveAdditionalBackpackSlotCap(5);
    Show();
    Press("btnUnlockSlot");
    Frames(20); // the grid zooms
    auto& events = EventSystem::Current();
    // The place is remembered, because the button is gone after the first tap and could not be
    // looked up for the second.
    const Vector2 place = Find<RectTransform>("inventoryUnlockBackpackChooseView/btnClose").ScreenRect().Center();
    for (const bool isFirst : {true, false}) {
        Frames(3);
        // Down and Up arrive before one Update, like a tap shorter than a frame. The first tap
        // must hit the button; the second comes three frames later and must hit nothing.
        for (const auto phase : {PointerInput::Down, PointerInput::Up}) events.Feed({phase, 0, place});
        events.Update();
        EXPECT_EQ(events.ClickedThisFrame() != nullptr, isFirst);
    }
}

TEST_F(InventoryScreenTest, TheGridRestsWhileCellsAreChosen) {
    Own("gold", 10000);
    Unlocks().SaveAdditionalBackpackSlotCap(3);
    Show();
    Press("btnUnlockSlot");
    Frames(30); // the grid zooms
    auto placeOf = [&](int cell) { return runtime->InventoryMap[cell].View->ScreenRect().Center(); };
    const Vector2 place = placeOf(33);
    // Each cell is nine less than the one before, so it lies one row higher and becomes available
    // through the one below it. It has to be in sight before it can be tapped.
    for (int cell : {33, 24, 15}) { // upwards, as far as the player's level allows
        EXPECT_TRUE(runtime->Frame->ScreenRect().Contains(placeOf(cell))) << cell;
        Press(*runtime->InventoryMap[cell].View->Owner().Find("btnUnlock"));
        Frames(30);
        // Cell 33 is the fixed point: if the grid zoomed or moved after a choice, its centre would
        // shift by more than one unit and the next tap could miss.
        EXPECT_NEAR(Length(placeOf(33) - place), 0, 1) << "after cell " << cell;
    }
    EXPECT_EQ(runtime->CurrentSelectSlotIndexToCost.size(), 3u);
}

TEST_F(InventoryScreenTest, MoreRoomIsGoldenWhileThereIsACellToBeHad) {
    Own("gold", 1000);
    // The cap allows a single additional cell. Once it is bought there is nothing left to sell, so
    // the button loses its golden look although gold remains.
    Unlocks().SaveAdditionalBackpackSlotCap(1);
    Show();
    EXPECT_EQ(Find<Image>("btnUnlockSlot").Sprite, "button_gold");
    Press("btnUnlockSlot");
    Frames(20); // the grid zooms
    Press(*runtime->InventoryMap[33].View->Owner().Find("btnUnlock"));
    Press("inventoryUnlockBackpackChooseView/btnConfirm");
    Frames(30);
    EXPECT_EQ(Find<Image>("btnUnlockSlot").Sprite, "button_slate");
}

TEST_F(InventoryScreenTest, APurchaseThatAnswersLateOpensWhatWasChosen) {
    Unlocks().SaveAdditionalBackpackSlotCap(5);
    Own("gold", 1000);
    Show();
    auto buy = [&](int cell) {
        Press("btnUnlockSlot");
        Frames(20); // the grid zooms
        Press(*runtime->InventoryMap[cell].View->Owner().Find("btnUnlock"));
        // The price is replaced after the cell was chosen and before it is confirmed, so that the
        // payment goes to a bank that gives no answer until the test sets one.
        runtime->TotalCostRecord = {{"card", 1, "Slow"}};
        Press("inventoryUnlockBackpackChooseView/btnConfirm");
    };
    buy(33);
    buy(42); // the first cell is still being paid
    // The screen closes while the payment is open. The purchase must therefore remember its cell
    // itself and not read the selection when the answer comes.
    Close();
    bank->Answer.Set(0.f);
    Frames(3);
    const auto& open = User().GetBackpack().CurrentBackpackSize;
    // Six cells and one more: the answer opens cell 33 alone, and the second order was not
    // accepted while the first one was being paid.
    EXPECT_EQ(open.size(), 7u);
    EXPECT_EQ(open.back(), 33);
}

TEST_F(InventoryScreenTest, AReloadDuringAnUpgrade) {
    const std::string dagger = Add("W_Dagger");
    Own("gold", 10000);
    Unlocks().SaveBaseItemLevelCap(3);
    // A weak pointer, so that the test does not keep the popup alive and expired() tells whether
    // anything else still does.
    std::weak_ptr popup =
        Open<InventoryItemDetailPresenter>(InventoryItemDetailModel{Inventory().GetSpecificItem(dagger)});
    Press("btnUpgrade");
    // All screens are cleaned up in the middle of the count. The running task must keep the popup
    // until it has finished and then let go of it, and the upgrade that was paid must stay.
    screens->CleanUpAllScreen();
    EXPECT_FALSE(popup.expired()) << "it still counts up the stats";
    Frames(100);
    EXPECT_TRUE(popup.expired());
    EXPECT_EQ(Inventory().GetSpecificItem(dagger)->CurrentLevel, 2);
}

TEST_F(InventoryScreenTest, TheHeroTabFollowsPromotionsAndSwitches) {
    Own("gold", 10000);
    Own("arthur_heroshard", 500);
    Unlocks().SaveBaseHeroLevelCap(9);
    Open<InventoryScreenPresenter>(InventoryScreenModel{1});
    const std::string tab = "InventoryScreenView/characterTabScreenView/heroLevel";
    EXPECT_EQ(TextOf(tab), "1");
    // The hero's screen opens above the inventory, which stays open. Its tab was filled before the
    // promotion and has to show level 2 without being opened again.
    Open<HeroDetailScreenPresenter>(HeroModel{"Arthur"});
    Press("HeroDetailView/upgradeHeroButton");
    Frames(60);
    Press("HeroDetailView/closeButton");
    Frames(30);
    EXPECT_EQ(TextOf(tab), "2");
}

TEST_F(InventoryScreenTest, ThingsThatAreGoneCostNothing) {
    const std::string dagger = Add("W_Dagger");
    Own("gold", 10000);
    Show();
    Press(CellOf(dagger));
    Frames(20);
    ASSERT_TRUE(IsShown("InventoryItemDetailView"));
    // The item vanishes behind the open popup, which still refers to it. Upgrading must then take
    // no gold, and equipping must not create a holder.
    Inventory().TryRemove(dagger, "test");
    Press("btnUpgrade");
    EXPECT_EQ(Owned("gold"), 10000);
    Press("btnEquip");
    Frames(20);
    EXPECT_FALSE(Holder(dagger));
    ExpectOrder();

    // Destroyed while it is held.
    const std::string bomb = Add("W_Bomb");
    Close();
    Show();
    PickUp(CellOf(bomb));
    // Here the holder outlives its item, as its position is still read on the next line. The drop
    // has to notice the loss and remove the holder without storing it.
    Inventory().TryRemove(bomb, "test");
    const Vector2 from = PlaceOf(Holder(bomb)->Owner());
    Carry(from, BelowSlot(41));
    Drop(BelowSlot(41));
    Frames(3);
    EXPECT_FALSE(Holder(bomb));
    ExpectOrder();
}

TEST_F(InventoryScreenTest, AChosenThingThatWasPutOnMeanwhileIsKept) {
    const std::string dagger = Add("W_Dagger"), bomb = Add("W_Bomb");
    Show();
    Press("btnRemoveItem");
    Frames(3);
    runtime->ListItemDisposed = {dagger, bomb};
    // The dagger is equipped after it was chosen, so checking at the time of the choice is not
    // enough: the confirm button has to look at each item again.
    Inventory().ChangeItemEquipState(dagger, true);
    Press("destroyItemTabView/btnConfirm");
    EXPECT_TRUE(Inventory().HaveItem(dagger));
    EXPECT_FALSE(Inventory().HaveItem(bomb));
}

// ---- Tooltips and details

TEST_F(InventoryScreenTest, ATapExplainsASetAndTheNextOneEndsIt) {
    // Two daggers and the sword a new player starts with make the three items that the steel set
    // counts below.
    for (int i = 0; i < 2; ++i) Add("W_Dagger");
    Show();
    for (const auto& item : Inventory().GetAllAvailableItems()) {
        Press(CellOf(item->Id));
        Frames(20);
        Press("btnEquip");
        Frames(20);
    }
    ASSERT_EQ(User().GetCurrentPreset().size(), 3u);
    Frames(3);
    auto badges = Find<SynergyBarView>("synergyBarView").Owner().GetAllInChildren<SynergyItemView>();
    // The badge shows the count and the next step. With steps at 2, 3 and 5, three items have
    // reached the second one and look towards 5.
    auto steel = std::ranges::find_if(badges, [](auto* badge) { return badge->synergyText->Value == "3/5"; });
    ASSERT_NE(steel, badges.end());
    Press((*steel)->Owner());
    Frames(2);
    ASSERT_TRUE(IsShown("TooltipControllerView/item"));
    EXPECT_EQ(TextOf("TooltipControllerView/item/txtTitle"), "Steel");
    float first = 0, second = 0, third = 0, now = 0;
    const std::string text = TextOf("TooltipControllerView/item/txtDes");
    // sscanf returns 4 only if the whole text up to the last number matches. Three items stand at
    // the second of the three steps, so the current bonus must equal the second number.
    EXPECT_EQ(std::sscanf(text.c_str(), "Steel (2/3/5): Sharp things together: +%f/%f/%f%% attack speed.\nNow: %f%%",
                          &first, &second, &third, &now),
              4)
        << text;
    EXPECT_TRUE(0 < first && first < second && second < third && now == second) << text;
    const Rect board = FindControl("TooltipControllerView/item").Get<RectTransform>()->ScreenRect();
    EXPECT_GE(board.x, 0);
    EXPECT_LE(board.Right(), 1080);
    EXPECT_GT(board.y, (*steel)->Owner().Get<RectTransform>()->ScreenRect().Bottom()) << "it stands below";
    Finger(PointerInput::Down, {20, 1900});
    Finger(PointerInput::Up, {20, 1900});
    EXPECT_FALSE(IsShown("TooltipControllerView/item"));
    // First a tap on the badge opens the tooltip, then one on an empty place closes it. Down is
    // fed without a frame of its own, so both events are handled in the same one.
    for (bool isShown : {true, false}) { // taps shorter than a frame
        const Vector2 at = isShown ? PlaceOf((*steel)->Owner()) : Vector2{20, 1900};
        EventSystem::Current().Feed({PointerInput::Down, 0, at, {}});
        Finger(PointerInput::Up, at);
        EXPECT_EQ(IsShown("TooltipControllerView/item"), isShown);
    }

    Press("btnCounter");
    Frames(2);
    Press("counterTabView/Slash/icon");
    EXPECT_EQ(TextOf("TooltipControllerView/item/txtTitle"), "Slash");
    Press("counterTabView/closeButton");
    EXPECT_FALSE(IsShown("counterTabView"));

    // Content of a gacha.
    auto& tooltips = project.Resolve<TooltipControllerView>();
    // The entry in the middle has no icon and is left out, so two of the three remain.
    tooltips.ShowToolTipMultiIcon({{"star", "3"}, {"", "nothing"}, {"star", "50"}}, FindControl("btnCounter"));
    const RectTransform& rewards = *FindControl("TooltipControllerView/rewards").Get<RectTransform>();
    EXPECT_EQ(Find<TooltipBoardMultiIconInfo>("TooltipControllerView/rewards").iconContainer->Children().size(), 2u);
    // Two icons of 110 with a gap of 14 and margins of 30 make a width of 294; the height is 188.
    // The board is sized by what it shows, not by the three entries it was given.
    EXPECT_EQ(rewards.Size(), (Vector2{30 + 110 + 14 + 110 + 30, 24 + 130 + 34}));
    tooltips.ShowToolTip({DefaultTable, "tip_slash"}, FindControl("btnCounter"));
    EXPECT_FALSE(IsShown("TooltipControllerView/rewards")) << "one at a time";
}

TEST_F(InventoryScreenTest, AnUpgradeCountsUpAndSaysWhatTheNextOneCosts) {
    const std::string totem = Add("W_Totem");
    for (const char* material : {"gold", "item_upgrade_mat", "magic_shard"}) Own(material, 100000);
    Unlocks().SaveBaseItemLevelCap(3);
    Open<InventoryItemDetailPresenter>(InventoryItemDetailModel{Inventory().GetSpecificItem(totem)});
    EXPECT_TRUE(IsShown("abilityContainer")) << "it bites as well";
    EXPECT_EQ(Find<CounterIconAdapter>("synergyIconAdapter").Count(), 2);
    EXPECT_TRUE(IsShown("notificationBagItemView/objIcon"));
    const int gold = Owned("gold");
    // Two presses without a frame in between may start one upgrade. What was paid is noted at once
    // and compared after 60 frames, so a second payment that comes late would be found too.
    Press("btnUpgrade");
    Press("btnUpgrade");
    const int paid = gold - Owned("gold");
    Frames(60);
    EXPECT_EQ(Inventory().GetSpecificItem(totem)->CurrentLevel, 2) << "one at a time";
    EXPECT_EQ(TextOf("facts/txtLevel"), "Level 2");
    EXPECT_EQ(gold - Owned("gold"), paid);
    // When the count has ended, the button works again, and the cap of 3 just allows this last
    // step.
    Press("btnUpgrade");
    EXPECT_EQ(Inventory().GetSpecificItem(totem)->CurrentLevel, 3);
}

TEST_F(InventoryScreenTest, LockedExtrasStayWhenTheOthersAreRolled) {
    const std::string id = Add("W_Hammer");
    const auto item = Inventory().GetSpecificItem(id);
    User().UpgradeItemRarity(id, Rarity::Epic, false, false);
    project.Resolve<ItemService>().ModifierRoll(*item, {}, true);
    ASSERT_GE(item->Modifiers.size(), 2u);
    for (const char* material : {"gold", "item_upgrade_mat", "impact_shard"}) Own(material, 100000);
    // The id is copied, since a roll replaces the modifiers that are not locked.
    const std::string kept = item->Modifiers[1].Id;

    Open<RerollPopupPresenter>(RerollPopupModel{item});
    Press(*Find<ModifierStatAdapter>("modifierStatAdapter").CellAt(1)->Root->FindBelow("lockButton"));
    // One roll could give the same modifier again by chance. Five in a row make it unlikely that a
    // lock without effect goes unnoticed.
    for (int i = 0; i < 5; ++i) {
        Press("rerollBtn");
        Frames(20);
        EXPECT_EQ(item->Modifiers[1].Id, kept);
    }

    Open<ShowItemDetailViewPresenter>(InventoryItemDetailModel{item});
    Press(*Find<ModifierStatAdapter>("ShowDetailView/modifierStatAdapter").CellAt(0)->Root->FindBelow("lockButton"));
    EXPECT_FALSE(IsShown("ShowDetailView/btnReroll")) << "whatever he would keep";
    Press("btnSeeList");
    Frames(20);
    EXPECT_EQ(Find<ModifierStatAdapter>("StatsModifyListPopupView/adapter").Count(), 4) << "each of them once";
}

// The upgrade button of the details covers a part of the list.
TEST_F(InventoryScreenTest, ADoubleTapOnAnItemPaysForNoUpgrade) {
    for (int i = 0; i < 4; ++i) Add("W_Bomb");
    Own("gold", 1000);
    Unlocks().SaveBaseItemLevelCap(3);
    Show();
    Press(CellOf("W_Bomb_1"));
    Frames(30);
    // The details are opened and closed once just to learn where the upgrade button will be.
    const Rect button = Find<RectTransform>("InventoryItemDetailView/btnUpgrade").ScreenRect();
    Press("InventoryItemDetailView/btnBackToInventory");
    Frames(40);
    const Rect item = CellOf("W_Bomb_4").Require<RectTransform>().ScreenRect();
    // Halfway between the top edge of the item and the bottom edge of the button, in the middle of
    // the button's width. A tap here meets the item while the list is open and the button as soon
    // as the details cover it.
    const Vector2 place{button.Center().x, (item.y + button.y + button.height) / 2};
    const auto tap = [&] {
        for (const auto phase : {PointerInput::Down, PointerInput::Up}) Finger(phase, place);
        Frames(15);
    };
    // The first tap opens the details and the second, 15 frames later, must be ignored although it
    // meets the button. The third one pays, which shows that the button was there and is blocked
    // for a short time only.
    tap();
    ASSERT_TRUE(IsShown("InventoryItemDetailView"));
    tap();
    EXPECT_EQ(Owned("gold"), 1000);
    tap();
    EXPECT_LT(Owned("gold"), 1000);
}

// A reroll replaces all modifiers that aren't locked, so none may hide below the edge of the list.
TEST_F(InventoryScreenTest, EveryExtraOfAMythicThingIsInSight) {
    const std::string id = Add("W_Hammer");
    User().UpgradeItemRarity(id, Rarity::Mythic, false, false);
    Open<InventoryItemDetailPresenter>(InventoryItemDetailModel{Inventory().GetSpecificItem(id)});
    auto& list = Find<ModifierStatAdapter>("modifierStatAdapter");
    ASSERT_EQ(list.Count(), 4);
    // The list has to be at least four rows high, so that all of them fit without scrolling.
    EXPECT_GE(list.Owner().Require<RectTransform>().Height(), 4 * list.ItemSize);
}

TEST_F(InventoryScreenTest, ADoubleTapRollsExtrasOnce) {
    const std::string id = Add("W_Hammer");
    const auto item = Inventory().GetSpecificItem(id);
    User().UpgradeItemRarity(id, Rarity::Epic, false, false);
    Own("impact_shard", 1000);
    const auto test = [&](std::string_view button) {
        // Own sets the amount and does not add to it: the second round begins with 1000 again, not
        // with the 800 left by the first.
        Own("gold", 1000);
        Press(button);
        Frames(3);
        Press(button);
        Frames(30);
        // A roll costs 100 gold. Two taps three frames apart must cost it once, and after 30 more
        // frames the button must accept the next order and leave 800.
        EXPECT_EQ(Owned("gold"), 900) << button;
        Press(button);
        Frames(20);
        EXPECT_EQ(Owned("gold"), 800) << button;
    };
    Open<RerollPopupPresenter>(RerollPopupModel{item});
    test("rerollBtn");
    Open<InventoryItemDetailPresenter>(InventoryItemDetailModel{item});
    test("btnReroll");
}

TEST_F(InventoryScreenTest, NobodyPaysForARerollWhileAllExtrasAreLocked) {
    const std::string id = Add("W_Hammer");
    const auto item = Inventory().GetSpecificItem(id);
    User().UpgradeItemRarity(id, Rarity::Epic, false, false);
    for (const char* material : {"gold", "impact_shard"}) Own(material, 1000);
    const auto toggle = [](std::string_view list, int row) {
        Press(*Find<ModifierStatAdapter>(list).CellAt(row)->Root->FindBelow("lockButton"));
    };
    const auto test = [&](const std::string& view, const std::string& button) {
        const std::string list = view + "/modifierStatAdapter";
        // Locking both rows leaves nothing to roll, so the press must be free of charge. After one
        // row has been opened, the same press has to cost gold, which proves that the button
        // itself works.
        for (int row : {0, 1}) toggle(list, row);
        const int gold = Owned("gold");
        Press(view + "/" + button);
        Frames(20);
        EXPECT_EQ(Owned("gold"), gold) << view;
        toggle(list, 0);
        Press(view + "/" + button);
        Frames(20);
        EXPECT_LT(Owned("gold"), gold) << view;
    };
    Open<RerollPopupPresenter>(RerollPopupModel{item});
    test("RerollPopupView", "rerollBtn");
    Open<InventoryItemDetailPresenter>(InventoryItemDetailModel{item});
    // The locks belong to the view and not to the item. Row 1 was still locked in the popup, so
    // locks that were carried over would be opened here by the same taps.
    test("InventoryItemDetailView", "btnReroll");
}

TEST_F(InventoryScreenTest, AStarEatsWhatWasChosenForIt) {
    const std::string sword = Add("W_Sword");
    std::vector<std::string> axes{Add("W_Axe"), Add("W_Axe"), Add("W_Axe")};
    const std::string hammer = Add("W_Hammer");
    Own("gold", 1000);
    Open<ItemUpgradePreviewPopupPresenter>(ItemUpgradePreviewPopupModel{ItemUpgradePreviewMode::Star, sword});
    // Looks the item up by its id, because the grid decides on the order of its cards. An item
    // that is not offered counts as a failure, otherwise the test would go on with nothing chosen.
    auto tap = [&](const std::string& id) {
        auto& list = Find<ItemUpgradePreviewCardAdapter>("StarMaterialCardGridAdapter");
        for (size_t i = 0; i < list.Models().size(); ++i) {
            if (list.Models()[i].item->Id != id) continue;
            Press(list.CellAt(static_cast<int>(i))->Root->GetInChildren<Button>()->Owner());
            return Frame();
        }
        ADD_FAILURE() << id << " is not offered";
    };
    EXPECT_EQ(TextOf("StarTreeMaterialCount"), "(0/1)");
    Press("UpgradeActionButton");
    EXPECT_EQ(Inventory().GetSpecificItem(sword)->GetItemStar(), 1) << "nothing is chosen yet";
    tap(axes[1]);
    // The upgrade takes one axe, so the second choice is refused and must not replace the first.
    // Which axe is gone afterwards shows this.
    tap(axes[2]);
    EXPECT_EQ(TextOf("LastResult"), "Material slots are full (1/1). Clear one first.");
    // The filter adds items that do not fit as material. It is needed here to be able to tap the
    // hammer at all.
    Press("AllStarMaterialFilter");
    Frame();
    tap(hammer);
    EXPECT_EQ(TextOf("LastResult"), "This item cannot be used as star material.");
    Press("UpgradeActionButton");
    Frame();
    EXPECT_EQ(TextOf("LastResult"), "Star upgrade success: star 1 -> 2, initial level 1 -> 6.");
    EXPECT_TRUE(Inventory().HaveItem(axes[0]));
    EXPECT_FALSE(Inventory().HaveItem(axes[1]));
    // The star costs 150 gold. The press with no material chosen must not have taken any of it.
    EXPECT_EQ(Owned("gold"), 850);
}

TEST_F(InventoryScreenTest, MaterialForABetterRarityIsNeverWasted) {
    const std::string sword = Add("W_Sword");
    Own("evolution_fragment", 50);
    Own("star_fragment", 50);
    // A model without an item is allowed and leads to a message instead of a preview.
    Open<ItemUpgradePreviewPopupPresenter>(ItemUpgradePreviewPopupModel{});
    EXPECT_TRUE(IsShown("NoItemText"));
    screens->GoBack();
    Frames(30);
    Open<ItemUpgradePreviewPopupPresenter>(ItemUpgradePreviewPopupModel{ItemUpgradePreviewMode::Rarity, sword});
    EXPECT_EQ(TextOf("firstSliderRow/Amount"), "1/9");
    Find<Slider>("secondSliderRow/Slider").Set(6);
    // Six star fragments give 30 per cent, or 5 each. The 60 that remain need six evolution
    // fragments at 10 each, where nine were needed for all 90. The limit of one slider thus
    // follows the other, and nothing is paid beyond the maximum.
    EXPECT_EQ(TextOf("firstSliderRow/Amount"), "1/6") << "stars make 30 of the 90 per cent";
    Find<Slider>("firstSliderRow/Slider").Set(6);
    Press("UpgradeActionButton");
    Frame();
    EXPECT_EQ(Owned("evolution_fragment"), 44);
    EXPECT_EQ(Owned("star_fragment"), 44);
    // At 90 per cent the attempt may still fail, so the message is compared with the rarity the
    // item really has. The material is spent in either case: 50 - 6 leaves 44 of both.
    const bool isRare = Inventory().GetSpecificItem(sword)->Rarity == Rarity::Rare;
    EXPECT_TRUE(TextOf("LastResult").starts_with(isRare ? "Rarity success: Common -> Rare" : "Rarity failed"));
}

TEST_F(InventoryScreenTest, SlotsTellWhetherTheyAreChosen) {
    Start();
    // The pointer is never used: its type tells the lambda which adapter to create, so callers
    // pass a null pointer cast to the type they want.
    auto show = [&]<class T>(T*, auto models) {
        auto& adapter = Object::Create("list", screens->CurrentRootScreen).Add<T>();
        adapter.Transform().SetSize({600, 400});
        adapter.CellsPerRow = 3;
        adapter.InitItemAdapter(std::move(models));
        Frames(3);
        return Ref<T>(adapter);
    };
    std::string told;
    const auto sword = Inventory().GetSpecificItem(User().GetCurrentPreset().begin()->first);
    auto things = show(static_cast<ItemUpgradeTabAdapter*>(nullptr),
                       std::vector<ItemUpgradeTabSlotModel>{
                           {sword, [&](const auto&, bool isChosen) { told += isChosen ? "on " : "off "; }}});
    // The same cell is pressed twice, so the callback must report the choice first and then its
    // end.
    for (int i = 0; i < 2; ++i) Press(*things->CellAt(0)->Root);
    EXPECT_EQ(told, "on off ");
    things->Owner().Destroy();

    std::vector<PresetButtonModel> presets(2);
    presets[1] = {1, "Boss", true, [&](const PresetButtonModel& preset) { told = preset.PresetName; }};
    auto buttons = show(static_cast<PresetButtonListAdapter*>(nullptr), presets);
    // The index counts from 0 but the button shows numbers from 1, so the preset with index 1
    // reads 2.
    EXPECT_EQ(buttons->CellAt(1)->Get<PresetButtonView>()->id->Value, "2");
    Press(*buttons->CellAt(1)->Root);
    EXPECT_EQ(told, "Boss");
    buttons->Owner().Destroy();

    auto orders = show(static_cast<SortingParamAdapter*>(nullptr),
                       std::vector<SortingParamItemModel>{
                           {"Recent", true}, {"Rarity", false, [&](const auto& order) { told = order.Param; }}});
    auto* second = orders->CellAt(1)->Get<SortingParamItemView>();
    EXPECT_EQ(second->label->Value, "Rarity");
    EXPECT_FALSE(second->highlight->IsActive());
    Press(second->button->Owner());
    EXPECT_EQ(told, "Rarity");
}

TEST_F(InventoryScreenTest, AHeroInShortFollowsHisNumbers) {
    World world{"Test"};
    SetDefaultWorld(&world);
    const Entity hero = world.Create(CharacterTag{}, StatHashMap{{"Damage", 1.2f}, {"Armor", 3}});
    const auto tab = project.Create<CharacterTabScreenPresenter>();
    tab->SetView(screens->CurrentRootScreen);
    // The tab is filled twice, as when it is opened again. The second call must replace the hero's
    // picture, not add another one, hence the count of one below.
    for (int i = 0; i < 2; ++i) tab->Show({4, "Luna", "PresetButtonView", {"Damage", "Charm"}});
    Frames(3);
    EXPECT_EQ(TextOf("txtNameLevel"), "Luna, level 4");
    EXPECT_EQ(Find<ItemStatAdapter>("characterTabAdapter").Count(), 1) << "nobody knows what charm is";
    EXPECT_EQ(tab->View->imgCharacter->GetAllInChildren<PresetButtonView>().size(), 1u);
    // Numbers are shown in per cent, with the bonus apart: 1.2 becomes 120% and the flat 0.5
    // becomes +50%. The tab reads the stats again when the signal is fired.
    world.Edit<StatHashMap>(hero).Find("Damage")->AddBonusFlatValue(0.5f);
    project.Signals().Fire<RefreshCharacterTabSignal>();
    Frames(3);
    EXPECT_EQ(TextOf("characterTabAdapter/txtStatsValue"), "120% +50%");
    tab->Dispose();
    Frames(3);
    EXPECT_FALSE(tab->View->imgCharacter->GetInChildren<PresetButtonView>());
    // The world is a local variable, so it must stop being the default before it is destroyed at
    // the end of the test.
    SetDefaultWorld(nullptr);
}

TEST_F(InventoryScreenTest, BackPutsAHeldItemBackThenClosesTheFilterThenTheScreen) {
    const std::string sword = User().GetCurrentPreset().begin()->first;
    Show();
    // A copy of the covered cells, to compare with after the sword has been picked up and put
    // back.
    const std::vector<int> cells = Holder(sword)->OverLay();
    PickUp(Holder(sword)->Owner());
    Drop(PlaceOf(Holder(sword)->Owner()));
    ASSERT_EQ(Holder(sword)->State(), EItemState::BackpackSettingState);
    // Back is used up by the innermost thing that is open. If one press did more, the sword would
    // return but the screen would be gone as well, and the steps below would fail.
    screens->GoBack();
    Frames(5);
    ASSERT_TRUE(Holder(sword));
    EXPECT_EQ(Holder(sword)->OverLay(), cells);
    EXPECT_EQ(Holder(sword)->State(), EItemState::BackpackPlacedState);

    const std::string bar = "tools/sortingFilterTabController/";
    Press(bar + "filterButton");
    Frames(2);
    screens->GoBack();
    Frames(30);
    EXPECT_FALSE(IsShown(bar + "dropDownContent"));
    EXPECT_TRUE(IsShown("InventoryScreenView"));
    screens->GoBack();
    Frames(30);
    EXPECT_FALSE(IsShown("InventoryScreenView"));
}

TEST_F(InventoryScreenTest, TheListShowsWhatWasAskedFor) {
    const std::string dagger = Add("W_Dagger"), coin = Add("E_Coin");
    Show();
    const std::string bar = "tools/sortingFilterTabController/";
    // Joins the kinds of the listed items in their order. Entries without an item are skipped, so
    // empty cells do not disturb the comparison.
    auto shown = [&] {
        std::string ids;
        for (const auto& cell : Find<InventoryTabAdapter>("InventoryScreenView/inventoryTabAdapter").Models())
            if (cell.InventoryItem) ids += cell.InventoryItem->BlueprintId + " ";
        return ids;
    };
    Press(bar + "filterButton");
    Frames(2);
    auto& sets = Find<FilterParamAdapter>(bar + "filterAdapter");
    EXPECT_EQ(sets.VisibleCells().size(), 8u) << "the panel grows with them";
    Press(*sets.CellAt(0)->Root->FindBelow("toggle")); // steel; covers the sword in the backpack
    EXPECT_EQ(shown(), "W_Dagger ");
    // Clearing comes first, since the dagger's set and the equipment filter together would say
    // nothing about the second one alone.
    Press(bar + "btnClear");
    Press(bar + "equipmentToggle");
    EXPECT_EQ(shown(), "E_Coin ");

    // Reopened, the list is complete again.
    Close();
    Show();
    EXPECT_EQ(shown(), "W_Dagger E_Coin ");
    EXPECT_FALSE(IsShown(bar + "dropDownContent"));
}

// The item's bonus for its position counts once, also after a restart.
TEST_F(InventoryScreenTest, AThingThatLiesWhereItLikesThanksForIt) {
    User().UnlockAllBackpackSlot();
    // Counts the entries instead of looking for one, so that an ability granted twice shows up as
    // 2.
    auto abilities = [&](std::string_view id) {
        return std::ranges::count(User().GetSelectedCharacter()->Abilities, id, &AbilityIdToLevel::AbilityId);
    };
    // Does without the screen what placing an item does: the entry is added first, then the cells
    // it covers and its bonus cells are stored, and the signal makes the abilities be worked out
    // from them.
    auto place = [&](const std::string& id, int cell) {
        const std::string kind = Inventory().GetSpecificItem(id)->BlueprintId;
        const Vector2 size = User().GetBackpack().BackpackMaxSize;
        ItemOverlay cells = LayOutItem(Inventory().GetItemRecord(kind), cell, ItemRotation::Up, size);
        User().AddItemToBackpack(id, ItemRotation::Up, cell, kind);
        User().OnItemPlace(id, std::move(cells.Item), std::move(cells.Bonus));
        project.Signals().Fire<TriggerInventoryAbilitySignal>();
    };
    const std::string boots = Add("E_MudBoots"), ring = Add("E_BlastRing");
    auto lay = [&](int cell) {
        place(boots, cell);
        return abilities("SureFoot");
    };
    place(ring, 40);
    EXPECT_EQ(abilities("ShortFuse"), 1) << "wherever it lies";
    EXPECT_EQ(lay(13), 1);
    // The child project stands for a restart: its ability service begins with no memory of what
    // was granted, while the hero still has the ability. From now on it must not be added a second
    // time.
    auto nextDay = project.CreateChild();
    InstallInventoryAbilities(*nextDay);
    nextDay->Start();
    EXPECT_EQ(lay(12), 1);
    // Cell 58 is far below 12 and 13, in the seventh row of nine instead of the second. The boots
    // lose their ability there, while the ring keeps its own.
    EXPECT_EQ(lay(58), 0);
    EXPECT_EQ(abilities("ShortFuse"), 1);
    // Taking the ring out changes only the data; the ability ends with the signal that follows.
    User().RemoveItemFromBackpack(ring);
    project.Signals().Fire<TriggerInventoryAbilitySignal>();
    EXPECT_EQ(abilities("ShortFuse"), 0);

    Open<InventoryItemDetailPresenter>(InventoryItemDetailModel{Inventory().GetSpecificItem(boots)});
    EXPECT_TRUE(TextOf("abilityDescription").starts_with("Wants to lie below")) << TextOf("abilityDescription");
}

// The bonus of the item collection belongs to the player, not to the hero who was selected when it was earned.
TEST_F(InventoryScreenTest, EveryHeroHasTheCollectionBonus) {
    auto hasBonus = [&] {
        return std::ranges::count(User().GetSelectedCharacter()->Abilities, "CollectorsPride",
                                  &AbilityIdToLevel::AbilityId);
    };
    // Three different kinds are enough for a level of the collection, which is what grants the
    // ability.
    for (const char* kind : {"W_Dagger", "W_Bomb", "W_Pan"}) Add(kind);
    Inventory().SetUnlockCollections(true);
    Inventory().CheckCurrentCollectionLevel(true);
    EXPECT_EQ(hasBonus(), 1);
    Own("luna_heroshard", 1000);
    Finish(project.Resolve<HeroManager>().UnlockCharacter("Luna"));
    User().SelectCharacter("Luna");
    // Luna starts without the bonus, as it was entered into Arthur's list of abilities. It comes
    // to her when the player is initialised.
    EXPECT_EQ(hasBonus(), 0);
    // Fired twice, because it may come more than once for the same hero and the bonus must still
    // be there just once.
    project.Signals().Fire<InitPlayerSignal>();
    project.Signals().Fire<InitPlayerSignal>();
    EXPECT_EQ(hasBonus(), 1);
}

TEST_F(InventoryScreenTest, ACommonItemOffersNoModifiers) {
    auto isOffered = [&](Rarity rarity) {
        // The item is built for display and does not belong to the player, so the rarity can be
        // chosen freely and is the only difference between the two calls.
        auto item = project.Resolve<AssetService>().GetItemModel("W_Hammer", rarity, 1, 1);
        Open<ShowItemDetailViewPresenter>(InventoryItemDetailModel{item});
        return IsShown("ShowDetailView/btnSeeList");
    };
    EXPECT_FALSE(isOffered(Rarity::Common));
    EXPECT_TRUE(isOffered(Rarity::Epic));
}

TEST_F(InventoryScreenTest, TheBarAboveHasWhatABetterOneTakes) {
    // Holds the names from the latest signal, since each one replaces the list before it.
    std::vector<std::string> bar;
    const Subscription watching = project.Signals().Subscribe<HandleManuallyCurrencyHeaderSignal>(
        [&](const HandleManuallyCurrencyHeaderSignal& now) { bar = now.CurrencyNames; });
    Unlocks().SaveBaseItemLevelCap(3);
    const std::string hammer = Add("W_Hammer");
    const auto item = Inventory().GetSpecificItem(hammer);
    Open<InventoryItemDetailPresenter>(InventoryItemDetailModel{item});
    EXPECT_EQ(bar, std::vector<std::string>{"gold"});
    screens->GoBack();
    Frames(30);
    // The hammer changes while its popup is closed. Opened again, the popup has to work out the
    // currencies anew: new modifiers cost shards, which a common hammer has no use for.
    User().UpgradeItemRarity(hammer, Rarity::Epic, false, false);
    project.Resolve<ItemService>().ModifierRoll(*item, {}, true);
    Open<InventoryItemDetailPresenter>(InventoryItemDetailModel{item});
    EXPECT_TRUE(std::ranges::count(bar, "impact_shard")) << "for new extras";
}

// Two items of a kind: the details popup leads to the star upgrade.
TEST_F(InventoryScreenTest, TwoOfAKindAskForAStar) {
    project.DeclareSignal<DeepLinkSignal>();
    std::string link;
    const Subscription listening =
        project.Signals().Subscribe<DeepLinkSignal>([&](const DeepLinkSignal& signal) { link = signal.DeeplinkUri; });
    const std::string pan = Add("W_Pan");
    // Opens the popup anew for each question, because the second pan is added after the first
    // answer.
    auto isOffered = [&] {
        Open<InventoryItemDetailPresenter>(InventoryItemDetailModel{Inventory().GetSpecificItem(pan)});
        return IsShown("InventoryItemDetailView/btnTwin");
    };
    EXPECT_FALSE(isOffered());
    Press("btnBackToInventory");
    Add("W_Pan");
    ASSERT_TRUE(isOffered());
    Press("btnTwin");
    // The button does not open the screen itself but sends a link, so the signal is all there is
    // to check here.
    EXPECT_EQ(link, "to_salvage");
}

} // namespace Game
