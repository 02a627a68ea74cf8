#pragma once
// Installs the inventory services of the play scene.

#include "Engine/Inject/Container.h"

namespace Game {

void InstallInventoryModuleScene(Container& scene);

} // namespace Game
