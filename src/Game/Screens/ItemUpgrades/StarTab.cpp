/*
 * Lets the player raise an item's star, paying with currency and with other items as food.
 * Choosing a target makes a plan, whose costs give the star and number of food items needed; the
 * food list, the slots and the confirm button then follow selectedFoodItemIds. The confirm button
 * first fills missing slots and, once they are full, starts the upgrade, asking beforehand if rare
 * or levelled items would be used up. While isUpgrading is set, selections and the confirm button
 * are blocked. Drawing the upgrader and the prices needs both a selected item and a plan.
 */
#include "Game/Screens/ItemUpgrades/StarTab.h"

#include "Engine/Base/Log.h"
#include "Engine/UI/EventSystem.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Services/ExtensionServices.h"
#include "Game/Rules/Services/PayServices.h"
#include "Game/Rules/Sound/GameSoundServices.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/StarUpgrade.h"
#include "Game/Screens/ItemUpgrades/ItemUpgrades.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/NotificationPopup.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Kit/Utilities/Extensions.h"

namespace Game {

// Draws one food slot. The type icon depends only on whether the synergy is known, so an empty
// slot still shows which kind it stands for.
void ItemSimplifyUpgradeStarPresenter::BindData(const ItemSimplifyUpgradeStarModel& model) {
    View->empty->Owner().SetActive(!model.item);
    View->bg->Owner().SetActive(model.item != nullptr);
    View->icon->Owner().SetActive(model.item != nullptr);
    const SynergyRecord* kind = synergies.TryGetValue(model.itemType);
    View->itemTypeIcon->Owner().SetActive(kind != nullptr);
    if (kind) View->itemTypeIcon->Sprite = kind->Icon;
    // Everything below reads the item, which an empty slot does not have.
    if (!model.item) return;
    View->bg->Sprite = EnumText(model.item->Rarity);
    View->icon->Sprite = model.item->StaticData->Icon;
}

// ---- Page

void ItemUpgradeStarBuildingTabPresenter::OnViewReady() {
    upgrading = container.Create<ItemUpgradingPresenter>();
    upgrading->SetView(*View->itemUpgradingView);
    subscriptions += View->cancelButton->OnClick.Subscribe([this] { ShowMainPicker(); });
    subscriptions += View->confirmButton->OnClick.Subscribe([this] { OnConfirmButtonClicked(); });
}

void ItemUpgradeStarBuildingTabPresenter::BindData() {
    // A page left during an upgrade keeps this flag set, because the coroutine ends before
    // resetting it.
    isUpgrading = false;
    using enum InventoryItemSortKey;
    SetUpTargets(
        *View->mainPickerSortingFilterTabController, {Rarity, Star, Level, Power, Recent},
        [this] { return GetTargets(); }, [this](const Items& items) { ShowTargets(items); });
    SortingFilterTabController& bar = *View->foodPickerSortingFilterTabController;
    // The provider reads the current target and required star on each call, so this one setup
    // serves every target chosen later.
    bar.ItemSourceProvider = [this] { return GetFood(); };
    bar.OnSortingFilterChanged = [this](const Items& items) { ShowFood(items); };
    ShowMainPicker();
}

// Both bars hold callbacks that capture this presenter, so they are cleared along with it.
void ItemUpgradeStarBuildingTabPresenter::Dispose() {
    BaseUIItemPresenter::Dispose();
    upgrading->Dispose();
    for (SortingFilterTabController* bar :
         {View->mainPickerSortingFilterTabController.Get(), View->foodPickerSortingFilterTabController.Get()}) {
        if (bar) bar->OnSortingFilterChanged = nullptr, bar->ItemSourceProvider = nullptr;
    }
}

InventoryItemFilterService::Items ItemUpgradeStarBuildingTabPresenter::GetTargets() const {
    Items items;
    for (const auto& [id, item] : inventory.GetStorageItems()) {
        if (stars.HasNextStar(*item)) items.push_back(item);
    }
    return items;
}

// The target is tested as well as the star because ShowMainPicker clears the item but leaves
// requiredFoodStar at its last value.
InventoryItemFilterService::Items ItemUpgradeStarBuildingTabPresenter::GetFood() const {
    return selectedMainItem && requiredFoodStar > 0
               ? stars.GetEligibleMaterialItems(*selectedMainItem, requiredFoodStar)
               : Items();
}

void ItemUpgradeStarBuildingTabPresenter::ShowPage(bool isChosen) const {
    View->itemStarSelectorView->SetActive(!isChosen);
    View->mainWell->SetActive(!isChosen);
    View->mainPickerSortingFilterTabController->Owner().SetActive(!isChosen);
    View->itemStarUpgraderView->Owner().SetActive(isChosen);
    View->foodWell->SetActive(isChosen);
    View->foodPickerSortingFilterTabController->Owner().SetActive(isChosen);
}

// The selection is cleared before the buttons are refreshed, since their label and state depend on
// it.
void ItemUpgradeStarBuildingTabPresenter::ShowMainPicker() {
    selectedMainItem = nullptr;
    selectedFoodItemIds.clear();
    plan.reset();
    ShowPage(false);
    ShowTargets(View->mainPickerSortingFilterTabController->FilterItems());
    RefreshActionButtons();
}

void ItemUpgradeStarBuildingTabPresenter::ShowTargets(const Items& items) {
    View->upgradeMainPickerAdapter->ShowSections(items, {[](const Item&) { return false; },
                                                         [this](const auto& item) {
                                                             if (isUpgrading) return;
                                                             selectedMainItem = item;
                                                             ShowFoodPicker();
                                                         }});
}

// Used for a newly tapped target and again after a successful upgrade that leaves a further star.
// The requirements are worked out before FilterItems runs, because the bar's source, GetFood,
// reads requiredFoodStar.
void ItemUpgradeStarBuildingTabPresenter::ShowFoodPicker() {
    plan = stars.TryCreateUpgradePlan(*selectedMainItem);
    selectedFoodItemIds.clear();
    requiredFoodStar = requiredFoodItemCount = 0;
    // The conditional yields a copy that lives as long as the loop. Without a plan it is empty and
    // both numbers stay 0.
    for (const CostRecord& cost : plan ? plan->CostRecords : std::vector<CostRecord>()) {
        const auto food = ItemStarUpgradeService::IsMaterialCost(cost)
                              ? StarUpgradeCost::TryParseCostAssetId(cost.CostAssetId)
                              : std::nullopt;
        // Currency costs, and material ids that cannot be parsed, take no slot.
        if (!food) continue;
        // One star value serves all slots, so the last material cost sets it, while the counts add
        // up: amounts of 1.2 and 2 give 2 + 2 = 4 slots.
        requiredFoodStar = food->Star;
        requiredFoodItemCount += static_cast<int>(std::ceil(cost.CostAmount));
    }
    ShowPage(true);
    ShowFood(View->foodPickerSortingFilterTabController->FilterItems());
    RefreshUpgrader();
    RefreshActionButtons();
}

// The selection mark is looked up by id through a callback, so a change to selectedFoodItemIds
// shows once the cells are bound again.
void ItemUpgradeStarBuildingTabPresenter::ShowFood(const Items& items) {
    View->upgradeFoodPickerAdapter->ShowItems(
        items, {[this](const Item& item) { return Contains(selectedFoodItemIds, item.Id); },
                [this](const auto& item) { ChooseFood(item->Id); }});
}

void ItemUpgradeStarBuildingTabPresenter::RefreshUpgrader() const {
    ItemStarUpgraderView& view = *View->itemStarUpgraderView;
    const Item& item = *selectedMainItem;
    view.requirementAdapter->Show(GetPrices(), wallet);
    view.starMonoControllerBefore->SetupStar(item.InitialLevel);
    view.starMonoControllerAfter->SetupStar(plan->TargetInitialLevel);
    view.iconBefore->Sprite = view.iconAfter->Sprite = item.StaticData->Icon;
    const std::string kind = AssetService::GetPrimarySynergyId(&item);
    // One place per required item, filled from the front in order of selection: with 3 required
    // and 1 chosen, one place has an item and two are empty. There must never be more selected ids
    // than places, which is why ids are added only while IsComplete is false.
    std::vector<ItemSimplifyUpgradeStarModel> places(std::max<size_t>(requiredFoodItemCount, 0), {nullptr, kind});
    for (size_t i = 0; i < selectedFoodItemIds.size(); ++i)
        places[i].item = inventory.GetSpecificItem(selectedFoodItemIds[i]);
    view.itemSimplifyUpgradeStarAdapter->InitItemAdapter(std::move(places));
}

HeroUpgradeRequirementAdapter::Prices ItemUpgradeStarBuildingTabPresenter::GetPrices() const {
    HeroUpgradeRequirementAdapter::Prices prices;
    for (const CostRecord& cost : plan->CostRecords) {
        if (!ItemStarUpgradeService::IsMaterialCost(cost) && cost.CostAmount > 0)
            prices.emplace_back(cost.CostAssetId, static_cast<int>(std::ceil(cost.CostAmount)));
    }
    return SortPrices(std::move(prices), {"gold", "star_fragment"});
}

// True when the plan has no currency price at all.
bool ItemUpgradeStarBuildingTabPresenter::HasEnoughCurrency() const {
    return std::ranges::all_of(GetPrices(),
                               [&](const auto& price) { return AmountOwned(wallet, price.first) >= price.second; });
}

void ItemUpgradeStarBuildingTabPresenter::RefreshActionButtons() const {
    const bool isReady = selectedMainItem && !isUpgrading;
    View->cancelButton->Interactable = isReady;
    // While slots are open the button only picks food, so currency counts only once they are full.
    // isReady comes first because HasEnoughCurrency reads the plan, which is empty while the
    // target list is shown.
    View->confirmButton->Interactable = isReady && (!IsComplete() || HasEnoughCurrency());
    // The order matters: a running upgrade outranks the other cases, and the missing target is
    // ruled out before the slots are considered.
    Localize(View->confirmButton->Label(), DefaultTable,
             isUpgrading         ? Texts::Upgrading
             : !selectedMainItem ? Texts::ItemUpgradeChooseItem
             : IsComplete()      ? Texts::Upgrade
                                 : Texts::ItemUpgradeAutoPick);
}

// ---- Material items

void ItemUpgradeStarBuildingTabPresenter::ChooseFood(const std::string& itemId) {
    if (isUpgrading) return;
    // A tap on a selected item removes it; any other is added only if a slot is open. With 2 slots
    // holding A and B, tapping C does nothing, but tapping B and then C leaves A and C.
    if (!std::erase(selectedFoodItemIds, itemId) && !IsComplete()) selectedFoodItemIds.push_back(itemId);
    RefreshUpgrader();
    RefreshActionButtons();
}

// Fills the remaining slots automatically; items that the player selected stay.
void ItemUpgradeStarBuildingTabPresenter::AutoPickMissingFoodItems() {
    // Reads GetFood directly rather than the filter bar, so the picks are not limited to what the
    // list currently shows.
    for (const auto& item : GetFood()) {
        if (!IsComplete() && !Contains(selectedFoodItemIds, item->Id)) selectedFoodItemIds.push_back(item->Id);
    }
    // With 3 required, 1 selected and 1 more found, the message asks for 1. The partial selection
    // is kept.
    const int missing = requiredFoodItemCount - static_cast<int>(selectedFoodItemIds.size());
    if (missing > 0) toasts.ShowText("upgrade_star_more_food", missing);
    // The ids changed without a tap on the list, so the visible cells are bound again to show
    // their marks.
    View->upgradeFoodPickerAdapter->ForceUpdateFullVisibleItems();
    RefreshUpgrader();
    RefreshActionButtons();
    EventSystem::Current().IgnoreDoubleTap(); // the same button now uses up what was chosen
}

// ---- Star upgrade

void ItemUpgradeStarBuildingTabPresenter::OnConfirmButtonClicked() {
    // A click leads to one of three results: open slots are filled, an affordable upgrade goes on
    // to the question about rare food, and otherwise the missing currency is reported.
    if (!selectedMainItem || isUpgrading) return;
    if (!IsComplete()) return AutoPickMissingFoodItems();
    if (HasEnoughCurrency()) return AskForRareFood();
    std::vector<CostRecord> costs = plan->CostRecords;
    // The slots are full at this point, so only currency can be missing.
    std::erase_if(costs, ItemStarUpgradeService::IsMaterialCost);
    pay.TellMissing(costs);
    RefreshActionButtons();
}

// Asks before rare items and those with paid levels are used up: the automatic choice takes the oldest ones, whatever
// they are worth.
void ItemUpgradeStarBuildingTabPresenter::AskForRareFood() {
    std::string rare;
    for (const std::string& id : selectedFoodItemIds) {
        const auto item = inventory.GetSpecificItem(id);
        // Only items that are both at most Common and at most level 1 pass without mention. A
        // Common item at level 4 is listed with its rarity and level, a rarer one at level 1 with
        // its rarity alone.
        if (item->Rarity <= Rarity::Common && item->CurrentLevel <= 1) continue;
        if (!rare.empty()) rare += ", ";
        rare += Format("{0} ({1}", Localized(item->StaticData->Name), ExtensionServices::RarityName(item->Rarity));
        if (item->CurrentLevel > 1) rare += ", " + Localized(Texts::LevelFormat, item->CurrentLevel);
        rare += ")";
    }
    // Nothing worth asking about, so the upgrade starts at once.
    if (rare.empty()) return UpgradeSelectedItem().Forget();
    NotificationPopupModel question{Localized("star_food_title"), Localized("star_food_rare", rare),
                                    NotificationType::Option, Localized(Texts::Upgrade), Localized("common_not_now")};
    question.OkAction = [this] {
        // The answer comes later, so the state is tested again: the target may have been dropped
        // or an upgrade started meanwhile.
        if (selectedMainItem && !isUpgrading) UpgradeSelectedItem().Forget();
    };
    container.Resolve<ScreenManager>().OpenScreen<NotificationPopupPresenter>(std::move(question)).Forget();
}

Task<> ItemUpgradeStarBuildingTabPresenter::UpgradeSelectedItem() {
    // Set before the first wait, so that a second click or a tap on food is ignored from here on.
    isUpgrading = true;
    RefreshActionButtons();
    // A copy of the old state for the animation; the item itself is cloned again after a success.
    const auto item = selectedMainItem, before = std::make_shared<Item>(item->Clone());
    upgrading->ShowPending(before);
    PlayEffect("star_wait");
    // Locals, because the page may no longer exist when the wait ends. For that reason the token
    // is also tested before View.
    ItemStarUpgradeService& service = stars;
    const CancelToken page = lifetime.Token();
    bool isBetter = false;
    try {
        // Cancellation is passed on, while any other error is logged and counts as no star gained.
        isBetter = co_await service.UpgradeStar(item->Id, selectedFoodItemIds, false);
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        Log::Error("{0} got no star: {1}", item->BlueprintId, error.what());
    }
    const RefreshAtEnd refresh{isBetter ? &service : nullptr}; // also when the page is left early
    if (page.IsCancelled() || !View) co_return;
    // Only a success clears the selection; after a failure it stays for another attempt.
    if (isBetter) selectedFoodItemIds.clear();
    std::shared_ptr<Item> after = before;
    if (isBetter) after = std::make_shared<Item>(item->Clone());
    // After a failure both arguments are the same copy, so the card shows no change.
    co_await upgrading->PlayResult(before, after, isBetter, true);
    isUpgrading = false;
    if (!isBetter) co_return RefreshActionButtons();
    // A further star keeps the item selected with a new plan and empty slots; otherwise the target
    // list returns.
    stars.HasNextStar(*item) ? ShowFoodPicker() : ShowMainPicker();
}

} // namespace Game
