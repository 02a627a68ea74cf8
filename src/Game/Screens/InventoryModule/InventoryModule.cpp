#include "Game/Screens/InventoryModule/InventoryModule.h"

#include "Game/Rules/Services/TooltipControllerView.h"
#include "Game/Screens/InventoryModule/BackpackService.h"
#include "Game/Screens/InventoryModule/BonusStatsEffectServices.h"
#include "Game/Screens/InventoryModule/InventoryItemFilterService.h"
#include "Game/Screens/InventoryModule/InventoryMapController.h"
#include "Game/Screens/InventoryModule/ItemUpgradeServices.h"

namespace Game {

void InstallInventoryModuleScene(Container& scene) {
    InstallTooltips(scene);
    RegisterComponents<ItemHolderViewController>();
    InstallInventoryAbilities(scene);
    scene.Bind<InventoryRuntimeDataManager>();
    scene.Bind<InventoryMapController>();
    scene.Bind<ItemLevelUpgradeService>();
    scene.Bind<ItemStarUpgradeService>();
    scene.Bind<ItemRarityUpgradeService>();
    scene.Bind<ItemRerollService>();
    scene.Bind<InventoryItemFilterService>();
    scene.Bind<BackpackService>();
    scene.Bind<StorageRoomService>();
}

} // namespace Game
