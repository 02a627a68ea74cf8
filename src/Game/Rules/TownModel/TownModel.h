#pragma once
// Installs the town model: buildings (TownManager), workers (WorkerManager), production (ResourceGeneratorManager),
// mined ore (MinerManager).

#include "Engine/Inject/Container.h"

namespace Game {

void InstallTownModel(Container& project);   // includes the one below
void InstallTownPayouts(Container& project); // payment, payout and requirement services

} // namespace Game
