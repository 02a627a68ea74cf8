#pragma once
// All design tables of the game in one list. Whoever needs one names its reader in the constructor:
//
//     EnemyFactory(const EnemyBlueprint& enemies, const MiscParam& params)
//
// A new table is a reader in one of the headers beside this one, and its name in Blueprints.cpp.

#include "Engine/Inject/Container.h"

namespace Game {

void BindGameBlueprints(Container& container);

} // namespace Game
