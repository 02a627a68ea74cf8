#pragma once
// What every world of the game can do, whatever is played in it: game states, deferred ends, places, physics, paths,
// scenes that become entities, and views.

#include "Engine/Entities/System.h"

namespace Foundation {

void RegisterEntityCore(SystemList& systems);
void InstallEntityCore(Container& project);

} // namespace Foundation
