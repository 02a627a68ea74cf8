/*
 * Turns two backup signals into popups and hands the player's reaction back through the handle
 * that came with the signal. A conflict goes through ResolveAsync, which compares both saves in a
 * text, opens a popup with two buttons and leaves the answer to their callbacks. A backup from a
 * newer game version gets a notice whose closing is reported. Both subscriptions start in
 * Initialize and are members, so they last as long as the service.
 */
#include "Game/Screens/ConflictResolution/ConflictResolutionService.h"

#include "Engine/Base/Log.h"
#include "Engine/Inject/Container.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Kit/Localization/StringTables.h"
#include "Kit/UIModule/NotificationPopup.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

void ConflictResolutionService::Initialize() {
    following = signalBus.Subscribe<BackupConflictSignal>(
        [this](const BackupConflictSignal& signal) { ResolveAsync(signal).Forget(); });
    followingUpdates = signalBus.Subscribe<BackupNeedsUpdateSignal>([this](const BackupNeedsUpdateSignal& signal) {
        NotificationPopupModel model{Localized("backup_newer_title"),
                                     Localized("backup_newer_text", signal.GameVersion)};
        // Copies the handle, because the signal is a mere reference here and the popup is closed
        // after this handler has returned.
        model.CloseAction = [seen = signal.Seen]() mutable { seen.Set(); };
        screenManager.OpenScreen<NotificationPopupPresenter>(model).Forget();
    });
}

// Takes the signal by value: the coroutine suspends at the popup, and a reference to the sender's
// signal could dangle by then.
Task<> ConflictResolutionService::ResolveAsync(BackupConflictSignal signal) {
    try {
        NotificationPopupModel model{Localized("conflict_title"), BuildConflictDescription(signal.Info),
                                     NotificationType::Option};
        model.MustChoose = true;                          // either button replaces somebody's progress
        model.OkButtonText = Localized("conflict_cloud"); // the buttons use the same words as the question
        model.CancelButtonText = Localized("conflict_device");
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
        signal.Resolution.Cancel(); // Without an answer both copies stay untouched.
    }
}

// Rounds down to minutes and does not split hours into days: 3720 gives 1 hour and 62 % 60 = 2
// minutes, 45 gives 0 minutes, 90000 gives 25 hours.
std::string ConflictResolutionService::FormatPlayTime(int64_t seconds) {
    if (seconds <= 0) return "-";
    const int64_t hours = seconds / 3600, minutes = seconds / 60 % 60;
    const std::string rest = Localized(Texts::DurationCompactMinuteFormat, minutes);
    if (hours == 0) return rest;
    return Localized(Texts::DurationCompactHourFormat, hours) + Localized(Texts::DurationCompactSeparator) + rest;
}

std::string ConflictResolutionService::BuildConflictDescription(const ConflictInfo& info) {
    std::string text = Localized("conflict_text") + "\n---------------------------------------------\n";
    const ProfileMetadata &here = info.LocalMetadata, &there = info.CloudMetadata;
    auto line = [&](std::string_view label, auto&& value) {
        // The label is repeated so that each column reads on its own: this device on the left, the
        // cloud from 55% of the width.
        text += Format("{0}{1}<pos=55%>{0}{2}\n", Localized(label), value(here), value(there));
    };
    line("conflict_version",
         [](const ProfileMetadata& save) { return save.GameVersion.empty() ? "?" : save.GameVersion; });
    line("conflict_backup", [](const ProfileMetadata& save) { return save.BackupVersion; });
    line("conflict_saved", [](const ProfileMetadata& save) { return Format("{0:MM-dd HH:mm}", save.LastSavedAt); });
    // One known play time is enough for the row; with 3720 here and 0 in the cloud it shows "1h
    // 2m" beside "-".
    if (here.PlayTimeSeconds > 0 || there.PlayTimeSeconds > 0)
        line("conflict_play", [](const ProfileMetadata& save) { return FormatPlayTime(save.PlayTimeSeconds); });
    line("conflict_saves", [](const ProfileMetadata& save) { return save.SaveCount; });
    return text + "\n" + Localized("conflict_choice") + "\n";
}

// Created eagerly, since the service works by listening and has to subscribe before a backup
// signal is fired.
void InstallConflictResolution(Container& project) { project.Bind<ConflictResolutionService>().NonLazy(); }

} // namespace Game
