#pragma once
// What the player owns in numbers: gold, gems, ores, keys. Every row of the table "Resource" has a balance.
//
//     if (wallet.CanPay("gold", 100)) wallet.Pay("gold", 100);
//     wallet.Add("gem", 5);
//     subscriptions += wallet.Get("gold")->Subscribe([this](const Currency& gold) { text->SetText(gold.Get()); });
//
// Prices and rewards of tables go through the TransactionManager, which comes here for those of type "Currency".

#include "Engine/Async/Event.h"
#include "Engine/Inject/Container.h"
#include "Kit/DataManager/BaseDataManager.h"
#include "Kit/DataManager/BlueprintReader.h"

namespace Foundation {

struct ResourceRecord {
    std::string Id, Name, Icon, Description, ShortDescription;
    bool IsDefault = false;
    bool HasCap = false; // cannot be earned beyond a limit
    int DefaultValue = 0, DefaultCapValue = 0;
    std::vector<std::string> Categories;
    REFLECT(ResourceRecord, Id, Name, Icon, Description, ShortDescription, IsDefault, HasCap, DefaultValue,
            DefaultCapValue, Categories)
};
BLUEPRINT(ResourceBlueprint, "Resource", std::string, ResourceRecord)

// One balance. It never falls below 0 and never wraps.
class Currency {
public:
    Currency() = default;
    Currency(std::string id, int value) : Id(std::move(id)), Value(value) {}
    virtual ~Currency() = default;

    int Get() const { return Value; }
    bool HasValue(int value) const { return Value >= value; }
    // All of it or nothing.
    bool Remove(int value);
    // Up to the cap. A balance that is saved above its cap stays.
    void Add(int value);
    // What a payment took comes back, cap or not.
    void GiveBack(int value) { Change(int64_t(Value) + value); }

    // Told at once, then after each change.
    template<class F> [[nodiscard]] Subscription Subscribe(F listener) {
        listener(std::as_const(*this));
        return changed.Subscribe(std::move(listener));
    }

    std::string Id;
    std::optional<int> CurrencyCap;             // of a CapableCurrency
    const ResourceRecord* StaticData = nullptr; // none for a currency that the table no longer has

private:
    void Change(int64_t value);

    int Value = 0;
    Event<const Currency&> changed;

public:
    REFLECT(Currency, Id, Value)
};

// One that cannot be earned beyond its cap.
class CapableCurrency : public Currency {
public:
    CapableCurrency() = default;
    CapableCurrency(std::string id, int value, int cap) : Currency(std::move(id), value) { CurrencyCap = cap; }
    REFLECT_DERIVED(CapableCurrency, Currency, CurrencyCap)
};

struct WalletData {
    OrderedMap<std::string, std::shared_ptr<Currency>> Balances;
    // What was paid in vain and could not be given back, by the cost's type and asset: "Ads/revive". It counts for the
    // next price of its kind. None while there is nothing.
    std::optional<OrderedMap<std::string, float>> Credits;
    REFLECT(WalletData, Balances, Credits)
};

struct SpendCurrencySignal {
    std::string Id;
    int Value = 0;
};
struct EarnCurrencySignal {
    std::string Id;
    int Value = 0; // what was to be added, also when a cap has cut it
};

class WalletManager : public BaseDataManager<WalletData> {
public:
    WalletManager(SignalBus& bus, ResourceBlueprint& resources) : bus(bus), resources(resources) {}
    void OnDataInitialized() override;

    Currency* Get(const std::string& currencyId) const; // null when there is no such balance
    bool HasCurrency(const std::string& currencyId) const { return Get(currencyId) != nullptr; }
    const ResourceRecord& GetStaticData(const std::string& currencyId) const {
        return resources.GetDataById(currencyId);
    }
    const auto& GetAllBalances() const { return Data->Balances; }

    bool CanPay(const std::string& currencyId, int value) const;
    void Add(const std::string& currencyId, int value);
    bool Pay(const std::string& currencyId, int value);
    // Pays what it can and gives the part that is still owed.
    int TryPay(const std::string& currencyId, int value);

    float GetCredit(const std::string& key) const;
    void AddCredit(const std::string& key, float amount); // or takes from it

private:
    Currency& Create(const ResourceRecord& record, int value);
    static std::shared_ptr<Currency> Make(const ResourceRecord& record, int value);

    SignalBus& bus;
    ResourceBlueprint& resources;
};

// Marks what the player has not seen yet: tells how a balance differs from what it was when he last looked.
//
//     listener = notify.Subscribe(*wallet.Get("gem"), [this](const auto& gems) {
//         badge->SetActive(gems.NewestValue != gems.PreviousValue);
//     });
//     notify.MarkRead("gem");
class NotifyCurrencyService {
public:
    struct ValueRecord {
        int PreviousValue = 0, NewestValue = 0;
    };

    // Told at once, then whenever the balance changes to something that he has not seen.
    [[nodiscard]] Subscription Subscribe(Currency& currency, std::function<void(const ValueRecord&)> listener);
    void MarkRead(const std::string& currencyId);

private:
    struct Tracked {
        ValueRecord Values;
        Currency* Source = nullptr; // another one after the profile was loaded anew
        Event<const ValueRecord&> Changed;
        Subscription Following;
    };
    std::unordered_map<std::string, Tracked> tracked;
};

// Its table is bound with the others of the game.
void InstallWallet(Container& container);

} // namespace Foundation
