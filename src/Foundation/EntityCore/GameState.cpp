/*
 * Keeps the game state of a world on a single entity and changes it by request. RequestGameState
 * stores the wish and switches it on, ChangeGameStateSystem applies it after presentation, and
 * state groups compare the current value with their list. CreateGameState has to come first, since
 * a request looks up that entity.
 */
#include "Foundation/EntityCore/GameState.h"

#include "Engine/Navigation/Agents.h"
#include "Foundation/EntityCore/EntityFactory.h"

namespace Foundation {

namespace {
// State groups stop their systems; navigation agents belong to the engine and are stopped here.
void LetAgentsWalk(World& world, Entity state, Name current) {
    current == "Pause" ? world.Add(state, AgentsStandStill{}) : world.Remove<AgentsStandStill>(state);
}
} // namespace

Entity CreateGameState(World& world, std::string_view initialState) {
    Entity entity = CreatePlaced(world);
    world.Add(entity, CurrentGameState{initialState});
    world.Add(entity, PreviousGameState{});
    // Added switched off, so the empty request isn't applied before someone asks for a state.
    world.AddSwitched(entity, RequestChangeGameState{}, false);
    world.Add(entity, EntityName{"GameState"});
    // Needed here too, because a world may start in "Pause" without any change of state.
    LetAgentsWalk(world, entity, initialState);
    return entity;
}

void RequestGameState(World& world, std::string_view nextState, bool isForce) {
    Entity entity = world.Single<With<CurrentGameState>>();
    world.AddSwitched(entity, RequestChangeGameState{isForce, nextState}, true);
}

bool StateSystemGroup::ShouldRun() {
    bool runs = false;
    ForEach([&](const CurrentGameState& state) {
        runs =
            RunInStates.empty() || std::find(RunInStates.begin(), RunInStates.end(), state.Value) != RunInStates.end();
    });
    return runs;
}

struct ChangeGameStateSystem final : System {
    static constexpr auto Order = In<void>.After<PresentationGroup>();

    void OnUpdate() override {
        ForEach([&](Entity who, CurrentGameState& current, PreviousGameState& previous,
                    const RequestChangeGameState& request, Switch<RequestChangeGameState> pending) {
            // A request for the current state stays pending until another one replaces it.
            if (!request.IsForce && request.NextState == current.Value) return;
            // Saved before the current value is overwritten. A forced request for "InBattle"
            // during "InBattle" leaves both values the same.
            previous.Value = current.Value;
            current.Value = request.NextState;
            pending.Off();
            LetAgentsWalk(world, who, current.Value);
        });
    }
};

void RegisterGameState(SystemList& systems) { systems.Add<ChangeGameStateSystem>(); }

} // namespace Foundation
