#pragma once
// A copy of the player's progress in the cloud, so that it outlives his phone and follows him to another one.
//
// What it must do: no progress is ever replaced by another unless it is older, or the player says so.
// What it assumes: one place in the cloud for each player; several of his devices write there, and any of them may be
//   out of date, without a network, or killed at any moment.
// What it keeps: the cloud holds the records ("backup_data_default") and a manifest that tells whose they are; the
//   device remembers which of these states it has written or taken over last (ProfileMetadata::KnownBackup).
// How it goes, when the game starts, comes back, or is left:
//   1. The manifest is read. If the device knows that state, its own progress is the newer one, and goes up.
//   2. If it doesn't, another device has written it. It comes down where nothing was played here since the last backup;
//      otherwise the player is asked (BackupConflictSignal), and without an answer his device's progress stays.
//
// Signed out or without a network nothing happens, and no failure ever stops the game.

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
    bool HasNewData = false; // the cloud's progress has taken the place of the device's: the game must be loaded anew
};

enum class ConflictChoice { KeepLocal, KeepCloud };
struct ConflictInfo {
    ProfileMetadata LocalMetadata, CloudMetadata;
};
// Whoever asks the player answers once; later answers count for nothing.
struct BackupConflictSignal {
    ConflictInfo Info;
    CompletionSource<ConflictChoice> Resolution = {};
};

struct BackupConfig {
    bool enableBackup = true;
    bool backupOnAppPause = true, checkOnAppResume = true, checkOnLaunch = true; // not consulted
    std::string manifestCloudKey = "backup_manifest", profileDataKeyPrefix = "backup_data_";
    int maxSnapshotSizeWarningKB = 1024;
    int conflictTimeoutSeconds = 120; // not consulted
    REFLECT(BackupConfig, enableBackup, backupOnAppPause, checkOnAppResume, checkOnLaunch, manifestCloudKey,
            profileDataKeyPrefix, maxSnapshotSizeWarningKB, conflictTimeoutSeconds)
};

// None of it fails; the log and the status tell. One thing is done at a time, in the order in which it was asked for.
class IBackupService {
public:
    virtual ~IBackupService() = default;
    static constexpr double LongestAnswer = 15; // seconds
    virtual BackupStatus Status() const = 0;
    // Of what was saved last. While the game is left nobody can be asked, so that what other devices have written waits
    // for the next check.
    virtual Task<> BackupCurrentProfileAsync(bool isLeaving = false) = 0;
    // Whoever waits for it may say how many seconds the cloud has for its first word.
    virtual Task<RecoveryResult> CheckAndRecoverAsync(double longest = LongestAnswer) = 0;
    // Takes the player's cloud copy over without looking at what is here: he has just signed in as somebody else.
    // False: nothing came, and this device's progress is as it was.
    virtual Task<bool> RestoreProfileAsync(std::string profileId) = 0;

    Event<const RecoveryResult&> OnRecoveryCompleted; // of each check that took place
};

void InstallBackup(Container& project);

} // namespace Kit
