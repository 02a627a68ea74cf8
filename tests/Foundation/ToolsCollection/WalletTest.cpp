// Balances at the limits of their range, caps, and loading of saved wallets.
#include "Foundation/ToolsCollection/Economy.h"

#include "Engine/Data/JsonObjects.h"

namespace Foundation {
namespace {

constexpr int Most = std::numeric_limits<int>::max(), Least = std::numeric_limits<int>::min();

TEST(Wallet, BalancesNeverWrap) {
    // Sums stop at the ends of the range: Most + 1 stays Most, and 5 - 10 gives 0. A cap limits
    // what is added but takes nothing away: 95 + 10 stops at 100, while 130 over a cap of 100
    // stays 130 after + 5 and falls to 125 after - 5.
    struct {
        int balance;
        std::optional<int> cap;
        int added, expected;
    } cases[] = {
        {10, {}, 5, 15},    {Most, {}, 1, Most}, {5, {}, Most, Most}, {5, {}, -10, 0},     {0, {}, Least, 0},
        {95, 100, 10, 100}, {100, 100, 1, 100},  {130, 100, 5, 130},  {130, 100, -5, 125}, {5, 100, Most, 100},
    };
    for (auto& c : cases) {
        Currency currency("gold", c.balance);
        currency.CurrencyCap = c.cap;
        currency.Add(c.added);
        EXPECT_EQ(currency.Get(), c.expected) << c.balance << " + " << c.added;
    }
    Currency currency("gold", 10);
    EXPECT_FALSE(currency.Remove(11));
    EXPECT_FALSE(currency.Remove(Least)); // a negative price adds nothing
    EXPECT_TRUE(currency.Remove(10));
    EXPECT_EQ(currency.Get(), 0);
}

TEST_F(Economy, PaysWhatItHasAndTellsOfIt) {
    std::vector<int> spent, earned, seen;
    Subscriptions listening;
    listening +=
        container.Signals().Subscribe<SpendCurrencySignal>([&](auto& signal) { spent.push_back(signal.Value); });
    listening +=
        container.Signals().Subscribe<EarnCurrencySignal>([&](auto& signal) { earned.push_back(signal.Value); });
    listening += wallet.Get("key")->Subscribe([&](const Currency& keys) { seen.push_back(keys.Get()); });
    // A price of 6 with 5 keys takes nothing and sends no signal, so neither list gets an entry
    // for it.
    EXPECT_FALSE(wallet.Pay("key", 6));
    EXPECT_TRUE(wallet.Pay("key", 2));
    // Takes what is there and returns the rest: 3 keys are left, so 3 are paid and 2 remain open.
    EXPECT_EQ(wallet.TryPay("key", 5), 2);
    wallet.Add("key", 10);
    // For an unknown currency the whole amount remains open, while adding to one is an error.
    EXPECT_EQ(wallet.TryPay("nothing", 5), 5);
    EXPECT_THROW(wallet.Add("nothing", 5), Error);
    EXPECT_EQ(spent, (std::vector<int>{2, 3}));
    // The signal carries the 10 that were asked for, although the cap of 8 let only 8 into the
    // balance.
    EXPECT_EQ(earned, (std::vector<int>{10}));
    // The first 5 comes from subscribing, which reports the current balance at once.
    EXPECT_EQ(seen, (std::vector<int>{5, 3, 0, 8}));
}

// Amounts are converted from and to float.
TEST_F(Economy, FloatsBecomeWholeUnits) {
    auto& transactions = Start();
    struct {
        float earned;
        int balance;
    } cases[] = {{2.9f, 102}, {std::nanf(""), 100}, {1e20f, Most}, {-1e20f, 0}};
    for (auto& c : cases) {
        // A new currency for each case, so that each starts from 100.
        wallet.Data->Balances["gold"] = std::make_shared<Currency>("gold", 100);
        transactions.ReceivePayout(std::make_shared<Asset>("gold", c.earned, "Currency"), "").Result();
        EXPECT_EQ(Gold(), c.balance) << c.earned;
    }
    wallet.Add("gold", 2);
    // The last case left 0, so the balance is 2 here. A price of 2.9 counts as 2 and can be paid.
    transactions.MakePayments({{"gold", 2.9f, "Currency"}}, "").Result();
    EXPECT_EQ(Gold(), 0);
}

TEST_F(Economy, ASavedWalletKeepsEverything) {
    // The save has a currency that the resources don't list, lacks the gem, and holds 20 keys over
    // a saved cap of 12.
    wallet.Data = std::make_shared<WalletData>(ReadJson<WalletData>(
        R"({"Balances":{"gold":{"Id":"gold","Value":7},"old_coin":{"Id":"old_coin","Value":3},
            "key":{"$type":"Wallet.CapableCurrency, Wallet","Id":"key","Value":20,"CurrencyCap":12}}})"));
    Log::Capture log;
    wallet.OnDataInitialized();
    EXPECT_TRUE(log.Contains("old_coin"));
    // The unlisted coin is kept and only logged, the keys keep both their surplus and their saved
    // cap, and the missing gem is added last with its default of 10.
    EXPECT_EQ(
        JsonText(*wallet.Data),
        R"({"Balances":{"gold":{"Id":"gold","Value":7},"old_coin":{"Id":"old_coin","Value":3},)"
        R"("key":{"$type":"Wallet.CapableCurrency, Wallet","Id":"key","Value":20,"CurrencyCap":12},"gem":{"Id":"gem","Value":10}}})");
    EXPECT_TRUE(wallet.Pay("old_coin", 1));
    wallet.Add("old_coin", 5);
    EXPECT_EQ(wallet.Get("old_coin")->Get(), 7);
}

TEST_F(Economy, MarksWhatThePlayerHasNotSeen) {
    NotifyCurrencyService notify;
    std::vector<std::pair<int, int>> told;
    auto listening = notify.Subscribe(*wallet.Get("gem"), [&](auto& gems) {
        told.push_back({gems.PreviousValue, gems.NewestValue});
    });
    wallet.Add("gem", 5);
    // Moves the previous value to 15 without telling the listener, so the next report is 15 to 16.
    // Paying back down to 15 matches what was seen and is not reported.
    notify.MarkRead("gem");
    wallet.Add("gem", 1);
    wallet.Pay("gem", 1); // the balance that the player has seen
    EXPECT_EQ(told, (std::vector<std::pair<int, int>>{{10, 10}, {10, 15}, {15, 16}}));
}

TEST_F(Economy, RequirementsAskTheirValidator) {
    Start();
    auto& requirements = container.Resolve<RequirementService>();
    // A currency that the wallet lacks counts as 0, which meets a requirement of 0 but not of 1. A
    // type without a validator is not met and gives no info at all, hence the empty current value.
    struct {
        RequirementsRecord record;
        bool met;
        std::optional<int> current;
    } cases[] = {
        {{"gold", 100, "Currency"}, true, 100}, {{"gold", 101, "Currency"}, false, 100},
        {{"dust", 1, "Currency"}, false, 0},    {{"dust", 0, "gather_mine"}, true, 0},
        {{"gold", 1, "weather"}, false, {}},
    };
    for (auto& c : cases) {
        auto info = requirements.GenerateRequirementInfo(c.record);
        EXPECT_EQ(requirements.ValidateRequirement(c.record), c.met);
        EXPECT_EQ(info ? std::optional(info->CurrentValue) : std::nullopt, c.current);
    }
    EXPECT_EQ(requirements.GenerateRequirementInfo(cases[1].record)->RequirementsDescription, "Requires 101 gold");
    EXPECT_TRUE(requirements.ValidateRequirements(std::vector<RequirementsRecord>()));
}

} // namespace
} // namespace Foundation
