#pragma once
// Save migrations: each step converts one record of an older version, in place.

#include "Engine/Inject/Container.h"

namespace Game {

void BindSaveMigrations(Container& container);

} // namespace Game
