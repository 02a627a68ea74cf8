/*
 * Restarts the game by opening the loading scene and reloading the data beside it.
 */
#include "Game/Start/Installers/GameSceneDirector.h"

#include "Game/Screens/PlayerProfile/AccountLinkingService.h"
#include "Kit/Backup/BackupService.h"
#include "Kit/DataManager/MasterDataManager.h"

namespace Game {

GameSceneDirector::GameSceneDirector(SignalBus& signalBus, GameAssets& gameAssets, MasterDataManager& masterDataManager,
                                     IBackupService* backups)
    : SceneDirector(signalBus, gameAssets), masterDataManager(masterDataManager) {
    CurrentSceneName = LoadingScene;
    following += signalBus.Subscribe<PlayerChangedSignal>([this] { ReloadGame().Forget(); });
    // Without a backup service, only a change of player restarts the game.
    if (!backups) return;
    following += backups->OnRecoveryCompleted.Subscribe([this](const RecoveryResult& result) {
        // A recovery that ends before the data is ready causes no reload.
        if (result.HasNewData && this->masterDataManager.IsReady()) ReloadGame().Forget();
    });
}

Task<> GameSceneDirector::ReloadGame() {
    // The scene load starts first, because the data reload takes its task. Callers wait for the
    // scene only, not for the data.
    Task<> loading = LoadSingleSceneAsync(LoadingScene);
    masterDataManager.ReloadAllDataManager(loading).Forget(); // the loading scene waits for it
    return loading;
}

} // namespace Game
