// Shop screen, gachas and offers: prices, purchases, and what the player owns afterwards.

#include "Game/Screens/ShopScreens/ShopScreen.h"

#include "Engine/UI/EventSystem.h"
#include "Game/Rules/EventTimeline/EventTimeline.h"
#include "Game/Rules/Settings/SettingPopup.h"
#include "Game/Rules/Shop/InterstitialManager.h"
#include "Game/Screens/ClaimReward/RewardService.h"
#include "Game/Screens/InventoryModule/InventoryModule.h"
#include "Game/Screens/InventoryScreens/InventoryScreen.h"
#include "Game/Screens/ShopScreens/GachaRateInfoPopup.h"
#include "Game/Screens/ShopScreens/GachaReveal.h"
#include "Game/Screens/ShopScreens/OfferPopups.h"
#include "Kit/UIModule/RootUICanvas.h"
#include "Support/GameScreens.h"

namespace Game {
namespace {

// Buys in the shop as a player would and compares gems, stored things and owed rewards afterwards.
// A purchase takes the price first and notes what is owed; the things are handed over when the
// chest is opened, so many tests check both moments. Date and balance are fixed for each test,
// which makes countdowns and remaining gems exact. Cards are found by title, and some tests feed
// real touches instead of pressing a button, because there it matters what lies under the finger.
struct ShopScreenTest : GameScreensTest {
    ShopScreenTest() {
        // At 15:30 UTC, eight and a half hours are left until the daily gift returns at midnight.
        Clock::Set(DateTime(2026, 3, 18, 15, 30, 0, DateKind::Utc));
        InstallEventTimeline(project);
        InstallInventoryScreens(project);
        InstallClaimReward(project);
        InstallShop(project);
        InstallOffers(project);
        InstallShopScreens(project);
        Start();
        Own("gem", 1000);
        Own("gold", 0);
        Own("premium_chest_key", 0);
    }
    ~ShopScreenTest() override { Clock::Reset(); }
    ShopManager& shop() { return project.Resolve<ShopManager>(); }
    // The card of a package, by its title.
    Object& Card(const std::string& title) {
        // The same words may stand elsewhere on the canvas, so only a text named "txtTitle" within
        // a shop card counts. Without a match it throws, and one test uses that to prove that a
        // card has gone.
        for (Text* text : screens->RootUICanvas->Owner().GetAllInChildren<Text>()) {
            if (text->Value != title || text->Owner().Name != "txtTitle") continue;
            if (auto* card = text->Owner().GetInParents<ShopItemCommonView>()) return card->Owner();
        }
        throw Error("{0} does not lie there", title);
    }
    PurchaseButton& PriceOf(const std::string& title) { return *Card(title).GetInChildren<PurchaseButton>(); }
    void Tap(Vector2 place, int framesToNext) {
        // Press and release are fed at a position, so the event system decides which control
        // receives them, including one that has just been uncovered.
        for (auto phase : {PointerInput::Down, PointerInput::Up}) EventSystem::Current().Feed({phase, 0, place, {}});
        Frames(framesToNext);
    }
    int Things() { return static_cast<int>(Inventory().GetStorageItems().size()); }
    bool Comes(const char* control) {
        // Waits for at most 900 frames and skips the presentation of rare items on the way.
        // Looking for a control that doesn't exist yet throws. The two lookups are guarded
        // separately, so a missing skip button doesn't keep the loop from looking for the control
        // it waits for.
        for (int i = 0; i < 900; ++i) {
            Frame();
            try {
                if (IsShown("btnSkipAll")) Press("btnSkipAll"); // an item of high rarity is shown first
            } catch (const Error&) {}
            try {
                if (IsShown(control)) return true;
            } catch (const Error&) {} // not there yet
        }
        return false;
    }
};

} // namespace

TEST_F(ShopScreenTest, AGiftIsTakenOnceADay) {
    Open<ShopScreenPresenter>();
    Frames(5);
    PurchaseButton& gift = PriceOf("A Little Something");
    EXPECT_FALSE(gift.waiting->IsSetActive());
    gift.Button().Press();
    Frames(60);
    screens->GoBack(); // as a tap beside the popup does
    Frames(60);
    // The five gems are credited even though the popup was left without its button: 1000 becomes
    // 1005.
    EXPECT_EQ(Owned("gem"), 1005);
    PurchaseButton& taken = PriceOf("A Little Something");
    EXPECT_TRUE(taken.waiting->IsSetActive());
    EXPECT_EQ(taken.txtWaiting->Value, "8h 29m"); // a few seconds have passed
    // Nine hours lead past midnight to about 00:30 of the next day. The frames after it give the
    // open screen time to notice.
    Clock::Advance(9 * 3600);
    Frames(80);
    EXPECT_FALSE(PriceOf("A Little Something").waiting->IsSetActive());
}

TEST_F(ShopScreenTest, AChestOpensAndIsEmptiedOnce) {
    Open<ShopScreenPresenter>();
    Frames(5);
    const int before = Things();
    PriceOf("Ten Pointy Things").Button().Press();
    Frames(5);
    // Ten draws cost 270 gems, so 730 are left. The price is taken at once, while the things wait
    // in "Owed" until the chest is opened.
    EXPECT_EQ(Owned("gem"), 730);
    EXPECT_EQ(Things(), before) << "the chest is closed still";
    EXPECT_EQ(shop().Data->Owed.size(), 1u);
    ASSERT_TRUE(Comes("GachaResultView/btnClose"));
    EXPECT_EQ(Things(), before + 10);
    EXPECT_TRUE(shop().Data->Owed.empty());

    // The button isn't shown yet, so pressing it throws. Only after another 90 frames can it buy
    // the next ten, which leaves 460 gems.
    EXPECT_THROW(Press("GachaResultView/continueButton"), Error) << "a tap that hurries the show pays nothing";
    Frames(90);
    Press("GachaResultView/continueButton"); // and again
    Frames(5);
    EXPECT_EQ(Owned("gem"), 460);
    ASSERT_TRUE(Comes("GachaResultView/btnClose"));
    EXPECT_EQ(Things(), before + 20);
    screens->GoBack();
    Frames(60);
    // Going back from the result must also remove the chest's screen and end in the shop, not in
    // front of an opened chest.
    EXPECT_TRUE(screens->GetScreenInfo<ShopScreenPresenter>()->IsOpened());
    EXPECT_FALSE(IsShown("ChestGachaScreenView"));

    // All screens close during the opening animation.
    PriceOf("Ten Warm Things").Button().Press();
    Frames(20);
    // The price is paid and the chest isn't open yet. Closing everything must hand over the ten
    // things all the same, or they would stay owed.
    screens->CloseAllScreen();
    Frames(60);
    EXPECT_EQ(Things(), before + 30);
    EXPECT_TRUE(shop().Data->Owed.empty());
}

// The button "Take it" of a chest's result covers the shop's button that sells ten draws. Quick taps that go on
// after the result has closed must not buy them.
TEST_F(ShopScreenTest, ImpatientTapsBuyNoFurtherDraws) {
    Open<ShopScreenPresenter>();
    Frames(5);
    Button& ten = PriceOf("Ten Pointy Things").Button();
    ten.Press();
    ASSERT_TRUE(Comes("GachaResultView/btnClose"));
    const Vector2 place = Find<Button>("GachaResultView/btnClose").Transform().ScreenRect().Center();
    auto& list = Find<ShopListSectionAdapter>("ShopScreenView/shopListSectionAdapter");
    // Scrolls by the distance between the two centres, so that the shop's button lies exactly
    // where "Take it" is now.
    list.SetPosition(list.Position() + Vector2{0, ten.Transform().ScreenRect().Center().y - place.y});
    // At 15 frames, the taps are 0.3 seconds apart. The first may close the result, and the later
    // ones land on the shop's button, but each comes too soon after the one before it to count as
    // a new decision.
    for (int taps = 0; taps < 8; ++taps) Tap(place, 15);
    EXPECT_EQ(Owned("gem"), 730);
    // Together with the 15 frames after the last tap this makes 30, or 0.6 seconds, just more than
    // the pause that is asked for. So this tap does buy: 730 less 270 is 460.
    Frames(15);
    Tap(place, 5);
    EXPECT_EQ(Owned("gem"), 460) << "the next draw needs a pause of half a second, no more";
}

// The button that draws again appears a second after "Take it", where the player may still be tapping to skip the cards.
TEST_F(ShopScreenTest, TapsThatSkipTheCardsDontDrawAgain) {
    Open<ShopScreenPresenter>();
    Frames(5);
    PriceOf("Ten Pointy Things").Button().Press();
    ASSERT_TRUE(Comes("GachaResultView/btnClose"));
    const Vector2 place = Find<Button>("GachaResultView/continueButton").Transform().ScreenRect().Center();
    // Twelve taps at 0.3 seconds last 3.6 seconds, well beyond the moment when the button appears.
    // Some of them therefore hit it while it is visible and must still be ignored.
    for (int taps = 0; taps < 12; ++taps) Tap(place, 15);
    EXPECT_EQ(Owned("gem"), 730);
    Frames(15);
    Tap(place, 5);
    EXPECT_EQ(Owned("gem"), 460);
}

TEST_F(ShopScreenTest, EachNewItemIsMarked) {
    Open<ShopScreenPresenter>();
    // Things in storage and things in the current preset both count as owned. With the storage
    // alone, a draw of something the player already wears would be expected to be new. The ids are
    // gathered before the purchase, as it changes them.
    std::set<std::string> owned;
    for (const auto& [id, item] : Inventory().GetStorageItems()) owned.insert(item->BlueprintId);
    for (const auto& [id, item] : User().GetCurrentPreset()) owned.insert(item.BlueprintId);
    PriceOf("Ten Warm Things").Button().Press();
    ASSERT_TRUE(Comes("GachaResultView/btnClose"));
    Frames(60); // the last cards appear
    auto result = screens->GetScreenInfo<GachaResultPresenter>();
    int news = 0, marks = 0;
    for (const auto& asset : result->Model->transactionResult.Assets) {
        // An asset with an amount of 2 is shown as two cards, and both carry the mark, so the
        // amount is added and not just one.
        if (!owned.contains(asset->AssetId)) news += ToInt(asset->Amount); // equal ones are one asset
    }
    for (auto* card : result->View->gachaAssetItemViews->GetAllInChildren<GachaAssetItemView>())
        marks += card->assetStatus->IsSetActive();
    // Guards the comparison below: with no new item at all, zero marks would match and prove
    // nothing.
    EXPECT_GT(news, 1);
    EXPECT_EQ(marks, news);
}

// The first draw of a day is free. Until the button is updated, a second tap must not pay.
TEST_F(ShopScreenTest, NobodyPaysForWhatIsCalledFree) {
    Open<ShopScreenPresenter>();
    Frames(5);
    Engine::Button& gift = PriceOf("Something Pointy").Button();
    gift.Press();
    // No frame passes between the two presses, so the button still says that the draw is free. The
    // second press must neither take gems nor add another chest to what is owed.
    gift.Press();
    Frames(5);
    EXPECT_EQ(Owned("gem"), 1000);
    EXPECT_EQ(shop().Data->Owed.size(), 1u);
}

TEST_F(ShopScreenTest, AnEmptyChestCanBeClosed) {
    // There is nothing to reveal and no package to draw from again. The way out must appear
    // nevertheless, or the player would be stuck on this screen.
    Open<ChestGachaScreenPresenter>(
        ChestGachaScreenModel{TransactionResult("test", AssetList()), OrbType::Weapon, nullptr});
    ASSERT_TRUE(Comes("GachaResultView/btnClose"));
    Press("GachaResultView/btnClose");
    Frames(60);
    EXPECT_FALSE(IsShown("ChestGachaScreenView"));
}

TEST_F(ShopScreenTest, ALimitedTimeChestShowsItsExclusiveItemsUntilItEnds) {
    Clock::Set(DateTime(2027, 1, 10, 23, 0, 0, DateKind::Utc)); // an hour before its end
    Open<ShopScreenPresenter>();
    Frames(5);
    auto& banner = *Card("A Dragon's Trunk").Get<ShopUniqueGachaBannerView>();
    int shown = 0;
    // A button counts only if it is active and its icon has a picture, so an empty place among the
    // four would be noticed.
    for (Button* button : banner.guaranteedItemButtons->GetAllInChildren<Button>(true))
        shown += button->Owner().IsActive() && !button->Owner().Find("card/icon")->Get<Image>()->Sprite.Empty();
    EXPECT_EQ(shown, 4);
    auto& list = Find<ShopListSectionAdapter>("ShopScreenView/shopListSectionAdapter");
    const auto isLuggage = [](const auto& section) { return section->SectionRecord->SectionId == "luggage"; };
    const auto place = static_cast<int>(std::ranges::find_if(list.Models(), isLuggage) - list.Models().begin());
    EXPECT_GT(list.SizeOfItem(place), 900);
    // One second more than the remaining hour, so the event is over when the frames let the open
    // shop react.
    Clock::Advance(3601);
    Frames(90);
    EXPECT_THROW(Card("A Dragon's Trunk"), Error);
    // An ended section gets a negative size that cancels the gap beside it: with a spacing of 20
    // it would be -20. A size of zero would leave a visible hole in the list.
    EXPECT_EQ(list.SizeOfItem(place) + list.Spacing, 0) << "it takes no space";

    // A screen that was opened before can't sell it any more.
    shop().PurchaseExchangePackage(shop().QueryExchangePackage("dragon_trunk"), 1, {});
    Frames(5);
    EXPECT_EQ(Owned("gem"), 1000);

    // The player may still look at his last draw, but can't draw again.
    for (const char* chest : {"dragon_trunk", "gacha_weapon"}) {
        auto result = Open<GachaResultPresenter>(
            GachaResutlModel{TransactionResult("shop", {}), shop().QueryExchangePackage(chest)});
        Frames(90);
        auto rates = Open<GachaRateInfoPopupPresenter>(GachaRateInfoPopupModel{result->Model->ExchangePackageData});
        Frames(60);
        rates->CloseView();
        Frames(60);
        // The comparison needs a string view, as two plain character pointers would be compared by
        // address.
        EXPECT_EQ(result->View->continueButton->Owner().IsSetActive(), chest == std::string_view("gacha_weapon"));
        result->CloseView();
        Frames(60);
    }
}

// Every purchase refreshes the sections.
TEST_F(ShopScreenTest, ARefreshDoesNotMoveTheList) {
    Clock::Set(DateTime(2027, 1, 10, 23, 0, 0, DateKind::Utc));
    Open<ShopScreenPresenter>();
    Frames(5);
    // The ended section shrinks to nothing. The row checked below lies behind it, so its position
    // is right only if the refresh keeps that collapsed size.
    Clock::Advance(3601); // the event of the second section ends
    Frames(90);
    auto& list = Find<ShopListSectionAdapter>("ShopScreenView/shopListSectionAdapter");
    list.ScrollTo(3);
    Frames(5);
    // A row out of view has no cell, so this makes sure that there is a position to compare,
    // before and after the refresh.
    ASSERT_TRUE(list.CellAt(3));
    const float before = list.CellAt(3)->Root->Position().y;
    project.Signals().Fire(RefreshShopSignal{});
    Frames(5);
    ASSERT_TRUE(list.CellAt(3));
    EXPECT_NEAR(list.CellAt(3)->Root->Position().y, before, 1);
}

// The height of a pager doesn't follow from its content.
TEST_F(ShopScreenTest, ATimedPagerReturnsWithItsHeight) {
    std::string events = "Id,StartDateUtc,EndDateUtc,DurationSeconds,RecurringSeconds\n";
    // Each offer runs for 86400 seconds and repeats every 172800, which is one day on and one day
    // off. Starting on the 20th of March, it runs on the 20th, pauses on the 21st and would run
    // again on the 22nd.
    for (const char* offer : {"traveller", "leftovers", "hero_ironclad", "hero_luna", "hero_malphas"})
        events += Format("{0},2026-03-20,2099-12-31,86400,172800\n", offer);
    project.Resolve<EventTimelineBlueprint>().DeserializeFromCsv(events);
    Open<ShopScreenPresenter>();
    Frames(5);
    auto& list = Find<ShopListSectionAdapter>("ShopScreenView/shopListSectionAdapter");
    const auto isPager = [](const auto& section) { return section->SectionRecord->SectionId == "offers"; };
    const auto place = static_cast<int>(std::ranges::find_if(list.Models(), isPager) - list.Models().begin());
    list.ScrollTo(place);
    Frames(5);
    // The fixture's date is the 18th, two days before the first start, so the section begins
    // collapsed and has not been measured with content.
    EXPECT_EQ(list.SizeOfItem(place) + list.Spacing, 0) << "the event has not begun";
    for (const bool isRunning : {true, false, true}) {
        // Noon lies well within each day. The third round sets the clock back to the 20th: what
        // matters is that the pager regains its height after having been collapsed.
        Clock::Set(DateTime(2026, 3, isRunning ? 20 : 21, 12, 0, 0, DateKind::Utc));
        project.Signals().Fire(RefreshShopSignal{});
        Frames(5);
        list.ScrollTo(place); // only a section in view knows whether it has content
        Frames(5);
        EXPECT_EQ(list.SizeOfItem(place) > 500, isRunning) << list.SizeOfItem(place);
    }
}

// Reports of advertisements name the placement.
TEST_F(ShopScreenTest, AdvertisementsHaveTheirPackageAsPlacement) {
    int count = 0;
    for (const auto& [id, package] : project.Resolve<ExchangePackageBlueprint>()) {
        for (const PurchaseOptionRecord& option : package.PurchaseOptions) {
            for (const CostRecord& cost : option.Costs) {
                if (cost.PaymentType != "Ads") continue;
                // The cost of an advertisement names the package that contains it, so a row copied
                // from another package without changing this id fails here.
                EXPECT_EQ(cost.CostAssetId, id);
                ++count;
            }
        }
    }
    // Without any advertisement in the table the loops would check nothing and still pass.
    EXPECT_GT(count, 0);
}

TEST_F(ShopScreenTest, AllChancesAreToldBeforeAnythingIsPaid) {
    const auto chest = shop().QueryExchangePackage("gacha_weapon");
    auto popup = Open<GachaRateInfoPopupPresenter>(GachaRateInfoPopupModel{chest});
    const auto groups = popup->BuildRateGroups(chest.get());
    // The rarest group comes first. Added over all groups, the rates must give 1, apart from
    // rounding; a missing item or group would lower the sum.
    const Rarity order[] = {Rarity::Legendary, Rarity::Epic, Rarity::Rare, Rarity::Common};
    ASSERT_EQ(groups.size(), std::size(order));
    float all = 0;
    for (size_t i = 0; i < groups.size(); ++i) {
        EXPECT_EQ(groups[i].Key.Rarity, order[i]);
        for (const auto& item : groups[i].Items) all += item->DropRate;
    }
    EXPECT_NEAR(all, 1, 1e-3);
    // Needless zeros are dropped, so 0.5 is "50%" and not "50.00%". A rate of 0.00004 is 0.004
    // percent, which rounds to zero at two decimals.
    EXPECT_EQ(GachaRateItemPresenter::FormatRate(0.0525f), "5.25%");
    EXPECT_EQ(GachaRateItemPresenter::FormatRate(0.5f), "50%");
    EXPECT_EQ(GachaRateItemPresenter::FormatRate(0.00004f), "0%");
}

// Each offer has its own picture; purchased offers don't return.
TEST_F(ShopScreenTest, OffersOpenAndAreBoughtOnce) {
    auto& offers = project.Resolve<InterstitialManager>();
    EXPECT_TRUE(offers.ActiveInterstitialOffers().empty());
    // An offer becomes active only once it is verified. Before that the list is empty, whatever
    // the table contains.
    for (const auto& [id, row] : project.Resolve<InterstitialBlueprint>()) offers.Verified(id);
    EXPECT_EQ(offers.ActiveInterstitialOffers().size(), 6u);
    for (const Offer& offer : offers.ActiveInterstitialOffers()) {
        offers.ShowInterstitialOffer(offer);
        Frames(40);
        // The name of the offer's own view is part of the path, so an offer that opened another
        // one's picture would fail.
        EXPECT_TRUE(IsShown(offer->StaticData->PrefabAddressablePath + "/purchaseButton")) << offer->StaticData->Id;
        Press("btnClose");
        Frames(40);
    }
    // An offer is a shared pointer, so this variable follows the purchases made through the popup.
    const Offer newbie = offers.Data->InterstitialOffers["offer_newbie"];
    // The offer may be bought three times for 60 gems each, which takes 1000 down to 820. Only the
    // third purchase closes it and removes it from the six active ones.
    for (int bought = 1; bought <= 3; ++bought) {
        offers.ShowInterstitialOffer(newbie);
        Frames(40);
        Press("ShopNewbieView/purchaseButton");
        Frames(60);
        Press("btnClaim");
        Frames(60);
        EXPECT_EQ(newbie->PurchasedAmount, bought);
    }
    EXPECT_EQ(newbie->State, InterstitialOfferState::Purchased);
    EXPECT_EQ(Owned("gem"), 1000 - 3 * 60);
    EXPECT_EQ(offers.ActiveInterstitialOffers().size(), 5u);
}

// An item of a bundle comes with the player's level; its details show that and its damage before the purchase.
TEST_F(ShopScreenTest, AnOfferedItemIsWhatItsDetailsShow) {
    InstallSettings(project);
    InstallInventoryModuleScene(project); // for the details
    // Any level above the first would do to tell the player's level from a default one.
    User().PlayerLevel().Set(9);
    auto& offers = project.Resolve<InterstitialManager>();
    offers.Verified("offer_newbie");
    offers.ShowInterstitialOffer(offers.Data->InterstitialOffers["offer_newbie"]);
    Frames(40);
    Press("ShopNewbieView/firstItemReward/btnShowInfo");
    Frames(40);
    EXPECT_EQ(TextOf("ShowDetailView/txtLevel"), "Level 9");
    // Read from the details before anything is paid, then compared with the item that really
    // arrives. If no damage row existed, this would stay 0 and the last check would fail for any
    // weapon that does damage.
    float damage = 0;
    for (const StatsItemModel& row : Find<ItemStatAdapter>("ShowDetailView/itemStatAdapter").Models()) {
        if (row.StatName == StatName::Damage) damage = row.StatValue->Get();
    }
    screens->GoBack();
    Frames(40);
    Press("ShopNewbieView/purchaseButton");
    Frames(60);
    const auto& things = Inventory().GetStorageItems();
    const auto axe = std::ranges::find_if(things, [](auto& item) { return item.second->BlueprintId == "W_Axe"; });
    ASSERT_NE(axe, things.end());
    EXPECT_EQ(axe->second->CurrentLevel, 9);
    EXPECT_EQ(axe->second->GetCurrentStatsDict()[StatName::Damage], damage);
}

TEST_F(ShopScreenTest, OffersComeOnceADayAndNeverIntoAFight) {
    auto& offers = project.Resolve<InterstitialManager>();
    // Counts the requests to show an offer, not open popups, so the rules can be checked without
    // closing anything in between.
    int shown = 0;
    bool isFighting = true;
    offers.IsFighting = [&] { return isFighting; };
    const auto heard = project.Signals().Subscribe<ShowInterstitialOfferSignal>([&] { ++shown; });
    offers.Verified("offer_traveller");
    // An offer verified during a fight is kept, not dropped: 200 frames pass in silence, and it
    // comes once the fight is over.
    Frames(200);
    EXPECT_EQ(shown, 0);
    isFighting = false;
    Frames(100);
    EXPECT_EQ(shown, 1);
    offers.ShowActiveInterstitialOfferInQueue(0);
    EXPECT_EQ(shown, 1) << "he has seen it today";
    Clock::Advance(24 * 3600);
    // A new day allows the offer again, but with true the call after a respawn shows nothing. The
    // call with false then does.
    offers.ShowInterstitialOfferAfterRespawn(true);
    EXPECT_EQ(shown, 1);
    offers.ShowInterstitialOfferAfterRespawn(false);
    EXPECT_EQ(shown, 2);
    // Newly verified offers don't wait for the next day, although another one has been shown
    // today. Each of the two comes once, so 2 becomes 4.
    for (const char* offer : {"offer_ironclad", "offer_luna"}) offers.Verified(offer); // unlocked
    Frames(10);
    EXPECT_EQ(shown, 4);
    Clock::Advance(24 * 3600);
    // Three offers are due on this day, but one call shows just one of them. The traveller's was
    // shown before the other two, so it is its turn.
    offers.ShowActiveInterstitialOfferInQueue(0);
    EXPECT_EQ(shown, 5) << "however many there are";
    EXPECT_EQ(offers.Data->InterstitialOffers["offer_traveller"]->LastAutoShow.Date(), Clock::Now().Date())
        << "it was shown longest ago";
}

TEST_F(ShopScreenTest, APriceBeforeADiscountIsToldWhereThereWasOne) {
    // The offer keeps a pointer to this row, so the row must outlive it, and a later change to the
    // row reaches the same offer.
    InterstitialRecord row{.Id = "sale",
                           .Name = "offer_traveller",
                           .ExchangePackageName = {"gold_small"},
                           .ShowDiscount = true,
                           .DiscountValue = 1};
    const Offer offer = std::make_shared<InterstitialOffer>(InterstitialOffer{.StaticData = &row});
    Open<ShopSpecialOfferPresenter>(ShopSpecialOfferModel{offer}); // no division by zero
    EXPECT_FALSE(IsShown("beforeDiscordPrice"));
    row.ExchangePackageName = {};
    Open<ShopSpecialOfferPresenter>(ShopSpecialOfferModel{offer});
    EXPECT_FALSE(IsShown("purchaseButton")) << "there is nothing left to buy";
}

} // namespace Game
