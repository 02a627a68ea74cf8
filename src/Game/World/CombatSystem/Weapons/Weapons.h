#pragma once
// The weapons around a unit: they hang on a ring, aim by themselves, fly out to strike and come home.

#include "Engine/Inject/Container.h"

namespace Game {

void InstallWeapons(Container& project);

} // namespace Game
