#pragma once
// The doors of this module: who makes the hero, his weapons and his enemies, and what brings the world up.

#include "Engine/Inject/Container.h"

namespace Game {

void InstallCommonSystems(Container& project);
void InstallCommonSystemsScene(Container& scene);

} // namespace Game
