#pragma once
// Calls the doors of all modules of World, Screens and Play, in the order of CMakeLists.txt, from which the build writes
// them.

#include "Engine/Inject/Container.h"

namespace Game {

void InstallModules(Container& project);
void InstallModulesOfScene(Container& scene); // what lives as long as the play scene

} // namespace Game
