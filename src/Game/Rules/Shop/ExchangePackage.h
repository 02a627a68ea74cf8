#pragma once
// Saved state of an exchange package: availability, end, and purchases in the current period. Every sale, doubled
// reward, speed-up and reroll is such a package; its row in the table "ExchangePackage" defines price and payout.

#include "Engine/Base/Clock.h"
#include "Engine/Base/Ordered.h"
#include "Game/Data/Blueprints/Shop.h"
#include "Game/Rules/Shop/GachaItem.h"

namespace Game {

// One way to buy a package, with its own price and limit.
class PurchaseOptionData {
public:
    int OptionIndex = 0;
    int PurchasedAmount = 0;  // in the current period
    DateTime LastRefreshTime; // start of the period, UTC
    REFLECT(PurchaseOptionData, OptionIndex, PurchasedAmount, LastRefreshTime)

    const PurchaseOptionRecord* Record = nullptr; // null: no longer in the table

    PurchaseOptionData() = default;
    explicit PurchaseOptionData(const PurchaseOptionRecord& record);

    bool IsExist() const; // can be bought now or after the next refresh
    bool IsLimited() const { return Record && Record->LimitAmount > 0; }
    bool IsOneTimePurchase() const { return IsLimited() && Record->RefreshLimitTime < 1; }
    int RemainAmount() const { return Record ? Record->LimitAmount - PurchasedAmount : 0; }
    TimeSpan RefreshIn() const;

    // Also starts a new period when it is due; `isJustRefresh` tells.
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
    std::string InstancePackageId; // several packages may share one row
    std::string BlueprintId;
    std::vector<PurchaseOptionData> PurchaseOptions;
    std::vector<std::shared_ptr<Asset>> CachedGeneratedPayoutAssets; // payout, if it was rolled in advance
    bool IsUnlocked = false;
    DateTime EndTime; // local; year 1: no end
    REFLECT(ExchangePackageData, InstancePackageId, BlueprintId, PurchaseOptions, CachedGeneratedPayoutAssets,
            IsUnlocked, EndTime)

    const ExchangePackageRecord* Record = nullptr;

    ExchangePackageData() = default;
    ExchangePackageData(const ExchangePackageRecord& record, const std::string& instanceId);
    void UpdateRecord(const ExchangePackageRecord& record); // call after loading
    void Unlock();

    bool IsExistPurchaseOption() const;
    std::vector<PayoutRecord> GetPayouts() const;
    bool IsExpired() const { return EndTime.Ticks != 0 && EndTime < Clock::Now(); }
    TimeSpan RemainingTime() const;

private:
    void InitializePurchaseOptions();
};

// Paid and drawn, but not granted yet: the chest animation comes first.
struct OwedRewards {
    std::string Location;
    AssetList Assets;
    REFLECT(OwedRewards, Location, Assets)
};

struct ShopData {
    OrderedMap<std::string, std::shared_ptr<ExchangePackageData>> PurchasedPackages; // by instance id
    OrderedMap<std::string, GachaItemData> GachaItems;
    std::vector<OwedRewards> Owed;
    std::vector<std::string> GivenOrders; // real-money orders that were granted; the store may not have been told yet
    REFLECT(ShopData, PurchasedPackages, GachaItems, Owed, GivenOrders)
};

} // namespace Game
