#pragma once
// Installs what all game worlds share: game states, deferred destruction,
// transforms, physics, navigation, entity scenes, views.

#include "Engine/Entities/System.h"

namespace Foundation {

void RegisterEntityCore(SystemList& systems);
void InstallEntityCore(Container& project);

} // namespace Foundation
