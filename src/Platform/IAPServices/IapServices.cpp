/*
 * Sells products through the store and keeps each paid order until its goods are granted. A paid
 * order goes to the oldest purchase waiting for that product and moves to `granted`; if nobody
 * waits, it is kept in `unclaimed` until the next PurchaseProduct call takes it. Only Confirm,
 * called after the goods were given, closes the order in the store. Initialize must come first,
 * since purchases need a fetched product list; a failed fetch is repeated in the background.
 */
#include "Platform/IAPServices/IapServices.h"

#include "Engine/Async/Timeout.h"
#include "Engine/Base/Log.h"
#include "Engine/Inject/Container.h"
#include "Engine/Services/NextTry.h"

#include <deque>

namespace Platform {

namespace {

// Applies to connecting and fetching separately, so one attempt can take up to 15 + 15 = 30 s.
constexpr double LongestAnswer = 15; // seconds

class EngineIAPHandler final : public IIapServices {
public:
    // Subscribes before anything is fetched, because fetching makes the store report open orders.
    explicit EngineIAPHandler(IStore& store) : store(store) {
        following += store.OnPending.Subscribe([this](const StoreOrder& order) { TakePaid(order); });
        following += store.OnFailed.Subscribe([this](const StoreOrder& order) { TakeFailed(order); });
        following += store.OnDeferred.Subscribe([](const StoreOrder& order) {
            Log::Info("[IAP] Purchase deferred for: {0}. Waiting for parental approval.", order.ProductId);
        });
        following += store.OnConfirmed.Subscribe([this](const StoreOrder& order) { TakeConfirmed(order); });
    }

    Task<> Initialize(OrderedMap<std::string, ProductType> catalogue) override {
        wanted.clear();
        for (auto& [id, type] : catalogue) wanted.push_back({.Id = id, .Type = type});
        // The returned task covers the first attempt only and completes even if that fails.
        // Further attempts belong to `trying`, which is started anew only if no earlier loop is
        // still running.
        fetching = Fetch();
        if (trying.IsDone()) trying = FetchUntilItIsThere();
        return fetching;
    }

    Task<> PurchaseProduct(std::string productId) override {
        if (!FindProduct(productId)) {
            throw IAPPurchaseFailedException("The product service has no product with the ID " + productId);
        }
        // An order that was paid already is handed over without asking the store for another
        // payment. The caller confirms it like a new one.
        auto& paid = unclaimed[productId];
        if (!paid.empty()) { // paid in an earlier run that ended before the goods were granted
            Log::Info("[IAP] {0} was paid already.", productId);
            granted[productId].push_back(paid.front());
            paid.pop_front();
            co_return;
        }
        // The entry must exist before the store is asked. If the answer came during the call and
        // found nobody waiting, the order would end up in `unclaimed`.
        Task<> answer = waiting[productId].emplace_back().AsTask(); // cancelled when `waiting` is destroyed
        store.Purchase(productId);
        co_await answer;
    }

    void ConfirmPurchase(const std::string& productId) override {
        // Confirms the oldest granted order of the product, and does nothing if there is none.
        if (auto& orders = granted[productId]; !orders.empty()) Confirm(productId, orders.front().TransactionId);
    }
    void Confirm(const std::string& productId, const std::string& transactionId) override {
        auto& orders = granted[productId];
        auto order = std::ranges::find(orders, transactionId, &StoreOrder::TransactionId);
        if (order == orders.end()) return;
        // When called from ConfirmPurchase, transactionId refers to the text inside this very
        // order, so it must not be read after the move. The order leaves the list before the store
        // is told, which makes a second call for it do nothing.
        const StoreOrder given = std::move(*order);
        orders.erase(order);
        store.Confirm(given);
    }
    // Orders handed to a buyer but not confirmed yet, the oldest first.
    std::vector<std::string> OrdersToGive(const std::string& productId) const override {
        std::vector<std::string> ids;
        if (auto orders = granted.find(productId); orders != granted.end()) {
            for (const StoreOrder& order : orders->second) ids.push_back(order.TransactionId);
        }
        return ids;
    }
    std::vector<std::string> UnclaimedProducts() const override {
        std::vector<std::string> products;
        // One entry per order: two open orders for a and one for b give a, a, b.
        for (const auto& [product, orders] : unclaimed) products.insert(products.end(), orders.size(), product);
        return products;
    }

    const StoreProduct* FindProduct(std::string_view productId) const override {
        auto products = store.Products();
        auto found = std::ranges::find(products, productId, &StoreProduct::Id);
        return found == products.end() ? nullptr : &*found;
    }

