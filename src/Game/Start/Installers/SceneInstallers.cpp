/*
 * Binds the services of scenes with a game world. Both installers run the same sequence of base
 * bindings, shared services and controller, and differ only in the controller step.
 */
#include "Game/Start/Installers/SceneInstallers.h"

#include "Game/Play/Main/InitializeWayfarGameMode.h"
#include "Game/Play/Story/OpeningStory.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/Shop/ShopManager.h"
#include "Game/Screens/PlayerLevel/PlayerLevelUpPopup.h"
#include "Game/Start/Installers/Modules.h"

namespace Game {

void InstallMainScene(Container& scene) {
    DeclareWorldSignals(scene.Signals());
    InstallShopScene(scene);
    InstallModulesOfScene(scene);
}

void MainSceneInstaller::InstallBindings(Container& scene) {
    BaseSceneInstaller::InstallBindings(scene);
    InstallMainScene(scene);
    BindWayfarController(scene);
}

void MainSceneInstaller::BindWayfarController(Container& scene) {
    // Created with the scene, without a request from other code.
    scene.Bind<InitializeWayfarGameMode>().NonLazy();
    AnnouncePlayerLevels(scene);
}

// Leaves out the base version, and with it the game mode and the level announcements bound there.
void MainStoryFTUEInstaller::BindWayfarController(Container& scene) { InstallOpeningStoryScene(scene); }

// Must run before a scene that names one of these classes is read.
void InstallSceneInstallers() { RegisterComponents<MainSceneInstaller, MainStoryFTUEInstaller>(); }

} // namespace Game
