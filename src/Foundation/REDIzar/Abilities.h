#pragma once
// The ability kit: every hit, buff, projectile, summon and boss phase of the game is an ability that runs through it.
// `CasterSystems/Components.h` is the door: whoever wants an entity to have an ability asks there.

#include "Engine/Entities/System.h"

namespace Foundation {

// All systems of the kit, and the converters that cells of the table "Ability" may name.
void RegisterAbilityKit(SystemList& systems);
void InstallAbilityKit(Container& project);

} // namespace Foundation
