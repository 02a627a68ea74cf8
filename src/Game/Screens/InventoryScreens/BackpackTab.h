#pragma once
// The hero's backpack as a grid of cells, each in the colour of what lies on it. While cells are being opened, those
// within reach carry their price.

#include "Game/Screens/InventoryModule/BackpackService.h"
#include "Game/Screens/InventoryScreens/ItemWidgets.h"

namespace Game {

class InventoryManager;
class ToastMessageService;

class InventoryBackpackSlotView final : public TViewMono {
public:
    Name normal, uncommon, rare, epic, legendary, mythic; // cells, by the rarity of what lies there
    Name isUnlockable, isChooseImg;                       // the button that opens one
    Ref<Image> slotImg, unlockFuncImg;
    Ref<Button> btnUnlock;
    Ref<Object> isLockImg;
    Ref<UpgradeCostAdapter> upgradeCostAdapter;
    REFLECT(InventoryBackpackSlotView, normal, uncommon, rare, epic, legendary, mythic, isUnlockable, isChooseImg,
            slotImg, unlockFuncImg, btnUnlock, isLockImg, upgradeCostAdapter)

    void ChangeSlotImageToFitItemRarity(Rarity rarity);
};

class BackpackTabView final : public TViewMono {
public:
    Ref<Object> frame;               // the part of the grid inside it is visible
    Ref<Object> backPackHolder;      // the grid's parent
    Ref<Object> backpackDarkOverlay; // over all cells that cannot be chosen
    REFLECT(BackpackTabView, frame, backPackHolder, backpackDarkOverlay)
};

class BackpackTabPresenter final : public BaseUIItemPresenter<BackpackTabView> {
public:
    BackpackTabPresenter(const MiscParam& params, InventoryRuntimeDataManager& runtime, UserDataManager& user,
                         InventoryManager& inventory, BackpackService& backpack, TransactionManager& transactions,
                         ToastMessageService& toasts, SignalBus& signals)
        : params(params), runtime(runtime), user(user), inventory(inventory), backpack(backpack),
          transactions(transactions), toasts(toasts), signals(signals) {}

    void BindData() override;
    void SpawnMapGrid(bool showLocked);
    bool LetGo();     // what he holds lies where he took it; false when there is nothing
    void ClearData(); // the grid goes, and the items on it
    void UpdateSlotsImage();

private:
    void SetUnLockStatus(bool isChoosing);
    // Zooms grid and items so that the unlocked cells fill the frame.
    void FitIntoFrame(float seconds);
    void OnClickSlot(const BackPackCellData& cell);
    InventoryBackpackSlotView& ViewOf(const BackpackCell& cell) const {
        return *cell.View->Owner().Get<InventoryBackpackSlotView>();
    }

    const MiscParam& params;
    InventoryRuntimeDataManager& runtime;
    UserDataManager& user;
    InventoryManager& inventory;
    BackpackService& backpack;
    TransactionManager& transactions;
    ToastMessageService& toasts;
    SignalBus& signals;
    Ref<Object> grid;
    bool isChoosing = false, showLocked = true;
};

} // namespace Game
