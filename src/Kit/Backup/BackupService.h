#pragma once
// Cloud backup of the player's progress, which also moves it between devices.
//
// Requirement: progress is never replaced unless it is older, or the player agrees.
// Assumptions: each player has one backup in the cloud. Several devices write it, and any of them may be out of date,
// offline, or killed at any moment.
// Data: the cloud holds the records ("backup_data_default") and a manifest with their origin; the device remembers
// which backup it has written or restored last (ProfileMetadata::KnownBackup).
// Steps, when the game starts, resumes or is paused:
// 1. The manifest is read. If the device knows that backup, its own progress is newer, and is uploaded.
// 2. Otherwise another device has written it. It is restored if nothing was played here since the last backup. If
//    something was, the player is asked (BackupConflictSignal); without an answer both copies stay.
// A backup of a newer version of the game is left alone; the player is told that he needs the update.
//
// Signed out or offline nothing happens, and no failure ever stops the game.

#include "Engine/Async/Event.h"
#include "Engine/Async/Task.h"
#include "Kit/DataManager/ProfileMetadata.h"

namespace Engine {
class Container;
}

namespace Kit {

enum class BackupStatus { Idle, BackingUp, Restoring, Offline, Error };
enum class RecoveryOutcome { NoBackup, InSync, BackedUp, Restored, ConflictResolved, Failed, Offline };
REFLECT_ENUM(RecoveryOutcome, NoBackup, InSync, BackedUp, Restored, ConflictResolved, Failed, Offline)

struct RecoveryResult {
    RecoveryOutcome Outcome = RecoveryOutcome::InSync;
    std::string ErrorMessage = {};
    bool HasNewData = false; // the cloud's progress has replaced the device's: the game must be reloaded
};

enum class ConflictChoice { KeepLocal, KeepCloud };
struct ConflictInfo {
    ProfileMetadata LocalMetadata, CloudMetadata;
};
// Asks the player which copy to keep. Only the first answer counts.
struct BackupConflictSignal {
    ConflictInfo Info;
    CompletionSource<ConflictChoice> Resolution = {};
};

// The cloud's copy was saved by a newer version of the game, which this version can't read. Fired once a run; the start
// waits until the player has seen it.
struct BackupNeedsUpdateSignal {
    std::string GameVersion;
    CompletionSource<> Seen = {};
};

struct BackupConfig {
    bool enableBackup = true;
    bool backupOnAppPause = true, checkOnAppResume = true, checkOnLaunch = true; // read from the file, but ignored
    std::string manifestCloudKey = "backup_manifest", profileDataKeyPrefix = "backup_data_";
    int maxSnapshotSizeWarningKB = 1024;
    int conflictTimeoutSeconds = 120; // read from the file, but ignored
    REFLECT(BackupConfig, enableBackup, backupOnAppPause, checkOnAppResume, checkOnLaunch, manifestCloudKey,
            profileDataKeyPrefix, maxSnapshotSizeWarningKB, conflictTimeoutSeconds)
};

// Nothing here throws; the log and the status tell. Operations run one at a time, in the order of the calls.
class IBackupService {
public:
    virtual ~IBackupService() = default;
    static constexpr double LongestAnswer = 15; // seconds
    virtual BackupStatus Status() const = 0;
    // Uploads the last save. With `isLeaving` no conflict question can be shown, so another device's copy is left for
    // the next check.
    virtual Task<> BackupCurrentProfileAsync(bool isLeaving = false) = 0;
    // `longest`: seconds to wait for the manifest.
    virtual Task<RecoveryResult> CheckAndRecoverAsync(double longest = LongestAnswer) = 0;
    // Replaces the device's progress by the player's cloud copy without comparing them, for a player who has just
    // signed in to another account. False: there was no copy, and nothing has changed.
    virtual Task<bool> RestoreProfileAsync(std::string profileId) = 0;

    Event<const RecoveryResult&> OnRecoveryCompleted; // fires after each completed check
};

void InstallBackup(Container& project);

} // namespace Kit
