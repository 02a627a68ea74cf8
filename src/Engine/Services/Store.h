#pragma once
// The shop of the player's phone, where things cost real money. An order is paid first and then pending, until the game
// has given the goods and confirms it; what was never confirmed comes again in the next run.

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
    std::string FailureReason, Details; // of a failed one
    REFLECT(StoreOrder, ProductId, TransactionId, Receipt, FailureReason, Details)
};

class IStore {
public:
    virtual ~IStore() = default;
    virtual Task<> Connect() = 0;
    virtual Task<> Fetch(std::vector<StoreProduct> catalogue) = 0; // ids and types; then pending orders come in
    virtual std::span<const StoreProduct> Products() const = 0;    // those that the store knows
    virtual void Purchase(const std::string& productId) = 0;       // an event tells the rest
    virtual void Confirm(const StoreOrder& order) = 0;

    Event<const StoreOrder&> OnPending, OnConfirmed, OnFailed;
    Event<const StoreOrder&> OnDeferred; // a parent has to agree first
};

class LocalStore final : public IStore, public StandIn {
public:
    LocalStore();
    std::map<std::string, StoreProduct> Known; // with prices of their own; any other product costs the usual
    bool Defers = false;
    void Approve(); // what was deferred is paid now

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
