/*
 * Sells packages and keeps the save and the store in step. A query returns the saved package or a
 * fresh one. A purchase takes the first option that is available and payable, waits for the
 * payment, and then counts it, runs the buyer's callback and saves, all in one frame. Store orders
 * are confirmed only after that save. Orders left open by the store end in the same Complete step,
 * through GiveUnclaimed. Drawn rewards stay in the save as owed until Receive or TakeOwed removes
 * them.
 */
#include "Game/Rules/Shop/ShopManager.h"

#include "Engine/Base/Log.h"
#include "Engine/Data/JsonObjects.h"
#include "Engine/Inject/Container.h"
#include "Foundation/ToolsCollection/CoreServices.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/EventTimeline/EventTimeline.h"
#include "Game/Rules/Services/AssetKinds.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Services/CurrenciesHelper.h"
#include "Game/Rules/Services/IProgressFeatureHandler.h"
#include "Game/Rules/Shop/DrawnPayouts.h"
#include "Game/Rules/Shop/PaymentToasts.h"
#include "Game/Rules/Shop/PurchaseButton.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Platform/IAPServices/IapServices.h"

namespace Game {

SAVED_RECORD(ShopData)

namespace {

// Deep copy: transactions merge assets in place, which must not change the saved ones.
AssetList CopyOf(const AssetList& assets) { return FromJson<AssetList>(ToJson(assets)); }

// The saved pity counters of a gacha, updated to its table.
GachaItemData ChestOf(const ShopData& data, const GachaRecord& gacha) {
    auto chest = data.GachaItems.find(gacha.GachaId);
    // A gacha without saved counters gets fresh ones that aren't stored, so asking for its pity
    // leaves the save unchanged.
    return chest == data.GachaItems.end() ? GachaItemData(gacha.GachaId, gacha.RarityRecords) : chest->second;
}

} // namespace

void ShopManager::OnDataInitialized() {
    for (auto& [id, gacha] : Data->GachaItems) {
        // Counters whose row is missing from the table are kept as they are.
        if (const GachaRecord* row = TryGetGachaRecord(id)) gacha.UpdateInitialPityCount(row->RarityRecords);
    }
    for (auto& [id, package] : Data->PurchasedPackages) {
        const auto* row = packages.TryGetValue(package->BlueprintId);
        if (!row) continue; // the row may return in a later table
        package->UpdateRecord(*row);
        package->IsUnlocked = true;
    }
    if (!store) return;
    // An order's id stays in the list from the grant until the store reports the confirmation. An
    // order that turns up again in between is thus known as granted.
    store->IsGiven = [this](const std::string& id) { return std::ranges::count(Data->GivenOrders, id) > 0; };
    subscriptions += store->OnPurchaseConfirmed.Subscribe(
        [this](const StoreOrder& order) { std::erase(Data->GivenOrders, order.TransactionId); });
    FetchProducts();
}

void ShopManager::FetchProducts() {
    // A map, since several packages may share a product.
    OrderedMap<std::string, ProductType> products;
    bool isKnown = true;
    for (const auto& [id, package] : packages) {
        for (const auto& option : package.PurchaseOptions) {
            for (const CostRecord& cost : option.Costs) {
                if (cost.PaymentType != PaymentTypes::IAP) continue;
                products[cost.CostAssetId] = ProductType::Consumable;
                isKnown &= store && store->FindProduct(cost.CostAssetId);
            }
        }
    }
    // Does nothing when the store already knows each product, or when no package costs real money,
    // since isKnown then stays true.
    if (store && !isKnown) store->Initialize(std::move(products)).Forget();
}

// ---- Packages on sale

ShopManager::Package ShopManager::QueryExchangePackage(const std::string& packageId,
                                                       const std::string& packageBlueprintId) const {
    // Several instances may share one table row. Without a blueprint id, the package's own id
    // names the row.
    const std::string& row = packageBlueprintId.empty() ? packageId : packageBlueprintId;
    // A fresh package isn't saved here; that happens when it is unlocked, rolled or bought. Until
    // then two queries return separate objects, which Live joins later.
    Package package;
    // The row must match too. Otherwise the limits and the rolled payout of one row would be
    // applied to another.
    if (auto saved = Data->PurchasedPackages.find(packageId);
        saved != Data->PurchasedPackages.end() && saved->second->BlueprintId == row)
        package = saved->second;
    else
        package = std::make_shared<ExchangePackageData>(packages.GetDataById(row), packageId);
    return package->IsExistPurchaseOption() ? package : nullptr;
}

std::vector<ShopManager::Package> ShopManager::QueryExchangePackages(const std::vector<std::string>& packageIds) const {
    std::vector<Package> found;
    // Packages without a purchase option are left out, so a position in the result needn't match
    // the position in packageIds.
    for (const std::string& id : packageIds) {
        if (Package package = QueryExchangePackage(id)) found.push_back(std::move(package));
    }
    return found;
}

void ShopManager::UnlockExchangePackage(const std::string& packageId, const std::string& packageBlueprintId) {
    const Package package = QueryExchangePackage(packageId, packageBlueprintId);
    // A repeated unlock changes nothing, so the package keeps the state of the first one.
    if (!package || package->IsUnlocked) return;
    package->Unlock();
    Data->PurchasedPackages[packageId] = package;
}

// Takes the first option in table order that is available and payable. If the first is used up,
// the second costs 50 of which the player has 60, and the third is free, the second wins. On
// false, option is the last one tried, or null if there are none. This is more than a query: it
// may roll a payout and put the package into the save.
bool ShopManager::TryGetPossiblePurchaseOptions(const Package& package, int quantity, PurchaseOptionData*& option) {
    option = nullptr;
    for (PurchaseOptionData& candidate : package->PurchaseOptions) {
        option = &candidate;
        bool isJustRefresh;
        if (!candidate.Record || !candidate.IsAvailableToPurchase(isJustRefresh)) continue;
        auto& rolled = package->CachedGeneratedPayoutAssets;
        // The roll is kept, so that the player gets what was displayed; only a refreshed limit
        // rolls anew. It comes before the check of the costs, so that a package the player can't
        // afford yet also has its payout.
        if (candidate.Record->AutoGeneratePayout && (isJustRefresh || rolled.empty())) {
            rolled = transactions.GetPayoutAssets(package->Record->Payouts);
            // Without this, the next query would create a new package and roll other goods.
            Data->PurchasedPackages[package->InstancePackageId] = package;
        }
        if (transactions.VerifyCosts(candidate.Record->Costs, quantity)) return true;
    }
    return false;
}

bool ShopManager::IsForSale(const std::string& assetId) const {
    const ShopLayoutRecord* layout = TryGetDefaultShopLayoutRecord();
    if (!layout) return false;
    for (const ShopSectionRecord& section : layout->Sections) {
        // Compares the ids of the payouts themselves, so an asset that is only a possible draw of
        // a gacha isn't found. Rows without a package in the table are skipped.
        for (const ShopPackageRecord& row : section.PackageRecords) {
            const auto* package = packages.TryGetValue(row.PackageId);
            if (package && std::ranges::count(package->Payouts, assetId, &PayoutRecord::PayoutAssetId) &&
                QueryExchangePackage(row.PackageId))
                return true;
        }
    }
    return false;
}

bool ShopManager::IsOver(const ExchangePackageData& package) const {
    const std::string& event = package.BlueprintId;
    // An event of the calendar is tied to a package by the same id. Without a calendar or such an
    // event, only the package's own expiry counts.
    return package.IsExpired() || (calendar && calendar->HasEvent(event) && !calendar->IsDisplayable(event));
}

AssetList ShopManager::GetPossiblePayoutAssets(const ExchangePackageData& package, bool fullExpand) const {
    // A rolled payout is certain, so it goes before the possible ones of the table.
    if (!package.CachedGeneratedPayoutAssets.empty()) return CopyOf(package.CachedGeneratedPayoutAssets);
    return assets.GetPossiblePayoutAssets(package.GetPayouts(), fullExpand);
}

// ---- Purchases

// Two screens may each have queried a package before its first purchase; both use the saved one, so that its limits
// count for both.
ShopManager::Package ShopManager::Live(const Package& package) const {
    auto saved = Data->PurchasedPackages.find(package->InstancePackageId);
    const bool isKnown = saved != Data->PurchasedPackages.end() && saved->second->BlueprintId == package->BlueprintId;
    return isKnown ? saved->second : package;
}

void ShopManager::PurchaseExchangePackage(Package package, int quantity, Succeeded onPurchaseSuccess,
                                          Failed onPurchaseFailed) {
    // The caller doesn't wait for the payment; it learns the outcome through the two callbacks.
    Purchase(std::move(package), quantity, std::move(onPurchaseSuccess), std::move(onPurchaseFailed)).Forget();
}

// All parameters are values, because the coroutine goes on after the caller has returned.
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
    // insert reports false if the id is already there, so a second tap during a payment is refused
    // and not charged. From here on each way out must erase the id, or the package stays blocked.
    if (!purchasingPackageIds.insert(id).second) {
        refuse(Texts::ToastMesTransactionInProgress, "Transaction in progress");
        co_return;
    }
    // The failure is only kept here and told after the id is erased, so that the callback can
    // start the purchase again.
    std::exception_ptr failure;
    std::vector<CostRecord> costs;
    bool isOnSale = false;
    try {
        package = Live(package);
        PurchaseOptionData* option = nullptr;
        // Checked anew, since a limit, the wallet or the calendar may have changed after the
        // package was displayed.
        isOnSale = TryGetPossiblePurchaseOptions(package, quantity, option) && package->IsUnlocked && !IsOver(*package);
        if (isOnSale) {
            // An index survives the wait, while the package may be replaced by that of another
            // save, to which option doesn't point.
            const size_t index = option - package->PurchaseOptions.data();
            // Copied before the payment, so that the costs are known for NoteOrders if it fails.
            costs = option->Record->Costs;
            const TransactionResult result = co_await WithCancel(Pay(package, *option, quantity), lifetime.Token());
            Complete(package, index, quantity, result, onPurchaseSuccess);
        }
    } catch (const Cancelled&) { // the game is closing; a paid order is granted at the next start
        purchasingPackageIds.erase(id);
        co_return;
    } catch (...) { failure = std::current_exception(); }
    purchasingPackageIds.erase(id);
    if (failure) {
        // Real money that paid a part of the price stays in the wallet and counts for the next attempt.
        if (Orders paid = NoteOrders(costs); !paid.empty()) SaveAndConfirm(std::move(paid)).Forget();
        TellWhy(failure, onPurchaseFailed);
    } else if (const CostRecord* missing = isOnSale ? nullptr : FindMissingCost(package, quantity)) {
        // Wrapped as an exception, so that the player sees the same toast as when the payment
        // itself finds too little.
        TellWhy(std::make_exception_ptr(InsufficientAssetException(*missing)), onPurchaseFailed);
    } else if (!isOnSale) {
        // A package whose time has ended has its own text. One that is locked, or whose limits are
        // used up, is called unavailable.
        refuse(IsOver(*package) ? Texts::ToastMesPackageExpire : Texts::ToastMesPackageUnavailable,
               "Package not available");
    }
}

