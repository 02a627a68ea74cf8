#pragma once
// Backpack layout: the cells that an item covers and its bonus cells, by position and rotation.

#include "Game/Data/Blueprints/Items.h"
#include "Game/Rules/UserData/UserProfile.h"

namespace Game {

class InventoryManager;

struct ItemShape {
    std::vector<int> Cells; // row by row: 1 cell of the item, 2 bonus cell, 0 empty
    int Columns = 0, Rows = 0;
};
// Rotates clockwise in steps of 90°.
ItemShape RotateShape(const std::vector<int>& shape, Vector2 size, ItemRotation rotation);

struct ItemOverlay {
    OverLaySlots Item, Bonus;
};
// Throws an Error that names the cell outside the backpack.
ItemOverlay LayOutItem(const ItemRecord& item, int starterSlotIndex, ItemRotation rotation, Vector2 backpackSize);

// Removes items that no longer fit from the presets, and logs the reason: their shape, the backpack or the inventory
// may have changed since the game was saved.
void RepairBackpackPresetItems(const std::string& characterId, Backpack& backpack, InventoryManager& inventory);

} // namespace Game
