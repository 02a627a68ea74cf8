#pragma once
// Knows the game's scenes, and starts the game anew.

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

    // When other progress has taken the place of this device's, or somebody else is signed in, the game starts anew.
    GameSceneDirector(SignalBus& signalBus, GameAssets& gameAssets, MasterDataManager& masterDataManager,
                      IBackupService* backups);

    Task<> LoadMainScene() { return LoadSingleSceneAsync(MainScene); }
    Task<> LoadMainStoryFTUE() { return LoadSingleSceneAsync(MainStoryFtueScene); }
    // With the player's data as it is saved now.
    Task<> ReloadGame();

private:
    MasterDataManager& masterDataManager;
    Subscriptions following;
};

} // namespace Game
