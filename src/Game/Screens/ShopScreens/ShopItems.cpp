/*
 * Fills the shop's cards from a ShopItemModel. ShopItemCommonView::BindData does the part that
 * cards share, and gacha cards call it first, then add to or replace what it wrote, so the order
 * of these steps decides which text remains. A completed purchase comes back through OnBought,
 * where the gacha banners recompute their pity text. Running countdowns live in Subscription
 * members; assigning an empty one ends the countdown. The views read their services through a
 * pointer that OnConstructed sets, so that has to happen before any binding.
 */
#include "Game/Screens/ShopScreens/ShopItems.h"

#include "Engine/Base/Log.h"
#include "Game/Data/Blueprints/Backpack.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/EventTimeline/EventTimeline.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Services/CurrenciesHelper.h"
#include "Game/Rules/Services/DateTimeExtension.h"
#include "Game/Rules/Services/ExtensionServices.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/InventoryScreens/ItemDetail.h"
#include "Game/Screens/ShopScreens/GachaRateInfoPopup.h"
#include "Kit/UIModule/Effects/LoadImageHelper.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

namespace {

// Start value for a search with std::min: any real waiting time is smaller, so a result still
// equal to it means that nothing is being waited for.
constexpr TimeSpan NeverAgain{std::numeric_limits<int64_t>::max()};

} // namespace

// Colours are matched by position. With two graphics and a palette of one colour, the first gets
// the palette's colour and the second its own, so a card bound to another package keeps nothing of
// the previous palette.
void ThemeConfig::ApplyTheme(const std::vector<std::string>& palette) const {
    for (size_t i = 0; i < elements.size(); ++i) {
        const auto& [element, own] = elements[i];
        if (element) element->Color = i < palette.size() ? ExtensionServices::ConvertStringToColor(palette[i]) : own;
    }
}

// ---- Common card

void ShopItemCommonView::BindData(const std::shared_ptr<ShopItemModel>& model) {
    EnsureConstructed();
    // Add remembers the current colour as the graphic's own, so this must happen before the first
    // ApplyTheme and not again later, when the light may already carry a palette's colour.
    if (theme.IsEmpty()) theme.Add(light);
    theme.ApplyTheme(model->ColorPalette);
    BindPurchaseButton(*model);
    BindRateInfoButton(*model);
    iconTag->Owner().SetActive(!model->TagDescription.empty());
    if (!model->TagDescription.empty()) {
        txtTag->Value = model->TagDescription;
        iconTag->Sprite = LoadImageHelper::LoadLocalSprite(model->TagIconAssetPath);
    }
    // Has to come before ShowIcon, which replaces this title by the name of the first reward when
    // the package has no icon.
    Localize(txtTitle, DefaultTable, model->ExchangePackage->Record->PackageName);
    ShowIcon(*model);
    ShowRewardAmount(*model->ExchangePackage);
}

// Gives each purchase button below the card the same callback. It holds the package itself and a
// Ref to the view, which it checks, because the card may be gone by the time the transaction
// completes.
void ShopItemCommonView::BindPurchaseButton(const ShopItemModel& model) {
    auto tell = [view = Ref(this), package = model.ExchangePackage](const TransactionResult&) {
        if (view) view->OnBought(*package);
    };
    for (PurchaseButton* button : Owner().GetAllInChildren<PurchaseButton>(true))
        button->BindData(model.ExchangePackage, {.OnComplete = tell});
}

void ShopItemCommonView::BindRateInfoButton(const ShopItemModel& model) {
    if (!btnRateInfo) return;
    // Replace and not Add, since a card is bound repeatedly and would otherwise open one popup per
    // binding. The handler captures the screen manager and the package, not the card.
    btnRateInfo->OnClick.Replace([&screens = services->Screens, package = model.ExchangePackage] {
        screens.OpenScreen<GachaRateInfoPopupPresenter>(GachaRateInfoPopupModel{package}).Forget();
    });
}

