/*
 * Sets up the inventory for one scene: tooltips and the item holder component first, then the
 * abilities, the runtime data and the services that upgrade, reroll, filter and pack items.
 * InstallMainScene calls it with the scene's container.
 */
#include "Game/InventoryModule/Items/InventoryModule.h"

#include "Game/InventoryModule/Items/BackpackService.h"
#include "Game/InventoryModule/Items/BonusStatsEffectServices.h"
#include "Game/InventoryModule/Items/InventoryItemFilterService.h"
#include "Game/InventoryModule/Items/InventoryMapController.h"
#include "Game/InventoryModule/Items/ItemUpgradeServices.h"
#include "Game/Services/TooltipControllerView.h"

namespace Game {

void InstallInventoryModule(Container& scene) {
    InstallTooltips(scene);
    RegisterComponents<ItemHolderViewController>();
    InstallInventoryAbilities(scene);
    scene.Bind<InventoryRuntimeDataManager>();
    scene.Bind<InventoryMapController>();
    scene.Bind<ItemStarUpgradeService>();
    scene.Bind<ItemRarityUpgradeService>();
    scene.Bind<ItemRerollService>();
    scene.Bind<InventoryItemFilterService>();
    scene.Bind<BackpackService>();
}

} // namespace Game
