/*
 * Registers the save and design-table services of the kit in a container. The local data service
 * is built by a factory from the save config, the game's version and all bound migrations.
 */
#include "Kit/DataManager/DataManagerInstaller.h"

#include "Engine/Services/Device.h"
#include "Kit/DataManager/ApplicationService.h"
#include "Kit/DataManager/Blueprints.h"
#include "Kit/DataManager/DataMigration.h"
#include "Kit/DataManager/MasterDataManager.h"

namespace Kit {

void InstallDataManager(Container& container) {
    container.DeclareSignal<MasterDataReadySignal, SaveTroubleSignal>();
    // A config that the game has bound earlier is kept; the default binding fills a gap.
    if (!container.HasBinding<LocalSaveConfig>()) container.Bind<LocalSaveConfig>();
    if (!container.HasBinding<BlueprintConfig>()) container.Bind<BlueprintConfig>();
    container.Bind<IHandleLocalDataServices>().FromFactory([](Container& services) {
        return MakeLocalDataServices(services.Resolve<LocalSaveConfig>(), BuildInformation::Current().Version,
                                     services.ResolveAll<IDataMigration>());
    });
    container.Bind<BlueprintService>();
    container.Bind<MasterDataManager>();
    container.Bind<ApplicationService>();
}

} // namespace Kit
