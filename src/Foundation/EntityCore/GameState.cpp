#include "Foundation/EntityCore/GameState.h"

#include "Foundation/EntityCore/EntityFactory.h"

namespace Foundation {

Entity CreateGameState(World& world, std::string_view initialState) {
    Entity entity = CreatePlaced(world);
    world.Add(entity, CurrentGameState{initialState});
    world.Add(entity, PreviousGameState{});
    world.AddSwitched(entity, RequestChangeGameState{}, false);
    world.Add(entity, EntityName{"GameState"});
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
        ForEach([](CurrentGameState& current, PreviousGameState& previous, const RequestChangeGameState& request,
                   Switch<RequestChangeGameState> pending) {
            // A request for the state that already is stays and waits for a better one.
            if (!request.IsForce && request.NextState == current.Value) return;
            previous.Value = current.Value;
            current.Value = request.NextState;
            pending.Off();
        });
    }
};

void RegisterGameState(SystemList& systems) { systems.Add<ChangeGameStateSystem>(); }

} // namespace Foundation
