#pragma once
#include "Engine/Inject/Container.h"

namespace Game {

void InstallInventoryModule(Container& scene); // of the world in which the hero has a backpack

} // namespace Game
