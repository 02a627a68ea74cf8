#pragma once
// What the screens of the backpack share while they are open: the cells of the grid, the items on it, and the cells that
// are chosen to be opened. Cells count row by row from the lower left corner.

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
    std::vector<BackpackCell> InventoryMap; // by index; empty while no grid is shown
    int Columns = 0;
    std::vector<Ref<ItemHolderViewController>> BackPackItemsList; // in the order in which they came
    Ref<ItemHolderViewController> CurrentSelectItemView;          // the one that is being set
    Ref<Object> BackpackGridTransform;                            // parent of the items' views
    Ref<RectTransform> Frame;                                     // clips the grid
    std::function<void()> OnResetSlotImage;

    bool IsBackpackInEditMode() const { return isEditing; }
    void SetFunctionButtonGroup(Object* buttons) { functionButtonGroup = buttons; }
    void SetActiveFunctionButtonGroupView(bool active);

    int Rows() const { return Columns > 0 ? static_cast<int>(InventoryMap.size()) / Columns : 0; }
    // Null outside the grid.
    BackpackCell* Cell(int row, int column);
    // The cell whose middle is nearest to a place of the screen; null without a grid.
    BackpackCell* NearestCell(Vector3 position);
    Rect GetBackpackBounds() const; // the visible part of the grid, in pixels of the screen, with a small margin
    // Who lies on one of these cells.
    std::vector<ItemHolderViewController*> GetOverlayItemInSlots(std::span<const int> cells) const;
    bool IsCovered(int cell) const;
    void ClearBackpackMap() { InventoryMap.clear(); }
    void ClearBackpackItems(); // with their views

    // ---- Cells to be opened
    std::vector<int> ListSlotCanUnlock;
    OrderedMap<int, std::vector<CostRecord>> CurrentSelectSlotIndexToCost; // those chosen, with their prices
    std::vector<CostRecord> TotalCostRecord;
    void ClearCost() { TotalCostRecord.clear(), CurrentSelectSlotIndexToCost.clear(); }
    static void AddCost(std::vector<CostRecord>& total, const std::vector<CostRecord>& value);
    static void SubtractCost(std::vector<CostRecord>& total, const std::vector<CostRecord>& value);

    std::vector<std::string> ListItemDisposed; // to be thrown away

private:
    Ref<Object> functionButtonGroup;
    bool isEditing = false;
};

} // namespace Game
