#pragma once
// A battle that fights itself, to be watched while abilities and their looks are made: `./play --scene Battle`.

namespace Foundation {

// Before the scene is loaded.
void RegisterTestBattle();

} // namespace Foundation
