/*
 * Binds the local implementation of each outside service to its interface, in the container that
 * the caller passes. Game code can then depend on the interface alone, while a test can ask for
 * the class itself to set its Answer or Failure.
 */
#include "Engine/Outside/Outside.h"

#include "Engine/Inject/Container.h"
#include "Engine/Outside/Ads.h"
#include "Engine/Outside/Cloud.h"
#include "Engine/Outside/Device.h"
#include "Engine/Outside/Identities.h"
#include "Engine/Outside/Reports.h"
#include "Engine/Outside/Store.h"

namespace Engine {

void InstallOutside(Container& container) {
    container.BindInterfacesAndSelf<LocalAccount, IAccount>();
    container.BindInterfacesAndSelf<LocalIdentities, IIdentities>();
    // Looks up the signed-in player through an account to choose whose data it reads and writes.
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
    container.BindInterfacesAndSelf<LocalNetwork, INetwork>();
}

} // namespace Engine
