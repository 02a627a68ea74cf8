/*
 * Fills the container of the main scene. MainSceneInstaller is registered as a component, and its
 * InstallBindings runs the base class first, then InstallMainScene for the world's modules, then
 * BindWayfarController for the game mode.
 */
#include "Game/Installers/SceneInstallers.h"

#include "Game/InventoryModule/Items/InventoryModule.h"
#include "Game/Services/Signals.h"
#include "Game/UIFeatures/MainScreen/InitializeWayfarGameMode.h"
#include "Game/UIFeatures/PlayerLevel/PlayerLevelUpPopup.h"
#include "Game/UIFeatures/Revive/Revive.h"
#include "Game/WayfarWorld/CommonSystems/CommonSystems.h"
#include "Game/WayfarWorld/Dungeon/DungeonGate.h"
#include "Game/WayfarWorld/POIModule/POIModule.h"
#include "Game/WayfarWorld/POISpawnerSystem/POISpawnerSystem.h"
#include "Game/WayfarWorld/TeleportFlow/TeleportManager.h"
#include "Game/WayfarWorld/WorldController/WorldController.h"
#include "Game/WayfarWorld/WorldMap/WorldMap.h"

namespace Game {

void InstallMainScene(Container& scene) {
    // Declared before the modules below, so that these can already subscribe to the world's
    // signals while they install.
    DeclareWorldSignals(scene.Signals());
    InstallWorldControllerScene(scene);
    InstallCommonSystemsScene(scene);
    InstallDungeonScene(scene);
    InstallPOIModuleScene(scene);
    InstallPOISpawnerSystemScene(scene);
    InstallInventoryModule(scene);
    InstallPlayerLevelScene(scene);
    InstallReviveScene(scene);
    InstallTeleportFlowScene(scene);
    InstallWorldMapScene(scene);
}

void MainSceneInstaller::InstallBindings(Container& scene) {
    BaseSceneInstaller::InstallBindings(scene);
    InstallMainScene(scene);
    BindWayfarController(scene);
}

// Called last, because InitializeWayfarGameMode is bound as NonLazy and may ask for what the
// modules before it have bound.
void MainSceneInstaller::BindWayfarController(Container& scene) {
    scene.Bind<InitializeWayfarGameMode>().NonLazy();
    AnnouncePlayerLevels(scene);
}

void InstallSceneInstallers() { RegisterComponents<MainSceneInstaller>(); }

} // namespace Game
