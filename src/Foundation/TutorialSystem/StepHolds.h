#pragma once
// What a step has taken from the player, or put before him, for as long as it lasts: touches that reach nothing, a
// sentence, a hand. It is given back however the step ends: done, failed, destroyed, or gone with its world.
//
//     WhenActivated<Quiet>([&](Entity step, const Quiet&) { HoldForStep(world, step, EventSystem::Current().Lock()); });

#include "Engine/Base/Subscription.h"
#include "Engine/Entities/World.h"

namespace Foundation {

struct StepHolds {
    Subscriptions Value;
};

inline void HoldForStep(World& world, Entity step, Subscription hold) {
    if (!world.Has<StepHolds>(step)) world.Add(step, StepHolds{});
    world.Edit<StepHolds>(step).Value += std::move(hold);
}

} // namespace Foundation
