#pragma once
// In-app purchases. The store keeps an order open until the game confirms that its goods are saved, so a crash loses
// nothing:
//
//     co_await store.PurchaseProduct("gem_pack");                    // paid
//     wallet.Add("gem", 100); given += store.OrdersToGive("gem_pack"); …      // granted, and noted in the same save
//     store.ConfirmPurchase("gem_pack");                             // closes the order
//
// An unconfirmed order is reported again in the next run. If the save lists it as given, it is only confirmed again.
// Otherwise it is unclaimed: the next purchase of that product uses it instead of charging again.

#include "Engine/Async/Event.h"
#include "Engine/Async/Task.h"
#include "Engine/Base/Ordered.h"
#include "Engine/Services/Store.h"

namespace Engine {
class Container;
}

namespace Platform {

using ProductType = EStoreProduct; // Consumable, NonConsumable, Subscription

struct IAPPurchaseFailedException : Error {
    using Error::Error;
};

class IIapServices {
public:
    virtual ~IIapServices() = default;

    // Products for sale. After a reload of the game only the products are fetched again.
    virtual Task<> Initialize(OrderedMap<std::string, ProductType> catalogue) = 0;
    virtual Task<> PurchaseProduct(std::string productId) = 0;      // done when it is paid; otherwise throws
    virtual void ConfirmPurchase(const std::string& productId) = 0; // the oldest order of this product
    virtual void Confirm(const std::string& productId, const std::string& transactionId) = 0;

    std::function<bool(const std::string& transactionId)> IsGiven;                         // set by the save's owner
    virtual std::vector<std::string> OrdersToGive(const std::string& productId) const = 0; // paid, not confirmed
    virtual std::vector<std::string> UnclaimedProducts() const = 0;                        // one entry for each order
    Event<> OnUnclaimed;

    virtual const StoreProduct* FindProduct(std::string_view productId) const = 0; // null if it is not for sale
    virtual Task<StoreProduct> FetchProduct(std::string productId) = 0;            // waits for the store's answer
    std::string GetLocalizedPriceString(std::string_view productId, std::string_view otherwise) const;
    double GetLocalizedPrice(std::string_view productId, double otherwise) const;
    bool IsProductAvailable(std::string_view productId) const;

    Event<const StoreOrder&> OnPurchaseConfirmed; // the store has closed the order
};

std::unique_ptr<IIapServices> MakeEngineIAPHandler(IStore& store);

void InstallIap(Container& project);

} // namespace Platform
