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

// The line at the foot of the loading screen: "Version 1.2 (34)-pro (bp v5)".
class ApplicationVersionService {
public:
    std::string environment, blueprintVersion, assetBundleVersion;
    void SetGameInfo(std::string_view environment, std::string_view blueprintVersion,
                     std::string_view assetBundleVersion);
    std::string GetFullVersionText() const;
};

// The log, the pools, the version's text and the two signals.
void InstallApplicationServices(Container& container);

} // namespace Kit