// Runs within one frame, so that a save contains both the payment and the payout, or neither.
void ShopManager::Complete(const Package& bought, size_t option, int quantity, const TransactionResult& result,
                           const Succeeded& onPurchaseSuccess) {
    const Package package = Live(bought); // another save may have been loaded meanwhile
    Data->PurchasedPackages[package->InstancePackageId] = package;
    // Counted before the callback, so that a screen that binds again in it sees the new limit. The
    // package of another save may have fewer options, hence the check of the index.
    if (option < package->PurchaseOptions.size()) package->PurchaseOptions[option].OnPurchase(quantity);
    // A callback that fails must not prevent the save, since the payment has been made. Its
    // exception goes on to the caller at the end.
    std::exception_ptr failure;
    try {
        if (onPurchaseSuccess) onPurchaseSuccess(result);
    } catch (...) { failure = std::current_exception(); }
    SaveAndConfirm(NoteOrders(result.CostRecords)).Forget();
    if (failure) std::rethrow_exception(failure);
}

// Records in the save that real-money orders were granted.
ShopManager::Orders ShopManager::NoteOrders(const std::vector<CostRecord>& costs) {
    Orders given;
    for (const CostRecord& cost : costs) {
        if (!store || cost.PaymentType != PaymentTypes::IAP) continue;
        for (const std::string& order : store->OrdersToGive(cost.CostAssetId)) {
            // Orders noted earlier are returned too, so that a confirmation that didn't happen is
            // repeated. The save gets each id once.
            given.emplace_back(cost.CostAssetId, order);
            if (std::ranges::count(Data->GivenOrders, order) == 0) Data->GivenOrders.push_back(order);
        }
    }
    return given;
}

