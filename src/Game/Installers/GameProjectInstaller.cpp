/*
 * Fills the project container with the services, rules and screens of the whole game, through the
 * one entry point InstallGame. Platform and kit services go in first, then signals, data tables,
 * save migrations and user data, and last the feature modules. InstallKit is the kit's share of
 * this and moves two configured folders into the profile's folder. Several modules have a second
 * half that is bound per scene by InstallMainScene, so what is installed here belongs to the
 * project and not to one scene.
 */
#include "Game/Installers/GameProjectInstaller.h"

#include "Engine/Application/DeviceHaptics.h"
#include "Engine/Data/Files.h"
#include "Engine/Navigation/Agents.h"
#include "Engine/Outside/Outside.h"
#include "Foundation/EntityCore/EntityCore.h"
#include "Foundation/REDIzar/Abilities.h"
#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Analytic/AnalyticServiceHandler.h"
#include "Game/Blueprints/Blueprints.h"
#include "Game/DeeplinkMiddleware/DeepLinkProcessing.h"
#include "Game/GameBusiness/Shop/ShopManager.h"
#include "Game/Installers/GameInitializer.h"
#include "Game/Installers/GameSceneDirector.h"
#include "Game/Installers/SceneInstallers.h"
#include "Game/InventoryModule/UIs/InventoryScreen.h"
#include "Game/MailBoxModule/Manager/MailBoxManager.h"
#include "Game/QuestModule/Manager/QuestManager.h"
#include "Game/QuestModule/QuestContext/QuestContexts.h"
#include "Game/QuestModule/UIs/QuestRewardPopup.h"
#include "Game/Services/AssetService.h"
#include "Game/Services/Behaviours.h"
#include "Game/Services/DropTableService.h"
#include "Game/Services/IconLoadService.h"
#include "Game/Services/PayServices.h"
#include "Game/Services/Signals.h"
#include "Game/Settings/SettingPopup.h"
#include "Game/Sound/GameSoundServices.h"
#include "Game/TaskModule/TaskBase.h"
#include "Game/ThirdPartyServices/ThirdPartyServices.h"
#include "Game/UIFeatures/ClaimReward/RewardService.h"
#include "Game/UIFeatures/Combat/CombatBossScreen.h"
#include "Game/UIFeatures/CommonUIs/HeaderCurrencyManager.h"
#include "Game/UIFeatures/ConflictResolution/ConflictResolutionService.h"
#include "Game/UIFeatures/DailyAndBattlePass/DailyAndBattlePassScreen.h"
#include "Game/UIFeatures/Dialog/DialogPopup.h"
#include "Game/UIFeatures/MainScreen/MainScreen.h"
#include "Game/UIFeatures/Map/RegionMapScreen.h"
#include "Game/UIFeatures/PlayerLevel/PlayerLevelUpPopup.h"
#include "Game/UIFeatures/PlayerProfile/PlayerProfileScreen.h"
#include "Game/UIFeatures/Revive/Revive.h"
#include "Game/UIFeatures/SwapItem/SwapItem.h"
#include "Game/UIFeatures/Toasts/ToastMessageService.h"
#include "Game/UserData/Migrations.h"
#include "Game/UserData/UserData.h"
#include "Game/WayfarWorld/BaseBuilding/Interactive/BuildingHandlers.h"
#include "Game/WayfarWorld/BaseBuilding/Model/TownModel.h"
#include "Game/WayfarWorld/BaseBuilding/Systems/TownPlaces.h"
#include "Game/WayfarWorld/CharacterController/CharacterController.h"
#include "Game/WayfarWorld/CombatSystem/Activation/Activation.h"
#include "Game/WayfarWorld/CombatSystem/Bosses/Bosses.h"
#include "Game/WayfarWorld/CombatSystem/Damage/Damage.h"
#include "Game/WayfarWorld/CombatSystem/Movers/Movers.h"
#include "Game/WayfarWorld/CombatSystem/Pets/Pets.h"
#include "Game/WayfarWorld/CombatSystem/Summons/Summons.h"
#include "Game/WayfarWorld/CombatSystem/Weapons/Weapons.h"
#include "Game/WayfarWorld/CommonSystems/CommonSystems.h"
#include "Game/WayfarWorld/Dungeon/DungeonGate.h"
#include "Game/WayfarWorld/EnemyLogic/EnemyLogic.h"
#include "Game/WayfarWorld/GameMode/GameMode.h"
#include "Game/WayfarWorld/LootDropLogic/LootDropLogic.h"
#include "Game/WayfarWorld/MapHandle/ZoneLocks.h"
#include "Game/WayfarWorld/NpcLogic/NpcLogic.h"
#include "Game/WayfarWorld/POIModule/POIModule.h"
#include "Game/WayfarWorld/POISpawnerSystem/POISpawnerSystem.h"
#include "Game/WayfarWorld/ResourceMiner/ResourceMiner.h"
#include "Game/WayfarWorld/TeleportFlow/TeleportManager.h"
#include "Game/WayfarWorld/View/View.h"
#include "Game/WayfarWorld/WorldController/WorldController.h"
#include "Game/WayfarWorld/WorldMap/WorldMap.h"
#include "Kit/AppUpdate/AppUpdate.h"
#include "Kit/Auth/AuthService.h"
#include "Kit/Backup/BackupService.h"
#include "Kit/DataManager/Blueprints.h"
#include "Kit/DataManager/DataManagerInstaller.h"
#include "Kit/DataManager/HandleLocalDataServices.h"
#include "Kit/Localization/LocalizationService.h"
#include "Kit/UIModule/ScreenFlow.h"
#include "Kit/Utilities/ApplicationVersionService.h"
#include "Kit/Utilities/GameConfig.h"
#include "Platform/AdsServices/AdServices.h"
#include "Platform/AnalyticServices/AnalyticServices.h"
#include "Platform/IAPServices/IapServices.h"
#include "Platform/RemoteConfig/RemoteConfig.h"

