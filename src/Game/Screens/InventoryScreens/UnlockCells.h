#pragma once
// Open over the backpack while the player chooses which cells to open: how many he may, and what they cost together.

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
    void Dispose() override; // closes it; what was not paid for is forgotten

private:
    void OnViewReady() override;
    void ShowCost();

    BackpackService& backpack;
    const TransactionManager& transactions;
    SignalBus& signals;
};

} // namespace Game
