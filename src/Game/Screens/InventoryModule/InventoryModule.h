#pragma once
#include "Engine/Inject/Container.h"

namespace Game {

void InstallInventoryModuleScene(Container& scene); // of the world in which the hero has a backpack

} // namespace Game
