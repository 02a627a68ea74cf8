#pragma once
// What others may forbid the player for a while.

#include "Engine/Async/Task.h"

namespace Game {

struct CommonServices {
    static Task<> ToggleEventSystem(float seconds); // no touch reaches anything meanwhile
};

// In the inventory, while a lesson shows him one thing after the other.
struct GameDataState {
    bool AllowDragButton = true;         // things may be taken out of the list
    bool AllowInventoryItemClick = true; // and tapped
};

} // namespace Game
