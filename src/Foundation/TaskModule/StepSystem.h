#pragma once
// Base class for systems of task words. A word in a script (Foundation/TaskModule/Steps.h) is a component on the task;
// its system acts once, in the frame in which the task enters the word's state:
//
//     struct HideEntityViewSystem final : StepSystem {
//         void OnUpdate() override {
//             WhenActivated<HideEntityView>([&](Entity, const HideEntityView& step) {
//                 ForActive(step.TargetTag, [&](Entity target) { … });
//             });
//         }
//     };
//
// Entities that lack a required component are skipped.

#include "Engine/Entities/Transform.h"
#include "Foundation/REDIzar/LogicEffectSystems/Components.h"
#include "Foundation/TaskModule/Steps.h"

namespace Foundation {

class StepSystem : public System {
public:
    static constexpr auto Order = In<TaskPresentationSystemGroup>;

protected:
    template<class Word, class F> void WhenInitialized(F act) {
        ForEach<With<TaskIndex, InitializeState, OnStateChanged>, Without<ActivatedState>>(
            [&](Entity task, const Word& word) { act(task, word); });
    }
    template<class Word, class F> void WhenActivated(F act) {
        ForEach<With<TaskIndex, ActivatedState, OnStateChanged>, Without<CompletedState>>(
            [&](Entity task, const Word& word) { act(task, word); });
    }
    template<class Word, class F> void WhenCompleted(F act) {
        ForEach<With<TaskIndex, CompletedState, OnStateChanged>>(
            [&](Entity task, const Word& word) { act(task, word); });
    }

    // Calls act for every entity whose `TagComponent` has this value.
    template<class F> void ForTagged(Name tag, F act) {
        ForEach([&](Entity target, const TagComponent& name) {
            if (name.Value == tag) act(target);
        });
    }
    // Only for activated tasks, such as a POI that is being played.
    template<class F> void ForActive(Name tag, F act) {
        ForTagged(tag, [&](Entity target) {
            if (world.IsOn<ActivatedState>(target)) act(target);
        });
    }
    // Also for tasks that are being initialised.
    template<class F> void ForLiving(Name tag, F act) {
        ForTagged(tag, [&](Entity target) {
            if (world.IsOn<ActivatedState>(target) || world.IsOn<InitializeState>(target)) act(target);
        });
    }
    Vector3 PlaceOf(Entity who) const { return ComputeWorldMatrix(world, who).T; }
};

} // namespace Foundation
