#pragma once
// The door of this module: the managers of the player's saved things, and what prices and rewards need of them.

#include "Engine/Inject/Container.h"

namespace Game {

void InstallUserData(Container& project);

} // namespace Game
