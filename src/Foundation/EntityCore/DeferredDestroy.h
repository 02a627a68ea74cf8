#pragma once
// Lets an entity go without pulling it from under those who still read it in this frame: it is marked, hidden if wanted,
// and destroyed at the beginning of the next frame of battle.

#include "Engine/Entities/World.h"

namespace Engine {
class SystemList;
}

namespace Foundation {

struct DeferredDestroyEntityTag {};

// `Target` is the World or a CommandBuffer. Disabling takes the linked group along.
template<class Target> void RequestDeferredDestroy(Target& target, Entity entity, bool isDisabled = true) {
    if (!entity) return;
    target.Add(entity, DeferredDestroyEntityTag{});
    if (isDisabled) target.SetEnabled(entity, false);
}

void RegisterDeferredDestroy(SystemList& systems);

} // namespace Foundation
