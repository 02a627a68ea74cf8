#pragma once
// Tables, saved records and the managers over them, for the project's container. A game binds its own LocalSaveConfig
// and BlueprintConfig before or after.

#include "Engine/Inject/Container.h"

namespace Kit {

void InstallDataManager(Container& container);

} // namespace Kit
