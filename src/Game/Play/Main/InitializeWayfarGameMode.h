#pragma once
// From the moment the play scene is entered until the player can walk: the world is made behind the loading screen, and
// when everybody in it can be seen, the screen of play opens.

#include "Engine/Async/Task.h"
#include "Engine/Inject/SignalBus.h"

namespace Kit {
class ScreenManager;
}

namespace Game {

class GameplayDataController;
class GameSoundServices;
class WayfarWorldController;

class InitializeWayfarGameMode {
public:
    InitializeWayfarGameMode(ScreenManager& screens, WayfarWorldController& worlds, SignalBus& signals,
                             GameplayDataController& gameplay, GameSoundServices& sounds);
    virtual ~InitializeWayfarGameMode() = default;

protected:
    // The steps that another kind of play does in its own way.
    virtual void OnFinishLoadingNewScene();
    virtual Task<> OpenScreenPlay();
    virtual Task<> PreloadAllAssets();

private:
    Task<> OnFinishInitializeBattle();

    ScreenManager& screens;
    WayfarWorldController& worlds;
    GameplayDataController& gameplay;
    GameSoundServices& sounds;
    Task<> preload;
    Subscriptions subscriptions;
};

} // namespace Game
