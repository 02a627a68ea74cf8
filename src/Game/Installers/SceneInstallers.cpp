#include "Game/Installers/SceneInstallers.h"

#include "Game/Services/Signals.h"
#include "Game/WayfarWorld/WorldController/WorldController.h"

namespace Game {

void MainSceneInstaller::InstallBindings(Container& scene) {
    BaseSceneInstaller::InstallBindings(scene);
    DeclareWorldSignals(scene.Signals());
    InstallWorldControllerScene(scene);
    BindWayfarController(scene);
}

void MainSceneInstaller::BindWayfarController(Container&) {}

void InstallSceneInstallers() { RegisterComponents<MainSceneInstaller>(); }

} // namespace Game
