#pragma once
// Deferred destruction of entities: marks an entity, disables it if wanted, and destroys it at the start of the next
// frame of battle, so that systems of this frame can still read it.

#include "Engine/Entities/World.h"

namespace Engine {
class SystemList;
}

namespace Foundation {

struct DeferredDestroyEntityTag {};

// `Target` is the World or a CommandBuffer. Disabling includes the entity's linked group.
template<class Target> void RequestDeferredDestroy(Target& target, Entity entity, bool isDisabled = true) {
    if (!entity) return;
    target.Add(entity, DeferredDestroyEntityTag{});
    if (isDisabled) target.SetEnabled(entity, false);
}

void RegisterDeferredDestroy(SystemList& systems);

} // namespace Foundation
