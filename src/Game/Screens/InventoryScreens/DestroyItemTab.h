#pragma once
// Panel to select items that are to be destroyed, above the storage list.

#include "Game/Screens/InventoryScreens/InventoryTab.h"
#include "Game/Screens/InventoryScreens/ItemCard.h"

namespace Game {

class BackpackService;
class InventoryRuntimeDataManager;
class UserDataManager;

class InventoryDestroyItemTabView final : public TViewMono {
public:
    Ref<DisposeItemAdapter> inventoryTabAdapter;
    Ref<SortingFilterTabController> sortingFilterTabController;
    Ref<Button> btnConfirm, btnCancel;
    REFLECT(InventoryDestroyItemTabView, inventoryTabAdapter, sortingFilterTabController, btnConfirm, btnCancel)
};
// Its model is a callback for when it has closed.
class InventoryDestroyItemTabPresenter final
    : public BaseUIItemPresenter<InventoryDestroyItemTabView, std::function<void()>> {
public:
    InventoryDestroyItemTabPresenter(InventoryRuntimeDataManager& runtime, BackpackService& backpack,
                                     const UserDataManager& user, SignalBus& signals)
        : runtime(runtime), backpack(backpack), user(user), signals(signals) {}
    void BindData(const std::function<void()>& whenClosed) override;
    void Dispose() override; // closes the panel

private:
    void OnViewReady() override;
    void ShowItems(const InventoryItemFilterService::Items& items);

    InventoryRuntimeDataManager& runtime;
    BackpackService& backpack;
    const UserDataManager& user;
    SignalBus& signals;
    std::function<void()> onClosed;
};

} // namespace Game
