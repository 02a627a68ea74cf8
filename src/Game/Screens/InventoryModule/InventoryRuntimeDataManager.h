#pragma once
// Shared state of the open backpack screens: grid cells, item views, cells selected for unlocking. Cells count row by
// row from the lower left corner.

#include "Engine/UI/RectTransform.h"
#include "Foundation/ToolsCollection/Transactions.h"
#include "Game/Rules/UserData/UserProfile.h"
#include "Kit/Utilities/Extensions.h"

namespace Game {

class ItemHolderViewController;

struct BackpackCell {
    BackPackCellData Data;
    Ref<RectTransform> View;
};

class InventoryRuntimeDataManager {
public:
    std::vector<BackpackCell> InventoryMap; // by index; empty while no grid is open
    int Columns = 0;
    std::vector<Ref<ItemHolderViewController>> BackPackItemsList; // in order of creation
    Ref<ItemHolderViewController> CurrentSelectItemView;          // the item that is being placed
    Ref<Object> BackpackGridTransform;                            // parent of the item views
    Ref<RectTransform> Frame;                                     // clips the grid
    std::function<void()> OnResetSlotImage;

    bool IsBackpackInEditMode() const { return isEditing; }
    void SetFunctionButtonGroup(Object* buttons) { functionButtonGroup = buttons; }
    void SetActiveFunctionButtonGroupView(bool active);

    int Rows() const { return Columns > 0 ? static_cast<int>(InventoryMap.size()) / Columns : 0; }
    // Null outside the grid.
    BackpackCell* Cell(int row, int column);
    // The cell whose centre is nearest to a screen position; null without a grid.
    BackpackCell* NearestCell(Vector3 position);
    Rect GetBackpackBounds() const; // visible part of the grid in screen pixels, with a small margin
    // Items that cover at least one of these cells.
    std::vector<ItemHolderViewController*> GetOverlayItemInSlots(std::span<const int> cells) const;
    bool IsCovered(int cell) const;
    void ClearBackpackMap() { InventoryMap.clear(); }
    void ClearBackpackItems(); // destroys the views, too

    // ---- Cells to unlock
    std::vector<int> ListSlotCanUnlock;
    OrderedMap<int, std::vector<CostRecord>> CurrentSelectSlotIndexToCost; // selected cells with their prices
    std::vector<CostRecord> TotalCostRecord;
    void ClearCost() { TotalCostRecord.clear(), CurrentSelectSlotIndexToCost.clear(); }
    static void AddCost(std::vector<CostRecord>& total, const std::vector<CostRecord>& value);
    static void SubtractCost(std::vector<CostRecord>& total, const std::vector<CostRecord>& value);

    std::vector<std::string> ListItemDisposed; // selected for destruction

private:
    Ref<Object> functionButtonGroup;
    bool isEditing = false;
};

} // namespace Game
