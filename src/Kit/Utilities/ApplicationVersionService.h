#pragma once
// What the running program knows of itself and tells the game: its version, and that the player has left or come back.

#include "Engine/Inject/Container.h"

namespace Kit {

// The player left the game (true) or came back to it.
struct ApplicationPauseSignal {
    bool IsPaused = false;
};
// The player has come back.
struct UpdateTimeAfterFocusSignal {
    double MinimizeTime = 0; // seconds away
};

enum class ApplicationBuildPlatform { Android, Ios, WebGL, Editor, Other };
struct ApplicationBuildInfo {
    ApplicationBuildPlatform Platform = ApplicationBuildPlatform::Other;
    std::string Version, BuildNumber, PackageIdentifier;
};

class IApplicationBuildInfoProvider {
public:
    virtual ~IApplicationBuildInfoProvider() = default;
    virtual ApplicationBuildInfo GetBuildInfo() = 0;
};

// The program as it was built. Saves and their migrations go by this version.
class BuiltInInfoProvider final : public IApplicationBuildInfoProvider {
public:
    ApplicationBuildInfo GetBuildInfo() override { return {ApplicationBuildPlatform::Other, "0.5.0", "", "wayfar"}; }
};

// The line at the foot of the loading screen: "Version 1.2 (34)-pro (bp v5)".
class ApplicationVersionService {
public:
    explicit ApplicationVersionService(IApplicationBuildInfoProvider& build) : build(build) {}

    std::string environment, blueprintVersion, assetBundleVersion;
    void SetGameInfo(std::string_view environment, std::string_view blueprintVersion,
                     std::string_view assetBundleVersion);
    std::string GetFullVersionText() const;

private:
    IApplicationBuildInfoProvider& build;
};

// The log, the build's version and the two signals.
void InstallApplicationServices(Container& container);

} // namespace Kit
