#pragma once
// Installs the factories of hero, weapons and enemies, and the start of the world.

#include "Engine/Inject/Container.h"

namespace Game {

void InstallCommonSystems(Container& project);
void InstallCommonSystemsScene(Container& scene);

} // namespace Game
