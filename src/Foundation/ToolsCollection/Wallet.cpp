/*
 * Keeps the player's balances and tells the game when they change. WalletManager finds a balance
 * by its id in the saved data and lets Currency do the arithmetic; Add, Remove and GiveBack end in
 * Currency::Change, which stores the value and notifies the listeners. Until the data is loaded,
 * lookups find nothing, and creating a balance or adding credit throws. NotifyCurrencyService
 * listens to a Currency in turn and compares its value with the one marked as read.
 */
#include "Foundation/ToolsCollection/Wallet.h"

#include "Engine/Base/Math.h"
#include "Engine/Inject/Container.h"
#include "Foundation/ToolsCollection/Announce.h"

namespace Foundation {

SAVED_RECORD(WalletData)

BLUEPRINT_READER(ResourceBlueprint)

void Currency::Change(int64_t value) {
    // The callers add and subtract in 64 bits, so a sum beyond the int range arrives here intact
    // and is cut to 0 or the maximum instead of wrapping round.
    value = std::clamp<int64_t>(value, 0, std::numeric_limits<int>::max());
    if (value == Value) return;
    Value = static_cast<int>(value);
    Announce([&] { changed(*this); });
}

bool Currency::Remove(int value) {
    if (value < 0 || !HasValue(value)) return false;
    Change(int64_t(Value) - value);
    return true;
}

void Currency::Add(int value) {
    int64_t sum = int64_t(Value) + value;
    // The outer max keeps a balance that is already above the cap: with 120, a cap of 100 and 5
    // earned, min gives 100 and max gives 120 back. With 95 and 10 earned, the result is 100.
    if (CurrencyCap && value > 0) sum = std::max<int64_t>(Value, std::min<int64_t>(sum, *CurrencyCap));
    Change(sum);
}

void WalletManager::OnDataInitialized() {
    for (const auto& [id, record] : resources) {
        if (!Get(id)) Create(record, record.DefaultValue);
    }
    for (auto& [id, currency] : Data->Balances) {
        if (!currency) continue;
        const ResourceRecord* record = resources.TryGetValue(id);
        // A balance saved without a cap, whose record now has one, is rebuilt as a CapableCurrency
        // with the same value.
        if (record && record->HasCap && !currency->CurrencyCap) currency = Make(*record, currency->Get());
        currency->StaticData = record;
        if (!currency->StaticData) Log::Warning("The wallet keeps {0} {1}, which no table knows", currency->Get(), id);
    }
}

std::shared_ptr<Currency> WalletManager::Make(const ResourceRecord& record, int value) {
    if (record.HasCap) return std::make_shared<CapableCurrency>(record.Id, value, record.DefaultCapValue);
    return std::make_shared<Currency>(record.Id, value);
}

Currency& WalletManager::Create(const ResourceRecord& record, int value) {
    if (!Data) throw Error("The wallet is not loaded yet: {0} {1} can't be added", value, record.Id);
    auto currency = Make(record, value);
    currency->StaticData = &record;
    Data->Balances[record.Id] = currency;
    return *currency;
}

Currency* WalletManager::Get(const std::string& currencyId) const {
    if (!Data) return nullptr; // the player's data is not loaded yet
    auto found = Data->Balances.find(currencyId);
    return found == Data->Balances.end() ? nullptr : found->second.get();
}

bool WalletManager::CanPay(const std::string& currencyId, int value) const {
    Currency* currency = Get(currencyId);
    return currency && currency->HasValue(value);
}

void WalletManager::Add(const std::string& currencyId, int value) {
    Currency* currency = Get(currencyId);
    // A first gain starts from 0, not from the table's DefaultValue.
    if (!currency) currency = &Create(GetStaticData(currencyId), 0);
    Announce([&] { bus.Fire(EarnCurrencySignal{currencyId, value}); });
    currency->Add(value);
}

bool WalletManager::Pay(const std::string& currencyId, int value) {
    Currency* currency = Get(currencyId);
    if (!currency || !currency->Remove(value)) return false;
    Announce([&] { bus.Fire(SpendCurrencySignal{currencyId, value}); });
    return true;
}

int WalletManager::TryPay(const std::string& currencyId, int value) {
    Currency* currency = Get(currencyId);
    if (!currency) return value;
    int paid = std::min(value, currency->Get());
    // With a balance of 30 and a price of 50, 30 is paid and 20 returned.
    return Pay(currencyId, paid) ? value - paid : value;
}

float WalletManager::GetCredit(const std::string& key) const {
    if (!Data || !Data->Credits) return 0;
    auto found = Data->Credits->find(key);
    return found == Data->Credits->end() ? 0 : found->second;
}

void WalletManager::AddCredit(const std::string& key, float amount) {
    if (!Data) throw Error("The wallet is not loaded yet");
    if (!Data->Credits) Data->Credits.emplace();
    auto& credits = *Data->Credits;
    // A new key starts at 0. Credit that is used up or overdrawn, as in 2 - 3, is erased, so no
    // debt is kept.
    if ((credits[key] += amount) <= 0) credits.erase(key);
    if (credits.empty()) Data->Credits.reset();
}

Subscription NotifyCurrencyService::Subscribe(Currency& currency, std::function<void(const ValueRecord&)> listener) {
    // The lambda below keeps a reference to this entry. That works because an unordered_map
    // doesn't move its elements when others are added.
    Tracked& record = tracked[currency.Id];
    if (record.Source != &currency) {
        record.Source = &currency;
        // A new source starts with nothing unread. For the same source the old pair stays, so an
        // unread difference survives another subscription.
        record.Values = {currency.Get(), currency.Get()};
    }
    // Looked up each time: after a reload, another currency may have the same address.
    record.Following = currency.Subscribe([&record](const Currency& changed) {
        record.Values.NewestValue = changed.Get();
        if (record.Values.NewestValue != record.Values.PreviousValue) record.Changed(record.Values);
    });
    // The listener joins Changed only after this call, so the update made by currency.Subscribe
    // above doesn't reach it as well.
    listener(record.Values);
    return record.Changed.Subscribe(std::move(listener));
}

void NotifyCurrencyService::MarkRead(const std::string& currencyId) {
    auto& values = tracked[currencyId].Values;
    values.PreviousValue = values.NewestValue;
}

void InstallWallet(Container& container) {
    Implementations<Currency>().Add<CapableCurrency>("Wallet.CapableCurrency, Wallet"); // the "$type" in saves
    container.DeclareSignal<EarnCurrencySignal, SpendCurrencySignal>();
    container.Bind<WalletManager>().NonLazy();
    container.Bind<NotifyCurrencyService>();
}

} // namespace Foundation