// Confirms the orders to the store only after they were saved as granted.
Task<> ShopManager::SaveAndConfirm(Orders given) {
    try {
        co_await WithCancel(saves.SaveCurrentProfile(), lifetime.Token());
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        // Without a save the orders stay unconfirmed. If they were confirmed now and the game
        // closed, both the goods and the proof of payment could be lost.
        Log::Warning("A purchase isn't saved yet: {0}", error.what());
        co_return;
    }
    for (const auto& [product, order] : given) store->Confirm(product, order);
}

// A payout that was rolled in advance is paid exactly as displayed, once, whatever the quantity.
Task<TransactionResult> ShopManager::Pay(Package package, const PurchaseOptionData& option, int quantity) {
    // Copies, since the package and its option may change while the payment is awaited.
    const std::vector<CostRecord> costs = option.Record->Costs;
    const PayoutRows payouts = package->Record->Payouts;
    const std::string location = package->BlueprintId;
    // Also taken before the payment, because a refreshed limit may roll a new payout meanwhile.
    const AssetList rolled = CopyOf(package->CachedGeneratedPayoutAssets);
    if (rolled.empty()) co_return co_await transactions.BeginTransaction(costs, payouts, location, quantity);
    co_await transactions.MakePayments(costs, location, quantity);
    co_return TransactionResult(costs, payouts, location, rolled);
}

