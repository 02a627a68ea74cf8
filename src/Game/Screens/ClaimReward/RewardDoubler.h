#pragma once
// Button that doubles a popup's rewards for a rewarded advertisement, once. Hidden while no advertisement is ready.
//
//     doubler.Offer(View->btnDoubleReward, {.Popup = "TowerResultPopup", .PackageId = …, .Won = model.Assets, …});
//     doubler.Withdraw(); // popup closed: an advertisement that ends now grants nothing, and isn't counted

#include "Game/Rules/Shop/PurchaseButton.h"

namespace Game {

class RewardDoubler {
public:
    struct Wish {
        std::string_view Popup; // for the log
        std::string PackageId;  // the package with the advertisement as price; empty: no button
        std::string_view Location;
        AssetList Won;
        std::function<void(AssetList)> OnDoubled; // called after granting, with the doubled rewards to show
        std::function<void()> OnBegin, OnFailed;  // the advertisement starts; it was not watched to the end
    };

    RewardDoubler(ShopManager& shop, const ExchangePackageBlueprint& packages, TransactionManager& transactions)
        : shop(shop), packages(packages), transactions(transactions) {}

    void Offer(Ref<PurchaseButton> button, Wish wish);
    void Withdraw() {
        offer = nullptr;
        waiting.End();
    }

private:
    void Bind();
    ShopManager::Package FindPackage() const;
    Task<> Double();

    ShopManager& shop;
    const ExchangePackageBlueprint& packages;
    TransactionManager& transactions;
    Ref<PurchaseButton> button;
    std::shared_ptr<Wish> offer; // the current one; null after Withdraw
    Subscription waiting;        // until an advertisement is ready
};

} // namespace Game
