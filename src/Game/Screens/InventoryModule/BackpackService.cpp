/*
 * Sells backpack cells and storage space. A cell can be selected when it borders an unlocked or
 * selected one; the selection, its prices and their total live in the shared runtime data, on
 * which choosing, deselecting and paying all work. The price of a cell follows from how many are
 * owned or selected, not from its place. In both services payment comes first: saved data changes
 * and signals fire only after `MakePayments` has returned without an exception.
 */
#include "Game/Screens/InventoryModule/BackpackService.h"

#include "Engine/Base/Log.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Data/Constants/Locations.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/UnlockManager.h"
#include "Game/Screens/InventoryModule/InventorySignals.h"

namespace Game {

// Visits the cells above, below, left and right. Row and column are stepped separately because
// index + 1 would wrap at the edge: with 5 columns, cell 4 is row 0, column 4, so its right
// neighbour is looked up as column 5 of row 0, not as cell 5. Null results are skipped.
template<class F> void BackpackService::ForNeighbours(int cell, F f) const {
    const int row = cell / runtime.Columns, column = cell % runtime.Columns;
    for (auto [down, right] : {std::pair{-1, 0}, {1, 0}, {0, -1}, {0, 1}}) {
        if (const BackpackCell* neighbour = runtime.Cell(row + down, column + right)) f(neighbour->Data);
    }
}

// Selected cells count as reached, so a selection can grow outwards. The list is a snapshot: call
// this again after the selection or the unlocked cells change. `IsContains` reads the list while
// it is being filled, which keeps a cell with two reached neighbours from being added twice.
void BackpackService::RefreshCanOpenSlot() {
    runtime.ListSlotCanUnlock.clear();
    for (const BackpackCell& reached : runtime.InventoryMap) {
        if (!reached.Data.IsUnlocked && !IsSelected(reached.Data)) continue;
        ForNeighbours(reached.Data.Index, [&](const BackPackCellData& cell) {
            if (!cell.IsUnlocked && !IsContains(cell)) runtime.ListSlotCanUnlock.push_back(cell.Index);
        });
    }
}

// With 9 starting cells, 4 unlocks and 11 owned cells, 9 + 4 - 11 = 2 are left. Selected cells are
// not deducted.
int BackpackService::GetUnlockableSlotCount() const {
    return static_cast<int>(params.StarterBackPackSize.size()) + unlocks.GetCurrentUnlockBackpackSlotCount() -
           static_cast<int>(user.GetBackpack().CurrentBackpackSize.size());
}

// With 11 cells owned, 1 selected and 9 at the start: 11 + 1 - 9 + 1 = 4.
int BackpackService::GetNextSlotNumber() const {
    return static_cast<int>(user.GetBackpack().CurrentBackpackSize.size()) + GetChooseCount() -
           static_cast<int>(params.StarterBackPackSize.size()) + 1;
}

bool BackpackService::HasAvailableSlotToChoose() const {
    return unlocks.GetCurrentUnlockBackpackSlotCount() >= GetNextSlotNumber();
}

const std::vector<CostRecord>& BackpackService::GetNextSlotCost() const {
    return prices.GetDataById(std::to_string(GetNextSlotNumber())).Cost;
}

// Get the price from `GetNextSlotCost` before this call, as the selection raises the next number.
// The cell must not be selected yet, or the total would include it twice.
void BackpackService::ChooseSlot(const BackPackCellData& cell, const std::vector<CostRecord>& cost) {
    runtime.CurrentSelectSlotIndexToCost[cell.Index] = cost;
    InventoryRuntimeDataManager::AddCost(runtime.TotalCostRecord, cost);
}

void BackpackService::UnChooseSlot(const BackPackCellData& cell) {
    auto& chosen = runtime.CurrentSelectSlotIndexToCost;
    if (!chosen.contains(cell.Index)) return;
    // The remaining cells keep the lowest prices: prices depend on the number of cells, not on which ones are selected.
    std::vector<std::vector<CostRecord>> prices;
    // Copied while the deselected cell is still in the map, so there are more prices than
    // remaining cells.
    for (const auto& [index, cost] : chosen) prices.push_back(cost);
    chosen.erase(cell.Index);

    // Selected cells that still connect to unlocked ones (flood fill); the others are deselected, too.
    std::vector<int> reached;
    // Repeats until a pass adds nothing, since a cell may connect through one that comes later in
    // the map. If 2 is unlocked, 3, 4 and 5 beside it are selected and 4 is deselected, 3 is
    // reached from 2, while 5 has no link left.
    for (bool grows = true; grows;) {
        grows = false;
        for (const auto& [index, cost] : chosen) {
            if (Contains(reached, index)) continue;
            ForNeighbours(index, [&](const BackPackCellData& next) {
                if ((next.IsUnlocked || Contains(reached, next.Index)) && !Contains(reached, index)) {
                    reached.push_back(index);
                    grows = true;
                }
            });
        }
    }
    // Collected first, because erasing inside the loop over `chosen` would invalidate its
    // iterator.
    std::vector<int> cutOff;
    for (const auto& [index, cost] : chosen) {
        if (!Contains(reached, index)) cutOff.push_back(index);
    }
    for (int index : cutOff) chosen.erase(index);

    runtime.TotalCostRecord.clear();
    size_t place = 0;
    for (auto& [index, cost] : chosen) {
        cost = prices[place++];
        InventoryRuntimeDataManager::AddCost(runtime.TotalCostRecord, cost);
    }
}

Task<> BackpackService::OnUpgradeBackpack() {
    auto chosen = runtime.CurrentSelectSlotIndexToCost; // copied: closing the screen clears the selection
    if (chosen.empty() || isPaying) co_return;
    // Blocks a second payment for the same selection while this one is awaited.
    isPaying = true;
    try {
        co_await pay.MakePayments(runtime.TotalCostRecord, StaticValue::Location::UpgradeBackpack);
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        isPaying = false;
        Log::Info("No cell was opened: {0}", error.what()); // the player has seen a toast
        co_return;
    }
    isPaying = false;
    for (const auto& [index, cost] : chosen) {
        user.UnlockCurrentBackpackSlot(index);
        // The unlock is already saved at this point; an index beyond the runtime grid has no cell
        // to update or announce.
        if (index >= static_cast<int>(runtime.InventoryMap.size())) continue;
        BackPackCellData& cell = runtime.InventoryMap[index].Data;
        cell.IsUnlocked = true;
        signals.Fire(UnlockSlotSignal{cell, static_cast<int>(user.GetBackpack().CurrentBackpackSize.size())});
    }
    signals.Fire(TrackingQuestSignal{StaticValue::RequirementQuestStaticValue::UpgradeBackPack,
                                     {""},
                                     static_cast<int>(chosen.size())}); // counts cells
}

void BackpackService::DisposeChosenItem() {
    // Loops over a copy, so a change to the list during a removal cannot disturb the iteration.
    for (const std::string& id : std::vector(runtime.ListItemDisposed)) {
        // The item may have been equipped since it was selected.
        if (user.CanRemove(id)) inventory.TryRemove(id, StaticValue::Location::Inventory);
    }
}

Task<> StorageRoomService::Expand() {
    const ExpandSlotRecord& next = expansions.GetDataById(inventory.GetInventoryLevel());
    // Compares only the current size: with a cap of 50 + 30 = 80, a storage of 79 may still buy a
    // whole step.
    if (inventory.GetInventorySlotCount() >= params.DefaultInventoryCount + unlocks.GetAdditionalInventorySlotCap()) {
        toasts.ShowText(Texts::ToastMesInventorySlotCap);
        co_return;
    }
    try {
        co_await pay.MakePayments(next.Cost, StaticValue::Location::ExpandInventory);
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        Log::Info("The storage stays as it is: {0}", error.what()); // the player has seen a toast
        co_return;
    }
    inventory.ExpandInventory(next.SlotCount);
    // At the last level of the table the level stays, so its step can be bought again until the
    // cap is reached.
    if (expansions.ContainsKey(next.Level + 1)) inventory.UpgradeInventoryLevel();
    signals.Fire<RefreshInventorySignal>();
}

} // namespace Game
