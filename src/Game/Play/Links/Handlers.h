#pragma once
// Installs the deep-link actions, in groups.

#include "Engine/Inject/Container.h"

namespace Game {

void InstallScreenLinks(Container& project); // load scenes, open screens, wait
void InstallWorldLinks(Container& project);  // camera flights to enemies, POIs, dropped items and locked zones

void InstallTownLinks(Container& project); // camera flight to a building

} // namespace Game
