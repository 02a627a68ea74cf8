#pragma once
// The player's currencies: gold, gems, ores, shards, keys and everything else that is counted and not owned piece by
// piece.

#include "Engine/Async/Event.h"
#include "Engine/Base/Ordered.h"
#include "Kit/DataManager/BlueprintReader.h"

namespace Foundation {

// One row of the table "Resource": a currency that the player can own.
struct ResourceRecord {
    std::string Id, Name, Icon, Description, ShortDescription;
    bool IsDefault = false;
    bool HasCap = false;
    int DefaultValue = 0, DefaultCapValue = 0;
    std::vector<std::string> Categories;
    REFLECT(ResourceRecord, Id, Name, Icon, Description, ShortDescription, IsDefault, HasCap, DefaultValue,
            DefaultCapValue, Categories)
};
class ResourceBlueprint : public GenericBlueprintReaderByRow<std::string, ResourceRecord> {
public:
    ResourceBlueprint() : GenericBlueprintReaderByRow("Resource") {}
};

// The balance of one currency.
struct Currency {
    std::string Id;
    int Value = 0;
    const ResourceRecord* StaticData = nullptr;
    Event<const Currency&> OnChanged;

    Currency() = default;
    Currency(std::string id, int value) : Id(std::move(id)), Value(value) {}
    virtual ~Currency() = default;

    bool HasValue(int amount) const { return Value >= amount; }
    bool Remove(int amount) { // all of it, or nothing
        if (!HasValue(amount)) return false;
        Change(-amount);
        return true;
    }
    virtual void Add(int amount) { Change(amount); }
    REFLECT(Currency, Id, Value)

protected:
    void Change(int amount) {
        if (amount == 0) return;
        Value = static_cast<int>(std::clamp<int64_t>(int64_t(Value) + amount, INT32_MIN, INT32_MAX));
        OnChanged(*this);
    }
};

// One that additions never fill above its cap. What is above it already stays.
struct CapableCurrency : Currency {
    int CurrencyCap = 0;

    CapableCurrency() = default;
    CapableCurrency(std::string id, int value, int cap) : Currency(std::move(id), value), CurrencyCap(cap) {}
    void Add(int amount) override {
        if (Value < CurrencyCap) Change(std::min(amount, CurrencyCap - Value));
    }
    REFLECT_DERIVED(CapableCurrency, Currency, CurrencyCap)
};

struct WalletData {
    OrderedMap<std::string, std::shared_ptr<Currency>> Balances; // by their ids
    REFLECT(WalletData, Balances)
};
inline const bool CapableCurrencyIsSaved =
    (Implementations<Currency>().Add<CapableCurrency>("CapableCurrency, ToolsCollection"), true);

} // namespace Foundation
