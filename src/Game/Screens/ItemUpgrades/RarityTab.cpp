/*
 * Lets the player pick an item, set material amounts and attempt a rarity upgrade. Tapping an item
 * swaps the list for a detail page, where selectedAmounts is the state behind the chance, the
 * prices and the sliders. Each change is clamped, a new plan is made from it, and the visible rows
 * are bound again. While isUpgrading is set, selection and amounts are locked until the result
 * animation ends. The refresh and cost functions read selectedMainItem and currentUpgradePlan
 * unchecked, so they need a selected item.
 */
#include "Game/Screens/ItemUpgrades/RarityTab.h"

#include "Engine/Base/Log.h"
#include "Engine/UI/EventSystem.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Services/AssetKinds.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Sound/GameSoundServices.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Screens/ItemUpgrades/ItemUpgrades.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/Utilities/Extensions.h"

namespace Game {

// The slider spans what is useful without other materials, while the add button stops at what
// still fits beside them. With maxValue 5 and effectiveMaxValue 3 the slider runs from 0 to 5, but
// dragging it to 4 is clamped to 3 by SetResourceAmount.
void ResourceSettingUpgradeRarityPresenter::BindData(const ResourceSettingUpgradeRarityModel& model) {
    const auto [value, most, limit, isOpen] = model.amount();
    View->resourceIcon->Sprite = assets.GetIcon(model.resourceId, PaymentTypes::Currency);
    View->resourceNameText->Value = assets.GetLocalizedName(model.resourceId, PaymentTypes::Currency);
    // An amount above 0 stays editable even when the limit is 0, so that it can still be lowered.
    const bool canChange = isOpen && (value > 0 || limit > 0);
    Slider& slider = *View->amountSlider;
    // At least 1, so the range is not empty when none of the material is owned.
    slider.Max = static_cast<float>(std::max(most, 1));
    slider.Set(static_cast<float>(value), false);
    slider.Interactable = View->amountInputField->Interactable = canChange;
    View->amountInputField->Set(std::to_string(value), false);
    View->addButton->Interactable = isOpen && value < limit;
    View->minusButton->Interactable = isOpen && value > 0;

    // Copied: the callback binds this row again.
    const auto change = model.changeAmountAction;
    // Slider positions are floats but amounts are whole, so the position is rounded before it is
    // passed on.
    subscriptions += slider.OnChanged.Subscribe([change](float now) { change(ToInt(RoundHalfEven(now))); });
    // Text that is not a number falls back to the bound value. Passing it on still rebinds the
    // visible rows, which puts the old number back into the field.
    subscriptions += View->amountInputField->OnEndEdit.Subscribe(
        [change, value](const std::string& text) { change(ParseInt(text).value_or(value)); });
    subscriptions += View->addButton->OnClick.Subscribe([change, value] { change(value + 1); });
    subscriptions += View->minusButton->OnClick.Subscribe([change, value] { change(value - 1); });
}

// ---- Page

void ItemUpgradeRarityBuildingTabPresenter::OnViewReady() {
    upgrading = container.Create<ItemUpgradingPresenter>();
    upgrading->SetView(*View->itemUpgradingView);
    subscriptions += View->itemRarityUpgraderView->cancelButton->OnClick.Subscribe([this] { ShowMainPicker(); });
    subscriptions += View->itemRarityUpgraderView->confirmButton->OnClick.Subscribe([this] {
        // There is no plan while the list is shown, so it is tested before CanUpgrade.
        if (!isUpgrading && currentUpgradePlan && currentUpgradePlan->CanUpgrade()) UpgradeSelectedItem().Forget();
    });
}

void ItemUpgradeRarityBuildingTabPresenter::BindData() {
    // Leaving the page during an upgrade ends the coroutine before it resets this flag, so each
    // opening does it.
    isUpgrading = false;
    using enum InventoryItemSortKey;
    SetUpTargets(
        *View->mainPickerSortingFilterTabController, {Rarity, Power, Level, Recent}, [this] { return GetTargets(); },
        [this](const Items& items) { ShowTargets(items); });
    ShowMainPicker();
}

// The bar's callbacks capture this presenter, so they are removed to keep the bar from calling
// into it later.
void ItemUpgradeRarityBuildingTabPresenter::Dispose() {
    BaseUIItemPresenter::Dispose();
    upgrading->Dispose();
    if (SortingFilterTabController* bar = View->mainPickerSortingFilterTabController)
        bar->OnSortingFilterChanged = nullptr, bar->ItemSourceProvider = nullptr;
}

// Plans are made with no material: an item qualifies by having a reachable next rarity, whatever
// the player can afford.
InventoryItemFilterService::Items ItemUpgradeRarityBuildingTabPresenter::GetTargets() const {
    Items items;
    for (const auto& [id, item] : inventory.GetStorageItems()) {
        if (const auto plan = rarities.TryCreateUpgradePlan(*item, {}); plan && plan->IsTargetAvailable)
            items.push_back(item);
    }
    return items;
}

void ItemUpgradeRarityBuildingTabPresenter::ShowPage(bool isChosen) const {
    View->itemRaritySelectorView->SetActive(!isChosen);
    View->mainWell->SetActive(!isChosen);
    View->mainPickerSortingFilterTabController->Owner().SetActive(!isChosen);
    View->itemRarityUpgraderView->Owner().SetActive(isChosen);
    View->resourceSettingUpgradeRarityAdapter->Owner().SetActive(isChosen);
}

// Clearing the plan also disarms the confirm handler. The selected amounts stay until ShowDetail
// clears them for the next item.
void ItemUpgradeRarityBuildingTabPresenter::ShowMainPicker() {
    selectedMainItem = nullptr;
    currentUpgradePlan.reset();
    ShowPage(false);
    ShowTargets(View->mainPickerSortingFilterTabController->FilterItems());
}

// The first callback marks no item as selected, since a tap leaves the list at once.
void ItemUpgradeRarityBuildingTabPresenter::ShowTargets(const Items& items) {
    View->upgradeMainPickerAdapter->ShowSections(items, {[](const Item&) { return false; },
                                                         [this](const auto& item) {
                                                             if (isUpgrading) return;
                                                             selectedMainItem = item;
                                                             ShowDetail();
                                                         }});
}

// Needs an item for which a plan exists: the list holds only such items, and UpgradeSelectedItem
// checks before it returns here. The plan is made before the rows because their callbacks read it
// through AmountOf.
void ItemUpgradeRarityBuildingTabPresenter::ShowDetail() {
    selectedAmounts.clear();
    currentUpgradePlan = rarities.TryCreateUpgradePlan(*selectedMainItem, selectedAmounts);
    ShowPage(true);
    View->itemRarityUpgraderView->itemIcon->Transform().Sync(); // the floating animation starts at the current position
    std::vector<ResourceSettingUpgradeRarityModel> rows;
    for (const ItemRarityUpgradeCostRecord& cost : currentUpgradePlan->UpgradeRecord->CostRecords) {
        // The id is copied into the callbacks because they outlive the loop and RefreshUpgrader
        // replaces the plan.
        rows.push_back({cost.CostAssetId, [this, id = cost.CostAssetId] { return AmountOf(id); },
                        [this, id = cost.CostAssetId](int amount) { SetResourceAmount(id, amount); }});
    }
    View->resourceSettingUpgradeRarityAdapter->InitItemAdapter(std::move(rows));
    RefreshUpgrader();
}

std::string ItemUpgradeRarityBuildingTabPresenter::Coloured(Rarity rarity) const {
    const RarityToAttributeRecord& row = rarityRows.GetDataById(rarity);
    return Format("<color={0}>{1}</color>", row.HexColorCode, Localized(row.Name));
}

// Makes the plan again from the selected amounts, then draws everything from it, so chance, prices
// and button state agree.
void ItemUpgradeRarityBuildingTabPresenter::RefreshUpgrader() {
    currentUpgradePlan = rarities.TryCreateUpgradePlan(*selectedMainItem, selectedAmounts);
    const ItemRarityUpgradePlan& plan = *currentUpgradePlan;
    ItemRarityUpgraderView& view = *View->itemRarityUpgraderView;
    view.itemIcon->Sprite = selectedMainItem->StaticData->Icon;
    view.currentRarityText->Value = Coloured(plan.CurrentRarity);
    // The maximum appears only when it is above 0: 12.5 of 80 reads "12.5% / 80%", otherwise just
    // "12.5%".
    view.chanceText->Value = plan.MaxTotalChance > 0
                                 ? Format("{0:0.##}% / {1:0.##}%", plan.TotalChance, plan.MaxTotalChance)
                                 : Format("{0:0.##}%", plan.TotalChance);
    Localize(view.upgradeSuccessText, DefaultTable, Texts::ItemRarityUpgradeChanceToBecomeFormat,
             Coloured(plan.TargetRarity));
    HeroUpgradeRequirementAdapter::Prices prices;
    // Indexing adds a zero entry for a material not yet chosen, so every cost is listed.
    for (const ItemRarityUpgradeCostRecord& cost : plan.UpgradeRecord->CostRecords)
        prices.emplace_back(cost.CostAssetId, selectedAmounts[cost.CostAssetId]);
    view.requirementAdapter->Show(SortPrices(std::move(prices), {"evolution_fragment", "gem"}), wallet);
    view.cancelButton->Interactable = !isUpgrading;
    view.confirmButton->Interactable = !isUpgrading && plan.CanUpgrade();
    Localize(view.confirmButton->Label(), DefaultTable, isUpgrading ? Texts::Upgrading : Texts::Upgrade);
}

// ---- Material

const ItemRarityUpgradeCostRecord& ItemUpgradeRarityBuildingTabPresenter::CostOf(const std::string& id) const {
    // The id must belong to the current plan's costs. The rows are built from those records, so
    // the search finds it.
    return *std::ranges::find(currentUpgradePlan->UpgradeRecord->CostRecords, id,
                              &ItemRarityUpgradeCostRecord::CostAssetId);
}

// With 5 owned, 8 useful alone and 3 useful in the room left by the others, maxValue is 5 and
// effectiveMaxValue is 3.
ResourceSettingUpgradeRarityModel::Amount ItemUpgradeRarityBuildingTabPresenter::AmountOf(const std::string& id) const {
    const int owned = AmountOwned(wallet, id);
    const auto chosen = selectedAmounts.find(id);
    const ItemRarityUpgradeCostRecord& cost = CostOf(id);
    const float room = ItemRarityUpgradeService::RoomForChance(*currentUpgradePlan->UpgradeRecord, id, selectedAmounts);
    return {chosen == selectedAmounts.end() ? 0 : chosen->second,
            std::min(owned, ItemRarityUpgradeService::UsefulAmount(cost)),
            std::min(owned, ItemRarityUpgradeService::UsefulAmount(cost, room)), !isUpgrading};
}

void ItemUpgradeRarityBuildingTabPresenter::SetResourceAmount(const std::string& id, int amount) {
    if (isUpgrading) return;
    // All visible rows are bound again below, not just this one, because their room depends on
    // this amount too.
    selectedAmounts[id] = std::clamp(amount, 0, AmountOf(id).effectiveMaxValue);
    RefreshUpgrader();
    View->resourceSettingUpgradeRarityAdapter->ForceUpdateFullVisibleItems();
}

void ItemUpgradeRarityBuildingTabPresenter::ClampSelectedAmounts() {
    // maxValue ignores the other selected amounts, so the order of the loop does not matter. If 4
    // were selected and 1 is left, the amount becomes 1.
    for (auto& [id, amount] : selectedAmounts) amount = std::min(amount, AmountOf(id).maxValue);
}

// ---- Upgrade

Task<> ItemUpgradeRarityBuildingTabPresenter::UpgradeSelectedItem() {
    isUpgrading = true;
    RefreshUpgrader();
    View->resourceSettingUpgradeRarityAdapter->ForceUpdateFullVisibleItems();
    // The clone keeps the old state for the animation, since the item itself is read again after
    // the upgrade.
    const auto item = selectedMainItem, before = std::make_shared<Item>(item->Clone());
    upgrading->ShowPending(before);
    PlayEffect("tea_wait");
    // Kept as locals because the page may be gone after the wait. The token is tested before View
    // for the same reason.
    ItemRarityUpgradeService& service = rarities;
    const CancelToken page = lifetime.Token();
    ItemRarityUpgradeResult result;
    try {
        // Cancellation is passed on. Other errors are logged and leave the result at its default
        // values.
        result = co_await service.UpgradeRarity(item->Id, selectedAmounts, false);
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        Log::Error("{0} stays as rare as it is: {1}", item->BlueprintId, error.what());
    }
    const RefreshAtEnd refresh{result.Attempted ? &service : nullptr}; // also when the page is left early
    if (page.IsCancelled() || !View) co_return;
    co_await upgrading->PlayResult(before, std::make_shared<Item>(item->Clone()), result.Success, false);
    isUpgrading = false;
    if (!result.Success) {
        EventSystem::Current().IgnoreDoubleTap(); // a tap on the vanishing result must not pay for another attempt
        ClampSelectedAmounts();
        RefreshUpgrader();
        View->resourceSettingUpgradeRarityAdapter->ForceUpdateFullVisibleItems();
    } else if (rarities.TryCreateUpgradePlan(*item, {})) {
        // With a further rarity the item stays selected, with no material; otherwise the list
        // returns.
        ShowDetail();
    } else {
        ShowMainPicker();
    }
}

} // namespace Game
