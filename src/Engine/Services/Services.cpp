/*
 * Fills the container with the offline fakes, so the game runs without any external service.
 */
#include "Engine/Services/Services.h"

#include "Engine/Inject/Container.h"
#include "Engine/Services/Ads.h"
#include "Engine/Services/Cloud.h"
#include "Engine/Services/Device.h"
#include "Engine/Services/Identities.h"
#include "Engine/Services/Reports.h"
#include "Engine/Services/Store.h"

namespace Engine {

// Binds each fake under its interface, which the game asks for, and under its own type, through
// which tests and cheats reach its switches and records.
void InstallServices(Container& container) {
    container.BindInterfacesAndSelf<LocalAccount, IAccount>();
    container.BindInterfacesAndSelf<LocalIdentities, IIdentities>();
    // Its constructor needs the IAccount bound above.
    container.BindInterfacesAndSelf<LocalCloudSave, ICloudSave>();
    container.BindInterfacesAndSelf<LocalCloudFunctions, ICloudFunctions>();
    container.BindInterfacesAndSelf<LocalRemoteConfiguration, IRemoteConfiguration>();
    container.BindInterfacesAndSelf<LocalAds, IAds>();
    container.BindInterfacesAndSelf<LocalStore, IStore>();
    container.BindInterfacesAndSelf<LocalAnalytics, IAnalytics>();
    container.BindInterfacesAndSelf<LocalAttribution, IAttribution>();
    container.BindInterfacesAndSelf<LocalCrashReports, ICrashReports>();
    container.BindInterfacesAndSelf<LocalDevice, IDevice>();
    container.BindInterfacesAndSelf<LocalHaptics, IHaptics>();
    container.BindInterfacesAndSelf<LocalBrowser, IBrowser>();
    // InstallHttpNetwork may later rebind INetwork, but still relies on LocalNetwork being bound
    // here.
    container.BindInterfacesAndSelf<LocalNetwork, INetwork>();
}

} // namespace Engine
