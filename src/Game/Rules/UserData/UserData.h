#pragma once
// Installs the managers of the saved player data, and the payment and payout services that use them.

#include "Engine/Inject/Container.h"

namespace Game {

void InstallUserData(Container& project); // includes the two below
void InstallItemPayouts(Container& project);
void InstallHeroPayouts(Container& project);

} // namespace Game
