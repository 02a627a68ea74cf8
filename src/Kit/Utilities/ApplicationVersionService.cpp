/*
 * Composes the version text from the build information and the values given to SetGameInfo, and
 * registers the application-wide services and signals. An empty environment or blueprint version
 * leaves out its part of the text.
 */
#include "Kit/Utilities/ApplicationVersionService.h"

#include "Engine/Services/Device.h"
#include "Kit/Utilities/LogService.h"
#include "Kit/Utilities/ObjectPoolManager.h"

namespace Kit {

namespace {

std::string_view Trim(std::string_view text) {
    // For blank text `begin` is the size, and the count wraps round to a huge number, which substr
    // cuts to nothing.
    size_t begin = std::min(text.find_first_not_of(" \t\r\n"), text.size());
    return text.substr(begin, text.find_last_not_of(" \t\r\n") + 1 - begin);
}

} // namespace

void ApplicationVersionService::SetGameInfo(std::string_view newEnvironment, std::string_view newBlueprintVersion,
                                            std::string_view newAssetBundleVersion) {
    environment = newEnvironment;
    blueprintVersion = newBlueprintVersion;
    assetBundleVersion = newAssetBundleVersion;
}

std::string ApplicationVersionService::GetFullVersionText() const {
    const BuildInformation& info = BuildInformation::Current();
    std::string text = Format("Version {0}", Trim(info.Version).empty() ? "Unknown" : info.Version);
    if (!info.BuildNumber.empty()) text += Format(" ({0})", info.BuildNumber);
    if (std::string_view name = Trim(environment); !name.empty()) {
        text += '-';
        // At most three characters, with only ASCII capitals lowered: " Prod" gives "-pro".
        for (char c : name.substr(0, 3)) text += c >= 'A' && c <= 'Z' ? char(c + 32) : c;
    }
    if (!blueprintVersion.empty()) text += Format(" (bp v{0})", blueprintVersion);
    return text;
}

void InstallApplicationServices(Container& container) {
    container.DeclareSignal<ApplicationPauseSignal, UpdateTimeAfterFocusSignal>();
    container.Bind<ILogService>().To<LogService>();
    // Binds the existing instance, so injected code and direct users of Instance() share the same
    // pools.
    container.Bind<ObjectPoolManager>().FromInstance(ObjectPoolManager::Instance());
    container.Bind<ApplicationVersionService>();
}

} // namespace Kit