namespace Game {

namespace {

// Both configs are bound ahead of the kit's installers, so that one which resolves them already
// gets the profile's paths and not the bare configured ones.
void InstallKit(Container& project) {
    // The factory changes its own copy of the config, so the configured value stays as it is and a
    // second call would not add the prefix twice. With the profile folder "p" and the folder
    // "Saves" the result is "p/Saves". The two are simply joined, so the configured folder has to
    // be a relative one.
    project.Bind<LocalSaveConfig>().FromFactory([] {
        auto saves = std::make_shared<LocalSaveConfig>(GetGameConfig<LocalSaveConfig>());
        saves->Folder = ProfileFolder() + "/" + saves->Folder;
        return saves;
    });
    // Same scheme for the catalog of the tables: a private copy with the profile's folder in
    // front.
    project.Bind<BlueprintConfig>().FromFactory([] {
        auto tables = std::make_shared<BlueprintConfig>(GetGameConfig<BlueprintConfig>());
        tables->CatalogFolder = ProfileFolder() + "/" + tables->CatalogFolder;
        return tables;
    });
    InstallDataManager(project);
    InstallLocalization(project);
    InstallApplicationServices(project);
    InstallScreenFlow(project);
    InstallAuth(project);
    InstallBackup(project);
    InstallAppUpdate(project);
}

} // namespace

// The order decides who may ask for whom while he installs. What depends on nobody is sorted by name.
void InstallGame(Container& project) {
    // Bound first, so that every installer below can already resolve it.
    project.Bind<SystemList>();
    // This call and the next take no container: they register component types and bind nothing.
    RegisterComponents<GameInitializer>();
    InstallSceneInstallers();
    InstallOutside(project);
    InstallDeviceHaptics(project);
    InstallKit(project);
    InstallIap(project);
    InstallRemoteConfig(project);
    InstallAnalyticServices(project);
    InstallAdServices(project);
    InstallEntityCore(project);
    SetAgentTypes({{0, "Humanoid"}}); // as the tables name them
    InstallAbilityKit(project);
    // Only the project's half. InstallWorldControllerScene adds the rest to the scene's container,
    // and CommonSystems, POIModule, TeleportFlow, WorldMap and others are split in the same way.
    InstallWorldController(project);
    project.Bind<GameSceneDirector>().NonLazy();
    // Whoever asks for the base SceneDirector gets the GameSceneDirector bound above, so both
    // names lead to one director and one current scene. As a rebind it has to come after any
    // installer that binds SceneDirector itself.
    project.Rebind<SceneDirector>().FromResolve<GameSceneDirector>();
    // Signals on the project's bus. Those of the world are declared by InstallMainScene on the bus
    // of the scene.
    DeclareGameSignals(project.Signals());
    BindGameBlueprints(project);
    RegisterBehaviours();
    BindSaveMigrations(project);
    InstallWallet(project);
    InstallTransactions(project);
    project.Bind<AssetService>();
    project.Bind<PayServices>();
    InstallRandomRewards(project);
    InstallUserData(project);
    InstallTownModel(project);
    InstallQuestManager(project);

    // No line from here on may rely on another one of this block while it installs. A module that
    // needs a neighbour during installation belongs in the ordered part above.
    InstallActivation(project);
    InstallAnalytic(project);
    InstallBosses(project);
    InstallBuildingPopups(project);
    InstallCharacterController(project);
    InstallClaimReward(project);
    InstallCombatScreens(project);
    InstallCommonSystems(project);
    InstallCommonUIs(project);
    InstallConflictResolution(project);
    InstallDamage(project);
    InstallDeepLinks(project);
    InstallDialog(project);
    // Takes no container; the bindings of the dungeon are made per scene in InstallDungeonScene.
    InstallDungeon();
    InstallEnemyLogic(project);
    InstallGameMode(project);
    InstallGameSounds(project);
    InstallIcons(project);
    InstallInteractivePoints(project);
    // Only the screens. The inventory's runtime services are bound in the scene's container by
    // InstallInventoryModule.
    InstallInventoryScreens(project);
    InstallLootDropLogic(project);
    InstallMailBox(project);
    InstallDailyAndBattlePass(project);
    InstallMainScreen(project);
    InstallNpcLogic(project);
    InstallPOIModule(project);
    InstallPOISpawnerSystem(project);
    InstallResourceMiner(project);
    InstallMaps(project);
    InstallMovers(project);
    InstallPets(project);
    InstallPlayerLevel(project);
    InstallPlayerProfile(project);
    InstallQuestContexts(project);
    InstallQuestScreens(project);
    InstallRevive(project);
    InstallSettings(project);
    InstallShop(project);
    InstallSwapItem(project);
    InstallSummons(project);
    InstallTasks(project);
    InstallTeleportFlow(project);
    InstallThirdPartyServices(project);
    InstallToasts(project);
    InstallTownPlaces(project);
    InstallViews(project);
    InstallWeapons(project);
    InstallWorldMap(project);
    InstallZoneLocks(project);
}

} // namespace Game
