#pragma once
// Wallet: balances of all currencies and materials, one for each row of the table "Resource".
//
//     if (wallet.CanPay("gold", 100)) wallet.Pay("gold", 100);
//     wallet.Add("gem", 5);
//     subscriptions += wallet.Get("gold")->Subscribe([this](auto& gold) { text->Value = std::to_string(gold.Get()); });
//
// Prices and rewards of tables go through the TransactionManager, which uses the wallet for those of type "Currency".

#include "Engine/Async/Event.h"
#include "Engine/Inject/Container.h"
#include "Kit/DataManager/BaseDataManager.h"
#include "Kit/DataManager/BlueprintReader.h"

namespace Foundation {

struct ResourceRecord {
    std::string Id, Name, Icon, Description, ShortDescription;
    bool IsDefault = false;
    bool HasCap = false; // has an upper limit for earning
    int DefaultValue = 0, DefaultCapValue = 0;
    std::vector<std::string> Categories;
    REFLECT(ResourceRecord, Id, Name, Icon, Description, ShortDescription, IsDefault, HasCap, DefaultValue,
            DefaultCapValue, Categories)
};
BLUEPRINT(ResourceBlueprint, "Resource", std::string, ResourceRecord)

// Balance of a currency. Never negative, and without overflow.
class Currency {
public:
    Currency() = default;
    Currency(std::string id, int value) : Id(std::move(id)), Value(value) {}
    virtual ~Currency() = default;

    int Get() const { return Value; }
    bool HasValue(int value) const { return Value >= value; }
    // Pays the whole amount or nothing.
    bool Remove(int value);
    // Adds up to the cap. A saved balance above the cap stays.
    void Add(int value);
    // Refunds a payment, even above the cap.
    void GiveBack(int value) { Change(int64_t(Value) + value); }

    // Calls the listener at once, then after each change.
    template<class F> [[nodiscard]] Subscription Subscribe(F listener) {
        listener(std::as_const(*this));
        return changed.Subscribe(std::move(listener));
    }

    std::string Id;
    std::optional<int> CurrencyCap;             // set by CapableCurrency
    const ResourceRecord* StaticData = nullptr; // null for a currency that was removed from the table

private:
    void Change(int64_t value);

    int Value = 0;
    Event<const Currency&> changed;

public:
    REFLECT(Currency, Id, Value)
};

// Currency with a cap: earning stops there.
class CapableCurrency : public Currency {
public:
    CapableCurrency() = default;
    CapableCurrency(std::string id, int value, int cap) : Currency(std::move(id), value) { CurrencyCap = cap; }
    REFLECT_DERIVED(CapableCurrency, Currency, CurrencyCap)
};

struct WalletData {
    OrderedMap<std::string, std::shared_ptr<Currency>> Balances;
    // Payments that bought nothing and couldn't be refunded, by type and asset of the cost: "Ads/revive". Used for the
    // next price of the same kind. None while there is nothing.
    std::optional<OrderedMap<std::string, float>> Credits;
    REFLECT(WalletData, Balances, Credits)
};

struct SpendCurrencySignal {
    std::string Id;
    int Value = 0;
};
struct EarnCurrencySignal {
    std::string Id;
    int Value = 0; // the requested amount, even if a cap has limited it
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
    // Pays as much as possible and returns the amount that is still owed.
    int TryPay(const std::string& currencyId, int value);

    float GetCredit(const std::string& key) const;
    void AddCredit(const std::string& key, float amount); // negative: uses credit

private:
    Currency& Create(const ResourceRecord& record, int value);
    static std::shared_ptr<Currency> Make(const ResourceRecord& record, int value);

    SignalBus& bus;
    ResourceBlueprint& resources;
};

// Unread markers of balances: reports the difference to the value that the player saw last.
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

    // Calls the listener at once, then after each change that the player hasn't seen.
    [[nodiscard]] Subscription Subscribe(Currency& currency, std::function<void(const ValueRecord&)> listener);
    void MarkRead(const std::string& currencyId);

private:
    struct Tracked {
        ValueRecord Values;
        Currency* Source = nullptr; // changes when the profile is loaded again
        Event<const ValueRecord&> Changed;
        Subscription Following;
    };
    std::unordered_map<std::string, Tracked> tracked;
};

// The table "Resource" is bound with the others of the game.
void InstallWallet(Container& container);

} // namespace Foundation
