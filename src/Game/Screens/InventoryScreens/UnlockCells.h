#pragma once
// Panel over the backpack while cells are selected for unlocking: how many can be bought, and their total price.

#include "Game/Screens/InventoryScreens/ItemWidgets.h"

namespace Game {

class BackpackService;

class InventoryUnlockBackpackChooseView final : public TViewMono {
public:
    Ref<Button> btnConfirm, btnClose;
    Ref<Text> currentSelect;
    Ref<UpgradeCostAdapter> costAdapter;
    REFLECT(InventoryUnlockBackpackChooseView, btnConfirm, btnClose, currentSelect, costAdapter)
};
class InventoryUnlockBackpackChoosePresenter final : public BaseUIItemPresenter<InventoryUnlockBackpackChooseView> {
public:
    InventoryUnlockBackpackChoosePresenter(BackpackService& backpack, const TransactionManager& transactions,
                                           SignalBus& signals)
        : backpack(backpack), transactions(transactions), signals(signals) {}
    void BindData() override;
    void Dispose() override; // closes the panel and clears the selection

private:
    void OnViewReady() override;
    void ShowCost();

    BackpackService& backpack;
    const TransactionManager& transactions;
    SignalBus& signals;
};

} // namespace Game
