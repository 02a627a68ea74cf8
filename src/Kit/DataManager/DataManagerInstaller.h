#pragma once
// Installs design tables, saved records and MasterDataManager in the project container. The game binds its own
// LocalSaveConfig and BlueprintConfig before or after.

#include "Engine/Inject/Container.h"

namespace Kit {

void InstallDataManager(Container& container);

} // namespace Kit
