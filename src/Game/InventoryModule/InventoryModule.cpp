/*
 * Registers the component that shows items in the grid, then binds the inventory's abilities,
 * runtime data and services in the given scene container, so that they belong to the scene and not
 * to the project.
 */
#include "Game/InventoryModule/InventoryModule.h"

#include "Game/InventoryModule/BackpackService.h"
#include "Game/InventoryModule/BonusStatsEffectServices.h"
#include "Game/InventoryModule/InventoryItemFilterService.h"
#include "Game/InventoryModule/InventoryMapController.h"
#include "Game/InventoryModule/ItemUpgradeServices.h"

namespace Game {

void InstallInventoryModule(Container& scene) {
    RegisterComponents<ItemHolderViewController>();
    InstallInventoryAbilities(scene);
    scene.Bind<InventoryRuntimeDataManager>();
    scene.Bind<InventoryMapController>();
    scene.Bind<ItemStarUpgradeService>();
    scene.Bind<ItemRarityUpgradeService>();
    scene.Bind<InventoryItemFilterService>();
    scene.Bind<BackpackService>();
}

} // namespace Game
