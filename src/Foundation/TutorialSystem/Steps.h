#pragma once
// Registers the tutorial steps that don't depend on the game, and a helper for their systems.

#include "Foundation/TaskModule/TaskBase.h"

namespace Foundation {

inline bool IsRunning(const World& world, Entity task) {
    return world.IsOn<ActivatedState>(task) && !world.Has<DisabledTag>(task);
}

void RegisterDialogues(SystemList& systems);
void RegisterInputSteps(SystemList& systems);
void RegisterObjectStates(SystemList& systems);
void RegisterWaitSteps(SystemList& systems);

} // namespace Foundation
