/*
 * Saves the player's data in two ways: Tick starts an asynchronous save at intervals, and
 * SetPaused saves at once when the game is left. Only the saves from Tick report to Tell, which
 * turns their results into SaveTroubleSignal.
 */
#include "Kit/DataManager/ApplicationService.h"

#include "Engine/Async/Background.h"
#include "Engine/Base/Log.h"
#include "Kit/Utilities/ApplicationVersionService.h"

namespace Kit {

void ApplicationService::Initialize() {
    following = OnBackground.Subscribe([this](bool paused) { SetPaused(paused); });
}

void ApplicationService::Tick() {
    const double now = Clock::RealTime();
    if (now - savedAt < SecondsBetweenSaves || !data.IsInitialized() || data.IsSavingCurrentProfile()) return;
    // Set when the save starts, so a failed one is tried again after the full interval and not at
    // the next tick.
    savedAt = now;
    Save().Forget();
}

Task<> ApplicationService::Save() {
    try {
        co_await data.SaveCurrentProfile();
        Tell(nullptr);
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        Tell(&error);
    }
}

void ApplicationService::Tell(const std::exception* failure) {
    // Only a change is reported: two failures and then a success fire the signal twice, with true
    // and then false.
    const bool wasFailing = std::exchange(isFailing, failure != nullptr);
    if (isFailing == wasFailing) return;
    if (failure)
        Log::Failure(*failure, "The game can't be saved for now: {0}");
    else
        Log::Info("The game is saved again");
    bus.Fire(SaveTroubleSignal{isFailing});
}

void ApplicationService::SetPaused(bool paused) {
    if (paused) {
        leftAt = Clock::UtcNow();
        try {
            if (data.IsInitialized()) data.SaveNow();
        } catch (const std::exception& error) { Log::Failure(error, "The game isn't saved: {0}"); }
    } else if (leftAt) {
        // Never negative, although the player may have set the clock back.
        bus.Fire(UpdateTimeAfterFocusSignal{std::max(0.0, (Clock::UtcNow() - *leftAt).TotalSeconds())});
        // A second resume without a pause between them then reports no time away.
        leftAt.reset();
    }
    bus.Fire(ApplicationPauseSignal{paused});
}

} // namespace Kit
