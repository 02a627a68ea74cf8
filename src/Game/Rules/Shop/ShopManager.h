#pragma once
// Sells exchange packages. Use a `PurchaseButton`, or for a custom view:
//
//     if (auto package = shop.QueryExchangePackage(params.RevivePackageId)) {
//         View->txtPrice->Value = shop.GenerateCostText(params.RevivePackageId);
//         shop.PurchaseExchangePackage(package, 1, [this](const TransactionResult& result) { … });
//     }
//
// The payout is granted when the result is received (IRewardService::Claim). Do that within the callback, since the
// game saves right after it. To show something first, such as the chest animation, register the payout:
//
//     shop.Owe(result);                            // within the callback
//     shop.Receive(result).Forget();               // later. After a restart it is granted automatically
//
// A real-money order is recorded in the same save as its payout. If the game is closed before that, the order is
// granted when the play scene starts (PaidGoods.cpp).

#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Game/Rules/Shop/ExchangePackage.h"
#include "Kit/DataManager/BaseDataManager.h"

namespace Platform {
class IIapServices;
}

namespace Game {

class AssetService;
class IEventTimelineService;
class IPaymentToasts;
class ToastMessageService;

struct ShopPurchasePackageSuccessSignal { // fired after the payout was granted
    std::shared_ptr<ExchangePackageData> PurchasedPackage;
};
struct RefreshShopSignal {};

class ShopManager final : public BaseDataManager<ShopData> {
public:
    using Package = std::shared_ptr<ExchangePackageData>;
    using Succeeded = std::function<void(const TransactionResult&)>;
    using Failed = std::function<void(const Error&)>;

    // `store` may be null: then nothing costs real money.
    ShopManager(const GachaBlueprint& gachas, const ShopLayoutBlueprint& layouts,
                const ExchangePackageBlueprint& packages, TransactionManager& transactions, AssetService& assets,
                IIapServices* store, IHandleLocalDataServices& saves, ToastMessageService& toasts,
                IPaymentToasts& paymentToasts, const IEventTimelineService* calendar)
        : gachas(gachas), layouts(layouts), packages(packages), transactions(transactions), assets(assets),
          store(store), saves(saves), toasts(toasts), paymentToasts(paymentToasts), calendar(calendar) {}
    void OnDataInitialized() override;

    // ---- Packages on sale
    // Null when it can never be bought again. Packages with different ids may share a row; each has its own limits.
    Package QueryExchangePackage(const std::string& packageId, const std::string& packageBlueprintId = {}) const;
    std::vector<Package> QueryExchangePackages(const std::vector<std::string>& packageIds) const;
    void UnlockExchangePackage(const std::string& packageId, const std::string& packageBlueprintId = {});
    // Returns the first option that the player can buy and pay. If there is none, returns false and the last option.
    bool TryGetPossiblePurchaseOptions(const Package& package, int quantity, PurchaseOptionData*& option);
    // With `fullExpand`, a gacha is replaced by everything that can be drawn from it.
    AssetList GetPossiblePayoutAssets(const ExchangePackageData& package, bool fullExpand = false) const;
    const ShopLayoutRecord* TryGetShopLayoutRecord(const std::string& layoutId) const {
        return layouts.TryGetValue(layoutId);
    }
    const ShopLayoutRecord* TryGetDefaultShopLayoutRecord() const { return TryGetShopLayoutRecord("MainShop"); }
    bool IsForSale(const std::string& assetId) const;      // some package of the shop contains it and isn't sold out
    bool IsOver(const ExchangePackageData& package) const; // its time has expired, or its event has ended
    // Requests the product list, unless it was loaded before; there may have been no network.
    void FetchProducts();

    // ---- Purchases. Failures are shown as a toast.
    void PurchaseExchangePackage(Package package, int quantity, Succeeded onPurchaseSuccess,
                                 Failed onPurchaseFailed = {});

    // ---- Paid, but not granted yet
    void Owe(const TransactionResult& result);
    Task<> Receive(TransactionResult result);  // does nothing if it was granted, or if another save was loaded
    std::vector<TransactionResult> TakeOwed(); // all of them, to be received at once
    // For packages without payouts that have an effect, such as a pass. Used for orders of an earlier run; a purchase
    // made now uses its own callback.
    void DeliverBy(const std::string& packageId, std::function<void()> deliver) { deliveries[packageId] = deliver; }
    // Grants real-money orders of an earlier run. `receive` is called for each.
    void GiveUnclaimedOrders(const Succeeded& receive);

    // ---- Prices
    CostRecord GetPackageCost(const std::string& packageId); // the first real price; empty: free
    std::string GenerateCostText(const std::string& packageId, int quantity = 1);
    std::string GenerateCostText(const std::vector<CostRecord>& costs, bool canPurchase, int quantity) const;

    // ---- Gacha
    const GachaRecord* TryGetGachaRecord(const std::string& gachaId) const { return gachas.TryGetValue(gachaId); }
    const GachaRecord* GachaOf(const ExchangePackageData& package) const; // null, unless the first payout is a gacha
    GachaRarityRecord CheckPullResult(const std::string& gachaId, const GachaRarityRecord& rolled); // counts a draw
    void ResetUniquePityForDropPool(const std::string& gachaId, const std::string& poolId);
    // Draws until each rarity is guaranteed. None for an unknown gacha.
    std::optional<RarityToDraws> GetGachaPityInfo(const std::string& gachaId) const;
    std::optional<RarityToDraws> GetUniqueGachaPityInfo(const std::string& gachaId) const;

private:
    Package Live(const Package& package) const; // the saved package, if there is one
    Task<> Purchase(Package package, int quantity, Succeeded onPurchaseSuccess, Failed onPurchaseFailed);
    Task<TransactionResult> Pay(Package package, const PurchaseOptionData& option, int quantity);
    void Complete(const Package& package, size_t option, int quantity, const TransactionResult& result,
                  const Succeeded& onPurchaseSuccess);
    Task<> GiveUnclaimed(std::string productId, Succeeded receive);
    using Orders = std::vector<std::pair<std::string, std::string>>; // product and transaction ids
    Orders NoteOrders(const std::vector<CostRecord>& costs);
    Task<> SaveAndConfirm(Orders given);
    void TellWhy(std::exception_ptr failure, const Failed& onPurchaseFailed);
    const CostRecord* FindMissingCost(const Package& package, int quantity) const;

    const GachaBlueprint& gachas;
    const ShopLayoutBlueprint& layouts;
    const ExchangePackageBlueprint& packages;
    TransactionManager& transactions;
    AssetService& assets;
    IIapServices* store;
    IHandleLocalDataServices& saves;
    ToastMessageService& toasts;
    IPaymentToasts& paymentToasts;
    const IEventTimelineService* calendar;
    std::unordered_set<std::string> purchasingPackageIds;
    std::unordered_map<std::string, std::function<void()>> deliveries;
    CancelSource lifetime;
};

void InstallShop(Container& project);
void InstallShopScene(Container& scene);

} // namespace Game
