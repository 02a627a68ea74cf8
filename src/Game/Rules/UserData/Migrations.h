#pragma once
// Saves of older versions keep their worth: each step brings one record up to date, in place.

#include "Engine/Inject/Container.h"

namespace Game {

void BindSaveMigrations(Container& container);

} // namespace Game
