#pragma once
// The one way to buy. A screen binds a PurchaseButton to a package; whoever has another look asks here:
//
//     if (auto package = shop.QueryExchangePackage(params.RevivePackageId)) {
//         View->txtPrice->Value = shop.GenerateCostText(params.RevivePackageId);
//         shop.PurchaseExchangePackage(package, 1, [this](const TransactionResult& result) { … });
//     }
//
// What was bought is the player's when the result is received: IRewardService::Claim. Do it within the callback, since
// the game saves right after it. Who wants to show something first, such as a chest that opens, lets the save know:
//
//     shop.Owe(result);                            // within the callback
//     shop.Receive(result).Forget();               // later. If the game ends before, he gets it at the next start
//
// An order that was paid with real money is noted in the same save as its goods. One that the game has not lived to give
// is given when the player is back in the world (PaidGoods.cpp).

#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Game/Rules/Shop/ExchangePackage.h"
#include "Kit/DataManager/BaseDataManager.h"

namespace Platform {
class IIapServices;
}

namespace Game {

class AssetService;
class ToastMessageService;

struct ShopPurchasePackageSuccessSignal { // and the player has what he bought
    std::shared_ptr<ExchangePackageData> PurchasedPackage;
};
struct RefreshShopSignal {};

class ShopManager final : public BaseDataManager<ShopData> {
public:
    using Package = std::shared_ptr<ExchangePackageData>;
    using Succeeded = std::function<void(const TransactionResult&)>;
    using Failed = std::function<void(const Error&)>;

    // Without a store nothing costs real money.
    ShopManager(const GachaBlueprint& gachas, const ShopLayoutBlueprint& layouts,
                const ExchangePackageBlueprint& packages, TransactionManager& transactions, AssetService& assets,
                IIapServices* store, IHandleLocalDataServices& saves, ToastMessageService& toasts)
        : gachas(gachas), layouts(layouts), packages(packages), transactions(transactions), assets(assets),
          store(store), saves(saves), toasts(toasts) {}
    void OnDataInitialized() override;

    // ---- What is on sale
    // Null when it can never be bought again. Packages of one row under several ids are bought apart from one another.
    Package QueryExchangePackage(const std::string& packageId, const std::string& packageBlueprintId = {});
    std::vector<Package> QueryExchangePackages(const std::vector<std::string>& packageIds);
    void UnlockExchangePackage(const std::string& packageId, const std::string& packageBlueprintId = {});
    // The first option that the player can buy and pay. False: none; then it is the last one.
    bool TryGetPossiblePurchaseOptions(const Package& package, int quantity, PurchaseOptionData*& option);
    // With `fullExpand` a chest is all that may lie in it.
    AssetList GetPossiblePayoutAssets(const ExchangePackageData& package, bool fullExpand = false) const;
    const ShopLayoutRecord* TryGetShopLayoutRecord(const std::string& layoutId) const {
        return layouts.TryGetValue(layoutId);
    }
    const ShopLayoutRecord* TryGetDefaultShopLayoutRecord() const { return TryGetShopLayoutRecord("MainShop"); }
    // Asks the store for its products, unless it has told them: the phone may have had no network.
    void FetchProducts();

    // ---- Buying. The player is told why it fails.
    void PurchaseExchangePackage(Package package, int quantity, Succeeded onPurchaseSuccess,
                                 Failed onPurchaseFailed = {});

    // ---- What is paid and comes later
    void Owe(const TransactionResult& result);
    Task<> Receive(TransactionResult result);  // nothing when he has it, or when another game was loaded
    std::vector<TransactionResult> TakeOwed(); // all of it; to be received at once
    // Packages that pay nothing but do something, such as a pass, say here how. It counts for orders of an earlier run;
    // who buys one now has his callback.
    void DeliverBy(const std::string& packageId, std::function<void()> deliver) { deliveries[packageId] = deliver; }
    // Gives what was paid with real money in an earlier run. `receive` is the callback of each purchase.
    void GiveUnclaimedOrders(const Succeeded& receive);

    // ---- Prices
    CostRecord GetPackageCost(const std::string& packageId); // the first real one; empty: it costs nothing
    std::string GenerateCostText(const std::string& packageId, int quantity = 1);
    std::string GenerateCostText(const std::vector<CostRecord>& costs, bool canPurchase, int quantity) const;

    // ---- Chests
    const GachaRecord* TryGetGachaRecord(const std::string& gachaId) const { return gachas.TryGetValue(gachaId); }
    const GachaRecord* GachaOf(const ExchangePackageData& package) const; // that its first reward draws from, or null
    GachaRarityRecord CheckPullResult(const std::string& gachaId, const GachaRarityRecord& rolled); // counts a draw
    void ResetUniquePityForDropPool(const std::string& gachaId, const std::string& poolId);
    // Draws until each rarity is certain. None for a chest that does not exist.
    std::optional<RarityToDraws> GetGachaPityInfo(const std::string& gachaId) const;
    std::optional<RarityToDraws> GetUniqueGachaPityInfo(const std::string& gachaId) const;

private:
    Package Live(const Package& package) const; // the one that is saved, if there is one
    Task<> Purchase(Package package, int quantity, Succeeded onPurchaseSuccess, Failed onPurchaseFailed);
    Task<TransactionResult> Pay(Package package, const PurchaseOptionData& option, int quantity);
    void Complete(const Package& package, size_t option, int quantity, const TransactionResult& result,
                  const Succeeded& onPurchaseSuccess);
    Task<> GiveUnclaimed(std::string productId, Succeeded receive);
    using Orders = std::vector<std::pair<std::string, std::string>>; // products and transactions
    Orders NoteOrders(const std::vector<CostRecord>& costs);
    Task<> SaveAndConfirm(Orders given);
    void TellWhy(std::exception_ptr failure, const Failed& onPurchaseFailed);

    const GachaBlueprint& gachas;
    const ShopLayoutBlueprint& layouts;
    const ExchangePackageBlueprint& packages;
    TransactionManager& transactions;
    AssetService& assets;
    IIapServices* store;
    IHandleLocalDataServices& saves;
    ToastMessageService& toasts;
    std::unordered_set<std::string> purchasingPackageIds;
    std::unordered_map<std::string, std::function<void()>> deliveries;
    CancelSource lifetime;
};

void InstallShop(Container& project);
void InstallShopScene(Container& scene);

} // namespace Game
