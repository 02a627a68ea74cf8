// Exchange packages: limits, prices and payouts are exactly those of the table.

#include "Game/Rules/Services/DateTimeExtension.h"
#include "Game/Rules/Services/PayServices.h"
#include "Game/Rules/Shop/PurchaseButton.h"
#include "Kit/UIModule/RootUICanvas.h"
#include "Support/GameScreens.h"

namespace Game {
namespace {

struct ShopTest : GameScreensTest {
    ShopTest() {
        // Set before the shop is installed and started, so that daily limits begin at a known
        // time. The clock is shared by the whole process, which is why the destructor resets it.
        Clock::Set(DateTime(2026, 3, 18, 15, 30, 0, DateKind::Utc)); // a Wednesday
        InstallShop(project);
        Start();
        Own("gem", 100);
        Own("gold", 0);
    }
    ~ShopTest() override { Clock::Reset(); }

    // Result of the purchase: "bought", or the reason why it failed.
    std::string Buy(ShopManager::Package package, int quantity = 1) {
        // Stays "none" if neither callback has run by the time the frames are over.
        std::string answer = "none";
        shop().PurchaseExchangePackage(
            std::move(package), quantity,
            [&](const TransactionResult& result) {
                answer = "bought";
                // The purchase takes the price but leaves the payout to this callback; without it
                // the gems would go and no gold would come.
                project.Resolve<TransactionManager>().ReceivePayouts(result).Forget();
            },
            [&](const Error& error) { answer = error.what(); });
        // Gives the purchase time to finish. The callbacks hold a reference to the local answer,
        // so they have to run before this function returns.
        Frames(5);
        return answer;
    }
    ShopManager& shop() { return project.Resolve<ShopManager>(); }
};

// Days, weeks, months and years begin at calendar borders, a week on Sunday, 15 March. Other
// periods are counted from the previous time: from 09:10, six hours lead to 15:10, and a seventh
// would pass the current 15:30. A period of 0 returns the previous time unchanged.
TEST(Periods, BeginWhereTheCalendarSaysSo) {
    Clock::Set(DateTime(2026, 3, 18, 15, 30, 0, DateKind::Utc));
    constexpr int day = 86'400;
    struct {
        const char* previous;
        int period;
        const char* expected;
    } cases[] = {
        {"2026-03-13T09:00:00Z", day, "2026-03-18T00:00:00.0000000Z"},
        {"2026-03-10T09:00:00Z", 7 * day, "2026-03-15T00:00:00.0000000Z"},
        {"2026-03-10T09:00:00Z", 30 * day, "2026-03-01T00:00:00.0000000Z"},
        {"2025-05-05T09:00:00Z", 365 * day, "2026-01-01T00:00:00.0000000Z"},
        {"2026-03-18T09:10:00Z", 3600, "2026-03-18T15:10:00.0000000Z"},
        {"2026-03-18T09:10:00Z", 0, "2026-03-18T09:10:00.0000000Z"},
    };
    for (auto& c : cases)
        EXPECT_EQ(GetNearestTimeFromPeriod(*DateTime::Parse(c.previous), c.period).ToIso(), c.expected) << c.period;
    Clock::Reset();
}

TEST_F(ShopTest, APackageCostsWhatItSays) {
    // Two packages at 20 gems and 500 gold each: 100 - 40 leaves 60 gems. The failed purchase
    // below must leave that balance alone.
    EXPECT_EQ(Buy(shop().QueryExchangePackage("gold_small"), 2), "bought");
    EXPECT_EQ(Owned("gem"), 60);
    EXPECT_EQ(Owned("gold"), 1000);
    EXPECT_EQ(Buy(shop().QueryExchangePackage("gold_large")), "Payment service Currency: not enough gem");
    EXPECT_EQ(Owned("gem"), 60);
    EXPECT_EQ(Buy(nullptr), "Package is null");
}

// The first available option is offered.
TEST_F(ShopTest, TheFirstOneOfADayIsFree) {
    // Both copies are taken while the free option is still open. Buying the second one must go by
    // what has been bought since, so it costs 10 gems.
    const auto early = shop().QueryExchangePackage("revive"), other = shop().QueryExchangePackage("revive");
    EXPECT_EQ(Buy(early), "bought");
    EXPECT_EQ(Owned("gem"), 100);
    EXPECT_EQ(Buy(other), "bought"); // bought on a screen that still shows it as free
    EXPECT_EQ(Owned("gem"), 90);
    // Nine hours after 15:30 it is 00:30 of the next day, and the free option is back.
    Clock::Advance(9 * 3600); // past midnight
    EXPECT_EQ(Buy(shop().QueryExchangePackage("revive")), "bought");
    EXPECT_EQ(Owned("gem"), 90);
}

// The scene is unloaded during the chest animation; the next scene has granted the rewards already.
TEST_F(ShopTest, WhatIsOwedIsGivenOnce) {
    const TransactionResult drawn("chest",
                                  AssetList{std::make_shared<Asset>("gold", 50.f, AssetDefaultType::Currency)});
    // Taking the debt pays the 50 gold and clears it, so the later Receive for the same result
    // adds nothing. Owed anew, the same result is paid by Receive itself, which makes 100.
    shop().Owe(drawn);
    for (const TransactionResult& owed : shop().TakeOwed())
        project.Resolve<TransactionManager>().ReceivePayouts(owed).Forget();
    shop().Receive(drawn).Forget();
    EXPECT_EQ(Owned("gold"), 50);
    shop().Owe(drawn);
    shop().Receive(drawn).Forget();
    EXPECT_EQ(Owned("gold"), 100);
}

TEST_F(ShopTest, WhatIsMissingIsNamed) {
    auto told = [&] {
        Frames(1);
        const std::string text = TextOf("TextOnlyToastView/text");
        // Lets the toast go away, so that the next call does not read the old text.
        Frames(180);
        return text;
    };
    Own("gem", 0);
    EXPECT_NE(Buy(shop().QueryExchangePackage("gold_small")), "bought");
    EXPECT_EQ(told(), "Not enough: Gem");
    // The balance is 0 gems here, but a cost of 0 is still covered, so the stone is named.
    project.Resolve<PayServices>().TellMissing({{"gem", 0, "Currency"}, {"stone", 5, "Currency"}});
    EXPECT_EQ(told(), "Not enough: Stone");
    EXPECT_EQ(Buy(shop().QueryExchangePackage("daily_gift")), "bought");
    // Both callbacks may be empty. The gift's limit is used up by the purchase above, and the
    // toast is the only answer.
    shop().PurchaseExchangePackage(shop().QueryExchangePackage("daily_gift"), 1, {}, {});
    EXPECT_EQ(told(), "Not available right now");
}

// Toasts lead to the shop only while it sells what is missing.
TEST_F(ShopTest, ABoughtOutPackageIsNotForSale) {
    EXPECT_TRUE(shop().IsForSale("luna_heroshard"));
    const auto bag = shop().QueryExchangePackage("hero_luna");
    bag->Unlock();
    // Uses up the option directly, without paying. The shop sees it only once the package is
    // stored among the purchased ones.
    bag->PurchaseOptions.front().OnPurchase(1);
    shop().Data->PurchasedPackages["hero_luna"] = bag;
    EXPECT_FALSE(shop().IsForSale("luna_heroshard"));
    EXPECT_TRUE(shop().IsForSale("gem"));
}

// An offer is for sale only from Unlock() until its 60 seconds are over. A second Unlock() starts
// the time again, and the limit of 1 then ends the offer for good.
TEST_F(ShopTest, AnOfferOfItsOwnEnds) {
    ExchangePackageRecord row{.PackageId = "offer", .AvailableTime = 60};
    row.PurchaseOptions.push_back({.LimitAmount = 1, .Costs = {{"", 1, "Free"}}});
    auto offer = std::make_shared<ExchangePackageData>(row, "today");
    EXPECT_EQ(Buy(offer), "Package not available"); // locked
    offer->Unlock();
    Clock::Advance(61);
    EXPECT_EQ(Buy(offer), "Package not available");
    offer->Unlock();
    EXPECT_EQ(Buy(offer), "bought");
    EXPECT_FALSE(offer->IsExistPurchaseOption());
    EXPECT_EQ(shop().Data->PurchasedPackages.size(), 1u);
}

TEST_F(ShopTest, TheButtonShowsThePriceAndBuysOnce) {
    Object& object = Instantiate("PurchaseButton", &screens->RootUICanvas->Owner());
    auto& button = *object.Get<PurchaseButton>();
    button.BindData("gold_small");
    // The second binding must replace the first completely. A press that still bought gold_small
    // would cost 20 gems and add 500 gold, instead of the gift's 5 gems and 60 gold.
    button.BindData("daily_gift");
    EXPECT_TRUE(button.notifyBadge->IsSetActive());
    EXPECT_EQ(button.txtPurchaseLeft->Value, "1 left");
    button.Button().Press();
    Frames(5);
    EXPECT_EQ(Owned("gem"), 105);
    EXPECT_EQ(Owned("gold"), 60);
    button.BindData("gold_small");
    EXPECT_NE(button.txtPrice->Value.find("20"), std::string::npos);
    // This package has no limit to show, so the label left by the gift must be hidden.
    EXPECT_FALSE(button.txtPurchaseLeft->Owner().IsSetActive());
    int taps = 0;
    // With a bypass the press only calls the given function, so the gems stay at 105.
    button.BindBypassPurchase([&] { ++taps; }, "shop_title");
    button.Button().Press();
    EXPECT_EQ(taps, 1);
    EXPECT_EQ(Owned("gem"), 105);
}

} // namespace
} // namespace Game
