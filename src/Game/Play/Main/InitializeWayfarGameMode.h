#pragma once
// Start of the play scene: creates the world behind the loading screen and opens the main screen when all views exist.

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
    // Steps that derived classes replace, such as the start of the opening story.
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
    CancelSource lifetime;
};

} // namespace Game
