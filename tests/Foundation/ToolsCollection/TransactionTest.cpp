// Prices are paid completely or not at all, and rewards are granted once, even if services fail.
#include "Foundation/ToolsCollection/Economy.h"

#include "Engine/Base/Clock.h"
#include "Engine/Data/JsonObjects.h"

namespace Foundation {
namespace {

TEST_F(Economy, MergesAPriceAndPaysItInOrder) {
    auto& transactions = Start();
    std::vector<CostRecord> paid;
    auto listening =
        container.Signals().Subscribe<MakePaymentSuccessSignal>([&](auto& signal) { paid = signal.CostRecords; });
    std::vector<CostRecord> price{{"gold", 10, "Currency"}, {"gold", 5, "Currency"}, {"gem", 1, "Currency"}};
    // One price is 10 + 5 = 15 gold, and seven cost 105, more than the 100 owned. Each gold row
    // alone would pass with 70 or 35, so rows of the same asset must be added up before the check.
    EXPECT_FALSE(transactions.VerifyCosts(price, 7));
    transactions.MakePayments(price, "shop", 2).Result();
    // The signal carries the merged price times two: (10 + 5) * 2 = 30 gold in one record, then 2
    // gems, in the order in which the assets first appear.
    EXPECT_EQ(paid, (std::vector<CostRecord>{{"gold", 30, "Currency"}, {"gem", 2, "Currency"}}));
    EXPECT_EQ(Gold(), 70);
    EXPECT_EQ(wallet.Get("gem")->Get(), 8);
}

TEST_F(Economy, WhatCannotBePaidIsNotPaidInPart) {
    auto& transactions = Start();
    // The gold row can be paid in each case, so the message must come from the second row. The
    // cases are one gem too many, a negative amount, NaN, a payment type in the wrong letter case,
    // a type without a store, and an amount beyond the range of int.
    struct {
        CostRecord second;
        std::string message;
    } cases[] = {
        {{"gem", 11, "Currency"}, "Payment service Currency: not enough gem"},
        {{"gem", -1, "Currency"}, "Payment service Currency: not enough gem"},
        {{"gem", std::nanf(""), "Currency"}, "Payment service Currency: not enough gem"},
        {{"gem", 1, "currency"}, "Payment service currency is not available"},
        {{"gem_pack", 4.99f, "IAP"}, "Payment service IAP: not enough gem_pack"}, // there is no store
        {{"gem", 3e9f, "Currency"}, "Payment service Currency: not enough gem"},
    };
    for (auto& c : cases) {
        std::vector<CostRecord> price{{"gold", 10, "Currency"}, c.second};
        EXPECT_FALSE(transactions.VerifyCosts(price));
        try {
            transactions.BeginTransaction(price, {}, "shop").Result();
            ADD_FAILURE() << c.message;
        } catch (const Error& error) { EXPECT_EQ(error.what(), c.message); }
        // Gold stands first in the price, so a manager that paid row by row without checking the
        // rest would leave 90 here.
        EXPECT_EQ(Gold(), 100);
    }
}

// Four costs, of which one fails: each position, each kind of failure.
TEST_F(Economy, AFailedPartGivesTheOthersBack) {
    const char* types[] = {"a", "b", "c"};
    std::vector<std::shared_ptr<Purse>> purses;
    for (auto type : types) purses.push_back(AddPurse(type));
    auto& transactions = Start();
    int successes = 0;
    auto listening = container.Signals().Subscribe<MakePaymentSuccessSignal>([&] { ++successes; });

    // The gold row goes through the wallet and the other three through purses, so giving back is
    // checked for both kinds of service.
    std::vector<CostRecord> price{{"gold", 40, "Currency"}, {"", 10, "a"}, {"", 20, "b"}, {"", 30, "c"}};
    for (auto mood : {Purse::Refuses, Purse::Throws}) {
        for (auto& failing : purses) {
            failing->Mood = mood;
            for (int turn = 0; turn < 4; ++turn) {
                // Each turn moves the first cost to the end. After four turns the failing cost has
                // stood at each position, and the price is back in its first order for the next
                // purse.
                std::rotate(price.begin(), price.begin() + 1, price.end());
                EXPECT_THROW(transactions.BeginTransaction(price, {}, "shop").Result(), Error);
                EXPECT_EQ(Gold(), 100);
                for (auto& purse : purses) EXPECT_EQ(purse->Owned, 100);
            }
            // Without this the next round would have two failing purses, and the last payment of
            // the test could not succeed.
            failing->Mood = Purse::Pays;
        }
    }
    EXPECT_EQ(successes, 0);
    // The same price goes through once all purses pay again, so the failed tries left nothing
    // behind that blocks it: 100 - 40 = 60 gold.
    transactions.MakePayments(price, "shop").Result();
    EXPECT_EQ(Gold(), 60);
    EXPECT_EQ(successes, 1);
}

// An advertisement can't be refunded, and may never finish.
TEST_F(Economy, NothingIsTakenBeforeTheOutsideWorldHasAnswered) {
    // This service can't give back, so a failure after it has been paid can't be undone by a
    // refund.
    auto outside = AddPurse("outside", false);
    auto& transactions = Start();
    std::vector<CostRecord> price{{"gold", 60, "Currency"}, {"", 1, "outside"}};

    outside->Mood = Purse::Throws;
    EXPECT_THROW(transactions.MakePayments(price, "shop").Result(), Error);
    EXPECT_EQ(Gold(), 100);

    outside->Mood = Purse::NeverAnswers;
    auto paying = transactions.BeginTransaction(price, {}, "shop");
    // Gold is the first row of the price, yet it is still untouched while the second row waits for
    // its answer.
    EXPECT_FALSE(paying.IsDone());
    EXPECT_EQ(Gold(), 100);

    // Spent elsewhere before the service has finished: the payment fails, and the rest of the gold stays.
    wallet.Pay("gold", 50);
    // Lets the waiting payment go on. The purse pays its 1, but only 50 of the 60 gold are left,
    // so the wallet refuses and the payment ends with an exception.
    outside->Answer.Set();
    EXPECT_THROW(paying.Result(), InsufficientAssetException);
    EXPECT_EQ(Gold(), 50);

    // A payment that bought nothing counts for the next try only, even after a restart.
    outside->Mood = Purse::Throws;
    // Writing the data to JSON and reading it back stands for the restart. The payment already
    // made outside survives only if it is kept in WalletData.
    wallet.Data = std::make_shared<WalletData>(ReadJson<WalletData>(JsonText(*wallet.Data)));
    wallet.Add("gold", 70);
    // The purse would throw if it were asked, so success shows that the earlier payment is used
    // instead. The gold is 50 + 70 - 60 = 60.
    transactions.MakePayments(price, "shop").Result();
    EXPECT_EQ(Gold(), 60);
    // The kept payment has been used up, so the purse is asked again and throws, and the gold
    // stays at 60.
    EXPECT_THROW(transactions.MakePayments(price, "shop").Result(), Error);
    EXPECT_EQ(Gold(), 60);
}

// Purchases finish at once, and the two counters let a test tell buying from confirming.
struct TestStore : IProductStore {
    bool IsProductAvailable(const std::string&) const override { return true; }
    Task<> PurchaseProduct(std::string) override {
        ++Purchases;
        co_return;
    }
    void ConfirmPurchase(const std::string&) override { ++Confirmed; }
    int Purchases = 0, Confirmed = 0;
};

TEST_F(Economy, RealMoneyBuysOneThingAtATime) {
    TestStore store;
    container.Bind<IProductStore>().FromInstance(store);
    auto& transactions = Start();
    std::vector<CostRecord> price{{"gem_pack", 4.99f, "IAP"}};
    std::vector<PayoutRecord> gems{{"gem", 100, "Currency"}};
    // Two packs at once are refused by the check and by the transaction alike, before the store is
    // asked, so Purchases stays 0.
    EXPECT_FALSE(transactions.VerifyCosts(price, 2));
    EXPECT_THROW(transactions.BeginTransaction(price, gems, "shop", 2).Result(), Error);
    EXPECT_EQ(store.Purchases, 0);
    EXPECT_TRUE(transactions.VerifyCosts(price));
    TransactionResult bought = transactions.BeginTransaction(price, gems, "shop").Result();
    EXPECT_EQ(bought.Assets[0]->Amount, 100);
    EXPECT_EQ(store.Purchases, 1);
    EXPECT_EQ(store.Confirmed, 0) << "he does not have it yet";
    // Confirming belongs to granting, not to buying. If the game stopped between the two calls,
    // the purchase would still be unconfirmed.
    transactions.ReceivePayouts(bought).Result();
    EXPECT_EQ(store.Confirmed, 1);
}

TEST_F(Economy, AFailingListenerDoesNotUndoAPayment) {
    auto& transactions = Start();
    Log::Capture log;
    // The errors thrown by the two signal listeners and by the wallet listener below must be
    // caught and logged, one entry each, which makes the 3 counted at the end. The payment and its
    // result are not affected.
    auto fail = [](auto&) { throw Error("The label is gone"); };
    auto a = container.Signals().Subscribe<SpendCurrencySignal>(fail);
    auto b = container.Signals().Subscribe<MakePaymentSuccessSignal>(fail);
    bool told = false;
    auto c = wallet.Get("gold")->Subscribe([&](auto&) {
        // Subscribing calls the listener at once with the current balance. The exchange returns
        // false for that first call and true for the next, so it throws only when the gold
        // changes.
        if (std::exchange(told, true)) throw Error("The label is gone");
    });
    std::vector<PayoutRecord> rows{{"gem", 3, "Currency"}};
    auto result = transactions.BeginTransaction({{"gold", 10, "Currency"}}, rows, "shop").Result();
    EXPECT_EQ(Gold(), 90);
    ASSERT_EQ(result.Assets.size(), 1u);
    EXPECT_EQ(log.Count(Log::Level::Error), 3u);
}

struct TestAds : IRewardedAds {
    bool IsAdsInitialized() const override { return true; }
    bool IsRewardedAdReady(const std::string&) const override { return Ready; }
    void ShowRewardedAd(const std::string&, std::function<void()> onCompleted,
                        std::function<void()> onFailed) override {
        (Watched ? onCompleted : onFailed)();
        // Runs after either callback. An advertisement that failed must not turn into a success,
        // and one that was watched must not count twice, so only the first answer may be used.
        onCompleted(); // too late to count
    }
    bool Ready = true, Watched = true;
};

TEST_F(Economy, PaysThreeAdvertisementsStepByStep) {
    TestAds ads;
    container.Bind<IRewardedAds>().FromInstance(ads);
    auto& transactions = Start();
    CostRecord cost{"chest", 3, "Ads"};
    // Two chests at 3 advertisements each make 6 steps, and the value string shows the steps done
    // out of that total.
    auto twice = std::make_shared<PaymentProgress>(cost, 2);
    EXPECT_EQ(twice->ToValueString(), "0/6");
    for (int step = 1; step <= 6; ++step) {
        // Each call shows one advertisement and returns true only when nothing remains, here at
        // the sixth step.
        EXPECT_EQ(transactions.MakePayments({twice}).Result(), step == 6);
        EXPECT_EQ(twice->RemainingAmount, 6 - step);
    }

    auto once = std::make_shared<PaymentProgress>(cost);
    ads.Watched = false;
    // An advertisement that was shown but not watched to its end throws, while one that isn't
    // ready just returns false. Neither moves the progress, which stays at 0/3.
    EXPECT_THROW(transactions.MakePayments({once}).Result(), AdsRewardedFailedException);
    ads.Ready = false;
    EXPECT_FALSE(transactions.MakePayments({once}).Result());
    EXPECT_EQ(once->ToValueString(), "0/3");
    // Paid as an ordinary price, without a progress object, the same unavailable advertisement is
    // an exception instead of false.
    EXPECT_THROW(transactions.MakePayments({cost}, "shop").Result(), InsufficientAssetException);
}

TEST_F(Economy, GrantsAResultOnce) {
    auto torn = AddPurse("torn"), silent = AddPurse("silent"), good = AddPurse("good");
    torn->Mood = Purse::Throws;
    silent->Mood = Purse::NeverAnswers;
    auto& transactions = Start();
    auto give = [](std::string type) { return std::make_shared<Asset>("thing", 7.f, type); };

    Log::Capture log;
    // The copy is made before anything is received and must share the record of that. Otherwise
    // the second call would grant again, and the good purse would hold 114 instead of 107.
    TransactionResult result("chest", {give("torn"), give("unknown"), give("good")}), copy = result;
    // The error of the torn purse is reported only after the others had their turn: the unknown
    // type is logged, and the good purse gets its 7.
    EXPECT_THROW(transactions.ReceivePayouts(result).Result(), Error);
    transactions.ReceivePayouts(copy).Result();
    EXPECT_EQ(good->Owned, 107);
    EXPECT_TRUE(log.Contains("Nobody grants \"unknown\""));

    TransactionResult waiting("chest", {give("silent"), give("good")});
    auto receiving = transactions.ReceivePayouts(waiting);
    EXPECT_FALSE(receiving.IsDone());
    // The first call still waits for the silent purse, but the result already counts as received.
    // The second call ends at once, and the good purse gains 7 only once: 107 + 7 = 114.
    transactions.ReceivePayouts(waiting).Result();
    EXPECT_EQ(good->Owned, 114);
}

// A random reward that contains itself: each unit is 5 gems and, while there are any inside, another chest.
struct ChestPayoutService : IRandomGeneratePayoutService {
    std::string_view AssetType() const override { return "Chest"; }
    // Throws so that a chest which reaches the granting step unopened makes the test fail.
    Task<> ReceivePayout(std::shared_ptr<Asset>, std::string) override { throw Error("A chest is opened first"); }
    bool IsAutoGenerate() const override { return true; }
    AssetList GenerateRandomPayout(const Asset& asset) override {
        AssetList inside{std::make_shared<Asset>("gem", 5 * asset.Amount, "Currency")};
        if (asset.AssetId != "empty") {
            // An endless chest holds another endless one, so opening it has no natural end. Any
            // other chest holds an empty one, which stops after its gems.
            inside.push_back(std::make_shared<Asset>(asset.AssetId == "endless" ? "endless" : "empty", 1.f, "Chest"));
        }
        return inside;
    }
};

TEST_F(Economy, DrawsMergesAndOpensRewards) {
    container.BindInterfacesAndSelf<ChestPayoutService, IPayoutService>();
    auto& transactions = Start();
    std::vector<PayoutRecord> rows{{"gold", 2, "Currency"}, {"gem", 1, "Currency"}, {"big", 1, "Chest"}};
    // The last field is the chance. With 0 the key never appears, which is why only two assets are
    // expected below.
    PayoutRecord never{"key", 1, "Currency", 0};
    rows.push_back(never);
    auto assets = transactions.GetPayoutAssets(rows, 3);
    ASSERT_EQ(assets.size(), 2u);
    EXPECT_EQ(assets[0]->Amount, 6);          // gold
    EXPECT_EQ(assets[1]->Amount, 3 + 15 + 5); // 3 + those of three chests + those of the chest inside

    AssetList again{std::make_shared<Asset>("gem", 5.f, "Currency"), std::make_shared<Asset>("gem", 7.f, "Currency"),
                    std::make_shared<Asset>("gem", 1.f, "Item")};
    // The second pass must give 12 again. If merging added into the assets of the input, the first
    // would already hold 12, and the result would be 19. The gem of type Item stays apart, since
    // the type is part of what makes two assets equal.
    for (int i = 0; i < 2; ++i) {
        auto flat = transactions.FlattenPayoutAssets(again);
        ASSERT_EQ(flat.size(), 2u);
        EXPECT_EQ(flat[0]->Amount, 12);
    }
    // A price is refunded when the reward can't be drawn.
    std::vector<PayoutRecord> endless{{"endless", 1, "Chest"}};
    EXPECT_THROW(transactions.BeginTransaction({{"gold", 10, "Currency"}}, endless, "shop").Result(), Error);
    EXPECT_EQ(Gold(), 100);
}

// Half of the rows are granted half of the time; the same millisecond gives the same result.
TEST_F(Economy, ChancesComeFromTheClock) {
    auto& transactions = Start();
    std::vector<PayoutRecord> rows{{"gold", 1, "Currency", 0.25f}};
    auto draw = [&](int millisecond) {
        // The extra tenth of a millisecond keeps rounding from landing on the millisecond before:
        // 5 becomes 5.1 ms.
        Clock::Set(DateTime(2026, 1, 1) + TimeSpan::Seconds(millisecond / 1000.0 + 0.0001));
        auto assets = transactions.GetPayoutAssets(rows, 10'000);
        return assets.empty() ? 0 : assets[0]->Amount;
    };
    // With a chance of 0.25, 10,000 draws of 1 gold should give about 2,500.
    EXPECT_NEAR(draw(5), 2500, 200);
    EXPECT_EQ(draw(5), draw(5));
    EXPECT_NE(draw(5), draw(6));
    // The clock is shared by the whole process, so a time left set here would reach other tests.
    Clock::Reset();
}

TEST_F(Economy, TwoServicesForOneKeyAreAMistake) {
    // The purse adds a second service for a type that the wallet already serves. The clash must
    // show at the start, not at the first payment.
    AddPurse("Currency");
    EXPECT_THROW(Start(), Error);
}

} // namespace
} // namespace Foundation
