/*
 * Declares the view of the backpack tab and the presenter that drives it. The view holds
 * references to scene objects; the presenter keeps the services and creates sub-presenters for the
 * synergy bar, the destroy tab and the overlay's icons once the view is ready.
 */
#pragma once
// Backpack tab: storage list, buttons for the held item, active synergies, and an overlay that tells which damage type
// is strong against which enemies.

#include "Game/Screens/InventoryScreens/DestroyItemTab.h"
#include "Game/Screens/InventoryScreens/SynergyBar.h"

namespace Game {

class StorageRoomService;

// The overlay's icons are not listed here: the presenter finds them among the children, so icons
// can be added without a new field.
class CounterTabView final : public TViewMono {
public:
    Ref<Button> closeButton;
    REFLECT(CounterTabView, closeButton)
};

class InventoryTabScreenView final : public TViewMono {
public:
    Ref<InventoryTabAdapter> inventoryTabAdapter;
    // The first two are handed to the runtime data in BindData; darkBgBottom is visible while item
    // views may not be created.
    Ref<Object> functionButtonGroup, holderViewParent, darkBgBottom;
    Ref<Button> btnConfirm, btnRotate, btnBack, btnClose; // for the held item
    Ref<Button> btnUnlockSlot, btnRemoveItem, btnCounter;
    Ref<Text> currentItemCount;
    Ref<CounterTabView> counterTabView;
    Ref<SynergyBarView> synergyBarView;
    Ref<SortingFilterTabController> sortingFilterTabController;
    Ref<InventoryDestroyItemTabView> destroyItemTabView;
    REFLECT(InventoryTabScreenView, inventoryTabAdapter, functionButtonGroup, holderViewParent, darkBgBottom,
            btnConfirm, btnRotate, btnBack, btnClose, btnUnlockSlot, btnRemoveItem, btnCounter, currentItemCount,
            counterTabView, synergyBarView, sortingFilterTabController, destroyItemTabView)
};
class InventoryTabScreenPresenter final : public BaseUIItemPresenter<InventoryTabScreenView> {
public:
    InventoryTabScreenPresenter(Container& container, InventoryRuntimeDataManager& runtime, InventoryMapController& map,
                                InventoryManager& inventory, const BackpackService& backpack, StorageRoomService& room,
                                SignalBus& signals)
        : container(container), runtime(runtime), map(map), inventory(inventory), backpack(backpack), room(room),
          signals(signals) {}
    void BindData() override;
    void Dispose() override; // also closes the overlay
    // Closes the drop-down and resets the filter controller; does nothing without a view.
    void ForgetFilter() const;

private:
    void OnViewReady() override;
    void ShowItems(const InventoryItemFilterService::Items& items);
    void ShowWhetherCellsWait() const;
    void ShowCounters(bool show) const;

    // The services are held by reference and must outlive the presenter.
    Container& container;
    InventoryRuntimeDataManager& runtime;
    InventoryMapController& map;
    InventoryManager& inventory;
    const BackpackService& backpack;
    StorageRoomService& room;
    SignalBus& signals;
    // Both are created in OnViewReady and are null before it.
    std::shared_ptr<SynergyBarPresenter> synergyBar;
    std::shared_ptr<InventoryDestroyItemTabPresenter> destroyTab;
    std::vector<std::shared_ptr<CounterIconPresenter>> terms; // icons of the overlay
};

void RegisterInventoryTabScreen();

} // namespace Game
