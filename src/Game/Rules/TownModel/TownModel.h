#pragma once
// The town as it is saved and as it works: buildings (TownManager), people (WorkerManager), production
// (ResourceGeneratorManager) and ore on the way (MinerManager). Prices and rewards reach it through ITownEconomy.

#include "Engine/Inject/Container.h"

namespace Game {

void InstallTownModel(Container& project);

} // namespace Game
