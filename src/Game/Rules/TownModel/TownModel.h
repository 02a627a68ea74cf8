#pragma once
// Installs the town model: buildings (TownManager), workers (WorkerManager), production (ResourceGeneratorManager),
// mined ore (MinerManager). Payment and payout services use it through ITownEconomy.

#include "Engine/Inject/Container.h"

namespace Game {

void InstallTownModel(Container& project);

} // namespace Game
