#pragma once
// Installs the Defender mode. Components.h describes a run.

#include "Engine/Inject/Container.h"

namespace Game {

void InstallDefender(Container& project);
void InstallDefenderScene(Container& scene);

} // namespace Game
