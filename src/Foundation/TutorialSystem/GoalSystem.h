#pragma once
// Base class for systems of tutorial goals. A goal is a component on a step;
// the step completes with the first goal that is met.
//
//     struct OwnerCurrencySystem final : GoalSystem {
//         void OnUpdate() override {
//             CompleteWhen<const OwnerCurrency>([&](Entity, const OwnerCurrency& goal) { return …; });
//         }
//     };

#include "Foundation/TaskModule/StepSystem.h"

namespace Foundation {

class GoalSystem : public StepSystem {
public:
    static constexpr auto Order = In<TaskChangeStateSystemGroup>;

protected:
    template<class Goal, class F> void CompleteWhen(F isMet) {
        ForEach<With<TaskIndex, ActivatedState>, Without<CompletedState>>([&](Entity step, Goal& goal) {
            if (isMet(step, goal)) EntitiesStateMachineHelper::TransitionToState<CompletedState>(world, step);
        });
    }
    bool HasJustBegun(Entity step) const { return world.IsOn<OnStateChanged>(step); }
};

} // namespace Foundation
