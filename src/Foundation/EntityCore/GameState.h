#pragma once
// The world is in one game state at a time, a short name such as "Loading", "InBattle", "Pause" or "GameOver", and the
// state decides which groups of systems run. Nobody writes it: a change is asked for and comes at the very end of the
// frame, so that every group of one frame sees the same state.

#include "Engine/Base/Name.h"
#include "Engine/Entities/System.h"

namespace Foundation {

struct CurrentGameState {
    Name Value;
    REFLECT(CurrentGameState, Value)
};
struct PreviousGameState {
    Name Value;
    REFLECT(PreviousGameState, Value)
};
// On while a change waits.
struct RequestChangeGameState {
    using Kind = Enableable;
    bool IsForce = false; // also when the state is already the current one
    Name NextState;
    REFLECT(RequestChangeGameState, IsForce, NextState)
};

// The last request before the end of the frame wins.
void RequestGameState(World& world, std::string_view nextState, bool isForce = false);
Entity CreateGameState(World& world, std::string_view initialState);

// A group that runs only in the listed states; with an empty list in all of them. Without a game state it never runs.
//
//     struct AbilityMainFlowGroup : StateSystemGroup {
//         static constexpr auto Order = In<InitializationGroup>;
//         AbilityMainFlowGroup() : StateSystemGroup({"InBattle"}) {}
//     };
class StateSystemGroup : public Group {
public:
    explicit StateSystemGroup(std::initializer_list<const char*> states) : RunInStates(states.begin(), states.end()) {}
    const std::vector<Name> RunInStates;

protected:
    bool ShouldRun() override;
};

// The very last step of a frame, behind all of presentation.
struct ChangeGameStateSystem;

void RegisterGameState(SystemList& systems);

} // namespace Foundation
