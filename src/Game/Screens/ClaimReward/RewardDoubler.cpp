/*
 * Offers a package paid by advertisement on a button and, once it is watched, grants the won
 * assets a second time. Offer stores the wish and Bind shows the button, or polls each second
 * until FindPackage succeeds. The shared pointer in offer also tells whether a purchase still
 * matters: callbacks hold weak pointers to it, so replacing or withdrawing the wish makes them
 * stale. Double grants first and reports the doubled list afterwards.
 */
#include "Game/Screens/ClaimReward/RewardDoubler.h"

#include "Engine/Async/Timers.h"
#include "Engine/Base/Log.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Services/AssetKinds.h"

namespace Game {

namespace {

// Deep copies: assets are shared, and granted ones must not change with displayed ones.
AssetList Copies(const AssetList& assets, float factor) {
    AssetList copies;
    for (const auto& asset : assets) {
        // Items are copied as ItemAsset to keep their item fields; anything else becomes a plain
        // Asset. An amount of 50 with factor 2 gives 100.
        const auto* item = dynamic_cast<const ItemAsset*>(asset.get());
        auto copy = item ? std::make_shared<ItemAsset>(*item) : std::make_shared<Asset>(*asset);
        copy->Amount *= factor;
        copies.push_back(std::move(copy));
    }
    return copies;
}

bool IsFilm(const PurchaseOptionData& option) {
    return std::ranges::count(option.Record->Costs, PaymentTypes::Ads, &CostRecord::PaymentType) > 0;
}

} // namespace

void RewardDoubler::Offer(Ref<PurchaseButton> newButton, Wish wish) {
    button = newButton;
    offer = std::make_shared<Wish>(std::move(wish));
    Bind();
}

void RewardDoubler::Bind() {
    if (!button) return;
    // With nothing won there is nothing to double, so the button stays hidden.
    ShopManager::Package package = offer->Won.empty() ? nullptr : FindPackage();
    button->Owner().SetActive(package != nullptr);
    if (!package) {
        // No advertisement is ready: check again every second until one has been loaded.
        waiting = Timer::Every(1, [this] {
            // Ends the polling after Withdraw, and for an unknown package, which would otherwise
            // log a warning every second.
            if (!offer || !packages.ContainsKey(offer->PackageId)) return false;
            if (offer->Won.empty() || !FindPackage()) return true;
            Bind();
            return false;
        });
        return;
    }
    // The popup may be closed, or show another reward, when the advertisement ends. Then the advertisement grants
    // nothing, and doesn't count as one of the day's.
    auto stillOffered = [mine = std::weak_ptr(offer)] { return !mine.expired(); };
    button->BindData(package, {.Quantity = 1,
                               .OnComplete =
                                   [this, stillOffered, &shop = shop, id = offer->PackageId](const TransactionResult&) {
                                       if (stillOffered()) return Double().Forget();
                                       // Takes back the purchase that was counted for the
                                       // advertisement. The id was captured by value because the
                                       // wish no longer exists here.
                                       for (auto& option : shop.Data->PurchasedPackages.at(id)->PurchaseOptions)
                                           if (IsFilm(option)) option.OnPurchase(-1);
                                   },
                               .OnFailed =
                                   [this, stillOffered](const Error&) {
                                       if (!stillOffered()) return;
                                       // Looks for the package again before reporting the failure:
                                       // the button is enabled for another try, or hidden until an
                                       // advertisement is ready.
                                       Bind();
                                       if (offer->OnFailed) offer->OnFailed();
                                   },
                               .OnTap =
                                   [this] {
                                       button->Button().Interactable = false;
                                       if (offer->OnBegin) offer->OnBegin();
                                   },
                               .LabelKey = Texts::TowerDoubleRewardButton,
                               .OpenRewardPopup = false});
    button->Button().Interactable = true;
}

ShopManager::Package RewardDoubler::FindPackage() const {
    const std::string& id = offer->PackageId;
    if (id.empty()) return nullptr;
    if (!packages.ContainsKey(id)) {
        Log::Warning("[{0}] ExchangePackage '{1}' not found - double reward button hidden.", offer->Popup, id);
        return nullptr;
    }
    ShopManager::Package package = shop.QueryExchangePackage(id);
    PurchaseOptionData* option = nullptr;
    const bool isOnSale = package && package->IsUnlocked && !package->IsExpired() &&
                          shop.TryGetPossiblePurchaseOptions(package, 1, option);
    // The option is set only when the package is on sale, so that is tested first. A package whose
    // possible option has no advertisement among its costs is refused.
    return isOnSale && IsFilm(*option) ? package : nullptr;
}

Task<> RewardDoubler::Double() {
    // Holds the wish during the wait below, even if Withdraw or a new Offer drops it meanwhile.
    const std::shared_ptr<Wish> mine = offer;
    button->Owner().SetActive(false);
    // Factor 1, as the bonus is only the second half: for 50 won, 50 more are granted and 100 are
    // shown.
    AssetList bonus = Copies(mine->Won, 1);
    for (auto& asset : bonus) {
        // Changes only the granted copies; the list passed to OnDoubled keeps the Miner type.
        if (asset->AssetType == StaticValue::AssetDefaultType::Miner) asset->AssetType = AssetDefaultType::Currency;
    }
    co_await transactions.ReceivePayouts(TransactionResult(std::string(mine->Location), std::move(bonus)), true);
    Log::Info("[{0}] Double reward claimed: {1} assets granted.", mine->Popup, mine->Won.size());
    // If the popup was closed or got another wish during granting, the assets remain granted but
    // nobody is told.
    if (offer == mine) mine->OnDoubled(Copies(mine->Won, 2));
}

} // namespace Game
