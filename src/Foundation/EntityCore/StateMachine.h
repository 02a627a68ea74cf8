#pragma once
// Entities that move through states: tasks, points of interest, steps of a tutorial. Each state is an enableable tag on
// the entity, and systems select by it. A change is asked for by the tag's type, made once a frame, and announced by
// OnStateChanged until the next one.

#include "Engine/Entities/World.h"

namespace Foundation {

struct StateInfo {
    ComponentId PreviousStateTypeIndex = 0, CurrentStateTypeIndex = 0; // 0: no state yet
    REFLECT(StateInfo, PreviousStateTypeIndex, CurrentStateTypeIndex)
};
// On while a change waits.
struct RequestChangeState {
    using Kind = Enableable;
    ComponentId NextStateTypeIndex = 0;
    REFLECT(RequestChangeState, NextStateTypeIndex)
};
struct OnStateChanged {
    using Kind = Enableable;
};

namespace EntitiesStateMachineHelper {

// `Target` is the World, or a CommandBuffer for whoever records.
template<class Target> void InitializeStateEntity(Target& target, Entity entity) {
    target.Add(entity, StateInfo{});
    target.AddSwitched(entity, RequestChangeState{}, false);
    target.AddSwitched(entity, OnStateChanged{}, false);
}
// The last request of a frame wins; one for the state the entity is in stays pending.
template<class State, class Target> void TransitionToState(Target& target, Entity entity) {
    static_assert(IsEnableable<State>);
    target.AddSwitched(entity, RequestChangeState{ComponentIdOf<State>()}, true);
}

} // namespace EntitiesStateMachineHelper

void RegisterStateMachine(SystemList& systems);

} // namespace Foundation
