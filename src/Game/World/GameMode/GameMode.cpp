/*
 * Turns requests to enter or leave a run into one stored mode. Callers queue requests on the state
 * entity through a command buffer, with travel data and enemy modifiers beside them. The system's
 * update later folds the queue into `GameModeStateData`, empties it and announces the result in a
 * single signal. The two install functions split lifetimes: loot data belongs to the project,
 * `DungeonGameState` to a scene.
 */
#include "Game/World/GameMode/GameMode.h"

#include "Game/World/GameMode/DungeonGameState.h"
#include "Game/World/GameMode/GameModeBlueprint.h"
#include "Kit/DataManager/Blueprints.h"

namespace Game {

BLUEPRINT_READER(GameModeBlueprint)

bool GameModeManager::IsOpenWorld(World& world) {
    const Entity mode = world.SingleOrNone<Present<GameModeStateData>>();
    // A world without the state entity counts as open world.
    return !mode || world.Get<GameModeStateData>(mode).Current == EGameMode::Normal;
}

void GameModeManager::RequestModeChange(CommandBuffer& commands, Entity state, EGameMode target, Name reason) {
    commands.Append(state, GameModeTransitionRequest{target, reason});
    CurrentGameMode = target;
}

void GameModeManager::RequestModeChange(CommandBuffer& commands, Entity state, const TravelStateData& travel,
                                        EGameMode target, Name reason) {
    // Both commands go into the same buffer, so mode request and travel data reach the entity in
    // the same playback.
    RequestModeChange(commands, state, target, reason);
    UpdateTravel(commands, state, travel);
}

void GameModeManager::RequestModeChange(CommandBuffer& commands, Entity state, const TravelStateData& travel,
                                        const Buffer<EnterModeEnemyModifier>& modifiers, EGameMode target,
                                        Name reason) {
    commands.SetBuffer<EnterModeEnemyModifier>(state) = modifiers;
    RequestModeChange(commands, state, travel, target, reason);
}

void GameModeManager::UpdateTravel(CommandBuffer& commands, Entity state, const TravelStateData& travel) {
    // The entity has had this component since `OnCreate`, so the new value replaces the old one;
    // `ResetTravel` relies on the same.
    commands.Add(state, travel);
}

void GameModeManager::ResetTravel(CommandBuffer& commands, Entity state) { commands.Add(state, TravelStateData{}); }

void GameModeStateSystem::OnCreate() {
    state = world.Create(EntityName{"GameModeState"}, GameModeStateData{}, TravelStateData{},
                         Buffer<GameModeTransitionRequest>(), Buffer<EnterModeEnemyModifier>());
}

void GameModeStateSystem::OnUpdate() {
    if (!world.Exists(state) || world.Get<GameModeTransitionRequest>(state).empty()) return;
    const GameModeStateData before = world.Get<GameModeStateData>(state);
    GameModeStateData mode = before;
    bool changed = false;
    // Requests apply in order, each against the result of the one before. From Normal, the queue
    // Dungeon, Normal ends as Current Normal, Previous Dungeon, and still fires one signal.
    for (const GameModeTransitionRequest& request : world.Get<GameModeTransitionRequest>(state)) {
        if (request.TargetMode == mode.Current) continue;
        if (request.TargetMode == EGameMode::Normal) { // the run is over
            world.Edit<EnterModeEnemyModifier>(state).clear();
            world.Edit<TravelStateData>(state) = {};
        }
        mode = {request.TargetMode, mode.Current};
        changed = true;
    }
    // Emptied even if nothing changed, or the same requests would be evaluated again in each
    // update.
    world.Edit<GameModeTransitionRequest>(state).clear();
    if (!changed) return;
    world.Edit<GameModeStateData>(state) = mode;
    // Fired after the state is written, so subscribers that read the entity already find the new
    // mode.
    signals.Fire(ChangeGameModeSignal{mode.Current, mode.Previous});
}

void GameModeStateSystem::OnDestroy() { world.Destroy(state); }

void RegisterGameModeEntry(SystemList& systems);

void InstallGameMode(Container& project) {
    BindBlueprints<GameModeBlueprint>(project);
    project.DeclareSignal<BeginUnloadDungeonSignal, ChallengeGameModeSignal, ChangeGameModeSignal,
                          DungeonEnemyCountChangedSignal, DungeonEnterRoomSignal, DungeonMapLayoutChange,
                          DungeonOpenScreenSignal, DungeonUnloadCompletedSignal, OnCompleteDungeonSignal,
                          OpenDungeonPauseSignal, OpenDungeonResultPopupSignal, OpenGameModeSignal,
                          SetDisableActivePOIDungeonSignal, TriggerExpeditionBuildingSignal>();
    Implementations<IDroppedCollectible>().Add<Item>("Item").Add<Ticket>("Ticket"); // type names in saves
    project.Bind<DungeonLootManager>().NonLazy();
    RegisterGameModeEntry(project.Resolve<SystemList>().Add<GameModeStateSystem>());
}

void InstallGameModeScene(Container& scene) { scene.Bind<DungeonGameState>().NonLazy(); }

} // namespace Game
