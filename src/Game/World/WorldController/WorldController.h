#pragma once
// Installs the system groups, and `WayfarWorldController`, which starts and pauses the world.

#include "Engine/Inject/Container.h"

namespace Game {

void InstallWorldController(Container& project);
void InstallWorldControllerScene(Container& scene);

} // namespace Game
