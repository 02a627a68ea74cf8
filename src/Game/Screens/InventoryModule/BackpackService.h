#pragma once
// Buys capacity: `BackpackService` unlocks selected backpack cells in one payment, `StorageRoomService` expands the
// storage step by step.

#include "Engine/Inject/SignalBus.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Rules/Services/PayServices.h"
#include "Game/Screens/InventoryModule/InventoryRuntimeDataManager.h"

namespace Game {

class InventoryManager;
class ToastMessageService;
class UnlockManager;
class UserDataManager;

class BackpackService {
public:
    BackpackService(InventoryRuntimeDataManager& runtime, UserDataManager& user, const UnlockManager& unlocks,
                    const MiscParam& params, const UpgradeBackpackBlueprint& prices, SignalBus& signals,
                    InventoryManager& inventory, PayServices& pay)
        : runtime(runtime), user(user), unlocks(unlocks), params(params), prices(prices), signals(signals),
          inventory(inventory), pay(pay) {}

    void RefreshCanOpenSlot(); // updates the list of cells that can be selected
    bool IsContains(const BackPackCellData& cell) const { return Contains(runtime.ListSlotCanUnlock, cell.Index); }
    bool IsSelected(const BackPackCellData& cell) const {
        return runtime.CurrentSelectSlotIndexToCost.contains(cell.Index);
    }
    int GetChooseCount() const { return static_cast<int>(runtime.CurrentSelectSlotIndexToCost.size()); }
    int GetUnlockableSlotCount() const; // cells that can still be bought at the current cap
    bool HasAvailableSlotToChoose() const;
    // Number of the next cell to buy (1: the first one beyond the starting cells), and its price.
    int GetNextSlotNumber() const;
    const std::vector<CostRecord>& GetNextSlotCost() const;

    void ChooseSlot(const BackPackCellData& cell, const std::vector<CostRecord>& cost);
    // Also deselects cells that were only connected through this one.
    void UnChooseSlot(const BackPackCellData& cell);
    const std::vector<CostRecord>& GetCurrentListCostRecord() const { return runtime.TotalCostRecord; }
    void Clear() { runtime.ClearCost(); }
    Task<> OnUpgradeBackpack(); // unlocks nothing if the payment fails

    void AddToDisposeList(const std::string& itemId) { runtime.ListItemDisposed.push_back(itemId); }
    void RemoveFromDisposeList(const std::string& itemId) { std::erase(runtime.ListItemDisposed, itemId); }
    void DisposeChosenItem();

private:
    template<class F> void ForNeighbours(int cell, F f) const;

    InventoryRuntimeDataManager& runtime;
    UserDataManager& user;
    const UnlockManager& unlocks;
    const MiscParam& params;
    const UpgradeBackpackBlueprint& prices;
    SignalBus& signals;
    InventoryManager& inventory;
    PayServices& pay;
    bool isPaying = false;
};

class StorageRoomService {
public:
    StorageRoomService(InventoryManager& inventory, const UnlockManager& unlocks,
                       const ExpandInventoryBlueprint& expansions, const MiscParam& params, PayServices& pay,
                       ToastMessageService& toasts, SignalBus& signals)
        : inventory(inventory), unlocks(unlocks), expansions(expansions), params(params), pay(pay), toasts(toasts),
          signals(signals) {}

    Task<> Expand(); // buys the next step of the table, up to the cap of the player's level

private:
    InventoryManager& inventory;
    const UnlockManager& unlocks;
    const ExpandInventoryBlueprint& expansions;
    const MiscParam& params;
    PayServices& pay;
    ToastMessageService& toasts;
    SignalBus& signals;
};

} // namespace Game
