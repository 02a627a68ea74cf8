#pragma once
// The one way to buy. A screen binds a PurchaseButton to a package; whoever has another look asks here:
//
//     if (auto package = shop.QueryExchangePackage(params.RevivePackageId)) {
//         View->txtPrice->Value = shop.GenerateCostText(params.RevivePackageId);
//         shop.PurchaseExchangePackage(package, 1, [this](const TransactionResult& result) { … });
//     }
//
// What was bought is the player's when the result is received: IRewardService::Claim. Do it within the callback, since
// the game saves right after it.

#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Game/Rules/Shop/ExchangePackage.h"
#include "Kit/DataManager/BaseDataManager.h"

namespace Platform {
class IIapServices;
}

namespace Game {

class AssetService;
class ToastMessageService;

struct ShopPurchasePackageSuccessSignal { // and the player has taken what he bought
    std::shared_ptr<ExchangePackageData> PurchasedPackage;
};
struct RefreshShopSignal {};

class ShopManager final : public BaseDataManager<ShopData> {
public:
    using Package = std::shared_ptr<ExchangePackageData>;
    using Succeeded = std::function<void(const TransactionResult&)>;
    using Failed = std::function<void(const Error&)>;

    // Without a store nothing costs real money.
    ShopManager(const ShopLayoutBlueprint& layouts, const ExchangePackageBlueprint& packages,
                TransactionManager& transactions, AssetService& assets, IIapServices* store,
                IHandleLocalDataServices& saves, ToastMessageService& toasts)
        : layouts(layouts), packages(packages), transactions(transactions), assets(assets), store(store), saves(saves),
          toasts(toasts) {}
    void OnDataInitialized() override;

    // ---- What is on sale
    // Null when it can never be bought again. Packages of one row under several ids are bought apart from one another.
    Package QueryExchangePackage(const std::string& packageId, const std::string& packageBlueprintId = {});
    std::vector<Package> QueryExchangePackages(const std::vector<std::string>& packageIds);
    void UnlockExchangePackage(const std::string& packageId, const std::string& packageBlueprintId = {});
    // The first option that the player can buy and pay. False: none; then it is the last one.
    bool TryGetPossiblePurchaseOptions(const Package& package, int quantity, PurchaseOptionData*& option);
    AssetList GetPossiblePayoutAssets(const ExchangePackageData& package) const;
    const ShopLayoutRecord* TryGetShopLayoutRecord(const std::string& layoutId) const;
    const ShopLayoutRecord* TryGetDefaultShopLayoutRecord() const { return TryGetShopLayoutRecord("MainShop"); }

    // ---- Buying. The player is told why it fails.
    void PurchaseExchangePackage(Package package, int quantity, Succeeded onPurchaseSuccess,
                                 Failed onPurchaseFailed = {});

    // ---- Prices
    CostRecord GetPackageCost(const std::string& packageId); // the first real one; empty: it costs nothing
    std::string GenerateCostText(const std::string& packageId, int quantity = 1);
    std::string GenerateCostText(const std::vector<CostRecord>& costs, bool canPurchase, int quantity) const;

private:
    Package Live(const Package& package) const; // the one that is saved, if there is one
    Task<> Purchase(Package package, int quantity, Succeeded onPurchaseSuccess, Failed onPurchaseFailed);
    Task<TransactionResult> Pay(Package package, const PurchaseOptionData& option, int quantity);
    void TellWhy(std::exception_ptr failure, const Failed& onPurchaseFailed);

    const ShopLayoutBlueprint& layouts;
    const ExchangePackageBlueprint& packages;
    TransactionManager& transactions;
    AssetService& assets;
    IIapServices* store;
    IHandleLocalDataServices& saves;
    ToastMessageService& toasts;
    std::unordered_set<std::string> purchasingPackageIds;
    CancelSource lifetime;
};

void InstallShop(Container& project);

} // namespace Game
