// ProvidePopup takes all requested assets once, or none; each asset shows its info.

#include "Game/Screens/SwapItem/AssetPopups.h"

#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/Services/IconLoadService.h"
#include "Game/Rules/Settings/SettingPopup.h"
#include "Game/Screens/InventoryModule/InventoryModule.h"
#include "Game/Screens/InventoryScreens/InventoryScreen.h"
#include "Game/Screens/SwapItem/SwapItem.h"
#include "Support/GameScreens.h"

namespace Game {
namespace {

// The modules are installed before Start runs, so each test begins with settings, inventory,
// rewards and item swapping already in place.
struct AssetPopupsTest : GameScreensTest {
    AssetPopupsTest() {
        InstallSettings(project);
        InstallInventoryScreens(project);
        InstallInventoryModuleScene(project);
        InstallClaimReward(project);
        InstallSwapItem(project);
        Start();
    }
};

} // namespace

TEST_F(AssetPopupsTest, WhatIsAskedForIsGivenWhole) {
    int thanks = 0, told = 0;
    // Only signals whose type is "provide_assets" are counted, so other quest news sent meanwhile
    // cannot spoil the total.
    const Subscription quest = project.Signals().Subscribe<TrackingQuestSignal>(
        [&](const TrackingQuestSignal& news) { told += news.RequirementType == "provide_assets"; });
    // The same wish opens the popup twice, so both counters add up over the refused try and the
    // granted one.
    const ProvidePopupModel wish{{{"gold", 30.5f, "Currency"}, {"stone", 2, "Currency"}}, 1, [&] { ++thanks; }};
    Own("gold", 100);
    Open<ProvidePopupPresenter>(wish);
    // 30.5 is shown as 30: the fraction is dropped, where rounding up would give 31.
    EXPECT_EQ(TextOf("ProvidePopupView/requiredItemsAdapter/assetValue"), "30");
    Press("submitBtn");
    EXPECT_EQ(Owned("gold"), 100) << "he has no stone";
    Press("closeBtn");
    Frames(30);

    // Now both amounts are covered, and the 2 stones go down to exactly 0. The totals of 1 below
    // also prove that the refused press caused neither the callback nor the signal.
    Own("stone", 2);
    Open<ProvidePopupPresenter>(wish);
    Press("submitBtn");
    Frames(30);
    EXPECT_EQ(Owned("stone"), 0);
    EXPECT_EQ(thanks, 1);
    EXPECT_EQ(told, 1);
    EXPECT_FALSE(IsShown("ProvidePopupView"));
}

TEST_F(AssetPopupsTest, EachThingTellsWhatItIs) {
    // The two drops differ in type, and the type decides which view a tap opens: the item gets the
    // detail view, the currency the smaller info popup.
    AssetList drops{std::make_shared<Asset>("gold", 3.f, "Currency"), std::make_shared<Asset>("W_Axe", 1.f, "Item")};
    Open<ShowPossibleDropPopupPresenter>(ShowPossibleDropPopupModel{drops});
    auto tap = [&](int index) {
        Press(*Find<ClaimRewardAdapter>("possibleDropAdapter").CellAt(index)->Root->FindBelow("btnShowInfo"));
        Frames(30);
    };
    tap(1);
    EXPECT_TRUE(IsShown("ShowDetailView"));
    // Going back uncovers the drop popup again, whose cells the next tap needs.
    screens->GoBack();
    Frames(30);
    tap(0);
    EXPECT_TRUE(IsShown("AssetInfoPopupView"));
    screens->CloseAllScreen<>();
    Frames(30);

    Own("gold", 100);
    Own("iron_ore", 7);
    Open<InventoryScreenPresenter>(InventoryScreenModel{.TabIndex = 2});
    Frames(3);
    Press(*Find<StorageItemAdapter>("storageItemAdapter").CellAt(0)->Root);
    Frames(30);
    EXPECT_TRUE(IsShown("AssetInfoPopupView"));
    screens->CloseAllScreen<>();
    Frames(30);

    Ticket map;
    // Level 17 turns the frame into card_epic. The same blueprint given as a plain asset, without
    // a level, gets card_common in the next test.
    map.Id = "mine", map.BlueprintId = "Map_HollowOak", map.CurrentLevel = 17;
    Inventory().AddExpeditionTicket(std::make_shared<Ticket>(map));
    Open<InventoryScreenPresenter>(InventoryScreenModel{.TabIndex = 2});
    Frames(3);
    auto& owned = Find<StorageItemAdapter>("storageItemAdapter");
    // The ticket is expected at the end of the list, so the last cell is pressed, however many
    // currencies come before it.
    Press(*owned.CellAt(owned.Count() - 1)->Root);
    Frames(30);
    EXPECT_EQ(Find<TicketShardIconPrefabView>("AssetInfoPopupView/TicketShard").shardFrame->Sprite, "card_epic")
        << "as rare as its level makes it";
}

// A hero shard and a ticket get a framed prefab inside iconContainer, while gold uses the plain
// assetIcon.
TEST_F(AssetPopupsTest, SomePicturesArePutTogether) {
    AssetList things;
    for (auto [id, type] : {std::pair("arthur_heroshard", "Currency"), std::pair("Map_HollowOak", "Ticket"),
                            std::pair("gold", "Currency")})
        things.push_back(std::make_shared<Asset>(id, 1.f, type));
    Open<ShowPossibleDropPopupPresenter>(ShowPossibleDropPopupModel{things});
    auto cell = [&](int index) {
        return Find<ClaimRewardAdapter>("possibleDropAdapter").CellAt(index)->Get<AssetItemView>();
    };
    EXPECT_EQ(cell(0)->iconContainer->GetInChildren<HeroShardIconPrefabView>()->shardFrame->Sprite, "Frame_Grey");
    EXPECT_EQ(cell(1)->iconContainer->GetInChildren<TicketShardIconPrefabView>()->shardFrame->Sprite, "card_common");
    // The plain icon must be off here, or it would be drawn along with the ticket's own picture.
    EXPECT_FALSE(cell(1)->assetIcon->Owner().IsActive());
    EXPECT_TRUE(cell(2)->assetIcon->Owner().IsActive());
}

} // namespace Game
