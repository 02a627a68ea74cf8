#include "Game/Rules/Shop/ShopManager.h"

#include "Engine/Base/Log.h"
#include "Engine/Inject/Container.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Services/CurrenciesHelper.h"
#include "Game/Rules/Services/IProgressFeatureHandler.h"
#include "Game/Rules/Shop/PurchaseButton.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Platform/IAPServices/IapServices.h"

namespace Game {

void ShopManager::OnDataInitialized() {
    for (auto& [id, package] : Data->PurchasedPackages) {
        if (!packages.ContainsKey(package->BlueprintId)) continue; // it may come back one day
        package->UpdateRecord(packages.GetDataById(package->BlueprintId));
        package->IsUnlocked = true;
    }
    if (!store) return;
    OrderedMap<std::string, ProductType> products;
    for (const auto& [id, package] : packages) {
        for (const auto& option : package.PurchaseOptions) {
            for (const CostRecord& cost : option.Costs) {
                if (cost.PaymentType == PaymentTypes::IAP) products[cost.CostAssetId] = ProductType::Consumable;
            }
        }
    }
    store->Initialize(std::move(products)).Forget();
}

// ---- What is on sale

ShopManager::Package ShopManager::QueryExchangePackage(const std::string& packageId,
                                                       const std::string& packageBlueprintId) {
    const std::string& row = packageBlueprintId.empty() ? packageId : packageBlueprintId;
    Package package;
    if (auto saved = Data->PurchasedPackages.find(packageId);
        saved != Data->PurchasedPackages.end() && saved->second->BlueprintId == row)
        package = saved->second;
    else
        package = std::make_shared<ExchangePackageData>(packages.GetDataById(row), packageId);
    return package->IsExistPurchaseOption() ? package : nullptr;
}

std::vector<ShopManager::Package> ShopManager::QueryExchangePackages(const std::vector<std::string>& packageIds) {
    std::vector<Package> found;
    for (const std::string& id : packageIds) {
        if (Package package = QueryExchangePackage(id)) found.push_back(std::move(package));
    }
    return found;
}

void ShopManager::UnlockExchangePackage(const std::string& packageId, const std::string& packageBlueprintId) {
    const Package package = QueryExchangePackage(packageId, packageBlueprintId);
    if (!package || package->IsUnlocked) return;
    package->Unlock();
    Data->PurchasedPackages[packageId] = package;
}

bool ShopManager::TryGetPossiblePurchaseOptions(const Package& package, int quantity, PurchaseOptionData*& option) {
    option = nullptr;
    for (PurchaseOptionData& candidate : package->PurchaseOptions) {
        option = &candidate;
        bool isJustRefresh;
        if (!candidate.Record || !candidate.IsAvailableToPurchase(isJustRefresh)) continue;
        auto& rolled = package->CachedGeneratedPayoutAssets;
        if (candidate.Record->AutoGeneratePayout && (isJustRefresh || rolled.empty())) {
            rolled = transactions.GetPayoutAssets(package->Record->Payouts);
            Data->PurchasedPackages[package->InstancePackageId] = package;
        }
        if (transactions.VerifyCosts(candidate.Record->Costs, quantity)) return true;
    }
    return false;
}

AssetList ShopManager::GetPossiblePayoutAssets(const ExchangePackageData& package) const {
    if (!package.CachedGeneratedPayoutAssets.empty()) return package.CachedGeneratedPayoutAssets;
    return assets.GetPossiblePayoutAssets(package.GetPayouts());
}

const ShopLayoutRecord* ShopManager::TryGetShopLayoutRecord(const std::string& layoutId) const {
    return layouts.ContainsKey(layoutId) ? &layouts.GetDataById(layoutId) : nullptr;
}

// ---- Buying

// Two screens may each have asked for a package that nobody had bought yet. Its limits hold for both.
ShopManager::Package ShopManager::Live(const Package& package) const {
    auto saved = Data->PurchasedPackages.find(package->InstancePackageId);
    const bool isKnown = saved != Data->PurchasedPackages.end() && saved->second->BlueprintId == package->BlueprintId;
    return isKnown ? saved->second : package;
}

void ShopManager::PurchaseExchangePackage(Package package, int quantity, Succeeded onPurchaseSuccess,
                                          Failed onPurchaseFailed) {
    Purchase(std::move(package), quantity, std::move(onPurchaseSuccess), std::move(onPurchaseFailed)).Forget();
}

Task<> ShopManager::Purchase(Package package, int quantity, Succeeded onPurchaseSuccess, Failed onPurchaseFailed) {
    auto refuse = [&](std::string_view toast, const char* why) {
        if (!toast.empty()) toasts.ShowText(toast);
        if (onPurchaseFailed) onPurchaseFailed(Error(why));
    };
    if (!package) {
        refuse("", "Package is null");
        co_return;
    }
    const std::string id = package->InstancePackageId;
    if (!purchasingPackageIds.insert(id).second) {
        refuse("toast_mes_transaction_in_progress", "Transaction in progress");
        co_return;
    }
    std::exception_ptr failure;
    bool isOnSale = false;
    try {
        package = Live(package);
        PurchaseOptionData* option = nullptr;
        isOnSale =
            TryGetPossiblePurchaseOptions(package, quantity, option) && package->IsUnlocked && !package->IsExpired();
        if (isOnSale) {
            const size_t index = option - package->PurchaseOptions.data();
            const TransactionResult result = co_await WithCancel(Pay(package, *option, quantity), lifetime.Token());
            package = Live(package); // the game may have been loaded anew
            Data->PurchasedPackages[id] = package;
            if (index < package->PurchaseOptions.size()) package->PurchaseOptions[index].OnPurchase(quantity);
            if (onPurchaseSuccess) onPurchaseSuccess(result);
            saves.SaveCurrentProfile().Forget();
        }
    } catch (const Cancelled&) { // the game ends; what is paid is there in the next run
        purchasingPackageIds.erase(id);
        co_return;
    } catch (...) { failure = std::current_exception(); }
    purchasingPackageIds.erase(id);
    if (failure)
        TellWhy(failure, onPurchaseFailed);
    else if (!isOnSale)
        refuse(package->IsExpired() ? "toast_mes_package_expire" : "toast_mes_package_unavailable",
               "Package not available");
}

// What was rolled before is paid as the player has seen it: once, whatever the quantity.
Task<TransactionResult> ShopManager::Pay(Package package, const PurchaseOptionData& option, int quantity) {
    const std::vector<CostRecord> costs = option.Record->Costs;
    const PayoutRows payouts = package->Record->Payouts;
    const std::string location = package->BlueprintId;
    const AssetList rolled = package->CachedGeneratedPayoutAssets;
    if (rolled.empty()) co_return co_await transactions.BeginTransaction(costs, payouts, location, quantity);
    co_await transactions.MakePayments(costs, location, quantity);
    co_return TransactionResult(costs, payouts, location, rolled);
}

void ShopManager::TellWhy(std::exception_ptr failure, const Failed& onPurchaseFailed) {
    auto tell = [&](const Error& error) {
        if (onPurchaseFailed) onPurchaseFailed(error);
    };
    try {
        std::rethrow_exception(failure);
    } catch (const InsufficientAssetException& error) {
        const CostRecord& cost = error.CostRecord;
        toasts.ShowText("toast_mes_insufficient_asset", assets.GetLocalizedName(cost.CostAssetId, cost.PaymentType));
        tell(error);
    } catch (const PaymentServiceException& error) {
        toasts.ShowText("toast_mes_payment_error", error.CostRecord.PaymentType);
        tell(error);
    } catch (const std::exception& error) {
        Log::Error("A purchase failed: {0}", error.what());
        toasts.ShowText("toast_mes_transaction_failed");
        tell(Error(error.what()));
    }
}

// ---- Prices

CostRecord ShopManager::GetPackageCost(const std::string& packageId) {
    if (const Package package = QueryExchangePackage(packageId)) {
        for (const auto& option : package->Record->PurchaseOptions) {
            for (const CostRecord& cost : option.Costs) {
                if (!cost.CostAssetId.empty() && cost.CostAmount > 0) return cost;
            }
        }
    }
    return {};
}

std::string ShopManager::GenerateCostText(const std::string& packageId, int quantity) {
    const Package package = QueryExchangePackage(packageId);
    if (!package) return "";
    PurchaseOptionData* option = nullptr;
    const bool canPurchase = TryGetPossiblePurchaseOptions(package, quantity, option);
    return GenerateCostText(option->Record->Costs, canPurchase, quantity);
}

std::string ShopManager::GenerateCostText(const std::vector<CostRecord>& costs, bool canPurchase, int quantity) const {
    using namespace StaticValue::Localize;
    auto text = [&](const CostRecord& cost) -> std::string {
        if (cost.PaymentType == PaymentTypes::Ads) return StringTables::Find(DefaultTable, ShopPurchaseButtonAds);
        if (cost.PaymentType == PaymentTypes::Free) return StringTables::Find(DefaultTable, ShopPurchaseButtonFree);
        if (cost.PaymentType == PaymentTypes::IAP) {
            const std::string dollars = Format("${0}", cost.CostAmount);
            return store ? store->GetLocalizedPriceString(cost.CostAssetId, dollars) : dollars;
        }
        const double amount = static_cast<double>(cost.CostAmount) * quantity;
        return LocalizationHelper::GetLocalizedStringWithFallback(
            DefaultTable, canPurchase ? ShopPurchaseButtonCost : ShopPurchaseButtonInsufficientCost, "",
            cost.CostAssetId, CurrenciesHelper::NumberFormat(amount));
    };
    std::string lines;
    for (const CostRecord& cost : costs) lines += text(cost) + '\n';
    return lines;
}

namespace {

class ExchangePackageUnlock final : public IProgressFeatureHandler {
public:
    explicit ExchangePackageUnlock(ShopManager& shop) : shop(shop) {}
    std::string_view FeatureType() const override { return "UnlockExchangePackage"; }
    void Apply(const std::string& packageId) override { shop.UnlockExchangePackage(packageId); }

private:
    ShopManager& shop;
};

} // namespace

void InstallShop(Container& project) {
    project.DeclareSignal<ShopPurchasePackageSuccessSignal, RefreshShopSignal>();
    project.Bind<ShopManager>().NonLazy();
    project.BindInterfacesAndSelf<ExchangePackageUnlock, IProgressFeatureHandler>();
    RegisterComponents<PurchaseButton, PurchaseGachaButton>();
}

} // namespace Game
