#pragma once
// Pets: their AI (Components.h), and effects that suspend it, turn a unit into a pet, or send one beside its target.

#include "Engine/Inject/Container.h"
#include "Game/World/CombatSystem/Pets/Components.h"

namespace Game {

void InstallPets(Container& project);

} // namespace Game
