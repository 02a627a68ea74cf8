#pragma once
// Binds all design tables of the game. To read one, take its reader as a constructor parameter:
//
//     EnemyFactory(const EnemyBlueprint& enemies, const MiscParam& params)
//
// To add a table, declare its reader in a header of this folder and list it in Blueprints.cpp.

#include "Engine/Inject/Container.h"

namespace Game {

void BindGameBlueprints(Container& container);

} // namespace Game
