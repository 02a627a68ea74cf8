/*
 * Looks up cells and items on the open backpack grid and adds up costs. No cell stores whether it
 * is covered: that is worked out from the OverLay lists of the views in BackPackItemsList, so a
 * view that is picked up or removed frees its cells without any change to the map.
 */
#include "Game/Screens/InventoryModule/InventoryRuntimeDataManager.h"

#include "Game/Screens/InventoryModule/ItemHolderViewController.h"

namespace Game {

void InventoryRuntimeDataManager::SetActiveFunctionButtonGroupView(bool active) {
    isEditing = active;
    if (functionButtonGroup) functionButtonGroup->SetActive(active);
}

BackpackCell* InventoryRuntimeDataManager::Cell(int row, int column) {
    // The column needs its own check: with 7 columns, row 2 and column 7 would give index 21, the
    // first cell of row 3.
    if (row < 0 || row >= Rows() || column < 0 || column >= Columns) return nullptr;
    return &InventoryMap[row * Columns + column];
}

BackpackCell* InventoryRuntimeDataManager::NearestCell(Vector3 position) {
    // A cell without a view counts as infinitely far, so it wins only if no cell has one, which
    // the test below catches.
    auto nearest = std::ranges::min_element(InventoryMap, {}, [&](const BackpackCell& cell) {
        return cell.View ? LengthSquared(cell.View->Owner().Position() - position)
                         : std::numeric_limits<float>::infinity();
    });
    return nearest == InventoryMap.end() || !nearest->View ? nullptr : &*nearest;
}

Rect InventoryRuntimeDataManager::GetBackpackBounds() const {
    if (InventoryMap.empty() || !InventoryMap.front().View || !InventoryMap.back().View) return {};
    const Rect first = InventoryMap.front().View->ScreenRect(), last = InventoryMap.back().View->ScreenRect();
    const float margin = first.width / 4;
    // Smaller and larger values are taken from both corner cells, so the result doesn't depend on
    // the direction of the axes. With cells 100 wide at x 0 and 600, the margin is 25 and the
    // width 600 + 100 + 50 = 750.
    const float left = std::min(first.x, last.x), top = std::min(first.y, last.y);
    const Rect grid{left - margin, top - margin, std::max(first.x, last.x) + first.width - left + 2 * margin,
                    std::max(first.y, last.y) + first.height - top + 2 * margin};
    return Frame ? grid.Intersect(Frame->ScreenRect()) : grid;
}

std::vector<ItemHolderViewController*>
InventoryRuntimeDataManager::GetOverlayItemInSlots(std::span<const int> cells) const {
    std::vector<ItemHolderViewController*> covering;
    for (const auto& holder : BackPackItemsList) {
        if (holder && std::ranges::any_of(cells, [&](int cell) { return Contains(holder->OverLay(), cell); }))
            covering.push_back(holder.Get());
    }
    return covering;
}

bool InventoryRuntimeDataManager::IsCovered(int cell) const { return !GetOverlayItemInSlots({&cell, 1}).empty(); }

void InventoryRuntimeDataManager::ClearBackpackItems() {
    CurrentSelectItemView = {};
    SetActiveFunctionButtonGroupView(false);
    // The shared list is emptied before the first view is destroyed, so nobody finds a dying view
    // in it.
    for (const auto& holder : std::exchange(BackPackItemsList, {})) {
        if (holder) holder->Owner().Destroy();
    }
}

namespace {

auto SameKind(std::vector<CostRecord>& total, const CostRecord& cost) {
    return std::ranges::find_if(total, [&](const CostRecord& other) {
        return other.CostAssetId == cost.CostAssetId && other.PaymentType == cost.PaymentType;
    });
}

} // namespace

void InventoryRuntimeDataManager::AddCost(std::vector<CostRecord>& total, const std::vector<CostRecord>& value) {
    for (const CostRecord& cost : value) {
        auto same = SameKind(total, cost);
        same == total.end() ? total.push_back(cost) : void(same->CostAmount += cost.CostAmount);
    }
}

void InventoryRuntimeDataManager::SubtractCost(std::vector<CostRecord>& total, const std::vector<CostRecord>& value) {
    for (const CostRecord& cost : value) {
        auto same = SameKind(total, cost);
        // An entry that reaches zero is erased: 150 less 50 stays as 100, and another 100 removes
        // it. A kind that isn't in the total is ignored.
        if (same != total.end() && (same->CostAmount -= cost.CostAmount) <= 0) total.erase(same);
    }
}

} // namespace Game