// The reason why a package on sale can't be bought. Null when it isn't on sale.
const CostRecord* ShopManager::FindMissingCost(const Package& package, int quantity) const {
    // Later finds replace earlier ones: if the first option lacks one currency and the second
    // lacks another, the second is reported. The pointer leads into the option's record, so use it
    // while that exists.
    const CostRecord* missing = nullptr;
    if (!package->IsUnlocked || IsOver(*package)) return missing;
    for (PurchaseOptionData& option : package->PurchaseOptions) {
        if (!option.Record || !option.IsAvailableToPurchase()) continue;
        for (const CostRecord& cost : option.Record->Costs) {
            if (!transactions.VerifyCost(cost, quantity)) missing = &cost;
        }
    }
    return missing;
}

void ShopManager::TellWhy(std::exception_ptr failure, const Failed& onPurchaseFailed) {
    auto tell = [&](const Error& error) {
        if (onPurchaseFailed) onPurchaseFailed(error);
    };
    try {
        // Thrown again only to sort it by type. C++ takes the first handler that matches, so the
        // general one must stay last.
        std::rethrow_exception(failure);
    } catch (const InsufficientAssetException& error) {
        paymentToasts.TellMissing(error.CostRecord);
        tell(error);
    } catch (const PaymentServiceException& error) {
        toasts.ShowText(Texts::ToastMesPaymentError, error.CostRecord.PaymentType);
        tell(error);
    } catch (const AdsRewardedFailedException& error) { // the player closed the advertisement early
        toasts.ShowText("toast_mes_film_closed");
        tell(error);
    } catch (const IAPPurchaseFailedException& error) { // without a network, or cancelled by the player
        Log::Warning("The store has sold nothing: {0}", error.what());
        toasts.ShowText(Texts::ToastMesTransactionFailed);
        tell(error);
    } catch (const std::exception& error) {
        Log::Failure(error, "A purchase failed: {0}");
        toasts.ShowText(Texts::ToastMesTransactionFailed);
        // Wrapped, because the callback takes an Error and this may be another kind of exception.
        tell(Error(error.what()));
    }
}

// ---- Paid, but not granted yet

void ShopManager::Owe(const TransactionResult& result) { Data->Owed.push_back({result.Location, result.Assets}); }

Task<> ShopManager::Receive(TransactionResult result) {
    // The entry is removed before the grant. A repeated call for the same rewards finds none and
    // grants nothing.
    const bool isOwed =
        std::erase_if(Data->Owed, [&](const OwedRewards& owed) { return owed.Assets == result.Assets; }) > 0;
    return isOwed ? transactions.ReceivePayouts(result) : Task<>();
}

