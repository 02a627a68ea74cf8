/*
 * Fills the project container at start-up. The configuration is checked first; engine, kit and
 * platform services follow, then the game's tables, save migrations, player data and features, and
 * the modules at the end. InstallKit supplies the part that saves, tables, accounts and backup
 * rest on, and puts the folders of saves and tables under the profile folder. Everything goes into
 * the one container that the caller passes, so an installer further down can build on an earlier
 * binding or replace it.
 */
#include "Game/Start/Installers/GameProjectInstaller.h"

#include "Engine/Application/DeviceHaptics.h"
#include "Engine/Data/Files.h"
#include "Engine/Navigation/Agents.h"
#include "Engine/Services/Services.h"
#include "Foundation/EntityCore/EntityCore.h"
#include "Foundation/REDIzar/Abilities.h"
#include "Foundation/TaskModule/TaskBase.h"
#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Foundation/TutorialSystem/TutorialSystem.h"
#include "Game/Data/Blueprints/Blueprints.h"
#include "Game/Rules/BattlePass/BattlePassCycleService.h"
#include "Game/Rules/EventPasses/EventPassManager.h"
#include "Game/Rules/EventTimeline/EventTimeline.h"
#include "Game/Rules/MailBoxModule/Manager/MailBoxManager.h"
#include "Game/Rules/Notification/NoticeBadgeManager.h"
#include "Game/Rules/QuestModule/Manager/QuestManager.h"
#include "Game/Rules/Services/AssetService.h"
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
#include "Game/Start/Installers/GameInitializer.h"
#include "Game/Start/Installers/GameSceneDirector.h"
#include "Game/Start/Installers/Modules.h"
#include "Game/Start/Installers/SceneInstallers.h"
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
    // The folder is changed on a copy of the configured object. So each run of the factory starts
    // from the configured folder, and the prefix can't be added twice: "saves" in the profile
    // folder "/home/p" becomes "/home/p/saves".
    project.Bind<LocalSaveConfig>().FromFactory([] {
        auto saves = std::make_shared<LocalSaveConfig>(GetGameConfig<LocalSaveConfig>());
        saves->Folder = ProfileFolder() + "/" + saves->Folder;
        return saves;
    });
    // Copied for the same reason as the save config. Both folders get the same root, so the saves
    // and the table catalog of one profile stay together.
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

// The order matters: an installer may use what earlier ones have bound.
void InstallGame(Container& project) {
    // Stands before the first binding. An exception from here ends RunProgram with its message and
    // exit code 1, before anything is installed.
    CheckGameConfig<AnalyticConfig, AuthConfig, BackupConfig, BlueprintConfig, LocalSaveConfig>();
    project.Bind<SystemList>();
    // The loading scene contains this component, so its class must be registered before the
    // application opens that scene.
    RegisterComponents<GameInitializer>();
    InstallSceneInstallers();
    InstallServices(project);
    InstallDeviceHaptics(project);
    InstallKit(project);
    InstallIap(project);
    InstallRemoteConfig(project);
    InstallAnalyticServices(project);
    InstallAdServices(project);
    InstallEntityCore(project);
    SetAgentTypes({{0, "Humanoid"}}); // ids as in the design tables
    InstallAbilityKit(project);
    // NonLazy creates the director without anybody asking for it. Its constructor subscribes to
    // the events that restart the game, and a director made at first use could miss an earlier
    // one.
    project.Bind<GameSceneDirector>().NonLazy();
    // Requests for the base class are passed on to the binding above. A separate SceneDirector
    // would have its own CurrentSceneName and none of the subscriptions.
    project.Rebind<SceneDirector>().FromResolve<GameSceneDirector>();
    DeclareGameSignals(project.Signals());
    BindGameBlueprints(project);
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

    InstallGameSounds(project);
    InstallIcons(project);
    InstallMailBox(project);
    InstallNotification(project);
    InstallSettings(project);
    InstallShop(project);
    InstallOffers(project);
    InstallThirdPartyServices(project);
    InstallToasts(project);
    InstallTasks(project);
    InstallTutorialSystem(project);
    // Stays last, so that a module can use every binding made above.
    InstallModules(project);
}

} // namespace Game
