#pragma once
// Installs the hero screens: details as popup and as tab of the inventory, and the hero cards.

#include "Engine/Inject/Container.h"

namespace Game {

void RegisterHeroScreens();

} // namespace Game
