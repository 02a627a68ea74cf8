#pragma once
// Ability system: every hit, buff, projectile, summon and boss phase is an ability. To give an entity an ability, see
// `CasterSystems/Components.h`.

#include "Engine/Entities/System.h"

namespace Foundation {

// Registers all systems of the ability system, and its converters for the table "Ability".
void RegisterAbilityKit(SystemList& systems);
void InstallAbilityKit(Container& project);

} // namespace Foundation
