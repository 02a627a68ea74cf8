#pragma once
// Weapons of a unit: they hang on a ring around it, aim, fly out to attack, and return.

#include "Engine/Inject/Container.h"

namespace Game {

void InstallWeapons(Container& project);

} // namespace Game
