#pragma once
// A place to look at fights: `./play --dev --scene Arena` starts the game, gives the hero one weapon of the tables after the
// other, and puts the training dummy and a pack of enemies before him.
//
//     arena  Arena weapons=W_Axe,W_Bow enemies=ShyCap,Slime

namespace Debug {

void RegisterArena();

} // namespace Debug
