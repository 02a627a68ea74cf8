#pragma once
// A package as the player sees it: whether it is on sale, until when, and how often he may still buy it. Everything that
// is sold, doubled, sped up or rolled again is such a package; its row in the table "ExchangePackage" says what it costs
// and pays. The ShopManager looks them up and sells them.

#include "Engine/Base/Clock.h"
#include "Engine/Base/Ordered.h"
#include "Game/Data/Blueprints/Shop.h"
#include "Game/Rules/Shop/GachaItem.h"

namespace Game {

// One of the ways to buy a package, with its own price and limit.
class PurchaseOptionData {
public:
    int OptionIndex = 0;
    int PurchasedAmount = 0;  // in the current period
    DateTime LastRefreshTime; // when the period began, UTC
    REFLECT(PurchaseOptionData, OptionIndex, PurchasedAmount, LastRefreshTime)

    const PurchaseOptionRecord* Record = nullptr; // none when the table has lost it

    PurchaseOptionData() = default;
    explicit PurchaseOptionData(const PurchaseOptionRecord& record);

    bool IsExist() const; // can be bought, now or after the next refresh
    bool IsLimited() const { return Record && Record->LimitAmount > 0; }
    bool IsOneTimePurchase() const { return IsLimited() && Record->RefreshLimitTime < 1; }
    int RemainAmount() const { return Record ? Record->LimitAmount - PurchasedAmount : 0; }
    TimeSpan RefreshIn() const;

    // Begins a new period when it is time for one, and says so.
    bool IsAvailableToPurchase(bool& isJustRefresh);
    bool IsAvailableToPurchase() {
        bool isJustRefresh;
        return IsAvailableToPurchase(isJustRefresh);
    }
    void OnPurchase(int quantity) { PurchasedAmount += quantity; }

private:
    void NormalizeRefreshTime();
    bool CheckRefresh();
};

class ExchangePackageData {
public:
    std::string InstancePackageId; // several may share one row
    std::string BlueprintId;
    std::vector<PurchaseOptionData> PurchaseOptions;
    std::vector<std::shared_ptr<Asset>> CachedGeneratedPayoutAssets; // what it pays, where that was rolled before
    bool IsUnlocked = false;
    DateTime EndTime; // local; the first of all dates: no end
    REFLECT(ExchangePackageData, InstancePackageId, BlueprintId, PurchaseOptions, CachedGeneratedPayoutAssets,
            IsUnlocked, EndTime)

    const ExchangePackageRecord* Record = nullptr;

    ExchangePackageData() = default;
    ExchangePackageData(const ExchangePackageRecord& record, const std::string& instanceId);
    void UpdateRecord(const ExchangePackageRecord& record); // after loading
    void Unlock();

    bool IsExistPurchaseOption() const;
    std::vector<PayoutRecord> GetPayouts() const;
    bool IsExpired() const { return EndTime.Ticks != 0 && EndTime < Clock::Now(); }
    TimeSpan RemainingTime() const;

private:
    void InitializePurchaseOptions();
};

// Paid and drawn, but not handed over yet: the chest opens first.
struct OwedRewards {
    std::string Location;
    AssetList Assets;
    REFLECT(OwedRewards, Location, Assets)
};

struct ShopData {
    OrderedMap<std::string, std::shared_ptr<ExchangePackageData>> PurchasedPackages; // by instance
    OrderedMap<std::string, GachaItemData> GachaItems;
    std::vector<OwedRewards> Owed;
    std::vector<std::string> GivenOrders; // paid with real money; the store may not know yet that he has his goods
    REFLECT(ShopData, PurchasedPackages, GachaItems, Owed, GivenOrders)
};

} // namespace Game
