/*
 * Adds a restart to the scene director: ReloadGame starts the reload of the data managers without
 * awaiting it and goes to the loading scene, which also counts as the current scene from
 * construction on.
 */
#include "Game/Installers/GameSceneDirector.h"

#include "Kit/DataManager/MasterDataManager.h"

namespace Game {

GameSceneDirector::GameSceneDirector(SignalBus& signalBus, GameAssets& gameAssets, MasterDataManager& masterDataManager)
    : SceneDirector(signalBus, gameAssets), masterDataManager(masterDataManager) {
    CurrentSceneName = LoadingScene;
}

Task<> GameSceneDirector::ReloadGame() {
    masterDataManager.ReloadAllDataManager().Forget(); // the loading scene waits for it
    return LoadSingleSceneAsync(LoadingScene);
}

} // namespace Game
