#pragma once
// Button that sells an exchange package: shows price and remaining purchases, and makes the purchase.
//
//     View->speedUp->BindData(params.SpeedUpBuildingPackageId, {.OnComplete = [this](const TransactionResult&) { … }});
//
// Shows the state at the time of binding; screens bind it again after a purchase.

#include "Engine/UI/Button.h"
#include "Game/Rules/Shop/ShopManager.h"

namespace Kit {
class ScreenManager;
}

namespace Game {

class IRewardService;

// Services of all purchase buttons. They are the project's: a payment may end in another scene than it began.
struct PurchaseServices {
    IRewardService* Rewards; // null in some tests
    ShopManager& Shop;
    TransactionManager& Transactions;
    ScreenManager& Screens;
    const SignalBus& Signals;
};

struct PurchaseOrder {
    int Quantity = 0;                  // below 1: the button's own
    ShopManager::Succeeded OnComplete; // paid, and not granted yet
    ShopManager::Failed OnFailed;
    std::function<void()> OnTap; // before the payment
    std::string LabelKey;        // localisation key of a text around the price, its {0}
    bool OpenRewardPopup = true; // grants and shows the payout; false: OnComplete does
};

class PurchaseButton : public Component {
public:
    int quantity = 1;
    Ref<Text> txtPrice;
    Ref<Object> notifyBadge; // shown when it costs neither money nor currency
    Ref<Text> txtPurchaseLeft;
    // Shown in place of the price while no option is available: until a limit resets, or permanently.
    Ref<Object> waiting, soldOut;
    Ref<Text> txtWaiting;
    REFLECT(PurchaseButton, quantity, txtPrice, notifyBadge, txtPurchaseLeft, waiting, soldOut, txtWaiting)

    void OnConstructed(const PurchaseServices& services) { this->services = &services; }
    // Hides the button if the package can never be bought again.
    void BindData(const std::string& packageId, PurchaseOrder order = {});
    virtual void BindData(ShopManager::Package package, PurchaseOrder order = {});
    // Looks like a purchase button, but runs `onTap` instead.
    void BindBypassPurchase(std::function<void()> onTap, std::string_view labelKey);
    // Shows the time that an advertisement saves, in place of the price.
    void SetReduceTimeText(double seconds);

    Engine::Button& Button() { return Owner().Require<Engine::Button>(); }
    void OnEnable() override { CountTime(); }
    void OnDisable() override { countdown = {}; }

protected:
    // Called after the payment; the button may have been destroyed by then.
    using Completed = std::function<void(const TransactionResult& result)>;
    virtual Completed WhenPaid(const ShopManager::Package& package, const PurchaseOrder& order);

    const PurchaseServices* services = nullptr;

private:
    std::pair<ShopManager::Package, size_t> AsItIsNow(const ExchangePackageData& package, int quantity) const;
    void ShowWaiting(const ShopManager::Package& package, const PurchaseOrder& order);
    void CountTime();

    std::function<bool()> showTime; // updates the remaining waiting time; empty while it doesn't wait
    Subscription countdown;         // runs while the button is visible
};

} // namespace Game
