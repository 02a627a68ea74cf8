// Whatever a store or a rewarded video does during a purchase, the player keeps the money or gets the goods.

#include "Engine/Services/Ads.h"
#include "Engine/Services/Store.h"
#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Rules/Shop/ShopManager.h"
#include "Game/Rules/UserData/UnlockManager.h"
#include "Game/Screens/ShopScreens/GachaReveal.h"
#include "Journey/Player.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Support/Worlds.h"

using namespace Game;

namespace {

// The constructor gives the player money on top of whatever he starts with, so the tests note a
// balance first and check only the difference. Buy then leaves the outcome in answer, and Has
// reads the wallet.
struct PurchaseTest : SeenWorldsTest {
    PurchaseTest() {
        wallet.Add("gem", 50);
        wallet.Add("gold", 500);
        Frames(60); // the store and the films are ready
    }

    // Resetting answer keeps an earlier outcome from passing for this one. Sixty frames give the
    // store or the film time to finish; if neither callback has run by then, answer is still
    // "none", which means that the purchase is pending.
    void Buy(ShopManager::Package package) {
        answer = "none";
        shop.PurchaseExchangePackage(
            std::move(package), 1,
            [this](const TransactionResult& result) {
                answer = "bought";
                // Handing over the goods is a second step that nobody waits for here, so the
                // frames at the end of Buy must cover it too.
                Get<TransactionManager>().ReceivePayouts(result).Forget();
            },
            [this](const Error&) { answer = "refused"; });
        Frames(60);
    }
    int Has(const char* currency) { return wallet.Get(currency)->Get(); }

    // These references are bound before the constructor's body runs, which is why it can already
    // fill the wallet.
    ShopManager& shop = Get<ShopManager>();
    WalletManager& wallet = Get<WalletManager>();
    LocalStore& store = Get<LocalStore>();
    LocalAds& films = Get<LocalAds>();
    std::string answer;
};

} // namespace

// One package goes through three store behaviours in a row, and each part builds on the balance of
// the one before: gems, gems, gems + 100, gems + 200.
TEST_F(PurchaseTest, TheStoreRefusesHesitatesAndSells) {
    const int gems = Has("gem");
    Log::Capture log;
    auto pouch = [this] { return shop.QueryExchangePackage("gem_pouch"); };
    store.Answer = EAnswer::Fails;
    Buy(pouch());
    EXPECT_EQ(answer, "refused");
    EXPECT_EQ(Has("gem"), gems);
    // A store that fails is an ordinary outcome, so the player is refused but nothing may be
    // logged as an error.
    EXPECT_EQ(log.Count(Log::Level::Error), 0u) << "there is no network";

    store.Answer = EAnswer::Succeeds;
    store.Defers = true; // waits for parental approval
    Buy(pouch());
    EXPECT_EQ(answer, "none");
    std::string second;
    // No frame runs between this call and the check, so the refusal must come within the call
    // itself, while the first purchase is still pending.
    shop.PurchaseExchangePackage(pouch(), 1, {}, [&](const Error& error) { second = error.what(); });
    EXPECT_EQ(second, "Transaction in progress");
    EXPECT_EQ(Has("gem"), gems);
    // The callbacks given to the earlier Buy are still held, and approval lets the first of them
    // set answer.
    store.Approve();
    Frames(60);
    EXPECT_EQ(answer, "bought");
    EXPECT_EQ(Has("gem"), gems + 100);

    // This purchase also shows that the finished one no longer blocks the next.
    store.Defers = false;
    Buy(pouch());
    EXPECT_EQ(Has("gem"), gems + 200);
}

TEST_F(PurchaseTest, AFilmThatEndsEarlyCostsNothing) {
    ExchangePackageRecord row{.PackageId = "both", .DefaultUnlock = true};
    row.Payouts.emplace_back("gold", 70, "Currency");
    // The price has two parts, 20 gems and one film, and the package can be bought once. Gems
    // taken for a film that was not watched to its end would be missing from the balance below.
    row.PurchaseOptions.push_back({.LimitAmount = 1, .Costs = {{"gem", 20, "Currency"}, {"", 1, "Ads"}}});
    auto package = std::make_shared<ExchangePackageData>(row, "both");
    const int gems = Has("gem"), gold = Has("gold");
    {
        Log::Capture log;
        films.EarnsReward = false;
        Buy(package);
    }
    EXPECT_EQ(answer, "refused");
    EXPECT_EQ(Has("gem"), gems);
    // A refused attempt must not use up the limit, or the second Buy of this same object would
    // have nothing left to sell.
    EXPECT_EQ(package->PurchaseOptions[0].RemainAmount(), 1);

    films.EarnsReward = true;
    Buy(package);
    EXPECT_EQ(answer, "bought");
    EXPECT_EQ(Has("gem"), gems - 20);
    EXPECT_EQ(Has("gold"), gold + 70);
    EXPECT_EQ(package->PurchaseOptions[0].RemainAmount(), 0);
}

TEST(MissingAssetTest, TheToastLeadsToTheShopUnlessTheHeroIsDead) {
    Player player;
    player.Start();
    player.Wait(3);
    player.Get<UnlockManager>().TryAddNewUnlockFeature("shop");
    auto& wallet = player.Get<WalletManager>();
    // Paying out the exact balance leaves zero gems, however many the player started with.
    wallet.Pay("gem", wallet.Get("gem")->Get());
    auto& shop = player.Get<ShopManager>();
    auto buy = [&] {
        shop.PurchaseExchangePackage(shop.QueryExchangePackage("gold_small"), 1, {});
        player.Wait(0.1f);
    };
    // The hero dies and revives through this one reference, so the full value is kept aside before
    // it is set to zero.
    StatDataElement& health = *player.World().Edit<StatHashMap>(player.Hero()).Find("Health");
    const float full = health.BaseValue;
    health.SetBaseValue(0);
    buy();
    EXPECT_FALSE(player.Sees("ButtonToastView"));
    health.SetBaseValue(full);
    // The same purchase is tried again with a living hero, so only his health can explain why the
    // toast now has a button.
    buy();
    player.Tap("ButtonToastView/button");
    player.Wait(1);
    EXPECT_TRUE(player.Sees("ShopScreenView"));
    EXPECT_FALSE(player.Sees("ButtonToastView"));

    // A chest's result lies above the shop: there is nowhere to go.
    AssetList won{std::make_shared<Asset>("W_Bow", 1.f, "Item")};
    GachaResutlModel result{TransactionResult("test", won), shop.QueryExchangePackage("gacha_weapon_ten")};
    // The shop opened by the tap above is still there, and this result is laid over it.
    player.Get<ScreenManager>().OpenScreen<GachaResultPresenter>(result).Forget();
    player.Wait(3);
    player.Tap("GachaResultView/continueButton");
    EXPECT_TRUE(player.Sees("TextOnlyToastView"));
    EXPECT_FALSE(player.Sees("ButtonToastView"));
}