// A package icon wins and leaves the title alone. Otherwise the first payout supplies both icon
// and name; without payouts the title from BindData stays.
void ShopItemCommonView::ShowIcon(const ShopItemModel& model) {
    if (!model.PackageIcon.empty()) {
        if (imgIcon) imgIcon->Sprite = LoadImageHelper::LoadLocalSprite(model.PackageIcon);
        return;
    }
    const auto payouts = model.ExchangePackage->GetPayouts();
    if (payouts.empty()) return;
    const auto& assets = services->Assets;
    const PayoutRecord& first = payouts.front();
    if (imgIcon) imgIcon->Sprite = assets.GetIcon(first.PayoutAssetId, first.AssetType);
    Localize(txtTitle, DefaultTable, assets.GetName(first.PayoutAssetId, first.AssetType));
}

void ShopItemCommonView::ShowRewardAmount(const ExchangePackageData& package) {
    if (!txtRewardAmount) return;
    const auto payouts = package.GetPayouts();
    // An amount is shown just for a single reward of two or more: one payout of 500 shows it,
    // while one payout of 1, or two payouts of 500, hide the text.
    const bool isCounted = payouts.size() == 1 && payouts.front().PayoutAmount >= 2;
    txtRewardAmount->Owner().SetActive(isCounted);
    if (isCounted)
        txtRewardAmount->Value = Format(rewardFormat, CurrenciesHelper::NumberFormat(payouts.front().PayoutAmount));
}

// ---- Bundles

ItemPresenterType ShopItemOfferModel::PresenterType() const { return PresenterTypeOf<ShopItemOfferPresenter>(); }

// The presenter accepts any ShopItemCommonView; the list of contents is filled only if the view is
// a ShopItemOfferView.
void ShopItemOfferPresenter::BindData(const std::shared_ptr<ShopItemModel>& model) {
    View->BindData(model);
    if (auto* offer = dynamic_cast<ShopItemOfferView*>(View.Get()))
        offer->rewardAdapter->InitItemAdapter(shop.GetPossiblePayoutAssets(*model->ExchangePackage));
}

// ---- Gachas

void ShopItemGachaView::BindData(const std::shared_ptr<ShopItemModel>& model) {
    ShopItemCommonView::BindData(model);
    const ExchangePackageData& package = *model->ExchangePackage;
    Localize(txtDescription, DefaultTable, package.Record->PackageDescription);
    if (itemStarController) itemStarController->SetupStar(services->User.ResolveRewardInitialLevel(0));
    const bool isEquipment = package.InstancePackageId == "gacha_equipment";
    if (auraVfx) auraVfx->Sprite = isEquipment ? "vfx equipment" : "vfx weapon";
    // Must be set before ShowFreeIn, which reads it here and again each time the card is enabled.
    shown = model;
    ShowFreeIn();
}

// Counts down to the earliest moment at which an unavailable option refreshes. OnDisable ends the
// countdown and OnEnable calls this again, so the remaining time is computed anew. Before the
// first BindData there is no model and nothing happens.
void ShopItemGachaView::ShowFreeIn() {
    if (!txtFreeIn || !shown) return;
    TimeSpan shortest = NeverAgain;
    for (PurchaseOptionData& option : shown->ExchangePackage->PurchaseOptions) {
        // Options that can be bought now don't count. If one is available and two others refresh
        // in 3 and 5 hours, the text shows 3 hours; if all are available, it is hidden.
        if (!option.IsAvailableToPurchase()) shortest = std::min(shortest, option.RefreshIn());
    }
    // Dropped before the early return, so that no old countdown goes on behind a hidden text.
    refreshDisposable = {};
    txtFreeIn->Owner().SetActive(shortest != NeverAgain);
    if (shortest == NeverAgain) return;
    // At zero the whole card is bound again through the virtual BindData, so a derived banner also
    // renews its own parts and the next countdown starts.
    refreshDisposable = CountDown(*txtFreeIn, shortest, Texts::ShopFreeTimer, {}, [this] { BindData(shown); });
}

