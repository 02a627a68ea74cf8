/*
 * Keeps what a tap charges equal to what the button displays. BindData asks the shop for the
 * option to buy, shows its price and installs a tap handler that remembers this option. On a tap
 * the shop is asked again, and a different option leads to a new binding instead of a payment.
 * While the package waits for a limit, a countdown runs that binds it again at the end. The
 * callback for the payout doesn't use the button, so it works after the button is gone.
 */
#include "Game/Rules/Shop/PurchaseButton.h"

#include "Engine/Async/Timers.h"
#include "Engine/UI/EventSystem.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Services/DateTimeExtension.h"
#include "Game/Rules/Services/IRewardService.h"
#include "Kit/Localization/TextLocalizer.h"

namespace Game {

namespace {

bool IsGift(const CostRecord& cost) {
    return cost.PaymentType == PaymentTypes::Ads || cost.PaymentType == PaymentTypes::Free;
}

// Shortest time until an option's limit is reset: 0 or less when that is due, endless when none ever is.
TimeSpan ComesBackIn(ExchangePackageData& package) {
    // The largest value is the neutral start: waits of 500 and 200 ticks give 200, and no options
    // at all leave it endless.
    TimeSpan shortest{std::numeric_limits<int64_t>::max()};
    for (const PurchaseOptionData& option : package.PurchaseOptions) shortest = std::min(shortest, option.RefreshIn());
    return shortest;
}

} // namespace

// The package's current state, and the option that a tap would buy.
std::pair<ShopManager::Package, size_t> PurchaseButton::AsItIsNow(const ExchangePackageData& package,
                                                                  int quantity) const {
    auto now = services->Shop.QueryExchangePackage(package.InstancePackageId, package.BlueprintId);
    PurchaseOptionData* option = nullptr;
    // An empty result means that nothing can be bought now. The tap then still goes on to the
    // purchase, which tells the player why.
    if (!now || !services->Shop.TryGetPossiblePurchaseOptions(now, quantity, option)) return {};
    // An index, since the package queried here may be another object than the bound one. For the
    // third option it is 2.
    const size_t place = option - now->PurchaseOptions.data();
    return {std::move(now), place};
}

void PurchaseButton::BindData(const std::string& packageId, PurchaseOrder order) {
    EnsureConstructed();
    BindData(services->Shop.QueryExchangePackage(packageId), std::move(order));
}

void PurchaseButton::BindData(ShopManager::Package package, PurchaseOrder order) {
    EnsureConstructed();
    Owner().SetActive(package != nullptr);
    if (!package) return;
    // Written into the order, so that the tap and later bindings use the same quantity.
    if (order.Quantity < 1) order.Quantity = quantity;

    PurchaseOptionData* option = nullptr;
    // If this returns false, option still points to the last one tried, whose price is then
    // displayed as one that can't be paid.
    const bool canPurchase = services->Shop.TryGetPossiblePurchaseOptions(package, order.Quantity, option);
    const auto& costs = option->Record->Costs;
    const std::string price = services->Shop.GenerateCostText(costs, canPurchase, order.Quantity);
    if (order.LabelKey.empty())
        SetLocalizedText(txtPrice, price);
    else
        Localize(txtPrice, DefaultTable, order.LabelKey, price);
    if (notifyBadge) notifyBadge->SetActive(canPurchase && std::ranges::any_of(costs, IsGift));
    if (txtPurchaseLeft) {
        txtPurchaseLeft->Owner().SetActive(option->IsLimited());
        if (option->IsOneTimePurchase())
            Localize(txtPurchaseLeft, DefaultTable, Texts::ShopPurchaseButtonOneTime);
        else
            Localize(txtPurchaseLeft, DefaultTable, Texts::ShopPurchaseButtonPurchaseLeft, option->RemainAmount());
    }
    ShowWaiting(package, order);
    const size_t shown = option - package->PurchaseOptions.data();
    // Replaces the handler of an earlier binding, so that one tap makes one purchase. The
    // completion is built now, while the button surely exists.
    Button().OnClick.Replace([this, package, order, shown, complete = WhenPaid(package, order)] {
        if (EventSystem::Current().IsHastyClick()) return;
        // Never charges another price than the displayed one, for example on a double tap on a free package.
        if (const auto now = AsItIsNow(*package, order.Quantity); now.second != shown && now.first) {
            EventSystem::Current().IgnoreDoubleTap(); // nobody has seen the new price yet
            const PurchaseOrder again = order;        // a copy, since BindData destroys this lambda
            return BindData(now.first, again);
        }
        // Comes after the price check, so OnTap doesn't run for a tap that only binds again.
        if (order.OnTap) order.OnTap();
        services->Shop.PurchaseExchangePackage(package, order.Quantity, complete, order.OnFailed);
    });
}

PurchaseButton::Completed PurchaseButton::WhenPaid(const ShopManager::Package& package, const PurchaseOrder& order) {
    return [package, order, &services = *services](const TransactionResult& result) {
        if (order.OnComplete) order.OnComplete(result);
        if (!order.OpenRewardPopup) return;
        IRewardService::Claim(services.Rewards, services.Transactions, result);
        services.Signals.Fire(ShopPurchasePackageSuccessSignal{package}); // however the popup is closed
    };
}

void PurchaseButton::ShowWaiting(const ShopManager::Package& package, const PurchaseOrder& order) {
    const bool isLeft =
        std::ranges::any_of(package->PurchaseOptions, [](auto& option) { return option.IsAvailableToPurchase(); });
    // At most one of the two signs is visible: none while an option is left, waiting while a limit
    // can still reset, sold out otherwise.
    const bool comesBack = !isLeft && package->IsExistPurchaseOption();
    if (soldOut) soldOut->SetActive(!isLeft && !comesBack);
    if (waiting) waiting->SetActive(comesBack);
    showTime = nullptr;
    if (comesBack && txtWaiting) {
        showTime = [this, package, order] {
            const TimeSpan left = ComesBackIn(*package);
            txtWaiting->Value = FormatDurationText(left.TotalSeconds());
            if (left.Ticks > 0) return true;
            const PurchaseOrder again = order; // a copy, since BindData destroys this lambda
            // The captures are gone after this call, so only a constant may be returned.
            BindData(package, again);
            return false;
        };
    }
    CountTime();
}

void PurchaseButton::CountTime() {
    // Ends the former timer first, so that at most one runs. OnEnable calls this too, which
    // resumes the countdown of a button that was hidden.
    countdown = {};
    if (showTime && IsActiveAndEnabled()) countdown = Timer::EveryFromNow(1, showTime, TimerClock::Real);
}

void PurchaseButton::BindBypassPurchase(std::function<void()> onTap, std::string_view labelKey) {
    Owner().SetActive(true);
    Button().OnClick.Replace(std::move(onTap));
    Localize(txtPrice, DefaultTable, labelKey);
    if (notifyBadge) notifyBadge->SetActive(false);
    if (txtPurchaseLeft) txtPurchaseLeft->Owner().SetActive(false);
    if (waiting) waiting->SetActive(false);
    if (soldOut) soldOut->SetActive(false);
    // A countdown left from an earlier package would bind that package again and replace onTap.
    showTime = nullptr;
    countdown = {};
}

void PurchaseButton::SetReduceTimeText(double seconds) {
    using LocalizationHelper::GetLocalizedStringWithFallback;
    if (!txtPrice) return;
    const std::string duration = FormatDurationText(seconds);
    const std::string time = GetLocalizedStringWithFallback(DefaultTable, Texts::ShopPurchaseButtonReduceTimeFormat,
                                                            "-" + duration, duration);
    const std::string free = GetLocalizedStringWithFallback(DefaultTable, Texts::ShopPurchaseButtonFree, "Free");
    std::string label =
        GetLocalizedStringWithFallback(DefaultTable, Texts::ShopPurchaseButtonAds, "<sprite name=\"reward_ads\"> Free");
    // Replaces the price within the text by the time.
    auto replace = [&](std::string_view word) {
        const size_t at = label.find(word);
        if (at != label.npos) label.replace(at, word.size(), time);
        return at != label.npos;
    };
    // Stops at the first word found. The fallback label ends in "Free", so a time of "-5m"
    // replaces that word and keeps the picture.
    if (!replace("{0}") && !replace(free) && !replace("Free")) {
        // A search that starts at npos finds nothing, so a label without a picture becomes the
        // time alone.
        const size_t picture = label.find('>', label.find("<sprite"));
        label = picture == label.npos ? time : label.substr(0, picture + 1) + " " + time;
    }
    SetLocalizedText(txtPrice, label);
}

} // namespace Game
