#pragma once
// Resources that a tutorial step holds until it ends: input locks, dialogues, hands. Released however the step ends.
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

// On a step in its second frame only.
struct StepShows {};

// Base class for words that only show something. They act in the second frame: if the player already meets the goal,
// the step has ended by then, and nothing flashes up.
class ShowingSystem : public StepSystem {
protected:
    template<class Word, class F> void WhenShown(F show) {
        ForEach<With<StepShows, ActivatedState>, Without<CompletedState>>(
            [&](Entity step, const Word& word) { show(step, word); });
    }
};

} // namespace Foundation
