#pragma once
// Things that cost real money. An order is paid first; the store keeps it open until the game confirms that the player has
// his goods. So nothing is lost, whenever the game dies in between:
//
//     co_await store.PurchaseProduct("gem_pack");                    // paid
//     wallet.Add("gem", 100); given += store.OrdersToGive("gem_pack"); …      // given, and noted in the same save
//     store.ConfirmPurchase("gem_pack");                             // done
//
// An order that was never confirmed comes again in the next run. If the save says that it was given, the store is told
// once more. Otherwise it is unclaimed: whoever buys that product next gets it for the money that was paid.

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

    // What can be bought. Again after each reload of the game: then only the products are fetched anew.
    virtual Task<> Initialize(OrderedMap<std::string, ProductType> catalogue) = 0;
    virtual Task<> PurchaseProduct(std::string productId) = 0;      // done when it is paid; throws when it is not
    virtual void ConfirmPurchase(const std::string& productId) = 0; // the oldest order of it
    virtual void Confirm(const std::string& productId, const std::string& transactionId) = 0;

    std::function<bool(const std::string& transactionId)> IsGiven;                         // asks the save
    virtual std::vector<std::string> OrdersToGive(const std::string& productId) const = 0; // paid, not confirmed
    virtual std::vector<std::string> UnclaimedProducts() const = 0;                        // one for each order
    Event<> OnUnclaimed;

    virtual const StoreProduct* FindProduct(std::string_view productId) const = 0; // null when the store has none
    virtual Task<StoreProduct> FetchProduct(std::string productId) = 0;            // waits for the store's answer
    std::string GetLocalizedPriceString(std::string_view productId, std::string_view otherwise) const;
    double GetLocalizedPrice(std::string_view productId, double otherwise) const;
    bool IsProductAvailable(std::string_view productId) const;

    Event<const StoreOrder&> OnPurchaseConfirmed; // the store has taken note
};

std::unique_ptr<IIapServices> MakeEngineIAPHandler(IStore& store);

void InstallIap(Container& project);

} // namespace Platform
