// Buys every package of the shop once, with each of its payment types.

#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/ShopScreens/ShopScreen.h"
#include "Journey/Player.h"
#include "Kit/Localization/StringTables.h"
#include "Kit/UIModule/ScreenManager.h"

#include <gtest/gtest.h>

using namespace Game;

namespace {

// Plays a customer who opens the shop, scrolls to a package, buys it and closes the popups that
// follow. For each payment option the wallet is set to exactly the price with Own, Press finds and
// taps the card, Take returns to the shop, and the balances and storage are compared with the
// table. The clock is set before the player starts, and reset in the destructor because it is
// shared with other tests. The scroll position is kept between purchases, so packages have to be
// asked for in the order of the shop.
struct Cart : testing::Test {
    Cart() {
        Clock::Set(DateTime(2027, 1, 5, 12, 0, 0, DateKind::Utc)); // the limited-time chest is for sale
        player.Start();
    }
    ~Cart() override { Clock::Reset(); }
    void Own(const char* currency, int amount) {
        auto& wallet = player.Get<WalletManager>();
        // Pays away the whole balance first, so the wallet holds exactly `amount` afterwards,
        // whatever was in it.
        wallet.Pay(currency, Has(currency));
        if (amount > 0) wallet.Add(currency, amount);
    }
    int Has(const std::string& currency) {
        const Currency* balance = player.Get<WalletManager>().Get(currency);
        // A currency without an entry in the wallet counts as 0.
        return balance ? balance->Get() : 0;
    }
    size_t Things() { return player.Get<InventoryManager>().GetStorageItems().size(); }

    // Scrolls the shop until the package can be pressed.
    bool Press(const std::string& packageId) {
        const std::string title = Localized(player.Get<ExchangePackageBlueprint>().GetDataById(packageId).PackageName);
        auto& shelves = *player.Get<ScreenManager>().GetScreenInfo<ShopScreenPresenter>()->View->shopListSectionAdapter;
        // Goes on from where the last purchase was made and never back up. One extra step of 300
        // past the maximum makes sure that the end of the list is looked at too.
        for (; at <= shelves.MaxPosition().y + 300; at += 300) {
            shelves.SetPosition({0, at});
            player.Wait(0.1f);
            for (auto* pages : shelves.Owner().GetAllInChildren<ShopPageViewAdapter>()) {
                // A package can be on another page of its shelf; that page is brought up before
                // the cards are searched.
                for (size_t i = 0; i < pages->Models().size(); ++i) {
                    if (pages->Models()[i]->ExchangePackage->BlueprintId == packageId)
                        pages->ScrollTo(static_cast<int>(i));
                }
                player.Wait(0.1f);
            }
            for (auto* card : shelves.Owner().GetAllInChildren<ShopItemCommonView>()) {
                // Cards are recognised by their translated title, not by the package id.
                if (card->txtTitle->Value != title) continue;
                try {
                    player.Tap(card->Owner().GetInChildren<PurchaseButton>()->Owner());
                    return true;
                } catch (const Error&) {} // it lies farther down
            }
        }
        return false;
    }
    // Closes popups until the shop is in front again.
    void Take() {
        player.Wait(1);
        // A purchase can open several popups in a row, so each round taps whichever buttons are
        // there. 60 rounds of 0.25 s give it 15 seconds before it counts as a failure.
        for (int i = 0; i < 60; ++i) {
            for (const char* button : {"btnSkipAll", "btnClaim", "GachaResultView/btnClose"}) {
                if (player.Sees(button)) player.Tap(button);
            }
            player.Wait(0.25f);
            if (player.Get<ScreenManager>().CurrentActiveScreen.Get()->Class().Name == "ShopScreenPresenter") return;
        }
        ADD_FAILURE() << "he does not come back";
    }

    Player player;
    float at = 0; // scroll position
};

} // namespace

TEST_F(Cart, EverythingIsBoughtOnceInEachWay) {
    player.Get<ScreenManager>().OpenScreen<ShopScreenPresenter>().Forget();
    player.Wait(1);
    for (const auto& section : player.Get<ShopManager>().TryGetDefaultShopLayoutRecord()->Sections) {
        for (const auto& lying : section.PackageRecords) {
            const auto& row = player.Get<ExchangePackageBlueprint>().GetDataById(lying.PackageId);
            for (const PurchaseOptionRecord& option : row.PurchaseOptions) {
                // Nothing is left from the option before, so the purchase can only be paid with
                // what the current one costs.
                for (const char* currency : {"gold", "gem", "premium_chest_key"}) Own(currency, 0);
                for (const CostRecord& cost : option.Costs) {
                    if (cost.PaymentType == PaymentTypes::Currency)
                        Own(cost.CostAssetId.c_str(), ToInt(cost.CostAmount));
                }
                const size_t things = Things();
                std::map<std::string, int> before;
                for (const PayoutRecord& payout : row.Payouts) before[payout.PayoutAssetId] = Has(payout.PayoutAssetId);
                // The wallet was changed without the shop, so it is told to refresh before the
                // card is tapped.
                player.Get<SignalBus>().Fire(RefreshShopSignal{});
                ASSERT_TRUE(Press(row.PackageId)) << row.PackageId;
                Take();
                for (const PayoutRecord& payout : row.Payouts) {
                    const bool isDrawn = payout.AssetType == "Gacha";
                    // What a gacha gives isn't known beforehand, so it is counted by how much the
                    // storage grows; other payouts are read from the wallet.
                    const int came = isDrawn ? static_cast<int>(Things() - things)
                                             : Has(payout.PayoutAssetId) - before[payout.PayoutAssetId];
                    EXPECT_EQ(came, payout.PayoutAmount) << row.PackageId << ": " << payout.PayoutAssetId;
                }
                for (const CostRecord& cost : option.Costs) {
                    // The wallet held the exact price, so nothing may remain of it. A currency
                    // that the package also pays out is left out, because its balance rightly
                    // isn't 0 then.
                    const bool isMoney =
                        cost.PaymentType == PaymentTypes::Currency && !before.contains(cost.CostAssetId);
                    EXPECT_EQ(isMoney ? Has(cost.CostAssetId) : 0, 0) << row.PackageId;
                }
            }
        }
    }
}

// The shop opens at player level 4, and interstitial offers at level 5.
TEST_F(Cart, OpensWithTheFourthLevel) {
    auto& user = player.Get<UserDataManager>();
    EXPECT_FALSE(player.Sees("MainScreenView/BtnShop"));
    // Gives experience in portions of 100 until the level is reached, then waits ten seconds and
    // closes each level-up popup that shows up, as it would cover the buttons needed next.
    auto reach = [&](int level) {
        while (user.PlayerLevelValue() < level) user.ReceiveExp(100);
        for (int i = 0; i < 20; ++i) {
            player.Wait(0.5f);
            if (player.Sees("PlayerLevelUpPopupView")) player.Get<ScreenManager>().GoBack();
        }
    };
    reach(4);
    player.Tap("MainScreenView/BtnShop");
    player.Wait(1);
    player.Tap("ShopScreenView/btnClose");
    player.Wait(1);
    reach(5);
    // Here the offer has come up by itself; after it is closed, the button has to bring it back.
    EXPECT_TRUE(player.Sees("ShopNewbieView"));
    player.Get<ScreenManager>().GoBack();
    player.Wait(1);
    player.Tap("openOfferButton");
    player.Wait(1);
    EXPECT_TRUE(player.Sees("ShopNewbieView"));
}
