#pragma once
// A battle that fights itself, to be watched while abilities and their looks are made: `./play --dev --scene Battle`.

namespace Debug {

// Before the scene is loaded.
void RegisterTestBattle();

} // namespace Debug
