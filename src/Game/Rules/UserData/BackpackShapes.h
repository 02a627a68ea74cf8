#pragma once
// Which cells of the backpack an item covers where it lies, and which it favours.

#include "Game/Data/Blueprints/Items.h"
#include "Game/Rules/UserData/UserProfile.h"

namespace Game {

class InventoryManager;

struct ItemShape {
    std::vector<int> Cells; // row by row: 1 the item, 2 its bonus, 0 none
    int Columns = 0, Rows = 0;
};
// By quarter turns to the right.
ItemShape RotateShape(const std::vector<int>& shape, Vector2 size, ItemRotation rotation);

struct ItemOverlay {
    OverLaySlots Item, Bonus;
};
// Throws an Error that says which cell lies outside.
ItemOverlay LayOutItem(const ItemRecord& item, int starterSlotIndex, ItemRotation rotation, Vector2 backpackSize);

// Takes items out of the presets that do not fit there any more, and tells the log why: their shape, the backpack or
// the storage may have changed since the game was saved.
void RepairBackpackPresetItems(const std::string& characterId, Backpack& backpack, InventoryManager& inventory);

} // namespace Game
