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

// The screen's view is made while the world is.
Task<> InitializeWayfarGameMode::PreloadAllAssets() {
    screens.GetScreen<MainScreenPresenter>();
    return {};
}

Task<> InitializeWayfarGameMode::OnFinishInitializeBattle() {
    try {
        worlds.ResumeGame();
        TutorialBlueprint::IsGameInited = true;
        co_await preload;
        co_await Delay(0.5f);                  // a loading screen that only flashes up looks like a fault
        screens.CloseCurrentScreen().Forget(); // he can walk while it fades
        co_await OpenScreenPlay();
    } catch (const Cancelled&) {
        // the scene has gone
    } catch (const std::exception& error) { Log::Error("The game can't be played: {0}", error.what()); }
}

Task<> InitializeWayfarGameMode::OpenScreenPlay() {
    sounds.PushBackGroundMusic(StaticValue::SoundString::Region1BGM, BGMPriority::BaseBgm);
    co_await screens.OpenScreen<MainScreenPresenter>();
}

} // namespace Game
