#pragma once
// Doubles what lies in a popup, once, for a short film. Its button is only there while such a film can be shown.
//
//     doubler.Offer(View->btnDoubleReward, {.Popup = "TowerResultPopup", .PackageId = …, .Won = model.Assets, …});
//     doubler.Withdraw();                                 // he has left: a film that ends now brings nothing

#include "Game/Rules/Shop/PurchaseButton.h"

namespace Game {

class RewardDoubler {
public:
    struct Wish {
        std::string_view Popup; // for the log
        std::string PackageId;  // what sells it; empty: nothing does
        std::string_view Location;
        AssetList Won;
        std::function<void(AssetList)> OnDoubled; // he has it; all of it, to be shown
        std::function<void()> OnBegin, OnFailed;  // the film begins; he did not see its end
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
    std::shared_ptr<Wish> offer; // the present one
    Subscription waiting;        // for a film
};

} // namespace Game
