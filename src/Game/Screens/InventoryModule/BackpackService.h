#pragma once
// More room for his things. In the backpack the player chooses locked cells next to what is open, each dearer than the
// one before, and pays for all of them at once. In the storage he buys a few at a time.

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

    void RefreshCanOpenSlot(); // works out which cells may be chosen now
    bool IsContains(const BackPackCellData& cell) const { return Contains(runtime.ListSlotCanUnlock, cell.Index); }
    bool IsSelected(const BackPackCellData& cell) const {
        return runtime.CurrentSelectSlotIndexToCost.contains(cell.Index);
    }
    int GetChooseCount() const { return static_cast<int>(runtime.CurrentSelectSlotIndexToCost.size()); }
    int GetUnlockableSlotCount() const; // how many more he may own
    bool HasAvailableSlotToChoose() const;
    // The price of the next cell, and how many cells beyond the first ones that makes.
    int GetNextSlotNumber() const;
    const std::vector<CostRecord>& GetNextSlotCost() const;

    void ChooseSlot(const BackPackCellData& cell, const std::vector<CostRecord>& cost);
    // Also those that were only reached through it.
    void UnChooseSlot(const BackPackCellData& cell);
    const std::vector<CostRecord>& GetCurrentListCostRecord() const { return runtime.TotalCostRecord; }
    void Clear() { runtime.ClearCost(); }
    Task<> OnUpgradeBackpack(); // nothing is opened when it cannot be paid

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

    Task<> Expand(); // by the next step of the table, if the hero's level allows it and he can pay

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
