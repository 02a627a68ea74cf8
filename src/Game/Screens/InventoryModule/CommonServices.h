#pragma once
// Temporary input locks: all touches, or single actions in the inventory during a tutorial.

#include "Engine/Async/Task.h"

namespace Game {

struct CommonServices {
    static Task<> ToggleEventSystem(float seconds); // ignores all touches for that time
};

// Actions in the inventory that a tutorial can disable.
struct GameDataState {
    bool AllowDragButton = true;         // dragging items out of the list
    bool AllowInventoryItemClick = true; // tapping items
};

} // namespace Game
