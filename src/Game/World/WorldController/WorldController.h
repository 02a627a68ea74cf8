#pragma once
// The doors of this module: the groups of the game's systems, and the one who starts and pauses the world.

#include "Engine/Inject/Container.h"

namespace Game {

void InstallWorldController(Container& project);
void InstallWorldControllerScene(Container& scene);

} // namespace Game
