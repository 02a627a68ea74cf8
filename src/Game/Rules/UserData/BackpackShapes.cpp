/*
 * Turns an item's shape, corner slot and rotation into backpack cells, and uses that layout to
 * mend saved presets. The repair goes through each preset twice: first, placements with valid
 * stored cells claim them, then the others are laid out anew in what is left. Placements that fail
 * either way are dropped from the preset with a reason. After the last preset, dropped items that
 * no preset of this backpack holds any more lose their equipped mark.
 */
#include "Game/Rules/UserData/BackpackShapes.h"

#include "Engine/Base/Log.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/UserDataManager.h"

#include <unordered_set>

namespace Game {

ItemShape RotateShape(const std::vector<int>& shape, Vector2 size, ItemRotation rotation) {
    ItemShape turned{shape, ToInt(size.x), ToInt(size.y)};
    for (int turns = static_cast<int>(rotation); turns > 0; --turns) {
        // Each quarter turn swaps the column and row counts, so the target index below uses the
        // new width.
        ItemShape next{turned.Cells, turned.Rows, turned.Columns};
        for (int row = 0; row < turned.Rows; ++row) {
            for (int column = 0; column < turned.Columns; ++column) {
                // The old row, counted from the bottom, becomes the new column. In a shape of 3
                // columns and 2 rows, the top right cell (row 0, column 2) goes to 2 * 2 + 2 - 1 -
                // 0 = 5, which is row 2, column 1: the bottom right.
                next.Cells.at(column * next.Columns + turned.Rows - 1 - row) =
                    turned.Cells.at(row * turned.Columns + column);
            }
        }
        turned = std::move(next);
    }
    return turned;
}

ItemOverlay LayOutItem(const ItemRecord& item, int starterSlotIndex, ItemRotation rotation, Vector2 backpackSize) {
    const int columns = ToInt(backpackSize.x), rows = ToInt(backpackSize.y);
    if (columns <= 0 || rows <= 0) throw Error("Invalid backpack size.");
    ItemShape shape = RotateShape(item.Shape, item.Size, rotation);
    ItemOverlay overlay;
    for (int r = 0; r < shape.Rows; ++r) {
        for (int c = 0; c < shape.Columns; ++c) {
            const int kind = shape.Cells.at(r * shape.Columns + c);
            if (kind != 1 && kind != 2) continue;
            // The starter slot is the top left corner of the rotated shape, even if that cell is
            // empty. With 6 columns, slot 14 is row 2, column 2, so shape cell (1, 1) lands on row
            // 3, column 3, index 21.
            const int row = starterSlotIndex / columns + r, column = starterSlotIndex % columns + c;
            // The column needs its own test, because an index alone would wrap: with 6 columns,
            // column 6 of row 0 would become index 6, the first cell of row 1. Bonus cells must
            // fit as well.
            if (row < 0 || row >= rows || column < 0 || column >= columns)
                throw Error("Rebuilt overlay cell ({0}, {1}) is outside backpack bounds.", row, column);
            (kind == 1 ? overlay.Item : overlay.Bonus).GetList.push_back({row * columns + column, row, column, false});
        }
    }
    return overlay;
}

// ---- Repair. Valid items stay, in the order of the preset; afterwards, items whose cells are unknown or wrong are
// placed again by their corner and rotation.

namespace {

// Occupancy of one preset during its repair. Use a new one for each preset, since the same item
// may lie in several.
struct Repair {
    Vector2 Size;
    // Built from Size, so Size has to stay declared before it. A negative area gives no cells, and
    // then each placement fails.
    std::vector<char> Occupied = std::vector<char>(std::max(0, ToInt(Size.x* Size.y)));

    // Throws an Error if a cell is outside the backpack.
    void CheckCells(const OverLaySlots& overlay) const {
        for (const BackPackCellData& cell : overlay.GetList) {
            if (cell.Index < 0 || cell.Index >= static_cast<int>(Occupied.size()))
                throw Error("Overlay index {0} is outside backpack bounds.", cell.Index);
        }
    }
    // Tests everything before it marks a cell, so a failed claim leaves the occupancy unchanged
    // for the items that follow. Bonus cells only have to lie inside the backpack: they are
    // neither marked nor tested for overlap.
    void Claim(const OverLaySlots& item, const OverLaySlots& bonus, std::string_view whose) {
        CheckCells(item);
        if (item.GetList.empty()) throw Error("Item overlay is empty.");
        for (const BackPackCellData& cell : item.GetList) {
            if (Occupied[cell.Index]) throw Error("{0} item overlay overlaps another backpack item.", whose);
        }
        CheckCells(bonus);
        for (const BackPackCellData& cell : item.GetList) Occupied[cell.Index] = true;
    }

