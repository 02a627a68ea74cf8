#pragma once
// State machines of entities (tasks, POIs, tutorial steps). Each state is an enableable tag. Changes are requested by
// type, applied once a frame, and marked by `OnStateChanged` for one frame.

#include "Engine/Entities/World.h"

namespace Foundation {

struct StateInfo {
    ComponentId PreviousStateTypeIndex = 0, CurrentStateTypeIndex = 0; // 0: no state yet
    REFLECT(StateInfo, PreviousStateTypeIndex, CurrentStateTypeIndex)
};
// Enabled while a request is pending.
struct RequestChangeState {
    using Kind = Enableable;
    ComponentId NextStateTypeIndex = 0;
    REFLECT(RequestChangeState, NextStateTypeIndex)
};
struct OnStateChanged {
    using Kind = Enableable;
};

namespace EntitiesStateMachineHelper {

// `Target` is the World or a CommandBuffer.
template<class Target> void InitializeStateEntity(Target& target, Entity entity) {
    target.Add(entity, StateInfo{});
    target.AddSwitched(entity, RequestChangeState{}, false);
    target.AddSwitched(entity, OnStateChanged{}, false);
}
// The last request of a frame wins. A request for the current state stays pending.
template<class State, class Target> void TransitionToState(Target& target, Entity entity) {
    static_assert(IsEnableable<State>);
    target.AddSwitched(entity, RequestChangeState{ComponentIdOf<State>()}, true);
}

} // namespace EntitiesStateMachineHelper

void RegisterStateMachine(SystemList& systems);

} // namespace Foundation
