#pragma once
// Popup that asks which progress to keep when this device and the cloud differ. Another one tells that the cloud's progress
// needs a newer version of the game.

#include "Engine/Inject/Hooks.h"
#include "Engine/Inject/SignalBus.h"
#include "Kit/Backup/BackupService.h"

namespace Kit {
class ScreenManager;
}

namespace Game {

class ConflictResolutionService : public IInitializable {
public:
    ConflictResolutionService(SignalBus& signalBus, ScreenManager& screenManager)
        : signalBus(signalBus), screenManager(screenManager) {}
    void Initialize() override;

    static std::string BuildConflictDescription(const ConflictInfo& info);
    static std::string FormatPlayTime(int64_t seconds); // "1h 2m", "59m"; "-" for 0

private:
    Task<> ResolveAsync(BackupConflictSignal signal);

    SignalBus& signalBus;
    ScreenManager& screenManager;
    Subscription following, followingUpdates;
};

void InstallConflictResolution(Container& project);

} // namespace Game