std::vector<TransactionResult> ShopManager::TakeOwed() {
    std::vector<TransactionResult> results;
    // Reading and emptying are one step, so a second call returns nothing. The caller must grant
    // the results, since the save no longer lists them.
    for (OwedRewards& owed : std::exchange(Data->Owed, {}))
        results.emplace_back(std::move(owed.Location), std::move(owed.Assets));
    return results;
}

void ShopManager::GiveUnclaimedOrders(const Succeeded& receive) {
    if (!store) return;
    // One task per product, so that a slow one doesn't hold up the others.
    for (const std::string& product : store->UnclaimedProducts()) GiveUnclaimed(product, receive).Forget();
}

// Also works when the package is no longer on sale.
Task<> ShopManager::GiveUnclaimed(std::string productId, Succeeded receive) {
    auto sells = [&](const PurchaseOptionRecord& option) {
        return std::ranges::any_of(option.Costs, [&](const CostRecord& cost) {
            return cost.PaymentType == PaymentTypes::IAP && cost.CostAssetId == productId;
        });
    };
    for (const auto& [id, row] : packages) {
        // If no option sells the product, find_if returns the end, and the index equals the size:
        // 2 for a package with two options, which is then skipped.
        const size_t option = std::ranges::find_if(row.PurchaseOptions, sells) - row.PurchaseOptions.begin();
        if (option == row.PurchaseOptions.size()) continue;
        // Some packages are delivered by a registered function, found by package id, in addition
        // to or instead of payouts.
        auto delivery = deliveries.find(id);
        const bool isDelivered = delivery != deliveries.end();
        if (row.Payouts.empty() && !isDelivered) co_return; // the order stays open for the next tap
        // Takes the saved package if there is one, so that this order counts towards the same
        // limits as a tap.
        const Package package = Live(std::make_shared<ExchangePackageData>(row, id));
        const TransactionResult result = co_await Pay(package, package->PurchaseOptions[option], 1);
        // May capture locals by reference, since Complete calls it before returning.
        const Succeeded give = [&](const TransactionResult& bought) {
            if (isDelivered) delivery->second();
            // A package that only has a delivery brings no assets, so there is nothing to receive.
            if (!bought.Assets.empty()) receive(bought);
        };
        Complete(package, option, 1, result, give);
        // The first package that sells the product gets the order; going on would grant it again
        // for another one.
        co_return;
    }
}

// ---- Gacha

const GachaRecord* ShopManager::GachaOf(const ExchangePackageData& package) const {
    // Only the first payout is looked at, so a gacha further down the list isn't found.
    const auto payouts = package.GetPayouts();
    return payouts.empty() ? nullptr : TryGetGachaRecord(payouts.front().PayoutAssetId);
}

GachaRarityRecord ShopManager::CheckPullResult(const std::string& gachaId, const GachaRarityRecord& rolled) {
    const GachaRecord* gacha = TryGetGachaRecord(gachaId);
    // Without a row there are no pity rules, and the roll stands.
    if (!gacha) return rolled;
    auto item = Data->GachaItems.find(gachaId);
    // Stored, unlike in ChestOf, because this pull must count for the next ones.
    if (item == Data->GachaItems.end())
        item = Data->GachaItems.emplace(gachaId, GachaItemData(gachaId, gacha->RarityRecords)).first;
    // Go on with the returned record and not with rolled, since the counters have the last word.
    return item->second.CheckPullResult(rolled, *gacha);
}

void ShopManager::ResetUniquePityForDropPool(const std::string& gachaId, const std::string& poolId) {
    const GachaRecord* gacha = TryGetGachaRecord(gachaId);
    auto item = Data->GachaItems.find(gachaId);
    // Without saved counters there is nothing to reset.
    if (gacha && item != Data->GachaItems.end()) item->second.ResetUniquePityForDropPool(poolId, *gacha);
}

std::optional<RarityToDraws> ShopManager::GetGachaPityInfo(const std::string& gachaId) const {
    const GachaRecord* gacha = TryGetGachaRecord(gachaId);
    // Nullopt means an unknown gacha. A known one without any pull returns its starting values.
    return gacha ? std::optional(ChestOf(*Data, *gacha).GetRarityPityInfo(*gacha)) : std::nullopt;
}

std::optional<RarityToDraws> ShopManager::GetUniqueGachaPityInfo(const std::string& gachaId) const {
    const GachaRecord* gacha = TryGetGachaRecord(gachaId);
    return gacha ? std::optional(ChestOf(*Data, *gacha).GetUniqueRarityPityInfo(*gacha)) : std::nullopt;
}

