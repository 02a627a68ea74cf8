#pragma once
// Heroes from close by: in a popup, in the pack's tab, and as cards among which one chooses.

#include "Engine/Inject/Container.h"

namespace Game {

void RegisterHeroScreens();

} // namespace Game
