/*
 * Destroys the tagged entities through a command buffer that runs at the beginning of
 * initialization, so they still exist for the rest of this frame.
 */
#include "Foundation/EntityCore/DeferredDestroy.h"

#include "Engine/Entities/System.h"

namespace Foundation {

struct AbilityCleanupSystemGroup;

namespace {
struct WipeDeferredDestroyEntitySystem final : System {
    static constexpr auto Order = In<AbilityCleanupSystemGroup>.Last();

    void OnUpdate() override {
        auto& commands = Commands<BeginInitialization>();
        // RequestDeferredDestroy disables entities by default, and without IncludeDisabled the
        // query would miss those.
        ForEach<IncludeDisabled, With<DeferredDestroyEntityTag>>([&](Entity who) { commands.Destroy(who); });
    }
};
} // namespace

void RegisterDeferredDestroy(SystemList& systems) { systems.Add<WipeDeferredDestroyEntitySystem>(); }

} // namespace Foundation
