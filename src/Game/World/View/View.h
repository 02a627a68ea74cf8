#pragma once
// Installs the components that display units.

#include "Engine/Inject/Container.h"

namespace Game {

void InstallView(Container& project);

} // namespace Game
