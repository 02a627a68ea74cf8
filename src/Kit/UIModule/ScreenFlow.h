#pragma once
// Installs screen and scene management in the project container.

#include "Engine/Inject/Container.h"

namespace Kit {

void InstallScreenFlow(Container& container);

} // namespace Kit
