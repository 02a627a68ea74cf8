#pragma once
// Version text of the program, and signals for pause and return.

#include "Engine/Inject/Container.h"

namespace Kit {

// True when the player leaves the game, false on return.
struct ApplicationPauseSignal {
    bool IsPaused = false;
};
// The player has returned.
struct UpdateTimeAfterFocusSignal {
    double MinimizeTime = 0; // seconds away
};

// Text at the bottom of the loading screen: "Version 1.2 (34)-pro (bp v5)".
class ApplicationVersionService {
public:
    std::string environment, blueprintVersion, assetBundleVersion;
    void SetGameInfo(std::string_view environment, std::string_view blueprintVersion,
                     std::string_view assetBundleVersion);
    std::string GetFullVersionText() const;
};

// Installs log, object pools, version text and the two signals.
void InstallApplicationServices(Container& container);

} // namespace Kit
