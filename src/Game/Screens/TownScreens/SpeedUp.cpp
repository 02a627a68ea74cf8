/*
 * Turns the time left on a process into an order on a purchase button. Both sellers look the
 * package up through OnSale, read its first payout as seconds, and wrap the caller's callback in
 * Once, which reports the bought time when the transaction completes. SellTime orders as many
 * units as cover the time left, while SellFilm offers a single unit and hides the button if there
 * is none to offer.
 */
#include "Game/Screens/TownScreens/SpeedUp.h"

#include "Game/Data/Constants/LocalizeKeys.h"

namespace Game {

namespace {

// Reported as the bought time when the package gives no positive number of seconds, so that it
// covers any remaining time.
constexpr float AllOfIt = std::numeric_limits<float>::max();

ShopManager::Package OnSale(ShopManager& shop, const SpeedUpPackage& wanted) {
    if (wanted.Id.empty()) return nullptr;
    const ShopManager::Package package = shop.QueryExchangePackage(wanted.Id, wanted.BlueprintId);
    // The null test has to come first, as the rest reads through the package. A payout must exist
    // because SecondsOf takes the first one.
    const bool isOnSale = package && package->IsUnlocked && !package->IsExpired() && !package->Record->Payouts.empty();
    return isOnSale ? package : nullptr;
}

float SecondsOf(const ExchangePackageData& package) { return package.Record->Payouts.front().GetAmount(); }

// Sells once for each binding: a second tap can come before the screen shows what the first one has bought.
ShopManager::Succeeded Once(PurchaseButton& button, TimeBought bought, float seconds) {
    return [button = Ref(&button), bought = std::move(bought), seconds](const TransactionResult&) {
        // Handlers are removed before the callback runs, so that one which the callback adds to
        // the button is kept.
        if (button) button->Button().OnClick.RemoveAll();
        bought(seconds);
    };
}

} // namespace

void SellTime(PurchaseButton& button, ShopManager& shop, const SpeedUpPackage& wanted, double secondsLeft,
              TimeBought bought) {
    const ShopManager::Package package = OnSale(shop, wanted);
    PurchaseOrder order{.Quantity = 1, .LabelKey = Texts::FinishIn, .OpenRewardPopup = false};
    const float each = package ? SecondsOf(*package) : 0;
    // Rounded up: 610 s left at 300 s each gives 3 units, reported as 900 s. With no time left it
    // is still 1 unit.
    if (each > 0) order.Quantity = std::max(1, static_cast<int>(std::ceil(secondsLeft / each)));
    const float seconds = each > 0 ? each * static_cast<float>(order.Quantity) : AllOfIt;
    order.OnComplete = Once(button, std::move(bought), seconds);
    button.BindData(package, std::move(order));
}

void SellFilm(PurchaseButton& button, ShopManager& shop, const SpeedUpPackage& wanted, double secondsLeft,
              TimeBought bought) {
    const ShopManager::Package package = secondsLeft > 0 ? OnSale(shop, wanted) : nullptr;
    const float seconds = package ? SecondsOf(*package) : 0;
    if (seconds <= 0) return button.Owner().SetActive(false);
    button.BindData(package,
                    {.Quantity = 1, .OnComplete = Once(button, std::move(bought), seconds), .OpenRewardPopup = false});
    button.SetReduceTimeText(seconds);
}

} // namespace Game
