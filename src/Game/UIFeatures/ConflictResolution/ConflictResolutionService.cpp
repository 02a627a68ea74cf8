/*
 * Lets the player choose between two differing saves. A BackupConflictSignal opens a popup that
 * compares both copies side by side, and the button pressed sets the choice on the signal's
 * Resolution, through which the sender gets its answer. If the popup can't be shown, the
 * Resolution is cancelled instead.
 */
#include "Game/UIFeatures/ConflictResolution/ConflictResolutionService.h"

#include "Engine/Base/Log.h"
#include "Engine/Inject/Container.h"
#include "Kit/UIModule/NotificationPopup.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

void ConflictResolutionService::Initialize() {
    // ResolveAsync takes the signal by value because it is not awaited here and can run on after
    // this handler has returned.
    following = signalBus.Subscribe<BackupConflictSignal>(
        [this](const BackupConflictSignal& signal) { ResolveAsync(signal).Forget(); });
}

Task<> ConflictResolutionService::ResolveAsync(BackupConflictSignal signal) {
    try {
        NotificationPopupModel model{"Save Data Conflict", BuildConflictDescription(signal.Info),
                                     NotificationType::Option};
        model.OkButtonText = "Confirm"; // as the text calls them
        model.CancelButtonText = "Cancel";
        // Each button holds its own copy of Resolution, as the tap may come after ResolveAsync has
        // ended. The lambda is mutable because Set is called on that copy.
        model.OkAction = [answer = signal.Resolution]() mutable {
            Log::Info("[ConflictResolution] Player chose: Keep Cloud Data");
            answer.Set(ConflictChoice::KeepCloud);
        };
        model.CancelAction = [answer = signal.Resolution]() mutable {
            Log::Info("[ConflictResolution] Player chose: Keep This Device");
            answer.Set(ConflictChoice::KeepLocal);
        };
        co_await screenManager.OpenScreen<NotificationPopupPresenter>(model);
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        Log::Error("[ConflictResolution] Failed to show popup: {0}", error.what());
        signal.Resolution.Cancel(); // without having been asked he gives up neither copy
    }
}

std::string ConflictResolutionService::FormatPlayTime(int64_t seconds) {
    if (seconds <= 0) return "-";
    // Seconds are dropped: 3725 gives 1 hour and 62 % 60 = 2 minutes, so "1h 2m"; 59 gives "0m".
    const int64_t hours = seconds / 3600, minutes = seconds / 60 % 60;
    return hours > 0 ? Format("{0}h {1}m", hours, minutes) : Format("{0}m", minutes);
}

std::string ConflictResolutionService::BuildConflictDescription(const ConflictInfo& info) {
    std::string text = "Your save data is different on this device and\nin the cloud.\n\n"
                       "<b>This Device</b><pos=55%><b>Cloud Data</b>\n"
                       "---------------------------------------------\n";
    const ProfileMetadata &here = info.LocalMetadata, &there = info.CloudMetadata;
    // Writes one row with the label on both sides; the second half starts at 55%, under its
    // heading. Backup versions 3 and 5 give "Backup: v3", then "Backup: v5".
    auto line = [&](std::string_view label, auto&& value) {
        text += Format("{0}{1}<pos=55%>{0}{2}\n", label, value(here), value(there));
    };
    line("Version: ", [](const ProfileMetadata& save) { return save.GameVersion.empty() ? "?" : save.GameVersion; });
    line("Backup: v", [](const ProfileMetadata& save) { return save.BackupVersion; });
    line("Saved: ", [](const ProfileMetadata& save) { return Format("{0:MM-dd HH:mm}", save.LastSavedAt); });
    // The row is left out when neither copy has a play time; if just one has, the other side shows
    // "-".
    if (here.PlayTimeSeconds > 0 || there.PlayTimeSeconds > 0)
        line("Play: ", [](const ProfileMetadata& save) { return FormatPlayTime(save.PlayTimeSeconds); });
    line("Saves: ", [](const ProfileMetadata& save) { return save.SaveCount; });
    return text + "\n<b>Confirm</b> = Keep Cloud Data\n<b>Cancel</b> = Keep This Device\n";
}

// NonLazy, because the service works by listening: created only on request, it could miss a
// conflict signalled earlier.
void InstallConflictResolution(Container& project) { project.Bind<ConflictResolutionService>().NonLazy(); }

} // namespace Game
