#pragma once
// Scene names, and restart of the game.

#include "Kit/UIModule/SceneDirector.h"

namespace Kit {
class IBackupService;
class MasterDataManager;
} // namespace Kit

namespace Game {

class GameSceneDirector final : public SceneDirector {
public:
    static constexpr auto LoadingScene = "0.LoadingScene", MainScene = "1.MainScene",
                          MainStoryFtueScene = "0.MainStoryFtueScene";

    // Restarts the game when a cloud backup was restored or another player has signed in.
    GameSceneDirector(SignalBus& signalBus, GameAssets& gameAssets, MasterDataManager& masterDataManager,
                      IBackupService* backups);

    Task<> LoadMainScene() { return LoadSingleSceneAsync(MainScene); }
    Task<> LoadMainStoryFTUE() { return LoadSingleSceneAsync(MainStoryFtueScene); }
    // Reloads the game with the saved data.
    Task<> ReloadGame();

private:
    MasterDataManager& masterDataManager;
    Subscriptions following;
};

} // namespace Game
