#pragma once
// Test fight: `./play --dev --scene Arena` starts the game outside the town, with a training dummy and a pack of enemies
// around the hero, whose weapon changes every 8 seconds.
//
//     arena  Arena weapons=W_Axe,W_Bow enemies=ShyCap,Slime

namespace Debug {

void RegisterArena();

} // namespace Debug
