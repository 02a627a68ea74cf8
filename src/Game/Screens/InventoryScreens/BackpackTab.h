#pragma once
// The hero's backpack as a grid of cells, coloured by the rarity of the item on them. While an item is held, the cells
// that give it a bonus shine. While cells are being unlocked, selectable ones show their price.

#include "Game/Screens/InventoryModule/BackpackService.h"
#include "Game/Screens/InventoryScreens/ItemWidgets.h"

namespace Game {

class InventoryManager;
class PayServices;
class ToastMessageService;

class InventoryBackpackSlotView final : public TViewMono {
public:
    Name normal, uncommon, rare, epic, legendary, mythic; // cell sprites by item rarity
    Name isUnlockable, isChooseImg;                       // sprites of the unlock button
    Ref<Image> slotImg, unlockFuncImg;
    Ref<Button> btnUnlock;
    Ref<Object> isLockImg;
    Ref<Object> grip; // where the finger is when a small item from the list lies here: items float above the finger
    Ref<UpgradeCostAdapter> upgradeCostAdapter;
    REFLECT(InventoryBackpackSlotView, normal, uncommon, rare, epic, legendary, mythic, isUnlockable, isChooseImg,
            slotImg, unlockFuncImg, btnUnlock, isLockImg, grip, upgradeCostAdapter)

    void ChangeSlotImageToFitItemRarity(Rarity rarity);
};

class BackpackTabView final : public TViewMono {
public:
    Ref<Object> frame;               // the visible area; clips the grid
    Ref<Object> backPackHolder;      // parent of the grid
    Ref<Object> backpackDarkOverlay; // darkens all cells that can't be selected
    REFLECT(BackpackTabView, frame, backPackHolder, backpackDarkOverlay)
};

class BackpackTabPresenter final : public BaseUIItemPresenter<BackpackTabView> {
public:
    BackpackTabPresenter(const MiscParam& params, InventoryRuntimeDataManager& runtime, UserDataManager& user,
                         InventoryManager& inventory, BackpackService& backpack, TransactionManager& transactions,
                         PayServices& pay, ToastMessageService& toasts, SignalBus& signals,
                         const InventoryRuleBlueprint& rules)
        : params(params), runtime(runtime), user(user), inventory(inventory), backpack(backpack),
          transactions(transactions), pay(pay), toasts(toasts), signals(signals), rules(rules) {}

    void BindData() override;
    void SpawnMapGrid(bool showLocked);
    bool LetGo();     // puts a held item back; false when there is none
    void ClearData(); // removes the grid and its items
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
    PayServices& pay;
    ToastMessageService& toasts;
    SignalBus& signals;
    const InventoryRuleBlueprint& rules;
    Ref<Object> grid;
    bool isChoosing = false, showLocked = true;
};

} // namespace Game
