#pragma once
// Calls the install functions of all modules in World, Screens and Play, in the order of CMakeLists.txt. The build
// generates the implementation.

#include "Engine/Inject/Container.h"

namespace Game {

void InstallModules(Container& project);
void InstallModulesOfScene(Container& scene); // services that live as long as the play scene

} // namespace Game