// ---- Prices

CostRecord ShopManager::GetPackageCost(const std::string& packageId) {
    if (const Package package = QueryExchangePackage(packageId)) {
        for (const auto& option : package->Record->PurchaseOptions) {
            for (const CostRecord& cost : option.Costs) {
                // Looks for the first real price, whether or not its option is available. With an
                // advertisement, then a free option, then one for 50 of a currency, the result is
                // the 50.
                const bool isPrice = !cost.CostAssetId.empty() && cost.PaymentType != PaymentTypes::Ads;
                if (isPrice && cost.CostAmount > 0) return cost;
            }
        }
    }
    // An empty record stands for a package that is gone or has no such price.
    return {};
}

std::string ShopManager::GenerateCostText(const std::string& packageId, int quantity) {
    const Package package = QueryExchangePackage(packageId);
    if (!package) return "";
    PurchaseOptionData* option = nullptr;
    // On false the last option tried is used, so the text shows its price as one that can't be
    // paid.
    const bool canPurchase = TryGetPossiblePurchaseOptions(package, quantity, option);
    return GenerateCostText(option->Record->Costs, canPurchase, quantity);
}

std::string ShopManager::GenerateCostText(const std::vector<CostRecord>& costs, bool canPurchase, int quantity) const {
    auto text = [&](const CostRecord& cost) -> std::string {
        if (cost.PaymentType == PaymentTypes::Ads)
            return StringTables::Find(DefaultTable, Texts::ShopPurchaseButtonAds);
        if (cost.PaymentType == PaymentTypes::Free)
            return StringTables::Find(DefaultTable, Texts::ShopPurchaseButtonFree);
        if (cost.PaymentType == PaymentTypes::IAP) {
            // Serves as the price when there is no store, and is handed to the store along with
            // the product id. An amount of 5 gives "$5".
            const std::string dollars = Format("${0}", cost.CostAmount);
            return store ? store->GetLocalizedPriceString(cost.CostAssetId, dollars) : dollars;
        }
        // Converted before the multiplication, so that a large amount isn't cut off by an integer
        // type. 50 at a quantity of 3 gives 150.
        const double amount = static_cast<double>(cost.CostAmount) * quantity;
        return LocalizationHelper::GetLocalizedStringWithFallback(
            DefaultTable, canPurchase ? Texts::ShopPurchaseButtonCost : Texts::ShopPurchaseButtonInsufficientCost, "",
            cost.CostAssetId, CurrenciesHelper::NumberFormat(amount));
    };
    std::string lines;
    // Each cost gets its own line, and the last one ends with a line break too.
    for (const CostRecord& cost : costs) lines += text(cost) + '\n';
    return lines;
}

namespace {

// Lets progress rewards unlock packages. The id it receives serves both as package and as table
// row, and applying it twice does no more than once.
class ExchangePackageUnlock final : public IProgressFeatureHandler {
public:
    explicit ExchangePackageUnlock(ShopManager& shop) : shop(shop) {}
    std::string_view FeatureType() const override { return "UnlockExchangePackage"; }
    void Apply(const std::string& packageId) override { shop.UnlockExchangePackage(packageId); }

private:
    ShopManager& shop;
};

} // namespace

// Binds the shop for the whole project, not for one scene, since a payment may end in another
// scene than it began. The toasts and the unlock handler are bound through their interfaces, so
// that other code needs neither class.
void InstallShop(Container& project) {
    project.DeclareSignal<ShopPurchasePackageSuccessSignal, RefreshShopSignal>();
    project.Bind<ShopManager>().NonLazy();
    project.BindInterfacesAndSelf<ExchangePackageUnlock, IProgressFeatureHandler>();
    project.BindInterfacesAndSelf<PaymentToasts, IPaymentToasts>();
    BindDrawnPayouts(project);
    RegisterComponents<PurchaseButton>();
    project.Bind<PurchaseServices>();
    // Asset is a base class, so reading one from JSON, as CopyOf does, needs the concrete class by
    // its name.
    Implementations<Asset>()
        .Add<ItemAsset>("ItemAsset")
        .Add<ItemLevelAsset>("ItemLevelAsset")
        .Add<GachaAsset>("GachaAsset");
}

} // namespace Game
