#include "Game/Start/Installers/GameProjectInstaller.h"

#include "Engine/Application/DeviceHaptics.h"
#include "Engine/Data/Files.h"
#include "Engine/Navigation/Agents.h"
#include "Engine/Outside/Outside.h"
#include "Foundation/EntityCore/EntityCore.h"
#include "Foundation/REDIzar/Abilities.h"
#include "Foundation/TaskModule/TaskBase.h"
#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Foundation/TutorialSystem/TutorialSystem.h"
#include "Game/Data/Blueprints/Blueprints.h"
#include "Game/Play/Analytic/AnalyticServiceHandler.h"
#include "Game/Play/Bosses/Bosses.h"
#include "Game/Play/Defender/Defender.h"
#include "Game/Play/Dungeon/DungeonGate.h"
#include "Game/Play/Expedition/ExpeditionScreen.h"
#include "Game/Play/GameModes/GameModeScreens.h"
#include "Game/Play/Links/DeepLinkProcessing.h"
#include "Game/Play/Main/MainScreen.h"
#include "Game/Play/Map/RegionMapScreen.h"
#include "Game/Play/Map/ZoneLocks.h"
#include "Game/Play/Npcs/QuestContexts.h"
#include "Game/Play/Passes/PassEntries.h"
#include "Game/Play/Revive/Revive.h"
#include "Game/Play/Story/Story.h"
#include "Game/Play/Tower/TowerScreen.h"
#include "Game/Play/Town/BuildingHandlers.h"
#include "Game/Play/Town/TownPlaces.h"
#include "Game/Play/Trials/GameModeList.h"
#include "Game/Rules/BattlePass/BattlePassCycleService.h"
#include "Game/Rules/EventPasses/EventPassManager.h"
#include "Game/Rules/EventTimeline/EventTimeline.h"
#include "Game/Rules/MailBoxModule/Manager/MailBoxManager.h"
#include "Game/Rules/Notification/NoticeBadgeManager.h"
#include "Game/Rules/QuestModule/Manager/QuestManager.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Services/Behaviours.h"
#include "Game/Rules/Services/DropTableService.h"
#include "Game/Rules/Services/IconLoadService.h"
#include "Game/Rules/Services/PayServices.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/Settings/SettingPopup.h"
#include "Game/Rules/Shop/InterstitialManager.h"
#include "Game/Rules/Shop/ShopManager.h"
#include "Game/Rules/Sound/GameSoundServices.h"
#include "Game/Rules/ThirdPartyServices/ThirdPartyServices.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/TownModel/TownModel.h"
#include "Game/Rules/UserData/Migrations.h"
#include "Game/Rules/UserData/UserData.h"
#include "Game/Screens/BattlePass/BattlePassMileStoneScreen.h"
#include "Game/Screens/ClaimReward/RewardService.h"
#include "Game/Screens/Combat/CombatBossScreen.h"
#include "Game/Screens/CommonUIs/HeaderCurrencyManager.h"
#include "Game/Screens/ConflictResolution/ConflictResolutionService.h"
#include "Game/Screens/DailyAndBattlePass/DailyAndBattlePassScreen.h"
#include "Game/Screens/Dialog/DialogPopup.h"
#include "Game/Screens/EventPasses/ElitePassPopup.h"
#include "Game/Screens/InventoryScreens/InventoryScreen.h"
#include "Game/Screens/ItemUpgrades/ItemUpgrades.h"
#include "Game/Screens/MailBox/MailBoxScreen.h"
#include "Game/Screens/PlayerLevel/PlayerLevelUpPopup.h"
#include "Game/Screens/PlayerProfile/PlayerProfileScreen.h"
#include "Game/Screens/QuestScreens/QuestRewardPopup.h"
#include "Game/Screens/Shop/ShopScreen.h"
#include "Game/Screens/SwapItem/SwapItem.h"
#include "Game/Screens/TownScreens/TownScreens.h"
#include "Game/Start/Installers/GameInitializer.h"
#include "Game/Start/Installers/GameSceneDirector.h"
#include "Game/Start/Installers/SceneInstallers.h"
#include "Game/World/CharacterController/CharacterController.h"
#include "Game/World/CombatSystem/Activation/Activation.h"
#include "Game/World/CombatSystem/Damage/Damage.h"
#include "Game/World/CombatSystem/Movers/Movers.h"
#include "Game/World/CombatSystem/Pets/Pets.h"
#include "Game/World/CombatSystem/Summons/Summons.h"
#include "Game/World/CombatSystem/Weapons/Weapons.h"
#include "Game/World/CommonSystems/CommonSystems.h"
#include "Game/World/EnemyLogic/EnemyLogic.h"
#include "Game/World/GameMode/GameMode.h"
#include "Game/World/LootDropLogic/LootDropLogic.h"
#include "Game/World/NpcLogic/NpcLogic.h"
#include "Game/World/POIModule/POIModule.h"
#include "Game/World/POISpawnerSystem/POISpawnerSystem.h"
#include "Game/World/ResourceMiner/ResourceMiner.h"
#include "Game/World/TeleportFlow/TeleportManager.h"
#include "Game/World/View/View.h"
#include "Game/World/WorldController/WorldController.h"
#include "Game/World/WorldMap/WorldMap.h"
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

