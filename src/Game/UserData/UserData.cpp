/*
 * Puts the player's data services and managers into the project's container. The signals are
 * declared first, then come two services, then the managers that are created without waiting for a
 * request.
 */
#include "Game/UserData/UserData.h"

#include "Engine/Outside/Account.h"
#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Game/QuestModule/Signals.h"
#include "Game/Services/PayServices.h"
#include "Game/UIFeatures/Toasts/ToastMessageService.h"
#include "Game/UserData/InventoryManager.h"
#include "Game/UserData/ItemService.h"
#include "Game/UserData/SynergyManager.h"
#include "Game/UserData/UserCommonManager.h"
#include "Game/UserData/UserDataManager.h"
#include "Kit/DataManager/HandleLocalDataServices.h"

namespace Game {

void InstallUserData(Container& project) {
    DeclareQuestSignals(project.Signals());
    project.DeclareSignal<CleanupRegionSceneHolderSignal, CollectionTriggerInventoryAbilitySignal,
                          InventoryManager::BackpackChangeSignal, InventoryManager::ItemChangeStateSignal>();
    project.Bind<ItemService>();
    project.Bind<SynergyPayoutManager>();
    // Managers come to life in this order: the heroes' first things go into an inventory that has room.
    project.Bind<InventoryManager>().NonLazy();
    project.Bind<SynergyManager>().NonLazy();
    // Bound under its own type and under the interface, so code that checks requirements can
    // depend on IRequirementValidator alone. UserCommonManager does the same for
    // IOneTimeDropTracker.
    project.BindInterfacesAndSelf<UserDataManager, IRequirementValidator>().NonLazy();
    project.BindInterfacesAndSelf<UserCommonManager, IOneTimeDropTracker>().NonLazy();
}

} // namespace Game
