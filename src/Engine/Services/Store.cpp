/*
 * Plays an app store without a network and carries each order from purchase through payment to
 * confirmation. Fetch has to run before a purchase can succeed, as it fills the product list that
 * RunPurchase checks. A paid order joins the pending list, which is saved at each change and read
 * again by the constructor, until RunConfirm removes it.
 */
#include "Engine/Services/Store.h"

#include "Engine/Base/Log.h"
#include "Engine/Base/Random.h"
#include "Engine/Data/JsonObjects.h"

namespace Engine {

LocalStore::LocalStore() { FromJson(Recall("store")["Pending"], pending); }

Task<> LocalStore::Connect() { return Reply(); }

Task<> LocalStore::Fetch(std::vector<StoreProduct> catalogue) {
    co_await Reply();
    products.clear();
    for (StoreProduct& product : catalogue) {
        auto known = Known.find(product.Id);
        // An entry in Known replaces the whole product, including the type given in the catalogue.
        products.push_back(known == Known.end() ? product : known->second);
    }
    // Iterates over a copy, since a handler may call Approve, which appends to the pending orders.
    for (const StoreOrder& order : std::vector(pending)) OnPending(order);
}

void LocalStore::Purchase(const std::string& productId) { RunPurchase(productId).Forget(); }
void LocalStore::Confirm(const StoreOrder& order) { RunConfirm(order).Forget(); }

Task<> LocalStore::RunPurchase(std::string productId) {
    StoreOrder order;
    order.ProductId = productId;
    order.TransactionId = Format("local-{0:x16}", Random::Shared().Next());
    try {
        co_await Reply();
    } catch (const ServiceError& error) {
        order.FailureReason = "PaymentDeclined";
        order.Details = error.what();
    }
    bool known = std::any_of(products.begin(), products.end(), [&](auto& item) { return item.Id == productId; });
    // Overrides a declined payment, too, so an unknown id gives the same reason whatever the reply
    // was.
    if (!known) order.FailureReason = "ProductUnavailable";
    if (!order.FailureReason.empty()) {
        OnFailed(order);
    } else if (Defers) {
        deferred.push_back(order);
        OnDeferred(order);
    } else {
        Pay(order);
    }
}

void LocalStore::Pay(const StoreOrder& order) {
    pending.push_back(order);
    // Saved before the event, so an order is reported again in the next run if the game ends while
    // granting the goods.
    RememberPending();
    OnPending(order);
}

void LocalStore::Approve() {
    // Empties the list first, so orders deferred by a handler wait for the next call.
    for (const StoreOrder& order : std::exchange(deferred, {})) Pay(order);
}

Task<> LocalStore::RunConfirm(StoreOrder order) {
    try {
        co_await Reply();
    } catch (const ServiceError& error) {
        order.FailureReason = "Unknown";
        order.Details = error.what();
    }
    // A failed confirmation leaves the order pending, and the next Fetch reports it again.
    if (order.FailureReason.empty()) {
        std::erase_if(pending, [&](const StoreOrder& item) { return item.TransactionId == order.TransactionId; });
        RememberPending();
    }
    OnConfirmed(order); // reported for failed orders, too; those have a reason
}

void LocalStore::RememberPending() const {
    Json state;
    state["Pending"] = ToJson(pending);
    try {
        Remember("store", state);
    } catch (const ServiceError& error) { Log::Warning("The store forgets its orders: {0}", error.what()); }
}

} // namespace Engine
