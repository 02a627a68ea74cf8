#pragma once
// Toasts of failed payments: they name the missing asset, with a button that opens the shop if it is sold there.

#include "Engine/Inject/Arguments.h"
#include "Game/Rules/Services/PayServices.h"

namespace Kit {
class ScreenManager;
}

namespace Game {

class AssetService;
class ShopManager;
class ToastMessageService;
class UnlockManager;
class UserDataManager;

class PaymentToasts final : public IPaymentToasts {
public:
    PaymentToasts(const AssetService& assets, ToastMessageService& toasts, ScreenManager& screens,
                  Lazy<UserDataManager> user, Lazy<UnlockManager> unlocks, Lazy<ShopManager> shop)
        : assets(assets), toasts(toasts), screens(screens), user(user), unlocks(unlocks), shop(shop) {}

    void TellMissing(const CostRecord& cost) override;
    void ShowText(const std::string& key, const std::string& argument) override;

private:
    bool CanOpenShop() const;

    const AssetService& assets;
    ToastMessageService& toasts;
    ScreenManager& screens;
    // Lazy, since all of these pay through PayServices, which depends on this.
    Lazy<UserDataManager> user;
    Lazy<UnlockManager> unlocks;
    Lazy<ShopManager> shop;
};

} // namespace Game
