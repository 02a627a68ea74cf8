/*
 * Adds the game's tables, wallet, transactions, rewards, player data, quests, sounds and toasts to
 * the container that the base fixture has prepared. Nothing is started in the constructor, so a
 * test can still install the modules of its screen. The first access to the wallet or to player
 * data starts the container and loads the data, so those installations have to come before it.
 */
#include "Support/GameScreens.h"

#include "Engine/Entities/System.h"
#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Data/Blueprints/Blueprints.h"
#include "Game/Rules/Notification/NoticeBadgeManager.h"
#include "Game/Rules/QuestModule/Manager/QuestManager.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Services/DropTableService.h"
#include "Game/Rules/Services/IconLoadService.h"
#include "Game/Rules/Services/PayServices.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/Sound/GameSoundServices.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/UserData/UserData.h"
#include "Kit/Auth/AuthService.h"

using namespace Game;

// Installs what the game's own installer does, except features and screens.
GameScreensTest::GameScreensTest() {
    InstallAuth(project);
    project.Bind<SystemList>();
    DeclareGameSignals(project.Signals());
    BindGameBlueprints(project);
    InstallWallet(project);
    InstallTransactions(project);
    project.Bind<AssetService>();
    InstallIcons(project);
    project.Bind<PayServices>();
    InstallRandomRewards(project);
    InstallUserData(project);
    InstallQuestManager(project);
    InstallGameSounds(project);
    InstallToasts(project);
    RegisterComponents<NotificationBagItemView>(); // badges, which many templates contain
}

void GameScreensTest::Own(const std::string& currency, int amount) {
    auto& wallet = Loaded<WalletManager>();
    // Paying the whole balance first makes the result exact: with 30 owned, Own("gold", 100) pays
    // 30 and adds 100, which leaves 100 and not 130.
    wallet.Pay(currency, Owned(currency));
    wallet.Add(currency, amount);
}

int GameScreensTest::Owned(const std::string& currency) {
    // The wallet returns null for a currency it does not hold, which counts as 0.
    const Currency* balance = Loaded<WalletManager>().Get(currency);
    return balance ? balance->Get() : 0;
}
