/*
 * Registers the saved-data managers and their services in the container. Signals are declared
 * first, then come the managers, and the payout services that use them follow at the end. Managers
 * marked NonLazy are created without waiting for a request, which makes the order of their lines
 * significant.
 */
#include "Game/Rules/UserData/UserData.h"

#include "Game/Rules/Notification/Signals.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/UserData/BlueprintWorkFlowDataManager.h"
#include "Game/Rules/UserData/HeroManager.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/ItemService.h"
#include "Game/Rules/UserData/ModeProgress.h"
#include "Game/Rules/UserData/SynergyManager.h"
#include "Game/Rules/UserData/SynergyPayouts.h"
#include "Game/Rules/UserData/TowerProgress.h"
#include "Game/Rules/UserData/UnlockManager.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/Rules/UserData/UserDataManager.h"

namespace Game {

SAVED_RECORD(TowerUserData)
SAVED_RECORD(BlueprintWorkFlowData)

void InstallUserData(Container& project) {
    DeclareQuestSignals(project.Signals());
    project.DeclareSignal<CleanupRegionSceneHolderSignal, CollectionTriggerInventoryAbilitySignal,
                          InventoryManager::BackpackChangeSignal, InventoryManager::ItemChangeStateSignal,
                          RefreshNoticeSignal>();
    project.Bind<ItemService>();
    // Bound without its services; it collects them when it initializes, by which time
    // InstallSynergyPayouts below has to have run.
    project.Bind<SynergyPayoutManager>();
    // The order matters: the heroes' starting items need an inventory with space.
    project.Bind<InventoryManager>().NonLazy();
    project.Bind<SynergyManager>().NonLazy();
    project.Bind<TowerUserDataService>().NonLazy();
    // Its constructor takes the inventory, the synergies and the item service, all bound above.
    project.Bind<UserDataManager>().NonLazy();
    // Bound under the interface too, so code that collects requirement validators finds the heroes
    // among them.
    project.BindInterfacesAndSelf<HeroManager, IRequirementValidator>();
    project.Bind<UnlockManager>();
    // Code that tracks one-time drops asks for IOneTimeDropTracker and needn't know this manager.
    project.BindInterfacesAndSelf<UserCommonManager, IOneTimeDropTracker>().NonLazy();

    project.Bind<BlueprintWorkFlowDataManager>().NonLazy();
    project.Bind<DefenderUserDataService>().NonLazy();
    project.Bind<ModeLevelUserDataService>().NonLazy();
    InstallSynergyPayouts(project);
    InstallItemPayouts(project);
    InstallHeroPayouts(project);
}

} // namespace Game
