/*
 * Fills the offer popups and connects their buy button to a package. `Bind` stores the offer and
 * the way to close, starts the countdown and prepares the button; the popup then shows its rewards
 * and names the package through `Sell`. A purchase marks the offer, fires the refresh signal and
 * closes the popup, while an offer that loses a package does the same without the mark. The popup
 * with several bundles goes through `Sell` again when another tab is selected.
 */
#include "Game/Screens/ShopScreens/OfferPopups.h"

#include "Engine/Data/JsonObjects.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Screens/ShopScreens/IAPPriceFormatter.h"
#include "Platform/IAPServices/IapServices.h"

namespace Game {

// ---- Price

void OfferButtonPresenter::BindData(const Offer& offer) {
    // The visibility of the old price is provisional here: `BindPurchaseButton` decides again once
    // the package is known. The tag's visibility is settled here.
    View->discountTag->SetActive(offer->StaticData->ShowDiscountTag);
    View->beforeDiscordPrice->SetActive(offer->StaticData->ShowDiscount);
}

void OfferButtonPresenter::BindPurchaseButton(const InterstitialRecord& offer, const std::string& packageId,
                                              std::function<void()> onPurchaseComplete) {
    // Null for an empty id. The rest of the method copes with a null package: it has no product,
    // and the old price is hidden.
    const ShopManager::Package package = packageId.empty() ? nullptr : shop.QueryExchangePackage(packageId);
    View->purchaseButton->BindData(
        package, {.OnComplete = [done = std::move(onPurchaseComplete)](const TransactionResult&) { done(); }});

    // The price before the discount, if the store's price is known.
    const double discount = std::round(offer.DiscountValue * 1e6) / 1e6; // rounded: 0.3f is 0.30000001
    const auto product = package ? shop.GetPackageCost(packageId).CostAssetId : std::string();
    const StoreProduct* known = store ? store->FindProduct(product) : nullptr;
    // A discount of 1 would make the division below divide by zero.
    const bool wasDearer = offer.ShowDiscount && known && discount < 1;
    View->beforeDiscordPrice->SetActive(wasDearer);
    if (!wasDearer) return;
    // The store's price is the reduced one, so the old price is calculated back: 7.00 with a
    // discount of 0.3 gives 7.00 / 0.7 = 10.00.
    SetLocalizedText(View->beforeDiscountPriceText,
                     IAPPriceFormatter::FormatLikeStore(*known, known->Price / (1 - discount)));
    Localize(View->discountTagText, DefaultTable, Texts::InterstitialOfferDiscountFormat,
             static_cast<int>(offer.DiscountValue * 100.f));
}

// ---- Common parts

void OfferPopupParts::Bind(ShopSpecialOfferView& view, const Offer& newOffer, std::function<void()> newClose) {
    offer = newOffer;
    close = std::move(newClose);
    Localize(view.titleText, DefaultTable, offer->StaticData->Name);
    // Replaces the subscription of an earlier `Bind`. In the callback `close` comes last, because
    // closing can lead to `Dispose`, which drops this very subscription.
    following = FollowOffer(offers, view.availableTime, offer, [this] {
        signals.Fire(RefreshInterstitialOfferButtonSignal{});
        close();
    });
    // Created once and reused by later calls, while view and offer are set each time.
    if (!offerButtonPresenter) offerButtonPresenter = services.Create<OfferButtonPresenter>();
    offerButtonPresenter->SetView(*view.buttonView);
    // Has to come before `Sell`, as it would overwrite the visibility of the old price that `Sell`
    // works out.
    offerButtonPresenter->Show(offer);
}

// The store may answer after this popup was closed.
void OfferPopupParts::Sell(const std::string& packageId) {
    // Captures no `this`: the callback gets copies of the id and of `close`, and references to the
    // two services, which live longer than a popup.
    auto sold = [&offers = offers, &signals = signals, id = offer->StaticData->Id, close = close] {
        // Marked before the signal, so that its receivers already find the offer purchased.
        offers.MarkPurchasedOffer(id);
        signals.Fire(RefreshInterstitialOfferButtonSignal{});
        close();
    };
    offerButtonPresenter->BindPurchaseButton(*offer->StaticData, packageId, std::move(sold));
}

std::vector<ShopManager::Package> OfferPopupParts::PackagesOnSale() const {
    auto packages = shop.QueryExchangePackages(offer->StaticData->ExchangePackageName);
    // Locked and expired packages are dropped and the others keep their order, so `front()` is the
    // first one that can be bought. The result may be empty.
    std::erase_if(packages, [](const auto& package) { return !package->IsUnlocked || package->IsExpired(); });
    return packages;
}

// Lists the rewards package by package without merging equal ones. The first entry is the one that
// the starter pack shows in front.
AssetList OfferPopupParts::RewardsOf(const std::vector<ShopManager::Package>& packages) const {
    AssetList rewards;
    for (const auto& package : packages) {
        for (auto& asset : shop.GetPossiblePayoutAssets(*package)) rewards.push_back(std::move(asset));
    }
    return rewards;
}

// ---- Starter pack

void StarterPackPresenter::ShowPackages(const std::vector<ShopManager::Package>& packages) {
    AssetList rewards = parts.RewardsOf(packages);
    if (!rewards.empty()) {
        if (!firstReward) firstReward = parts.services.Create<FixedAssetItemPresenter>();
        firstReward->SetView(*View->firstRewardView);
        firstReward->Show(rewards.front());
        // The first reward has its own view, so it is taken out of the list to avoid showing it
        // twice.
        rewards.erase(rewards.begin());
    }
    View->rewardAdapter->InitItemAdapter(std::move(rewards));
    parts.Sell(packages.empty() ? "" : packages.front()->Record->PackageId);
    PlayPopupAnimation();
}

void StarterPackPresenter::PlayPopupAnimation() {
    // The animation is optional in the template.
    if (!View->popupAnim) return;
    View->popupAnim->Owner().SetActive(true);
    SkeletonAnimation& animation = View->popupAnim->Animation();
    // Clears what an earlier binding left on the tracks, so that the intro starts afresh.
    animation.ClearAll();
    if (!View->introAnimName.empty()) animation.Set(0, View->introAnimName, false);
    // Queued behind the intro on the same track. Without an intro name the loop is the first entry
    // and starts right away.
    if (!View->loopAnimName.empty()) animation.Queue(0, View->loopAnimName, true);
}

// ---- Offers with several bundles

void NewbiePackItemPresenter::BindData(const NewbiePackItemModel& model) {
    Localize(View->packName, DefaultTable, model.name);
    subscriptions += model.isSelected->Subscribe([this](bool isOn) {
        View->tabOn->SetActive(isOn);
        View->tabOff->SetActive(!isOn);
    });
    subscriptions += View->selectButton->OnClick.Subscribe([action = model.selectAction] {
        if (action) action();
    });
}

void ShopNewbiePresenter::ShowPackages(const std::vector<ShopManager::Package>& packages) {
    tabs.clear();
    for (const auto& package : packages) {
        NewbiePackItemModel tab;
        tab.name = package->Record->PackageName;
        tab.exchangePackageData = package;
        // The size before the `push_back` is this tab's own index: 0 for the first one.
        tab.selectAction = [this, index = tabs.size()] {
            // A tap on the selected tab changes nothing and fires no signal.
            if (selected == index) return;
            Select(index);
            parts.signals.Fire(ShowInterstitialOfferSignal{Model->Offer.get(),
                                                           tabs[index].exchangePackageData->BlueprintId,
                                                           ShowInterstitialOfferSignal::ClickNext});
        };
        tabs.push_back(std::move(tab));
    }
    View->newbiePackAdapter->InitItemAdapter(tabs);
    // Calls `Select` directly, not the tab's action: `selected` may already be 0, and the action
    // would then return without showing anything. It also keeps the signal for real taps.
    if (!tabs.empty()) return Select(0);
    // Without packages both views of the first reward are hidden, the list is emptied and the
    // button gets no package.
    View->firstReward->Owner().SetActive(false);
    View->firstItemReward->Owner().SetActive(false);
    View->rewardAdapter->InitItemAdapter({});
    parts.Sell("");
}

void ShopNewbiePresenter::Select(size_t tab) {
    selected = tab;
    // Exactly one tab is on afterwards, and the one selected before is switched off in the same
    // pass.
    for (size_t i = 0; i < tabs.size(); ++i) tabs[i].isSelected->Set(i == tab);
    const auto& package = *tabs[tab].exchangePackageData;
    AssetList rewards = parts.shop.GetPossiblePayoutAssets(package);
    if (rewards.empty()) return;
    ShowFirstReward(rewards.front());
    rewards.erase(rewards.begin());
    View->rewardAdapter->InitItemAdapter(std::move(rewards));
    parts.Sell(package.Record->PackageId);
}

void ShopNewbiePresenter::ShowFirstReward(const std::shared_ptr<Asset>& reward) {
    std::shared_ptr<ItemAsset> item;
    if (reward->AssetType == AssetDefaultType::Item) {
        item = std::dynamic_pointer_cast<ItemAsset>(reward);
        // The type says item but the object is a plain asset, so an item with the same id and
        // amount is built for the card.
        if (!item) item = std::make_shared<ItemAsset>(reward->AssetId, reward->Amount, reward->AssetType);
    } else if (reward->AssetType == StaticValue::AssetDefaultType::ItemSpecificAsset) {
        // For this type the asset id isn't an id but JSON with blueprint, rarity and levels. They
        // are unpacked into an item that the card can show; the amount comes from the asset
        // itself.
        const auto told = ReadJson<ItemSpecificAsset>(reward->AssetId);
        auto leveled = std::make_shared<ItemLevelAsset>(told.BlueprintId, reward->Amount, AssetDefaultType::Item);
        leveled->Rarity = told.Rarity;
        leveled->InitialLevel = told.InitialLevel;
        leveled->CurrentLevel = told.CurrentLevel;
        item = std::move(leveled);
    }
    // The two views share one place: exactly one is active, depending on whether the reward could
    // be shown as an item.
    View->firstReward->Owner().SetActive(!item);
    View->firstItemReward->Owner().SetActive(item != nullptr);
    if (item) {
        // Created when first needed and then reused for the other tabs.
        if (!itemReward) itemReward = parts.services.Create<GachaAssetItemPresenter>();
        itemReward->SetView(*View->firstItemReward);
        itemReward->Show(item);
    } else {
        if (!anyReward) anyReward = parts.services.Create<CommonAssetItemPresenter>();
        anyReward->SetView(*View->firstReward);
        anyReward->Show(reward);
    }
}

void RegisterOfferPopups() {
    RegisterComponents<CommonOfferView, IronCladHeroPackView, LunaHeroPackView, MalphasHeroPackView, NewbiePackAdapter,
                       NewbiePackItemView, OfferButtonView, ShopNewbieView, ShopSpecialOfferView, StarterPackView>();
    RegisterScreens<CommonOfferPresenter, HeroPackPresenter, ShopNewbiePresenter, ShopSpecialOfferPresenter,
                    StarterPackPresenter>();
}

} // namespace Game
