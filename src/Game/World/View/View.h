#pragma once
// What the player sees of the world's inhabitants.

#include "Engine/Inject/Container.h"

namespace Game {

void InstallView(Container& project);

} // namespace Game
