/*
 * Registers the backup feature in the project container: its configuration, the cloud provider,
 * the manager behind IBackupService, the pause and resume handler, and the two signals that the
 * manager fires.
 */
#include "Engine/Inject/Container.h"
#include "Engine/Services/Cloud.h"
#include "Engine/Services/Device.h"
#include "Kit/Backup/BackupManager.h"
#include "Kit/DataManager/ApplicationService.h"
#include "Kit/Utilities/GameConfig.h"
#include "Kit/Utilities/LogService.h"

namespace Kit {

void InstallBackup(Container& project) {
    project.Bind<BackupConfig>().FromFactory(
        [] { return std::make_shared<BackupConfig>(GetGameConfig<BackupConfig>()); });
    project.Bind<IBackupProvider>().FromFactory([](Container& services) {
        return MakeUGSBackupProvider(services.Resolve<ICloudSave>(), services.Resolve<BackupConfig>(),
                                     services.Resolve<ILogService>());
    });
    project.Bind<IBackupService>().To<BackupManager>();
    // Works through its own subscription to background events, so it must exist without anybody
    // asking for it.
    project.Bind<BackupLifecycleHandler>().NonLazy();
    project.DeclareSignal<BackupConflictSignal, BackupNeedsUpdateSignal>();
}

} // namespace Kit