void InstallKit(Container& project) {
    project.Bind<LocalSaveConfig>().FromFactory([] {
        auto saves = std::make_shared<LocalSaveConfig>(GetGameConfig<LocalSaveConfig>());
        saves->Folder = ProfileFolder() + "/" + saves->Folder;
        return saves;
    });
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
    project.Bind<SystemList>();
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
    InstallWorldController(project);
    project.Bind<GameSceneDirector>().NonLazy();
    project.Rebind<SceneDirector>().FromResolve<GameSceneDirector>();
    DeclareGameSignals(project.Signals());
    BindGameBlueprints(project);
    RegisterBehaviours();
    BindSaveMigrations(project);
    InstallWallet(project);
    InstallTransactions(project);
    project.Bind<AssetService>();
    project.Bind<PayServices>();
    InstallRandomRewards(project);
    InstallEventTimeline(project);
    InstallUserData(project);
    InstallTownModel(project);
    InstallQuestManager(project);
    InstallEventPasses(project);
    InstallBattlePass(project);

    InstallActivation(project);
    InstallAnalytic(project);
    InstallBattlePassScreens(project);
    InstallBosses(project);
    InstallBuildingHandlers(project);
    InstallCharacterController(project);
    InstallClaimReward(project);
    InstallCombatScreens(project);
    InstallCommonSystems(project);
    InstallCommonUIs(project);
    InstallConflictResolution(project);
    InstallDamage(project);
    InstallDeepLinks(project);
    InstallDefender(project);
    InstallDialog(project);
    InstallDungeon(project);
    InstallEnemyLogic(project);
    InstallExpedition(project);
    InstallEventPassScreens(project);
    InstallGameMode(project);
    InstallGameModes(project);
    InstallGameModeList(project);
    InstallGameSounds(project);
    InstallIcons(project);
    InstallInteractivePoints(project);
    InstallInventoryScreens(project);
    InstallItemUpgrades(project);
    InstallLootDropLogic(project);
    InstallMailBox(project);
    InstallMailBoxScreens(project);
    InstallDailyAndBattlePass(project);
    InstallMainScreen(project);
    InstallNpcLogic(project);
    InstallPOIModule(project);
    InstallPOISpawnerSystem(project);
    InstallResourceMiner(project);
    InstallMaps(project);
    InstallMovers(project);
    InstallNotification(project);
    InstallPassEntries(project);
    InstallPets(project);
    InstallPlayerLevel(project);
    InstallPlayerProfile(project);
    InstallQuestContexts(project);
    InstallQuestScreens(project);
    InstallRevive(project);
    InstallSettings(project);
    InstallShop(project);
    InstallOffers(project);
    InstallShopScreens(project);
    InstallStory(project);
    InstallSwapItem(project);
    InstallSummons(project);
    InstallTasks(project);
    InstallTeleportFlow(project);
    InstallThirdPartyServices(project);
    InstallToasts(project);
    InstallTower(project);
    InstallTownPlaces(project);
    InstallTownScreens();
    InstallTutorialSystem(project);
    InstallViews(project);
    InstallWeapons(project);
    InstallWorldMap(project);
    InstallZoneLocks(project);
}

} // namespace Game