void ShopItemGachaBannerView::BindData(const std::shared_ptr<ShopItemModel>& model) {
    ShopItemGachaView::BindData(model);
    // Comes after the base class has written the package description, because the pity lines go
    // into the same text.
    GeneratePityInfo(*model->ExchangePackage);
    rewardAdapter->InitItemAdapter(services->Shop.GetPossiblePayoutAssets(*model->ExchangePackage, true));
}

// Writes one line per rarity with its colour, name and number of draws; two rarities give two
// lines. It also runs after a purchase, as draws change the counters. If the package has no gacha
// record, the description stays.
void ShopItemGachaBannerView::GeneratePityInfo(const ExchangePackageData& package) {
    const auto& shop = services->Shop;
    const GachaRecord* gacha = shop.GachaOf(package);
    if (!gacha) return;
    const auto& rarities = services->Rarities;
    const RarityToDraws certain = *shop.GetGachaPityInfo(gacha->GachaId);
    std::string lines;
    for (const auto& [rarity, draws] : certain) {
        lines += Localized(Texts::ShopGachaPityDesc, rarities.GetDataById(rarity).HexColorCode,
                           ExtensionServices::RarityName(rarity), draws) +
                 '\n';
    }
    SetLocalizedText(txtDescription, lines);
}

// ---- Banner of a limited-time chest

void ShopUniqueGachaBannerView::BindData(const std::shared_ptr<ShopItemModel>& model) {
    ShopItemCommonView::BindData(model);
    const ExchangePackageData& package = *model->ExchangePackage;
    Localize(txtDescription, DefaultTable, package.Record->PackageDescription);
    // Overwrites the description just set if a guarantee can be shown, so the two steps can't be
    // swapped.
    GeneratePityInfo(package);
    BindSynergyTooltip(services->Shop.GachaOf(package));
    ShowEventTimer(package.Record->PackageId);
}

// The package id doubles as the event id. The timer is hidden if the calendar knows no next
// transition for it.
void ShopUniqueGachaBannerView::ShowEventTimer(const std::string& eventId) {
    timerDisposable = {};
    const auto left = services->Events.GetTimeToNextTransition(eventId);
    txtEventTimer->Owner().SetActive(left.has_value());
    if (!left) return;
    txtEventTimer->Owner().Require<TextLocalizer>().SetTable(DefaultTable);
    timerDisposable = CountDown(*txtEventTimer, *left, Texts::ShopUniqueGachaCountdown, {}, [this] {
        timerDisposable = {};
        Owner().SetActive(false);
        // The shop screen answers this signal one frame later, so the card isn't recycled while
        // its own callback is still running.
        services->Signals.Fire(RefreshShopSignal{}); // others may end, too
    });
}

// Shows in how many draws an exclusive item is guaranteed, and a button for each of these items.
void ShopUniqueGachaBannerView::GeneratePityInfo(const ExchangePackageData& package) {
    std::vector<Button*> buttons;
    if (guaranteedItemButtons) buttons = guaranteedItemButtons->GetAllInChildren<Button>(true);
    // All buttons are hidden first, even if there turns out to be no gacha, and are then switched
    // on one by one. With four buttons and three items the fourth stays hidden; with five items
    // the fifth gets no button.
    for (Button* button : buttons) button->Owner().SetActive(false);
    const auto& shop = services->Shop;
    const GachaRecord* gacha = shop.GachaOf(package);
    if (!gacha) return;
    size_t next = 0;
    const RarityToDraws certain = *shop.GetUniqueGachaPityInfo(gacha->GachaId);
    for (const GachaRarityRecord* row : gacha->GetUniqueRarityRecords()) {
        if (row->DropPoolId.empty()) continue;
        for (const auto& asset : services->Pools.SampleAllMaxValues(row->DropPoolId)) {
            // Other asset types in the pool are passed over without using up a button.
            if (asset->AssetType == AssetDefaultType::Item && next < buttons.size())
                BindGuaranteedItemInfoButton(*buttons[next++], asset->AssetId, row->Rarity);
        }
        // The text is replaced and not extended, so if several rarities have a guarantee, the last
        // one in the records' order is shown. Without a text key the package description stays.
        auto draws = certain.find(row->Rarity);
        if (draws != certain.end() && !guaranteeTextKey.empty())
            SetLocalizedText(txtDescription, Localized(guaranteeTextKey, draws->second));
    }
}

