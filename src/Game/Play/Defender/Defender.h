#pragma once
// The doors of this module: the Old Mill, which is defended. Components.h tells how a run goes.

#include "Engine/Inject/Container.h"

namespace Game {

void InstallDefender(Container& project);
void InstallDefenderScene(Container& scene);

} // namespace Game
