#pragma once
// Automatic battle, for working on abilities and their effects: `./play --dev --scene Battle`.

namespace Debug {

// Call it before the scene is loaded.
void RegisterTestBattle();

} // namespace Debug
