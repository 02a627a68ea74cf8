#pragma once
// Pets: what they do by themselves (Components.h), how an effect takes their mind away for a while, turns somebody into
// one, or sends one to a place beside its target.

#include "Engine/Inject/Container.h"
#include "Game/World/CombatSystem/Pets/Components.h"

namespace Game {

void InstallPets(Container& project);

} // namespace Game
