#pragma once
// A button that sells a package: its price, how often it can still be bought, and the purchase itself.
//
//     View->speedUp->BindData(params.SpeedUpBuildingPackageId, {.OnComplete = [this](const TransactionResult&) { … }});
//
// It shows the package as it is now; screens bind it again when something was bought.

#include "Engine/UI/Button.h"
#include "Game/Rules/Shop/ShopManager.h"

namespace Game {

struct PurchaseOrder {
    int Quantity = 0;                  // below 1: the button's own
    ShopManager::Succeeded OnComplete; // paid, and not granted yet
    ShopManager::Failed OnFailed;
    std::function<void()> OnTap; // before it is paid
    std::string LabelKey;        // a text around the price, which is its {0}
    bool OpenRewardPopup = true; // grants what was bought, and shows it; otherwise OnComplete does
};

class PurchaseButton : public Component {
public:
    int quantity = 1;
    Ref<Text> txtPrice;
    Ref<Object> notifyBadge; // it costs no money and no currency
    Ref<Text> txtPurchaseLeft;
    // In place of the price while nothing of it can be bought: until a limit begins anew, or for ever.
    Ref<Object> waiting, soldOut;
    Ref<Text> txtWaiting;
    REFLECT(PurchaseButton, quantity, txtPrice, notifyBadge, txtPurchaseLeft, waiting, soldOut, txtWaiting)

    // Hidden when the package can never be bought again.
    void BindData(const std::string& packageId, PurchaseOrder order = {});
    virtual void BindData(ShopManager::Package package, PurchaseOrder order = {});
    // Looks the same, and does something else.
    void BindBypassPurchase(std::function<void()> onTap, std::string_view labelKey);
    // In place of the price: the time that an advertisement saves.
    void SetReduceTimeText(double seconds);

    Engine::Button& Button() { return Owner().Require<Engine::Button>(); }
    void OnEnable() override { CountTime(); }
    void OnDisable() override { countdown = {}; }

protected:
    // It is paid. Hands over what was bought; the button may be gone by then.
    using Completed = std::function<void(const TransactionResult& result)>;
    virtual Completed WhenPaid(const ShopManager::Package& package, const PurchaseOrder& order);

private:
    void ShowWaiting(const ShopManager::Package& package, const PurchaseOrder& order);

    void CountTime();

    std::function<bool()> showTime; // how long it still waits; none while it does not
    Subscription countdown;         // while somebody sees it
};

// "1 h 5 min": the two largest units.
std::string FormatDurationText(double seconds);

} // namespace Game
