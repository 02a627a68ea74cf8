/*
 * Runs the start of the play scene from two signals. Once the scene is loaded, the gameplay data
 * and the world are set up and the preload begins; once the world is initialized, the game
 * resumes, waits for that preload and swaps the loading screen for the main one. The handlers
 * share the `preload` task, which the first stores and the second awaits.
 */
#include "Game/Play/Main/InitializeWayfarGameMode.h"

#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Foundation/TutorialSystem/TutorialBlueprint.h"
#include "Game/Play/Main/MainScreen.h"
#include "Game/Play/Main/WayfarLoadingScreen.h"
#include "Game/Rules/Sound/GameSoundServices.h"
#include "Game/World/CommonSystems/WorldStart.h"
#include "Game/World/WorldController/GameplayDataController.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

InitializeWayfarGameMode::InitializeWayfarGameMode(ScreenManager& screens, WayfarWorldController& worlds,
                                                   SignalBus& signals, GameplayDataController& gameplay,
                                                   GameSoundServices& sounds)
    : screens(screens), worlds(worlds), gameplay(gameplay), sounds(sounds) {
    subscriptions += signals.Subscribe<FinishLoadingNewSceneSignal>([this] { OnFinishLoadingNewScene(); });
    subscriptions += signals.Subscribe<FinishInitializeWorldSignal>([this] { OnFinishInitializeBattle().Forget(); });
    screens.OpenScreen<WayfarLoadingScreenPresenter>().Forget();
}

void InitializeWayfarGameMode::OnFinishLoadingNewScene() {
    gameplay.InitialiseGameplayData();
    worlds.Initialize();
    preload = PreloadAllAssets();
}

// Creates the main screen's view while the world is created.
Task<> InitializeWayfarGameMode::PreloadAllAssets() {
    // The returned screen is dropped because only its creation matters here. Nothing is left to
    // wait for, so the task is empty; an override can return a longer one, and the loading screen
    // then stays until it ends.
    screens.GetScreen<MainScreenPresenter>();
    return {};
}

Task<> InitializeWayfarGameMode::OnFinishInitializeBattle() {
    try {
        worlds.ResumeGame();
        TutorialBlueprint::IsGameInited = true;
        // Both waits take the token of `lifetime`, so a cancel leaves through the Cancelled
        // handler and no screen is closed or opened afterwards.
        co_await WithCancel(preload, lifetime.Token());
        co_await Delay(0.5f, lifetime.Token()); // shortest time of the loading screen
        screens.CloseCurrentScreen().Forget();  // the player can already walk while it fades
        co_await OpenScreenPlay();
    } catch (const Cancelled&) {
        // the scene was unloaded
    } catch (const std::exception& error) { Log::Error("The game can't be played: {0}", error.what()); }
}

Task<> InitializeWayfarGameMode::OpenScreenPlay() {
    sounds.PushBackGroundMusic(StaticValue::SoundString::Region1BGM, BGMPriority::BaseBgm);
    co_await screens.OpenScreen<MainScreenPresenter>();
}

} // namespace Game
