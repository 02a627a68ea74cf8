#include "Game/Start/Installers/SceneInstallers.h"

#include "Game/Play/Defender/Defender.h"
#include "Game/Play/Dungeon/DungeonGate.h"
#include "Game/Play/GameModes/GameModeScreens.h"
#include "Game/Play/Main/InitializeWayfarGameMode.h"
#include "Game/Play/Revive/Revive.h"
#include "Game/Play/Story/OpeningStory.h"
#include "Game/Play/Story/Story.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/Shop/ShopManager.h"
#include "Game/Screens/InventoryModule/InventoryModule.h"
#include "Game/Screens/PlayerLevel/PlayerLevelUpPopup.h"
#include "Game/World/CommonSystems/CommonSystems.h"
#include "Game/World/GameMode/GameMode.h"
#include "Game/World/POIModule/POIModule.h"
#include "Game/World/POISpawnerSystem/POISpawnerSystem.h"
#include "Game/World/TeleportFlow/TeleportManager.h"
#include "Game/World/WorldController/WorldController.h"
#include "Game/World/WorldMap/WorldMap.h"

namespace Game {

void InstallMainScene(Container& scene) {
    DeclareWorldSignals(scene.Signals());
    InstallWorldControllerScene(scene);
    InstallCommonSystemsScene(scene);
    InstallDefenderScene(scene);
    InstallDungeonScene(scene);
    InstallGameModeScene(scene);
    InstallGameModesScene(scene);
    InstallPOIModuleScene(scene);
    InstallPOISpawnerSystemScene(scene);
    InstallInventoryModule(scene);
    InstallPlayerLevelScene(scene);
    InstallReviveScene(scene);
    InstallShopScene(scene);
    InstallStoryScene(scene);
    InstallTeleportFlowScene(scene);
    InstallWorldMapScene(scene);
}

void MainSceneInstaller::InstallBindings(Container& scene) {
    BaseSceneInstaller::InstallBindings(scene);
    InstallMainScene(scene);
    BindWayfarController(scene);
}

void MainSceneInstaller::BindWayfarController(Container& scene) {
    scene.Bind<InitializeWayfarGameMode>().NonLazy();
    AnnouncePlayerLevels(scene);
}

void MainStoryFTUEInstaller::BindWayfarController(Container& scene) { InstallOpeningStoryScene(scene); }

void InstallSceneInstallers() { RegisterComponents<MainSceneInstaller, MainStoryFTUEInstaller>(); }

} // namespace Game
