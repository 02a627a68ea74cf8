#pragma once
// Installs the inventory services: those that complete a payment in the project, since the play scene may be reloaded
// before the answer comes, and the others in the play scene.

#include "Engine/Inject/Container.h"

namespace Game {

void InstallInventoryModule(Container& project);
void InstallInventoryModuleScene(Container& scene);

} // namespace Game
