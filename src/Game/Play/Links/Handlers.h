#pragma once
// The actions that links can name, in two groups.

#include "Engine/Inject/Container.h"

namespace Game {

void InstallScreenLinks(Container& project); // scenes, screens, waiting
void InstallWorldLinks(Container& project);  // the camera shows a place, and comes back

void InstallTownLinks(Container& project);

} // namespace Game
