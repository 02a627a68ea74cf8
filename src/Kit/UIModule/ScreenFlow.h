#pragma once
// Brings screens and scenes into the project's container.

#include "Engine/Inject/Container.h"

namespace Kit {

void InstallScreenFlow(Container& container);

} // namespace Kit
