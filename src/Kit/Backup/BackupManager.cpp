/*
 * Keeps one saved game in step between this device and the cloud. Backups and recovery checks both
 * pass through Compare, which uploads, reports that all is in sync, or leaves a copy it does not
 * recognise to Settle. Settle then restores, asks the player, or keeps both copies. Operations run
 * one after another by means of Turn and Wait, and Own checks after each awaited step that the
 * same player is still signed in. BackupLifecycleHandler starts a backup on pause and a check on
 * resume.
 */
#include "Kit/Backup/BackupManager.h"

#include "Engine/Async/Background.h"
#include "Engine/Async/KeepAwake.h"
#include "Engine/Async/Timeout.h"
#include "Engine/Base/Log.h"
#include "Engine/Services/Device.h"
#include "Kit/DataManager/ApplicationService.h"
#include "Kit/Utilities/LogService.h"
#include "Kit/Utilities/VersionComparer.h"

namespace Kit {

namespace {
const std::string DefaultProfile = "default"; // the only profile that the game uses
constexpr Color Green{0, 1, 0, 1}, Cyan{0, 1, 1, 1}, Yellow{1, 0.92156863f, 0.015686275f, 1};
constexpr double LongestQuestion = 300, LongestSave = 10; // seconds
} // namespace

// Forms a queue: each caller puts its own task in lastTurn and waits for the one it replaced. With
// A running, B waits for A, and C, coming later, waits for B. The exchange must happen before the
// first suspension, or two callers could wait for the same turn. The player is noted only after
// the wait, because he may change while an operation is queued.
Task<> BackupManager::Wait(Turn& turn) {
    Task<> before = std::exchange(lastTurn, turn.Over.AsTask());
    co_await WithCancel(before, lifetime.Token());
    player = auth.PlayerId();
}

// Own calls this before a step's result is used. The exception ends the operation, and the
// callers' handlers turn it into the Error status.
void BackupManager::RequireSamePlayer() const {
    if (auth.PlayerId() != player || !data.IsInitialized()) throw Error("Another player has come meanwhile");
}

void BackupManager::Fail(std::string_view what, const std::exception& error) {
    status = BackupStatus::Error;
    log.Failure(error, Format("[Backup] {0} failed: {1}", what, error.what()));
}

// ---- Backup and recovery

Task<> BackupManager::BackupCurrentProfileAsync(bool isLeaving) {
    if (!config.enableBackup) {
        log.Log("[Backup] Backup disabled in config.");
        co_return;
    }
    if (!auth.IsSignedIn()) {
        log.Warning("[Backup] Cannot backup: not authenticated.");
        co_return;
    }
    if (!network.IsReachable()) {
        log.Log("[Backup] No network. Skipping backup.");
        co_return;
    }
    if (isBackingUp) {
        log.Log("[Backup] Backup already in progress. Skipping.");
        // The running backup has already put its turn in lastTurn, since it sets isBackingUp and
        // joins the queue without suspending in between.
        co_await WithCancel(lastTurn, lifetime.Token()); // callers rely on an up-to-date backup when this returns
        co_return;
    }
    // Resets isBackingUp on every way out, exceptions and cancellation included. Otherwise later
    // backups would be skipped for good.
    struct Flag {
        bool& Value;
        ~Flag() { Value = false; }
    } flag{isBackingUp = true};
    KeepAwake awake;
    Turn turn;
    co_await Wait(turn);
    status = BackupStatus::BackingUp;
    try {
        RecoveryResult result = co_await Compare(isLeaving, true, LongestAnswer);
        status = BackupStatus::Idle;
        // A backup may end in a restore when Settle finds a newer copy and no local changes, so
        // the game has to hear of it.
        if (result.HasNewData) OnRecoveryCompleted(result);
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        Fail("Backup", error);
    }
}

Task<RecoveryResult> BackupManager::CheckAndRecoverAsync(double longest) {
    if (!config.enableBackup) {
        log.Log("[Backup] Backup disabled in config.");
        co_return RecoveryResult{RecoveryOutcome::Offline};
    }
    if (!auth.IsSignedIn()) {
        log.Log("[Backup] Not authenticated. Skipping recovery check.");
        status = BackupStatus::Offline;
        co_return RecoveryResult{RecoveryOutcome::Offline};
    }
    if (!network.IsReachable()) {
        log.Log("[Backup] No network. Skipping recovery check.");
        status = BackupStatus::Offline;
        co_return RecoveryResult{RecoveryOutcome::Offline};
    }
    // Returns at once, unlike a second backup, which waits for the running one. InSync here means
    // only that this call did nothing.
    if (status == BackupStatus::BackingUp || status == BackupStatus::Restoring) {
        log.Log("[Backup] Operation already in progress. Skipping.");
        co_return RecoveryResult{RecoveryOutcome::InSync};
    }
    Turn turn;
    status = BackupStatus::Restoring;
    co_await Wait(turn);
    RecoveryResult result;
    try {
        result = co_await Compare(false, false, longest);
        status = BackupStatus::Idle;
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        Fail("Recovery check", error);
        result = {RecoveryOutcome::Failed, error.what()};
    }
    log.LogWithColor(Format("[Backup] Recovery result: {0}", EnumText(result.Outcome)), Cyan);
    OnRecoveryCompleted(result);
    co_return result;
}

// Replaces the local progress without comparing it or asking the player. Returns false both when
// there is no backup and when the restore failed; a backup with 0 records counts as restored.
Task<bool> BackupManager::RestoreProfileAsync(std::string profileId) {
    log.Log(Format("[Backup] Manual restore requested for profile '{0}'.", profileId));
    if (!auth.IsSignedIn()) {
        log.Warning("[Backup] Cannot restore: not authenticated.");
        co_return false;
    }
    Turn turn;
    co_await Wait(turn);
    status = BackupStatus::Restoring;
    try {
        auto manifest = co_await Own(provider.FetchManifestAsync());
        std::optional<ProfileMetadata> cloud;
        if (const ProfileMetadata* entry = manifest ? manifest->GetMetadata(profileId) : nullptr) cloud = *entry;
        int count = co_await Restore(profileId, cloud);
        if (count < 0)
            log.Warning(Format("[Backup] No backup data found for profile '{0}'.", profileId));
        else
            log.LogWithColor(Format("[Backup] Restored profile '{0}' ({1} keys).", profileId, count), Green);
        status = BackupStatus::Idle;
        co_return count >= 0;
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        Fail("Restore", error);
    }
    co_return false;
}

// ---- Comparing device and cloud

BackupOrigin BackupManager::OriginOf(const ProfileMetadata& cloud) const {
    return {auth.PlayerId(), cloud.DeviceId, cloud.BackupVersion, cloud.LastBackupTimestamp, cloud.LastSavedAt};
}

// Whether this device's progress is based on the cloud's copy.
bool BackupManager::Knows(const ProfileMetadata& cloud) const {
    const ProfileMetadata& local = *data.GetCurrentProfileMetadata();
    const BackupOrigin origin = OriginOf(cloud);
    if (local.KnownBackup == origin) return true;
    // The last upload came from this device, but its answer was lost.
    const bool isSamePlayer = !local.KnownBackup || local.KnownBackup->PlayerId == origin.PlayerId;
    // LastSavedAt is left out on purpose of this test: the game may have saved again since the
    // upload, while the cloud keeps the earlier time. Device, version and timestamp were stored
    // locally before the manifest was sent, so they match even when the answer was lost.
    return isSamePlayer && origin.DeviceId == device.Information().Id && local.DeviceId == origin.DeviceId &&
           origin.BackupVersion == local.BackupVersion && origin.Timestamp == local.LastBackupTimestamp;
}

Task<RecoveryResult> BackupManager::Compare(bool isLeaving, bool mustUpload, double longest) {
    if (!data.GetCurrentProfileMetadata()) throw Error("The saved game is not open");
    // The limit covers only this request. Transfers of records and questions to the player come
    // later and are not bound by it.
    auto manifest = co_await Own(WithTimeout(provider.FetchManifestAsync(), longest, lifetime.Token()));
    const ProfileMetadata* cloud = manifest ? manifest->GetMetadata(DefaultProfile) : nullptr;
    if (!cloud) {
        log.Log(manifest ? Format("[Backup] Profile '{0}' not in manifest. Performing first backup...", DefaultProfile)
                         : "[Backup] No cloud backup found. Performing first-time backup...");
        co_await Upload(std::move(manifest));
        co_return RecoveryResult{RecoveryOutcome::NoBackup};
    }
    const int here = data.GetCurrentProfileMetadata()->BackupVersion, there = cloud->BackupVersion;
    // With a known copy, 4 here and 5 there goes to Settle. 5 and 5 is in sync for a check, but a
    // backup uploads anyway. 6 and 5 uploads in both cases; this happens when an earlier upload
    // raised the local version but could not save the manifest.
    if (!Knows(*cloud) || here < there) {
        const ProfileMetadata copy = *cloud;
        co_return co_await Settle(copy, isLeaving);
    }
    // The last upload may have lost its answer. Store its origin now, since the next one may be interrupted, too.
    if (const BackupOrigin origin = OriginOf(*cloud); data.GetCurrentProfileMetadata()->KnownBackup != origin) {
        data.GetCurrentProfileMetadata()->KnownBackup = origin;
        co_await Own(data.SaveCurrentProfileMetadataAsync());
    }
    if (here == there && !mustUpload) {
        log.Log(Format("[Backup] In sync (v{0}).", here));
        co_return RecoveryResult{RecoveryOutcome::InSync};
    }
    if (here > there) log.Log(Format("[Backup] Local is newer (v{0} > v{1}). Backing up...", here, there));
    co_await Upload(std::move(manifest));
    co_return RecoveryResult{RecoveryOutcome::BackedUp};
}

// Resolves a cloud copy that another device has written.
Task<RecoveryResult> BackupManager::Settle(const ProfileMetadata& cloud, bool isLeaving) {
    // Nobody can answer a question while the game goes to the background, so neither copy is
    // touched.
    if (isLeaving) {
        log.Log("[Backup] Another device has backed up meanwhile. Left for the next check.");
        co_return RecoveryResult{RecoveryOutcome::InSync};
    }
    const std::optional<ProfileMetadata> copy = cloud;
    if (VersionComparer::IsBelow(BuildInformation::Current().Version, cloud.GameVersion)) {
        log.Warning(
            Format("[Backup] The backup needs version {0} of the game. Both copies are kept.", cloud.GameVersion));
        co_await TellOfUpdate(copy->GameVersion);
        co_return RecoveryResult{RecoveryOutcome::ConflictResolved};
    }
    const ProfileMetadata local = *data.GetCurrentProfileMetadata();
    // With a known backup, a different save time means new local progress. Without one, any
    // earlier save or backup counts as progress. A new installation with version 0 and 0 saves is
    // therefore restored without a question, while a single save leads to the conflict.
    const bool hasChanged = local.KnownBackup ? local.KnownBackup->SavedAt != local.LastSavedAt
                                              : local.BackupVersion > 0 || local.SaveCount > 0;
    if (!hasChanged) {
        log.Log(
            Format("[Backup] Cloud is newer (v{0} > v{1}). Restoring...", cloud.BackupVersion, local.BackupVersion));
        const int count = co_await Restore(DefaultProfile, copy);
        co_return RecoveryResult{RecoveryOutcome::Restored, "", count >= 0};
    }

    log.LogWithColor("[Backup] Conflict detected! Both sides have changes.", Yellow);
    RecoveryResult result{RecoveryOutcome::ConflictResolved};
    const ConflictInfo info{local, cloud};
    const std::optional<ConflictChoice> choice = co_await Ask(info);
    if (choice == ConflictChoice::KeepCloud) {
        log.Log("[Backup] Conflict resolved: Keep Cloud. Restoring...");
        result.HasNewData = co_await Restore(DefaultProfile, copy) >= 0;
    } else if (choice == ConflictChoice::KeepLocal) {
        log.Log("[Backup] Conflict resolved: Keep Local. Backing up...");
        // Fetched again because the player may have taken up to LongestQuestion to answer. Upload
        // writes the whole manifest, and an old one could undo changes made meanwhile.
        auto manifest = co_await Own(provider.FetchManifestAsync());
        co_await Upload(std::move(manifest));
    }
    co_return result;
}

// None without an answer: both copies stay as they are, and the next check asks again.
Task<std::optional<ConflictChoice>> BackupManager::Ask(ConflictInfo info) {
    BackupConflictSignal signal{std::move(info)};
    bus.Fire(signal);
    Task<ConflictChoice> answer = signal.Resolution.AsTask();
    const bool isAnswered = co_await IsAnswered(answer);
    if (isAnswered) co_return answer.Result();
    log.Warning("[Backup] Conflict resolution timed out. Both copies are kept.");
    co_return std::nullopt;
}

Task<> BackupManager::TellOfUpdate(std::string gameVersion) {
    // The player is told once in the lifetime of this object; later checks pass silently.
    if (std::exchange(hasToldOfUpdate, true)) co_return;
    Task<> seen;
    {
        const BackupNeedsUpdateSignal signal{std::move(gameVersion)};
        seen = signal.Seen.AsTask();
        bus.Fire(signal);
    } // without a listener the task is cancelled here
    co_await IsAnswered(seen);
}

// Waits for the player. False when he does not answer, or no popup could be shown.
template<class T> Task<bool> BackupManager::IsAnswered(Task<T> answer) {
    // Index 0 is the answer and 1 the time limit. Cancelling the lifetime also ends the delay, so
    // the token is tested before the index; otherwise shutting down would look like a missing
    // answer.
    Task<> late = RunTask([this]() -> Task<> { co_await Delay(LongestQuestion, lifetime.Token()); });
    const size_t first = co_await WhenAny(answer, late);
    lifetime.Token().ThrowIfCancelled();
    if (first != 0) co_return false;
    try {
        answer.Result();
    } catch (const Cancelled&) { co_return false; }
    co_return true;
}

// Order: the records, the device's own metadata, the manifest. Whichever step fails, the device recognises the cloud's
// copy afterwards and continues from it.
Task<> BackupManager::Upload(std::optional<BackupManifest> manifest) {
    status = BackupStatus::BackingUp;
    // Taken before the records are read. If the game saves at 12:00 and again at 12:01 during the
    // upload, the origin keeps 12:00, so Settle later sees the second save as a local change.
    const DateTime savedAt = data.GetCurrentProfileMetadata()->LastSavedAt; // the game may save again during the upload
    ProfileData records = co_await Own(data.GetProfileDataForBackupAsync());
    const size_t count = records.size();
    if (count == 0) {
        log.Log("[Backup] There is nothing to back up yet.");
        co_return;
    }
    co_await Own(provider.BackupProfileDataAsync(DefaultProfile, std::move(records)));

    ProfileMetadata& local = *data.GetCurrentProfileMetadata();
    local.DeviceId = device.Information().Id;
    data.IncrementBackupVersion();
    // Stored before the manifest is sent. If the answer to that request is lost, Knows can still
    // match the cloud's entry with these values.
    co_await Own(data.SaveCurrentProfileMetadataAsync());

    if (!manifest) manifest = BackupManifest{ProfileRegistry::CreateDefault(DefaultProfile), {}, {}};
    ProfileMetadata entry = *data.GetCurrentProfileMetadata();
    entry.LastSavedAt = savedAt;
    // Must be computed after savedAt is set and before the entry is moved into the manifest.
    const BackupOrigin origin = OriginOf(entry);
    entry.KnownBackup.reset(); // only meaningful on this device
    manifest->SetMetadata(DefaultProfile, std::move(entry));
    if (!manifest->Registry.HasProfile(DefaultProfile)) manifest->Registry.AddProfile(DefaultProfile);
    co_await Own(provider.SaveManifestAsync(std::move(*manifest)));

    // Set only once the manifest is saved. The metadata is fetched again rather than kept across
    // the awaits.
    data.GetCurrentProfileMetadata()->KnownBackup = origin;
    co_await Own(data.SaveCurrentProfileMetadataAsync());
    log.LogWithColor(
        Format("[Backup] Backed up profile '{0}' (v{1}, {2} keys).", DefaultProfile, origin.BackupVersion, count),
        Green);
}

// Returns the number of restored records; -1 when there was no backup.
Task<int> BackupManager::Restore(std::string profileId, std::optional<ProfileMetadata> cloud) {
    auto records = co_await Own(provider.RestoreProfileDataAsync(profileId));
    if (!records) co_return -1;
    const int count = static_cast<int>(records->size());
    // Marks the restored copy as this device's starting point, so the next comparison recognises
    // it.
    if (cloud)
        cloud->KnownBackup = OriginOf(*cloud);
    else
        log.Warning(Format("[Backup] Restored profile '{0}' without cloud metadata. Future recovery may need another "
                           "comparison.",
                           profileId));
    co_await Own(data.ApplyBackupDataAsync(std::move(*records), std::move(cloud)));
    co_return count;
}

// ---- Pause and resume

void BackupLifecycleHandler::Initialize() {
    following = Engine::OnBackground.Subscribe([this](bool paused) {
        if (!data.IsInitialized()) return;
        if (paused) {
            Log::Info("[Backup] App paused. Saving local data then backing up to cloud...");
            SaveThenBackup().Forget();
        } else {
            Log::Info("[Backup] App resumed. Checking for recovery...");
            backup.CheckAndRecoverAsync().Forget();
        }
    });
}

// Saves locally first so that the upload contains the latest progress. A save that is already
// running is awaited for at most LongestSave; if it takes longer, the exception skips this backup.
// Passing true for isLeaving keeps conflict questions and restores out of the pause.
Task<> BackupLifecycleHandler::SaveThenBackup() {
    KeepAwake awake;
    try {
        if (application.IsSaving()) {
            Task<> saved = RunTask(
                [this]() -> Task<> { co_await Until([this] { return !application.IsSaving(); }, lifetime.Token()); });
            co_await WithTimeout(saved, LongestSave, lifetime.Token());
        } else {
            co_await WithCancel(data.SaveCurrentProfile(), lifetime.Token());
        }
        co_await WithCancel(backup.BackupCurrentProfileAsync(true), lifetime.Token());
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        Log::Failure(error, "[Backup] Save-then-backup failed: {0}");
    }
}

} // namespace Kit
