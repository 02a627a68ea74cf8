/*
 * Splits the bindings of the inventory between two containers. InventoryRuntimeDataManager sits in
 * the project one, and InventoryMapController, which keeps a reference to it, in the scene one.
 */
#include "Game/Screens/InventoryModule/InventoryModule.h"

#include "Game/Rules/Services/TooltipControllerView.h"
#include "Game/Screens/InventoryModule/BackpackService.h"
#include "Game/Screens/InventoryModule/BonusStatsEffectServices.h"
#include "Game/Screens/InventoryModule/InventoryItemFilterService.h"
#include "Game/Screens/InventoryModule/InventoryMapController.h"
#include "Game/Screens/InventoryModule/ItemUpgradeServices.h"

namespace Game {

void InstallInventoryModule(Container& project) {
    RegisterTooltips();
    // InventoryMapController::CreateHolderView instantiates this component by an address from the
    // parameters.
    RegisterComponents<ItemHolderViewController>();
    project.Bind<InventoryRuntimeDataManager>();
    project.Bind<ItemLevelUpgradeService>();
    project.Bind<ItemStarUpgradeService>();
    project.Bind<ItemRarityUpgradeService>();
    project.Bind<ItemRerollService>();
    project.Bind<BackpackService>();
    project.Bind<StorageRoomService>();
}

void InstallInventoryModuleScene(Container& scene) {
    InstallTooltips(scene);
    InstallInventoryAbilities(scene);
    scene.Bind<InventoryMapController>();
    scene.Bind<InventoryItemFilterService>();
}

} // namespace Game