    Task<StoreProduct> FetchProduct(std::string productId) override {
        // Waits for the current attempt only. If that fails, the product isn't found and this
        // throws, although the attempts go on in the background.
        Task<> answer = fetching;
        co_await WithCancel(answer, lifetime.Token());
        if (const StoreProduct* product = FindProduct(productId)) co_return *product;
        throw Error("Product with ID {0} not found after initialization.", productId);
    }

private:
    // Never throws: without a store nothing can be bought.
    Task<> Fetch() {
        isFetched = false;
        try {
            // A connection that succeeded is kept, so a later attempt only repeats the fetch.
            if (!isConnected) co_await WithTimeout(store.Connect(), LongestAnswer, lifetime.Token());
            isConnected = true;
            co_await WithTimeout(store.Fetch(wanted), LongestAnswer, lifetime.Token());
            isFetched = true;
            Log::Info("[IAP] Initial products fetched: {0}", store.Products().size());
        } catch (const Error& error) { Log::Warning("[IAP] Initial products fetch failed: {0}", error.what()); }
    }
    Task<> FetchUntilItIsThere() {
        while (true) {
            Task<> answer = fetching;
            co_await WithCancel(answer, lifetime.Token());
            if (isFetched) co_return;
            co_await NextTry(lifetime.Token());
            // Checked again after the pause, because another Initialize may have fetched the
            // products meanwhile.
            if (!isFetched) fetching = Fetch();
        }
    }

    void TakePaid(const StoreOrder& order) {
        // The store reports open orders again whenever its products are fetched.
        if (!known.insert(order.TransactionId).second) return;
        // The goods were given already and only the confirmation is outstanding. The order is
        // closed without granting anything twice.
        if (IsGiven && IsGiven(order.TransactionId)) return store.Confirm(order);
        auto& first = waiting[order.ProductId];
        if (first.empty()) {
            Log::Warning("[IAP] {0} was paid, and nobody waits for it. Order ID: {1}", order.ProductId,
                         order.TransactionId);
            unclaimed[order.ProductId].push_back(order);
            return OnUnclaimed();
        }
        Log::Info("[IAP] Purchased Product: '{0}', transaction {1}", order.ProductId, order.TransactionId);
        // Stored before the buyer is woken, since he may confirm at once and Confirm looks in
        // `granted`. The waiting entry is removed first too, so that a new purchase made on waking
        // doesn't meet the old one.
        granted[order.ProductId].push_back(order);
        CompletionSource<> bought = first.front();
        first.pop_front();
        bought.Set();
    }

    void TakeFailed(const StoreOrder& order) {
        Log::Info("[IAP] Purchase Failed for Product: '{0}', FailureReason: {1}.", order.ProductId,
                  order.FailureReason);
        auto& first = waiting[order.ProductId];
        // A failure that no purchase waits for is only logged. Otherwise the oldest waiting one
        // gets the exception out of PurchaseProduct.
        if (first.empty()) return;
        CompletionSource<> bought = first.front();
        first.pop_front();
        bought.Fail(std::make_exception_ptr(IAPPurchaseFailedException(
            "Purchase failed for product ID " + order.ProductId + " with reason " + order.FailureReason)));
    }

    void TakeConfirmed(const StoreOrder& order) {
        // The store reports success and failure through the same event; an empty reason means
        // success. After a failure the ID stays in `known`, so TakePaid skips further reports of
        // this order during this run.
        if (!order.FailureReason.empty()) {
            // The order stays open, and is reported again in the next run.
            Log::Warning("[IAP] Purchase confirmation failed: {0}, {1}, {2}", order.ProductId, order.FailureReason,
                         order.Details);
            return;
        }
        Log::Info("[IAP] Purchase completed: {0}", order.ProductId);
        OnPurchaseConfirmed(order);
    }

    using Orders = std::map<std::string, std::deque<StoreOrder>>; // by product, the oldest first
    IStore& store;
    // Purchases without an answer, by product, the oldest first.
    std::map<std::string, std::deque<CompletionSource<>>> waiting;
    Orders granted, unclaimed;
    std::unordered_set<std::string> known; // transaction ids
    std::vector<StoreProduct> wanted;
    bool isConnected = false, isFetched = false;
    Task<> fetching, trying;
    Subscriptions following;
    // Its token ends the waits in the fetching tasks. Declared last, it is destroyed first, while
    // the members used by those tasks still exist.
    CancelSource lifetime;
};

} // namespace

// These three accept unknown products: the prices fall back to the caller's value, and
// availability is false.
std::string IIapServices::GetLocalizedPriceString(std::string_view productId, std::string_view otherwise) const {
    const StoreProduct* product = FindProduct(productId);
    return product ? product->PriceText : std::string(otherwise);
}
double IIapServices::GetLocalizedPrice(std::string_view productId, double otherwise) const {
    const StoreProduct* product = FindProduct(productId);
    return product ? product->Price : otherwise;
}
bool IIapServices::IsProductAvailable(std::string_view productId) const {
    const StoreProduct* product = FindProduct(productId);
    return product && product->IsAvailable;
}

std::unique_ptr<IIapServices> MakeEngineIAPHandler(IStore& store) { return std::make_unique<EngineIAPHandler>(store); }

void InstallIap(Container& project) {
    // The store is resolved when the service is created, so IStore must be bound by then. The
    // handler keeps a reference to it, and the store must outlive it.
    project.Bind<IIapServices>().FromFactory(
        [](Container& services) { return MakeEngineIAPHandler(services.Resolve<IStore>()); });
}

} // namespace Platform
