#pragma once
// Game state of a world, such as "Loading", "InBattle", "Pause" or "GameOver": decides which system groups run. Change
// it by a request; it is applied at the end of the frame, so that all groups of a frame see the same state.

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
// Enabled while a request is pending.
struct RequestChangeGameState {
    using Kind = Enableable;
    bool IsForce = false; // apply the request even if the state is the current one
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

// The last system of a frame, after all of presentation.
struct ChangeGameStateSystem;

void RegisterGameState(SystemList& systems);

} // namespace Foundation
