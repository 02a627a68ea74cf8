/*
 * Connects the backpack tab's widgets to the storage, the held item and the signals shared between
 * inventory screens. OnViewReady creates the part presenters and wires the buttons; BindData then
 * subscribes to the signals, hands view objects to the runtime data and draws the first list.
 * Refresh signals and filter changes both end in ShowItems, which rebuilds the cells from the
 * filtered items and the free capacity. Dispose also detaches the filter callback and closes the
 * counter overlay.
 */
#include "Game/Screens/InventoryScreens/InventoryTabScreen.h"

#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Screens/InventoryModule/BackpackService.h"
#include "Game/Screens/InventoryModule/InventorySignals.h"

namespace Game {

void InventoryTabScreenPresenter::OnViewReady() {
    MakePart(container, synergyBar, *View->synergyBarView);
    MakePart(container, destroyTab, *View->destroyItemTabView);
    for (CounterIconView* icon : View->counterTabView->Owner().GetAllInChildren<CounterIconView>(true)) {
        terms.push_back(container.Create<CounterIconPresenter>());
        terms.back()->SetView(*icon);
        terms.back()->Show({});
    }

    // The held item is looked up at the tap, not when the button is wired, so one subscription
    // serves whichever item is selected then. Without a held item the tap does nothing.
    auto held = [this](Button& button, auto action) {
        subscriptions += button.OnClick.Subscribe([this, action] {
            if (runtime.CurrentSelectItemView) action(*runtime.CurrentSelectItemView);
        });
    };
    held(*View->btnConfirm, [](ItemHolderViewController& item) { item.OnPlaceItem(true); });
    held(*View->btnRotate, [](ItemHolderViewController& item) { item.RotateItem(); });
    held(*View->btnBack, [](ItemHolderViewController& item) { item.ReturnToStorage(); });
    held(*View->btnClose, [](ItemHolderViewController& item) { item.OnCloseView(); });
    subscriptions += View->btnCounter->OnClick.Subscribe([this] { ShowCounters(true); });
    subscriptions += View->counterTabView->closeButton->OnClick.Subscribe([this] { ShowCounters(false); });
    // The unlock button makes way for the destroy tab; the callback passed to Show brings it back.
    subscriptions += View->btnRemoveItem->OnClick.Subscribe([this] {
        destroyTab->Show([this] { View->btnUnlockSlot->Owner().SetActive(true); });
        View->btnUnlockSlot->Owner().SetActive(false);
    });
}

void InventoryTabScreenPresenter::BindData() {
    subscriptions += signals.Subscribe<RefreshInventorySignal>(
        [this] { ShowItems(View->sortingFilterTabController->FilterItems()); });
    subscriptions += signals.Subscribe<CreateItemViewPermissionSignal>([this](CreateItemViewPermissionSignal news) {
        View->darkBgBottom->SetActive(!news.canCreate);
        View->btnUnlockSlot->Owner().SetActive(news.canCreate);
    });
    subscriptions += signals.Subscribe<OnUpgradeBackpackSignal>([this] { ShowWhetherCellsWait(); });
    runtime.SetFunctionButtonGroup(View->functionButtonGroup);
    runtime.SetActiveFunctionButtonGroupView(false);
    runtime.BackpackGridTransform = View->holderViewParent;
    // Fired after subscribing above, so that this tab's own handler sets the starting state: dark
    // background off, unlock button on.
    signals.Fire(CreateItemViewPermissionSignal{true});
    // Unlike the refresh signal, a new filter also resets the scroll position, after stopping any
    // movement that could carry the list on.
    View->sortingFilterTabController->OnSortingFilterChanged = [this](auto items) {
        ShowItems(items);
        View->inventoryTabAdapter->Stop();
        View->inventoryTabAdapter->SetPosition({}); // further down there may be only empty cells
    };
    ShowItems(View->sortingFilterTabController->FilterItems());
    ShowWhetherCellsWait();
}

void InventoryTabScreenPresenter::Dispose() {
    BaseUIItemPresenter::Dispose();
    destroyTab->Dispose();
    if (!View) return;
    // This is a plain callback that captures the presenter, not an entry in subscriptions, so it
    // has to be cleared by hand.
    View->sortingFilterTabController->OnSortingFilterChanged = nullptr;
    // ShowCounters also changes the header bar, hence the check that the overlay is open.
    if (View->counterTabView->Owner().IsSetActive()) ShowCounters(false);
}

void InventoryTabScreenPresenter::ForgetFilter() const {
    if (!View) return;
    View->sortingFilterTabController->dropDownContent->SetActive(false);
    View->sortingFilterTabController->Reset();
}

void InventoryTabScreenPresenter::ShowItems(const InventoryItemFilterService::Items& items) {
    const int used = static_cast<int>(inventory.GetStorageItems().size()), slots = inventory.GetInventorySlotCount();
    View->currentItemCount->Value = Format("{0}/{1}", used, slots);

    const auto take = [this](const Item& item) -> ItemHolderViewController& { return map.TakeFromStorage(item); };
    const auto look = [this](const auto& item) { map.OpenDetailPopup(item->Id); };
    std::vector<InventoryTabItemModel> cells;
    for (const auto& item : items) cells.push_back({.InventoryItem = item, .CreateItemView = take, .OnClick = look});
    // Empty cells depend on the whole storage, not on the filtered list. With 12 of 20 slots used
    // and 5 items passing the filter, there are 5 items, 8 empty cells and the buying cell: 14 in
    // all. If used reaches slots, no empty cell is added.
    for (int i = used; i < slots; ++i) cells.push_back({.SlotType = SlotType::IsEmpty});
    cells.push_back({.SlotType = SlotType::IsFunction, .OnFunctionTrigger = [this] { room.Expand().Forget(); }});
    View->inventoryTabAdapter->InitItemAdapter(std::move(cells));
    synergyBar->Show();
}

// The unlock button is golden while a cell can be bought.
void InventoryTabScreenPresenter::ShowWhetherCellsWait() const {
    MakeGolden(*View->btnUnlockSlot, *View->btnUnlockSlot->Label(), backpack.GetUnlockableSlotCount() > 0);
}

// Switches overlay and header bar together; open, close and Dispose all go through here so that
// the two stay in step.
void InventoryTabScreenPresenter::ShowCounters(bool show) const {
    View->counterTabView->Owner().SetActive(show);
    signals.Fire(show ? HandleManuallyCurrencyHeaderSignal{"CounterTab"}
                      : HandleManuallyCurrencyHeaderSignal{.IsReturnToCurrentLocation = true});
}

void RegisterInventoryTabScreen() {
    RegisterComponents<InventoryDestroyItemTabView, CounterTabView, InventoryTabScreenView>();
}

} // namespace Game