void ShopUniqueGachaBannerView::BindGuaranteedItemInfoButton(Button& button, const std::string& itemId, Rarity rarity) {
    const auto& assets = services->Assets;
    button.Owner().SetActive(true);
    if (Object* icon = button.Owner().Find("card/icon"))
        icon->Require<Image>().Sprite = assets.GetIcon(itemId, AssetDefaultType::Item);
    if (Object* name = button.Owner().Find("name"))
        Localize(&name->Require<Text>(), DefaultTable, assets.GetName(itemId, AssetDefaultType::Item));
    // The id is copied because the parameter refers to a string inside a sampled asset, which may
    // not outlive the loop. The level is resolved at the click and so follows the player's
    // progress since the binding.
    button.OnClick.Replace([&services = *services, itemId, rarity] {
        const int level = services.User.ResolveRewardInitialLevel(0);
        auto item = services.Assets.GetItemModel(itemId, rarity, level, 1);
        services.Screens.OpenScreen<ShowItemDetailViewPresenter>(InventoryItemDetailModel{item}).Forget();
    });
}

// Tooltip of the synergy that the exclusive items belong to.
void ShopUniqueGachaBannerView::BindSynergyTooltip(const GachaRecord* gacha) {
    // The steps below look for the first trait of the first item in each unique pool and stop at
    // the first one that isn't empty. A null gacha acts like one without unique rarities: no key
    // is found and the button is hidden.
    if (!btnSynergyTooltip) return;
    std::string key;
    for (const GachaRarityRecord* row :
         gacha ? gacha->GetUniqueRarityRecords() : std::vector<const GachaRarityRecord*>()) {
        const AssetList assets = services->Pools.SampleAllMaxValues(row->DropPoolId);
        auto item = std::ranges::find(assets, AssetDefaultType::Item, &Asset::AssetType);
        if (item == assets.end()) continue;
        const auto& traits = services->Assets.GetItemRecord((*item)->AssetId).Traits;
        if (!traits.empty()) key = traits.front();
        if (!key.empty()) break;
    }
    btnSynergyTooltip->Owner().SetActive(!key.empty());
    const CommonToolTipRecord* term = services->Terms.TryGetValue(key);
    if (synergyIcon) {
        synergyIcon->Owner().SetActive(term && !term->IconPath.empty());
        if (term) synergyIcon->Sprite = term->IconPath;
    }
    // The name comes from a different table than the tooltip's term, so either can be missing
    // without the other; a missing synergy clears the name.
    const SynergyRecord* synergy = services->Synergies.TryGetValue(key);
    SetLocalizedText(txtSynergyName, synergy ? Localized(synergy->Name) + " " + Localized(Texts::SynergySuffix) : "");
    if (!term) return;
    // Created at the first binding that has a term and kept afterwards; later bindings only show
    // another key. The view must be set before Show.
    if (!synergyTooltipPresenter) {
        synergyTooltipPresenter = std::make_shared<CounterIconPresenter>(services->Terms);
        btnSynergyTooltip->getFromModel = true;
        synergyTooltipPresenter->SetView(*btnSynergyTooltip);
    }
    synergyTooltipPresenter->Show(CounterIconModel{key});
}

void RegisterShopItems() {
    RegisterComponents<ShopItemCommonView, ShopItemGachaBannerView, ShopItemGachaView, ShopItemOfferView,
                       ShopUniqueGachaBannerView>();
}

} // namespace Game
