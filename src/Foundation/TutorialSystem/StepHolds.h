#pragma once
// What a step has taken from the player, or put before him, for as long as it lasts: touches that reach nothing, a
// sentence, a hand. It is given back however the step ends: done, failed, destroyed, or gone with its world.
//
//     WhenActivated<Quiet>([&](Entity step, const Quiet&) { HoldForStep(world, step, EventSystem::Current().Lock()); });

#include "Engine/Base/Subscription.h"
#include "Foundation/TaskModule/StepSystem.h"

namespace Foundation {

struct StepHolds {
    Subscriptions Value;
};

inline void HoldForStep(World& world, Entity step, Subscription hold) {
    if (!world.Has<StepHolds>(step)) world.Add(step, StepHolds{});
    world.Edit<StepHolds>(step).Value += std::move(hold);
}

// On a step for one frame, its second.
struct StepShows {};

// For words that only show something. They do so in the second frame: who has done long ago what the step asks for has
// ended it by then, and nothing flashes up.
class ShowingSystem : public StepSystem {
protected:
    template<class Word, class F> void WhenShown(F show) {
        ForEach<With<StepShows, ActivatedState>, Without<CompletedState>>(
            [&](Entity step, const Word& word) { show(step, word); });
    }
};

} // namespace Foundation
