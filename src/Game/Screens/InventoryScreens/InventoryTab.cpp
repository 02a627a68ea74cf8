/*
 * Drives the item cells of the inventory list and the sorting and filter controls above it. A cell
 * turns a long press, or an upward drag in a list that can't scroll, into an item holder that
 * takes over the finger; a plain click goes to the model's callbacks. The filter controller keeps
 * the sort profile, item type and synergies in one state, and its changes pass through Changed,
 * which hands the newly filtered items to the listener. The profile list must not be empty, as
 * several methods read its front.
 */
#include "Game/Screens/InventoryScreens/InventoryTab.h"

#include "Engine/Base/Clock.h"
#include "Engine/UI/EventSystem.h"
#include "Engine/UI/RectTransform.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/UserData/ItemService.h"
#include "Game/Screens/InventoryModule/CommonServices.h"
#include "Kit/Localization/TextLocalizer.h"

namespace Game {

// ---- Cell

void InventoryTabItemView::OnPointerDown(PointerEvent& event) {
    // Starts the hold that Update measures; a negative time means that no press is running.
    pressed = event.PressTime;
    finger = event.Finger;
    position = event.Position;
}

void InventoryTabItemView::Update() {
    if (pressed < 0 || !Model.CreateItemView || Model.SlotType != SlotType::HasItem) return;
    // Measured in real time from the press, so the frame rate doesn't matter.
    if (Clock::RealTime() - pressed >= hoverThreshold) PickUp();
}

void InventoryTabItemView::PickUp() {
    // Ends the press first, otherwise Update would pick the item up again in the next frame.
    pressed = -1;
    if (!allowed->AllowDragButton) return;
    const InventoryTabItemModel model = Model; // copied: the list may be refilled meanwhile
    ItemHolderViewController& holder = model.CreateItemView(*model.InventoryItem);
    holder.TakeIntoHand(position);
    // From here on the finger belongs to the holder, so the same touch goes on dragging the item
    // without a new press.
    EventSystem::Current().HandOver(finger, holder.Owner());
}

// Also called when the finger begins to drag the list. While there is nothing to scroll to, pulling an item up towards
// the backpack picks it up instead.
void InventoryTabItemView::OnPointerUp(PointerEvent& event) {
    pressed = -1;
    const auto* list = event.IsDragging && event.Dragged ? event.Dragged->Get<InventoryTabAdapter>() : nullptr;
    // Screen positions grow downwards, so a smaller y is higher up.
    const bool isUpwards = event.Position.y < event.PressPosition.y;
    if (!list || !isUpwards || !list->ShowsAllItems()) return;
    if (!Model.CreateItemView || Model.SlotType != SlotType::HasItem) return;
    // Ends the list's drag before the finger changes hands; the list would otherwise be left in
    // the middle of a drag.
    SendPointer(event.Dragged.Get(), event, &IEndDrag::OnEndDrag);
    position = event.Position;
    PickUp();
}

// True if the list is at its top and all item rows fit into the window. Cells without an item
// aren't counted.
bool InventoryTabAdapter::ShowsAllItems() const {
    const auto items = std::ranges::count(Models(), SlotType::HasItem, &InventoryTabItemModel::SlotType);
    // Rounds up to full rows: with 5 cells per row, 11 items give (11 + 4) / 5 = 3. The last row
    // needs no spacing below it, hence the subtraction in the next line.
    const auto rows = static_cast<float>((items + CellsPerRow - 1) / CellsPerRow);
    return Position().y < 1 && rows * (ItemSize + Spacing) - Spacing <= WindowSize().y;
}

void InventoryTabItemView::OnPointerClick(PointerEvent&) {
    if (!allowed->AllowInventoryItemClick) return;
    const InventoryTabItemModel model = Model; // copied: the list may be refilled meanwhile
    if (model.SlotType == SlotType::HasItem && model.OnClick) model.OnClick(model.InventoryItem);
    if (model.SlotType == SlotType::IsFunction && model.OnFunctionTrigger) model.OnFunctionTrigger();
}

void InventoryTabItemView::Show(const InventoryTabItemModel& model) {
    // Without this, a hold begun on one item could pick up another after a refill. A refill with
    // the same item lets the hold go on.
    if (model.InventoryItem != Model.InventoryItem) pressed = -1; // the cell shows another item since the press
    Model = model;
}

// Fills a cell for one of three cases: an item, a function cell with the price of the next
// expansion, or an empty one.
void InventoryTabItemPresenter::BindData(const InventoryTabItemModel& model) {
    View->Show(model);
    View->itemGroup->SetActive(model.SlotType == SlotType::HasItem);
    View->imgFunction->SetActive(model.SlotType == SlotType::IsFunction);
    if (View->selected) View->selected->SetActive(model.IsSelected);
    if (model.SlotType == SlotType::IsFunction) {
        // Without a record for the current level there is no next expansion, and the price is left
        // untouched.
        if (const auto* next = expansions.TryGetValue(inventory.GetInventoryLevel()))
            View->upgradeCostAdapter->Show(next->Cost, transactions);
    }
    // Only cells with an item have one to read from here on.
    if (model.SlotType != SlotType::HasItem) return;

    Item& item = *model.InventoryItem;
    const ItemRecord& record = *item.StaticData;
    View->imgIcon->Sprite = record.Icon;
    View->imgIcon->Owner().Name = "Bag_" + item.BlueprintId; // tutorials find it by this name
    View->imgBg->Sprite = EnumText(item.Rarity);
    View->txtPower->Value =
        Format(model.isDetail ? "{0}" : "<sprite name=\"CombatPower\"> {0}", items.CalculatePower(item));
    Localize(View->txtLevel, DefaultTable, Texts::LevelFormat, item.CurrentLevel);
    View->starController->SetupStar(item.InitialLevel);
    const SynergyRecord* synergy = synergies.TryGetValue(AssetService::GetPrimarySynergyId(&item));
    View->imgItemType->Owner().SetActive(synergy && !model.isDetail);
    if (synergy) View->imgItemType->Sprite = synergy->Icon;
    ShowItemShape(*View->imgShape, *View->imgShapeIcon, record);
    // The mark needs an owned item that can reach its next level: at level 3, the check is for
    // level 4.
    View->objIcon->SetActive(inventory.HaveItem(item.Id) &&
                             items.CheckCanUpgrade(record.CounterType, item.CurrentLevel + 1, record.UpgradeId));
}

// ---- Sorting and filter

void FilterParamItemPresenter::BindData(const FilterParamItemModel& model) {
    View->toggle->Set(model.IsSelected, false);
    // Chips without a callback are for display only, like those made in ShowChosen.
    View->toggle->SetEnabled(model.OnClick != nullptr);
    View->icon->Sprite = synergies.GetDataById(model.Param).Icon;
    subscriptions += View->toggle->OnChanged.Subscribe([model](bool on) {
        if (model.OnClick) model.OnClick(model.Param, on);
    });
}

void SortingFilterTabController::Awake() {
    isReady = true;
    // Only shows the first profile. The listener isn't told, since nothing has been changed by the
    // player.
    ShowSorting(sortProfiles.front());
    sortButton->OnClick.Add([this] {
        // Each tap moves on by one profile and wraps around: of three, the third leads to the
        // first. An id that is no longer in the list also leads to the first.
        auto now = std::ranges::find(sortProfiles, state.SortProfile->Id, &InventoryItemSortProfile::Id);
        if (now != sortProfiles.end()) ++now;
        ApplySorting(now == sortProfiles.end() ? sortProfiles.front() : *now);
    });
    filterButton->OnClick.Add([this] { ShowPanel(true); });
    btnClear->OnClick.Add([this] { Reset(); });
    // The toggle's own value isn't used, because ApplyFilter reads both toggles.
    auto chooseKind = [this](bool) { ApplyFilter(); };
    weaponToggle->OnChanged.Add(chooseKind);
    equipmentToggle->OnChanged.Add(chooseKind);
    ShowChosen();
}

// Drops profiles without rules and falls back to the defaults, so the list has an entry to start
// with. The current choice is kept if its id is still there.
void SortingFilterTabController::SetSortProfiles(std::vector<InventoryItemSortProfile> profiles) {
    std::erase_if(profiles, [](const auto& profile) { return profile.Rules.empty(); });
    if (profiles.empty()) profiles = InventoryItemSortProfiles::InventoryDefaultProfiles();
    sortProfiles = std::move(profiles);
    if (!state.SortProfile || !std::ranges::count(sortProfiles, state.SortProfile->Id, &InventoryItemSortProfile::Id))
        state.SetSortProfile(sortProfiles.front());
}

InventoryItemFilterService::Items SortingFilterTabController::FilterItems() {
    EnsureConstructed();
    // A provider replaces the usual source, as the panel for destroying items does with its spare
    // items.
    return ItemSourceProvider ? service->FilterItems(ItemSourceProvider(), state)
                              : service->FilterAvailableItems(state);
}

void SortingFilterTabController::Changed() {
    if (OnSortingFilterChanged) OnSortingFilterChanged(FilterItems());
}

void SortingFilterTabController::ApplySorting(const InventoryItemSortProfile& profile) {
    ShowSorting(profile);
    Changed();
}

void SortingFilterTabController::ShowSorting(const InventoryItemSortProfile& profile) {
    state.SetSortProfile(profile);
    Localize(label, DefaultTable, Format("txt_{0}", EnumText(profile.DisplaySortingType)));
    const bool isUp = profile.PrimaryDirection() == InventorySortDirection::Ascending;
    // The icon is turned upside down for ascending order.
    if (sortingIcon) sortingIcon->SetLocalScale({1, isUp ? -1.f : 1.f, 1});
}

void SortingFilterTabController::ApplyFilter() {
    // Weapon wins if both toggles are on; with neither on, all types are shown.
    state.ItemTypeFilter = weaponToggle->IsOn      ? ItemTypeFilterType::Weapon
                           : equipmentToggle->IsOn ? ItemTypeFilterType::Equipment
                                                   : ItemTypeFilterType::All;
    if (auto* picture = filterButton->Owner().FindBelow("icon"))
        picture->Get<Image>()->Sprite = service->IsInventoryFilterActive(state) ? filterOn : filterOff;
    ShowChosen();
    Changed();
}

void SortingFilterTabController::ShowChosen() {
    if (!viewOnlyAdapter) return;
    std::vector<FilterParamItemModel> chips;
    // Having every synergy selected filters as little as having none, so no chips are shown for
    // either and the mode text appears instead. With 3 of 8 selected there are 3 chips.
    if (state.SelectedSynergyIds.size() < service->GetAllSynergyIds().size()) {
        for (const std::string& id : state.SelectedSynergyIds) chips.push_back({id});
    }
    if (modeText) modeText->Owner().SetActive(chips.empty());
    viewOnlyAdapter->Owner().SetActive(!chips.empty());
    viewOnlyAdapter->InitItemAdapter(std::move(chips));
}

// The template has two rows of synergies; more rows enlarge the panel and move what is below them.
void SortingFilterTabController::MakeRoom(int synergies) {
    constexpr int rowsDrawn = 2, columns = 2;
    constexpr float rowHeight = 91;
    const int rows = std::max((synergies + columns - 1) / columns - rowsDrawn, 0);
    // Only the difference to the last call is applied, so reopening doesn't enlarge the panel
    // again. 7 synergies need 4 rows, 2 more than drawn: 182 the first time, 0 the next, and -182
    // if only 4 synergies are left.
    const float more = static_cast<float>(rows - std::exchange(extraRows, rows)) * rowHeight;
    if (more == 0) return;
    auto& panel = *dropDownContent->Get<RectTransform>();
    auto& sets = filterAdapter->Transform();
    panel.SetHeight(panel.Height() + more);
    sets.SetHeight(sets.Height() + more);
    // Keeps the top edge in place: with a pivot of 0.5, growing by 182 would push it up by 91, so
    // the list moves down by 91.
    sets.AnchoredPosition.y -= more * (1 - sets.Pivot.y);
    for (Object* below : {toggleGroup.Get(), &btnClear->Owner()}) {
        if (below) below->Get<RectTransform>()->AnchoredPosition.y -= more;
    }
}

void SortingFilterTabController::Reset() {
    // Before Awake there is nothing to reset, and the controls aren't connected yet.
    if (!isReady) return;
    state = {};
    weaponToggle->Set(false, false);
    equipmentToggle->Set(false, false);
    // Builds the open panel's chips again, as they still show the old selection.
    if (dropDownContent->IsActive()) ShowPanel(true);
    ApplyFilter();
    ApplySorting(sortProfiles.front());
}

bool SortingFilterTabController::ClosePanel() {
    if (!dropDownContent->IsActive()) return false;
    ShowPanel(false);
    return true;
}

bool CloseFilterPanel(const Component& view) {
    // Stops at the first panel that was open, so one call closes one panel.
    return std::ranges::any_of(view.Owner().GetAllInChildren<SortingFilterTabController>(),
                               [](SortingFilterTabController* filter) { return filter->ClosePanel(); });
}

// Builds the chips anew at each opening from the current selection. A tap on a chip changes the
// selection and applies the filter at once, while the panel stays open.
void SortingFilterTabController::ShowPanel(bool show) {
    dropDownContent->SetActive(show);
    if (!show) return;
    std::vector<FilterParamItemModel> chips;
    for (const std::string& id : service->GetAllSynergyIds()) {
        chips.push_back({id, state.SelectedSynergyIds.contains(id), [this](const std::string& chosen, bool on) {
                             on ? void(state.SelectedSynergyIds.insert(chosen))
                                : void(state.SelectedSynergyIds.erase(chosen));
                             ApplyFilter();
                         }});
    }
    MakeRoom(static_cast<int>(chips.size()));
    filterAdapter->InitItemAdapter(std::move(chips));
}

void SortingFilterTabController::Update() {
    if (!dropDownContent->IsActive() || !EventSystem::Current().PressedThisFrame()) return;
    for (const Touch& touch : EventSystem::Current().Touches()) {
        const auto* panel = dropDownContent->Get<RectTransform>();
        // Only a new touch outside closes the panel. The filter button is excepted, because its
        // click opens the panel: a tap on it would close and reopen it.
        if (touch.IsNew && !panel->ScreenRect().Contains(touch.Position) &&
            !filterButton->Owner().Get<RectTransform>()->ScreenRect().Contains(touch.Position))
            ShowPanel(false);
    }
}

// Makes the list and filter components known by type, so that views can contain them.
void RegisterInventoryLists() {
    RegisterComponents<InventoryTabItemView, InventoryTabAdapter, FilterParamItemView, FilterParamAdapter,
                       SortingFilterTabController>();
}

} // namespace Game
