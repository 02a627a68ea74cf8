#pragma once
// App store for real-money purchases. A paid order is pending until the game has granted the goods and confirms it;
// orders that were never confirmed are reported again in the next run.

#include "Engine/Async/Event.h"
#include "Engine/Services/StandIn.h"

namespace Engine {

enum class EStoreProduct : uint8_t { Consumable, NonConsumable, Subscription };
REFLECT_ENUM(EStoreProduct, Consumable, NonConsumable, Subscription)

struct StoreProduct {
    std::string Id;
    EStoreProduct Type = EStoreProduct::Consumable;
    double Price = 0.99;
    std::string PriceText = "$0.99", Currency = "USD";
    bool IsAvailable = true;
    REFLECT(StoreProduct, Id, Type, Price, PriceText, Currency, IsAvailable)
};

struct StoreOrder {
    std::string ProductId, TransactionId, Receipt;
    std::string FailureReason, Details; // reason of a failed order
    REFLECT(StoreOrder, ProductId, TransactionId, Receipt, FailureReason, Details)
};

class IStore {
public:
    virtual ~IStore() = default;
    virtual Task<> Connect() = 0;
    virtual Task<> Fetch(std::vector<StoreProduct> catalogue) = 0; // takes ids and types; then reports pending orders
    virtual std::span<const StoreProduct> Products() const = 0;    // products that the store knows
    virtual void Purchase(const std::string& productId) = 0;       // the result arrives as an event
    virtual void Confirm(const StoreOrder& order) = 0;

    Event<const StoreOrder&> OnPending, OnConfirmed, OnFailed;
    Event<const StoreOrder&> OnDeferred; // waits for a parent's approval
};

class LocalStore final : public IStore, public StandIn {
public:
    LocalStore();
    std::map<std::string, StoreProduct> Known; // products with their own price; others have the default
    bool Defers = false;
    void Approve(); // approves the deferred order

    Task<> Connect() override;
    Task<> Fetch(std::vector<StoreProduct> catalogue) override;
    std::span<const StoreProduct> Products() const override { return products; }
    void Purchase(const std::string& productId) override;
    void Confirm(const StoreOrder& order) override;

private:
    Task<> RunPurchase(std::string productId);
    Task<> RunConfirm(StoreOrder order);
    void Pay(const StoreOrder& order);
    void RememberPending() const;

    std::vector<StoreProduct> products;
    std::vector<StoreOrder> pending, deferred;
};

} // namespace Engine