    // False means that the overlays are unset or their cells are invalid or taken; the caller then
    // tries PlaceAnew.
    bool KeepsItsPlace(const BackpackItemData& placement) {
        if (!placement.OverLayItemSlots || !placement.OverLayBonusSlots) return false;
        try {
            Claim(*placement.OverLayItemSlots, *placement.OverLayBonusSlots, "Existing");
            return true;
        } catch (const Error&) { return false; }
    }
    // Checks slot and rotation first, because the layout relies on both. The overlays are replaced
    // only after the claim succeeds, so an exception leaves the placement as it was.
    void PlaceAnew(BackpackItemData& placement, const ItemRecord* item) {
        if (placement.StarterSlotIndex < 0 || placement.StarterSlotIndex >= static_cast<int>(Occupied.size()))
            throw Error("Invalid starter slot {0}.", placement.StarterSlotIndex);
        if (placement.CurrentRotation < ItemRotation::Up || placement.CurrentRotation > ItemRotation::Left)
            throw Error("Invalid item rotation {0}.", placement.CurrentRotation);
        if (!item) throw Error("Can not rebuild overlay: no table has the item {0}", placement.BlueprintId);
        ItemOverlay overlay = LayOutItem(*item, placement.StarterSlotIndex, placement.CurrentRotation, Size);
        Claim(overlay.Item, overlay.Bonus, "Rebuilt");
        placement.OverLayItemSlots = std::move(overlay.Item);
        placement.OverLayBonusSlots = std::move(overlay.Bonus);
    }
};

} // namespace

void RepairBackpackPresetItems(const std::string& characterId, Backpack& backpack, InventoryManager& inventory) {
    std::vector<std::string> takenOut;
    for (size_t index = 0; index < backpack.AllPresets.size(); ++index) {
        PresetItems& items = backpack.AllPresets[index].Items;
        Repair repair{backpack.BackpackMaxSize};

        OrderedMap<std::string, std::string> removed; // reason, by item id
        // The pointers lead into `items`, which must therefore not gain or lose entries until the
        // second pass is over.
        std::vector<std::pair<const std::string*, BackpackItemData*>> misplaced;
        for (auto& [key, placement] : items) {
            // The map key stands in for an empty id. Removal goes by key, the inventory lookup by
            // id.
            if (placement.Id.empty()) placement.Id = key;
            if (placement.Id.empty()) {
                removed[key] = "Item id is missing.";
            } else if (!inventory.HaveItem(placement.Id)) {
                removed[key] = Format("Storage item {0} is missing.", placement.Id);
            } else {
                // The inventory decides which table row the item has, so a differing id in the
                // preset is overwritten.
                placement.BlueprintId = inventory.GetSpecificItem(placement.Id)->BlueprintId;
                if (!repair.KeepsItsPlace(placement)) misplaced.emplace_back(&key, &placement);
            }
        }
        // Runs after all valid placements have claimed their cells, so a rebuilt item can't push
        // out one that was fine.
        for (auto [key, placement] : misplaced) {
            try {
                repair.PlaceAnew(*placement, inventory.GetSpecificItem(placement->Id)->StaticData);
                Log::Warning("[BackpackRepair] Rebuilt overlay for item {0} in character {1}, preset {2}.",
                             placement->Id, characterId, index);
            } catch (const std::exception& reason) { removed[*key] = reason.what(); }
        }
        // Rebuilt placements were changed in place, so nothing needs copying back.
        if (removed.empty()) continue;

        PresetItems kept;
        for (auto& [key, placement] : items) {
            // Builds a new map in the old order. The id is noted here, while the placement still
            // exists; the cast to void gives both branches the same type.
            removed.contains(key) ? takenOut.push_back(placement.Id) : void(kept.emplace(key, std::move(placement)));
        }
        items = std::move(kept);
        for (auto& [key, reason] : removed) {
            Log::Warning("[BackpackRepair] Removed invalid preset item {0} from character {1}, preset {2}. Reason: {3}",
                         key, characterId, index, reason);
        }
    }
    if (takenOut.empty()) return;

    // Frees the cells that no item covers any more.
    std::unordered_set<std::string_view> placed;
    // Collected after all presets are repaired. An item dropped from preset 1 but still in preset
    // 0 stays equipped.
    for (const Preset& preset : backpack.AllPresets) {
        for (auto& [key, placement] : preset.Items) placed.insert(placement.Id);
    }
    for (const std::string& id : takenOut) {
        if (inventory.HaveItem(id) && !placed.contains(id)) inventory.GetSpecificItem(id)->IsEquipped = false;
    }
}

} // namespace Game
