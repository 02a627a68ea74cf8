#pragma once
// What a blow does: luck, armour, barriers and shields decide how much health it takes, and it may stun, blind or be
// felt in the hand. Enemies get their strength and their special powers here too.

#include "Engine/Inject/Container.h"

namespace Game {

void InstallDamage(Container& project);

} // namespace Game
