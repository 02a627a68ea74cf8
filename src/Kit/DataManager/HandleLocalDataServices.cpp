/*
 * Keeps the records of one profile in two forms: live has the objects that the game works with,
 * stored the JSON texts as last read or written. A save turns live objects into text, compares it
 * with stored and writes the differences together with the metadata, either at once or on a thread
 * started in the next frame. Opening reads the files, migrates older records and saves what that
 * changed. The save thread reads stored, so FinishWriting joins it before the next save or a
 * deletion. With an empty folder in the config, everything stays in memory.
 */
#include "Kit/DataManager/HandleLocalDataServices.h"

#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Files.h"
#include "Engine/Data/JsonObjects.h"
#include "Kit/DataManager/DataMigration.h"
#include "Kit/DataManager/RecordSnapshot.h"
#include "Kit/DataManager/SaveFolder.h"
#include "Kit/Utilities/VersionComparer.h"

#include <atomic>
#include <filesystem>
#include <thread>

namespace Kit {

namespace {

// Version "0" marks a record whose own version isn't known; Open replaces it by that of the
// profile.
const std::string MetadataKey = "ProfileMetadata", RegistryKey = "__ProfileRegistry__", DefaultProfile = "default",
                  UnknownVersion = "0";

// Data of one save, written by a thread of its own.
struct SaveJob {
    struct Record {
        std::string Key;
        RecordSnapshot State;
        bool Always; // written even if unchanged
    };
    std::vector<Record> Records;
    // A copy that the save thread may change; Finish takes the save counters back from it.
    ProfileMetadata Metadata;
    DateTime Time;

    std::vector<SavedRecord> Changed;
    std::exception_ptr Failure;
    // Set last by Write, after Changed and Failure, so whoever sees it true can read both.
    std::atomic<bool> IsDone = false;
    std::thread Thread;
};

class LocalDataServices final : public IHandleLocalDataServices {
public:
    // The parameter has been moved from when encryption is built, hence this->config. That needs
    // config to be declared before encryption.
    LocalDataServices(LocalSaveConfig config, std::string version,
                      std::vector<std::shared_ptr<IDataMigration>> migrations)
        : config(std::move(config)), version(std::move(version)), migrations(std::move(migrations)),
          encryption(this->config.EncryptionKey, this->config.FormerEncryptionKeys) {}

    ~LocalDataServices() override {
        if (!waiting.IsDone()) Dispose(); // a save that waits for the next frame is done now
        // Destroying a thread that wasn't joined would end the program.
        FinishWriting();
    }

    // Called when the program ends.
    void Dispose() override {
        // The destructor calls this too, so an error is logged instead of thrown. The lock is
        // released after the last write, even a failed one.
        try {
            Close();
        } catch (const std::exception& error) { Log::Failure(error, "The last save has failed: {0}"); }
        lock.reset();
    }

    Task<> InitializeAsync() override {
        // Callers during an opening share its task. After a failure or Close() the task is done
        // but initialized is false, so the next call opens again.
        if (opening.IsDone() && !initialized) opening = Open();
        return opening;
    }
    bool IsInitialized() const override { return initialized; }
    bool IsSavingCurrentProfile() const override { return writing != nullptr || !waiting.IsDone(); }

    Task<> SaveCurrentProfile() override {
        RequireOpen();
        if (IsInMemory()) {
            SaveNow();
        } else {
            // Requests made before the save begins share one task: ten calls in a frame lead to
            // one write.
            if (waiting.IsDone()) waiting = SaveNextFrame();
            co_await waiting;
        }
    }

    void SaveNow() override {
        RequireOpen();
        if (isReading) return; // ApplyBackupDataAsync is running, which saves by itself
        // The running save comes first: it updates stored and SaveCount, on which Prepare and
        // Write build.
        FinishWriting();
        auto job = Prepare();
        Write(*job);
        Finish(*job);
    }

    Task<> DeleteCurrentProfile() override {
        // Otherwise the save thread could write files into the folder after it was deleted.
        FinishWriting();
        if (!IsInMemory()) ProfileFolder().Delete();
        stored.clear();
        live.clear();
        initialized = false;
        co_await InitializeAsync();
    }

    void Close() override {
        if (!initialized) return;
        // If this throws, the profile stays open with its objects, and the caller can try again.
        SaveNow();
        // stored is kept: without a folder, it is what carries the data over to the next opening.
        live.clear();
        initialized = false;
    }

    ProfileMetadata* GetCurrentProfileMetadata() override { return initialized ? &metadata : nullptr; }

    void IncrementBackupVersion() override {
        // Changes the metadata in memory. An ordinary save writes them only along with a changed
        // record; SaveCurrentProfileMetadataAsync writes them in any case.
        RequireOpen();
        ++metadata.BackupVersion;
        metadata.LastBackupTimestamp = Clock::UtcNow();
    }

    Task<> SaveCurrentProfileMetadataAsync() override {
        RequireOpen();
        // Keeps two writes from overlapping and brings the counters of the running save into the
        // metadata.
        FinishWriting();
        SaveTexts({}); // written at once: it is small, and callers rely on it
        return Task<>();
    }

    Task<BackupData> GetProfileDataForBackupAsync() override {
        RequireOpen();
        // Taken from stored, so changes made to live objects since the last finished save are not
        // included.
        BackupData backup;
        for (const std::string& key : metadata.DataKeys) {
            const RecordType* type = RecordType::Find(key);
            auto text = stored.find(key);
            if (type && type->InBackup && text != stored.end()) backup.emplace(key, text->second.Text);
        }
        co_return backup;
    }

    Task<> ApplyBackupDataAsync(BackupData data, std::optional<ProfileMetadata> source) override {
        RequireOpen();
        // The version whose format the texts have. It decides which migrations run on them;
        // without metadata the current version is assumed.
        const std::string form = source && !source->GameVersion.empty() ? source->GameVersion : version;
        if (VersionComparer::IsBelow(version, form)) throw Error("The backup was made by the newer version {0}", form);
        SaveNow(); // keeps the present state as the last good copies
        // Includes the live objects, so after an error the game goes on with the same ones it
        // already holds.
        const auto before = std::tuple(stored, live, metadata);
        try {
            TakeOver(std::move(data), form, source.has_value());
            source ? TakeOver(std::move(*source)) : CountSave();
            // The old objects would otherwise overwrite the restored texts at the next save. Those
            // the game still holds are detached from here on, so it has to load its records again.
            live.clear();
            co_await BringUpToDate();
            SaveTexts(Unsaved());
        } catch (...) {
            std::tie(stored, live, metadata) = before;
            throw;
        }
    }

protected:
    std::shared_ptr<void> LoadRecord(const RecordType& type) override {
        // Migrations load records while the profile isn't open yet; isReading lets them through.
        if (!isReading) RequireOpen();
        LiveRecord& record = live[type.Key];
        // Read once, then shared: later calls get the same object, and its changes reach the next
        // save.
        if (!record.Object) record = {&type, ReadRecord(type)};
        return record.Object;
    }

    Task<> SaveRecord(const RecordType& type, std::shared_ptr<void> record, bool force) override {
        RequireOpen();
        live[type.Key] = {&type, std::move(record)};
        // The next Prepare passes this on, and Write then skips the comparison with the stored
        // text.
        if (force) forced.insert(type.Key);
        return SaveCurrentProfile();
    }

private:
    struct LiveRecord {
        const RecordType* Type = nullptr;
        std::shared_ptr<void> Object;
    };

    struct StoredRecord {
        std::string Text, Version; // Version: the game version whose format the text has
        // False for texts that came from a migration, a backup or the folder of an older version.
        // Unsaved() collects these until a write succeeds.
        bool IsOnDisk = true;
    };

    bool IsInMemory() const { return config.Folder.empty(); }
    SaveFolder ProfileFolder() const {
        // ReadFiles leaves the name empty when it refuses the one in the registry. The path would
        // then mean the parent folder, where DeleteCurrentProfile must not delete.
        if (profile.empty()) throw Error("There is no profile");
        return {config.Folder + "/" + profile, version, encryption};
    }
    void RequireOpen() const {
        if (!initialized) throw Error("HandleLocalDataServices not initialized! Call InitializeAsync() first.");
    }

    // ---- Opening

    Task<> Open() {
        // Steps: read the texts, take the metadata from them, sort out lost records, migrate,
        // save. Until the end, initialized is false, so a failed opening leaves the profile
        // closed.
        live.clear();
        if (!IsInMemory()) ReadFiles();
        metadata = {};
        if (auto about = stored.find(MetadataKey); about != stored.end() && !about->second.Text.empty()) {
            FromJson(Json::Parse(about->second.Text, MetadataKey), metadata, {.Name = MetadataKey});
        }
        // The oldest records have no version of their own; their profile has.
        for (auto& [key, record] : stored) {
            // Must happen before the migration. In a profile of version 0.2.0, a record with "0"
            // would count as older and go through the steps to 0.2.0 again.
            if (record.Version == UnknownVersion && !metadata.GameVersion.empty())
                record.Version = metadata.GameVersion;
        }
        if (VersionComparer::IsBelow(version, metadata.GameVersion)) {
            throw Error("This game was saved by version {0}, and version {1} can't read it. It is left as it is.",
                        metadata.GameVersion, version);
        }
        if (metadata.ProfileId.empty()) {
            metadata.ProfileId = profile;
            metadata.CreatedAt = Clock::UtcNow();
            if (!stored.empty()) metadata.BackupVersion = 1; // unknown, but an old profile must not count as a new one
        }
        // DataKeys still lists what was saved last time, so a key missing in stored means a lost
        // record.
        for (const std::string& key : metadata.DataKeys) {
            if (stored.contains(key)) continue;
            Log::Error("The saved record {0} is gone, with its copy. It begins anew.", key);
            DistrustBackups();
        }
        for (auto record = stored.begin(); record != stored.end();) {
            // An empty text stands for a record whose content was lost. It is removed, so that
            // loading it gives a new object.
            const bool isLost = record->second.Text.empty();
            if (isLost) DistrustBackups();
            record = isLost ? stored.erase(record) : record + 1;
        }
        // Only now, because the check for missing records needs the previous list.
        FindDataKeys();
        metadata.LastPlayedAt = Clock::UtcNow();
        countedUntil = Clock::RealTime();

        // An error is held back until the finished part is saved. If the steps to 0.2.0 succeed
        // and those to 0.3.0 fail, the records are saved as 0.2.0 and the next start continues
        // there.
        std::exception_ptr failure;
        try {
            co_await BringUpToDate();
        } catch (const Cancelled&) { throw; } catch (...) {
            failure = std::current_exception();
        }
        // The game can be played although the disk is full; the next save tries again.
        try {
            // The registry comes after the records: ReadFiles takes over an older version's
            // records only while there is no registry. Written first, it would hide them if saving
            // the records then failed.
            if (auto records = Unsaved(); !records.empty()) SaveTexts(std::move(records));
            if (isNewRegistry) SaveRegistry();
        } catch (const Error& error) { Log::Failure(error, "The game can't be saved now: {0}"); }
        if (failure) std::rethrow_exception(failure);
        initialized = true;
    }

    void ReadFiles() {
        try {
            // The lock is kept when the profile is closed and opened again, and released in
            // Dispose().
            if (!lock) lock = LockFolder(config.Folder);
        } catch (const Error& error) {
            std::error_code unknown;
            // An existing folder may hold a saved game, so the error must not pass for an empty
            // start.
            if (std::filesystem::exists(config.Folder, unknown)) throw;
            // Nothing can be lost here: the game starts, and each save tries again.
            Log::Failure(error, "There is no place for a saved game: {0}");
            isNewRegistry = true;
            return;
        }
        if (!lock) throw Error("This saved game is open in another window of the game. Close that one first.");
        // The parent folder holds the registry, and the records of versions without profiles.
        auto above = SaveFolder(config.Folder, version, encryption).Open();
        ProfileRegistry registry;
        isNewRegistry = !above.contains(RegistryKey);
        if (!isNewRegistry) {
            const std::string& text = above.at(RegistryKey).Text;
            // A registry without readable text counts as one that names no profile, which leads to
            // the default profile below.
            if (!text.empty()) FromJson(Json::Parse(text, RegistryKey), registry, {.Name = RegistryKey});
            // What remains are records, so above.empty() tells whether an older version has saved
            // here.
            above.erase(RegistryKey);
        }
        // Stays empty if the name is refused, which ProfileFolder() checks.
        profile.clear();
        const std::string& name = registry.CurrentProfileId;
        // The name becomes a folder directly below the save folder. Something like "../other"
        // would lead out of it.
        if (name.find_first_of("/\\") != name.npos || name.starts_with('.')) {
            throw Error("\"{0}\" is no name of a profile", name);
        }
        profile = name.empty() ? DefaultProfile : name;

        auto records = ProfileFolder().Open();
        // The parent's records are used only if the profile has none of its own and no registry
        // was ever written.
        bool isOlder = records.empty() && isNewRegistry && !above.empty();
        if (isOlder) Log::Info("The saved game of an older version is taken over");
        stored.clear();
        // Records taken over are marked as not on disk, so Open writes them to the profile's
        // folder.
        for (auto& [key, record] : isOlder ? above : records) {
            stored[key] = {std::move(record.Text), std::move(record.Version), !isOlder};
        }
    }

    void SaveRegistry() {
        SavedRecord record{RegistryKey, JsonText(ProfileRegistry::CreateDefault(DefaultProfile))};
        SaveFolder(config.Folder, version, encryption).Save({&record, 1});
        isNewRegistry = false;
    }

    // Called when a record is lost that the cloud may still have: its copy then counts as another device's, so that the
    // player is asked before it is replaced.
    void DistrustBackups() {
        metadata.KnownBackup.reset();
        metadata.DeviceId.clear();
    }

    void FindDataKeys() {
        metadata.DataKeys.clear();
        for (auto& [key, _] : stored) {
            // Leaves out entries such as ProfileMetadata, which are not records of the game.
            if (key.starts_with("LD-")) metadata.DataKeys.insert(key);
        }
    }

    std::shared_ptr<void> ReadRecord(const RecordType& type) {
        std::shared_ptr<void> object = type.Make();
        auto record = stored.find(type.Key);
        if (record == stored.end()) return object;
        // Counts what the reader skipped in the text.
        int skipped = 0;
        auto read = [&](const std::string& json) {
            // A new object for each attempt, so nothing of a half-read text remains in it.
            object = type.Make();
            JsonOptions options{.Name = type.Key, .Skipped = &skipped};
            return FromJson(Json::Parse(json, type.Key), type.Fields(), object.get(), options);
        };
        bool isRead = read(record->second.Text);
        if (isRead) {
            // The next save would drop the skipped parts for good, so the present file is copied
            // first.
            if (skipped > 0 && !IsInMemory() && record->second.IsOnDisk) ProfileFolder().KeepCopy(type.Key);
            return object;
        }
        std::optional<SaveFolder::Content> last;
        // Recover gets the same reader, which fills object; on success it is returned below as
        // that left it.
        if (!IsInMemory()) last = ProfileFolder().Recover(type.Key, "can't be read", read);
        if (last) {
            // The copy may come from an older version, and its version makes the migrations run on
            // it.
            record->second = {std::move(last->Text), std::move(last->Version)};
        } else {
            stored.erase(record);
            object = type.Make();
            DistrustBackups();
        }
        return object;
    }

    // ---- Migrating

    // Reads all records, which finds damaged ones now, and migrates older ones to the current version. Writes nothing.
    Task<> BringUpToDate() {
        // While the flag is set, LoadRecord works before the profile is open, SaveNow does nothing
        // and SaveNextFrame waits. The destructor clears it even after an error.
        struct Flag {
            bool& Value;
            explicit Flag(bool& value) : Value(value) { Value = true; }
            ~Flag() { Value = false; }
        } flag(isReading);
        for (const std::string& key : std::vector<std::string>(metadata.DataKeys.begin(), metadata.DataKeys.end())) {
            if (const RecordType* type = RecordType::Find(key)) LoadRecord(*type);
        }
        std::vector<IDataMigration*> steps;
        for (auto& step : migrations) {
            // Leaves out steps beyond the running game: version 0.3.0 runs a step to 0.3.0, but
            // not one to 0.4.0.
            if (!VersionComparer::IsBelow(version, step->ToVersion)) steps.push_back(step.get());
        }
        // Stable, so steps with equal version and priority keep the order in which they were
        // passed in.
        std::stable_sort(steps.begin(), steps.end(), [](auto* a, auto* b) {
            int order = VersionComparer::Compare(a->ToVersion, b->ToVersion);
            return order != 0 ? order < 0 : a->Priority < b->Priority;
        });
        // Runs the steps in groups of equal ToVersion. Steps to 0.2.0, 0.2.0 and 0.3.0 make two
        // groups, and each is kept or reverted as a whole.
        for (auto next = steps.begin(); next != steps.end();) {
            auto end = std::find_if(next, steps.end(), [&](IDataMigration* step) {
                return VersionComparer::Compare(step->ToVersion, (*next)->ToVersion) != 0;
            });
            co_await MigrateTo((*next)->ToVersion, {next, end});
            next = end;
        }
        // Set even when no step ran, so that the metadata name the version that now owns the
        // profile.
        metadata.GameVersion = version;
    }

    // Runs all steps to one version; an error reverts them all.
    Task<> MigrateTo(std::string next, std::vector<IDataMigration*> steps) {
        // Keeps steps whose record exists and is older. For 0.2.0, a record at 0.1.0 is migrated
        // and one at 0.2.0 is not. This is decided before the first step runs, so several steps
        // can work on one record.
        std::erase_if(steps, [&](IDataMigration* step) {
            auto record = stored.find(step->TargetType().Key);
            return record == stored.end() || !VersionComparer::IsBelow(record->second.Version, next);
        });
        if (steps.empty()) co_return;
        const auto before = std::pair(stored, metadata);
        try {
            for (IDataMigration* step : steps) co_await Migrate(*step);
        } catch (...) {
            std::tie(stored, metadata) = before;
            live.clear(); // partly migrated
            throw;
        }
        // After all steps of the group; the texts themselves were updated in Migrate.
        for (IDataMigration* step : steps) stored[step->TargetType().Key].Version = next;
        metadata.GameVersion = next;
    }

    Task<> Migrate(IDataMigration& step) {
        const RecordType& type = step.TargetType();
        MigrationContext context(*this);
        MigrationHistoryEntry entry{step.FromVersion, step.ToVersion, Clock::UtcNow()};
        entry.Description = step.Description;
        // Cuts off the prefix "LD-".
        entry.MigratedTypes = {type.Key.substr(3)};
        double begin = Clock::RealTime();
        try {
            auto record = LoadRecord(type);
            // A copy: the step gets a view of it, and may load other records, which can change
            // stored. Read after LoadRecord, which may have replaced a damaged text.
            std::string json = stored.at(type.Key).Text;
            co_await WithCancel(step.MigrateRecord(record.get(), json, context), lifetime.Token());
        } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
            throw Error("The saved game can't be brought from version {0} to {1} ({2}): {3}", step.FromVersion,
                        step.ToVersion, step.Description, error.what());
        }
        entry.DurationMs = static_cast<int64_t>((Clock::RealTime() - begin) * 1000);
        entry.Success = true;
        for (const std::string& line : context.Lines) Log::Info("{0}", line);
        metadata.MigrationHistory.push_back(std::move(entry));
        // The step may have changed other records, too.
        for (auto& [key, record] : live) {
            // Compares each loaded object with its text, and marks the differing ones for the next
            // write.
            std::string text = ToJson(record.Type->Fields(), record.Object.get()).ToText();
            StoredRecord& known = stored[key];
            if (known.Text == text) continue;
            // The version stays until the whole group is done. A record created by the step has
            // none yet and gets the current one, so later steps pass it by.
            known = {std::move(text), known.Version.empty() ? version : known.Version, false};
        }
    }

    // ---- Restoring a backup

    void TakeOver(BackupData data, const std::string& form, bool isWhole) {
        std::vector<std::string> taken;
        for (auto& [name, text] : data) {
            // Names without the prefix are accepted as well and get it here.
            std::string key = name.starts_with("LD-") ? name : "LD-" + name;
            const RecordType* type = RecordType::Find(key);
            if (text.empty() || !type) continue;
            // A trial read into a temporary object. A failure rejects the whole backup, and
            // ApplyBackupDataAsync restores the former state.
            if (!FromJson(Json::Parse(text, key), type->Fields(), type->Make().get(), {.Name = key})) {
                throw Error("The backup of {0} can't be read", key);
            }
            stored[key] = {std::move(text), form, false};
            taken.push_back(std::move(key));
        }
        if (isWhole && taken.empty()) throw Error("The backup is empty");
        // Records that the backup lacks are reset: they were new since then, or belong to another player.
        for (auto& [key, record] : stored) {
            const RecordType* type = RecordType::Find(key);
            // Without metadata the backup counts as partial, and the records it lacks stay. Those
            // that never go into backups stay in either case.
            if (!isWhole || !type || !type->InBackup || std::ranges::count(taken, key)) continue;
            record = {ToJson(type->Fields(), type->Make().get()).ToText(), version, false};
        }
        FindDataKeys();
    }

    void TakeOver(ProfileMetadata source) {
        if (source.ProfileId.empty()) source.ProfileId = metadata.ProfileId;
        DateTime saved = source.LastSavedAt.Ticks ? source.LastSavedAt : Clock::UtcNow();
        // The backup time must not lie before the save it contains: saved at 10:00 with a last
        // backup at 09:00, it becomes 10:00. If the time of the save is unknown, a missing backup
        // time becomes the present.
        if (!source.LastBackupTimestamp || *source.LastBackupTimestamp < source.LastSavedAt) {
            source.LastBackupTimestamp = saved;
        }
        metadata = std::move(source);
        // The list that came with the backup is replaced by the keys really stored.
        FindDataKeys();
    }

    void CountSave() {
        ++metadata.SaveCount;
        metadata.LastSavedAt = Clock::UtcNow();
    }

    // ---- Saving

    Task<> SaveNextFrame() {
        // One save at a time; a later request is served by the next save.
        auto isFree = [this] { return !writing && !isReading; };
        co_await Until(isFree, lifetime.Token());
        // Lets the changes of the present frame get into this save.
        co_await NextFrame(lifetime.Token());
        // Cleared before the state is copied, so that a request from now on starts another save
        // and its changes aren't missed.
        waiting = {};
        if (!initialized) co_return; // closed or deleted meanwhile
        std::shared_ptr<SaveJob> job = Prepare();
        // The thread has a plain pointer; writing and this coroutine keep the job alive until it
        // is joined.
        job->Thread = std::thread([this, job = job.get()] { Write(*job); });
        writing = job;
        auto isDone = [job] { return job->IsDone.load(); };
        co_await Until(isDone, lifetime.Token());
        // SaveNow or another caller may have joined the thread already; writing is then no longer
        // this job.
        if (writing == job) FinishWriting();
        if (job->Failure) std::rethrow_exception(job->Failure);
    }

    // Main thread: copies the state of all records.
    std::shared_ptr<SaveJob> Prepare() {
        auto job = std::make_shared<SaveJob>();
        // The game may change its objects while the thread writes, so the thread works on
        // snapshots and makes the text from them.
        for (auto& [key, record] : live) {
            job->Records.push_back(
                {key, RecordSnapshot(record.Type->Fields(), record.Object.get()), forced.contains(key)});
            metadata.DataKeys.insert(key);
        }
        forced.clear();
        // Counts whole seconds and carries the rest over: of 12.7 seconds, 12 are added and 0.7
        // remain for the next save.
        auto played = static_cast<int64_t>(Clock::RealTime() - countedUntil);
        countedUntil += static_cast<double>(played);
        metadata.PlayTimeSeconds += played;
        job->Metadata = metadata;
        job->Time = Clock::UtcNow();
        return job;
    }

    // Records that no backup contains don't make this device's copy differ from the cloud's.
    static bool IsProgress(const SavedRecord& record) {
        const RecordType* type = RecordType::Find(record.Key);
        // A record of unknown type counts as progress.
        return !type || type->InBackup;
    }

    // Save thread. `stored` must not change meanwhile.
    void Write(SaveJob& job) const {
        // An exception leaving the thread's function would end the program, so it is handed over
        // in the job.
        try {
            for (auto& record : job.Records) {
                std::string text = record.State.ToJsonText();
                auto before = stored.find(record.Key);
                if (record.Always || before == stored.end() || before->second.Text != text) {
                    job.Changed.push_back({record.Key, std::move(text)});
                }
            }
            // Adds texts that still wait for their first write, unless the job has a newer text
            // for the same key.
            for (SavedRecord& record : Unsaved()) {
                auto isSame = [&](const SavedRecord& other) { return other.Key == record.Key; };
                if (std::ranges::none_of(job.Changed, isSame)) job.Changed.push_back(std::move(record));
            }
            if (std::ranges::any_of(job.Changed, IsProgress)) {
                // Changes the job's copy, because the main thread may use metadata at the same
                // time.
                ++job.Metadata.SaveCount;
                job.Metadata.LastSavedAt = job.Time;
            }
            // Without a changed record no file is touched; the play time counted so far stays in
            // memory until a later save.
            if (!job.Changed.empty()) {
                job.Changed.push_back({MetadataKey, JsonText(job.Metadata)});
                if (!IsInMemory()) ProfileFolder().Save(job.Changed);
            }
        } catch (...) { job.Failure = std::current_exception(); }
        job.IsDone = true;
    }

    void Finish(SaveJob& job) {
        // stored is left as it was, so the next save finds the same differences and tries again.
        if (job.Failure) std::rethrow_exception(job.Failure);
        if (job.Changed.empty()) return;
        // Only these two are taken back; other metadata may have changed since the copy was made.
        metadata.SaveCount = job.Metadata.SaveCount;
        metadata.LastSavedAt = job.Metadata.LastSavedAt;
        Remember(std::move(job.Changed));
    }
    void Remember(std::vector<SavedRecord> records) {
        for (SavedRecord& record : records) {
            // Texts made from live objects have no version and get the current one; those from
            // Unsaved() keep theirs.
            std::string form = record.Version.empty() ? version : std::move(record.Version);
            stored[record.Key] = {std::move(record.Text), std::move(form)};
        }
    }

    // Waits for the save thread. A failure is reported by the task of the save.
    void FinishWriting() {
        // Emptied first, so that a thread is joined and its result applied just once.
        std::shared_ptr<SaveJob> job = std::exchange(writing, nullptr);
        if (!job) return;
        job->Thread.join();
        if (!job->Failure) Finish(*job);
    }

    std::vector<SavedRecord> Unsaved() const {
        std::vector<SavedRecord> records;
        for (auto& [key, record] : stored) {
            // Metadata are left out because both ways of writing add a current text of them.
            if (!record.IsOnDisk && key != MetadataKey) records.push_back({key, record.Text, record.Version});
        }
        return records;
    }

    // Writes records and metadata immediately.
    void SaveTexts(std::vector<SavedRecord> records) {
        records.push_back({MetadataKey, JsonText(metadata)});
        // If this throws, Remember is not reached and the records still count as unsaved.
        if (!IsInMemory()) ProfileFolder().Save(records);
        Remember(std::move(records));
    }

    LocalSaveConfig config;
    std::string version, profile = DefaultProfile;
    std::vector<std::shared_ptr<IDataMigration>> migrations;
    EncryptionService encryption;

    OrderedMap<std::string, StoredRecord> stored;
    OrderedMap<std::string, LiveRecord> live;
    // Keys that the next save writes even if their text is the same.
    OrderedSet<std::string> forced;
    ProfileMetadata metadata;
    double countedUntil = 0; // RealTime up to which PlayTimeSeconds is counted
    bool initialized = false, isReading = false, isNewRegistry = false;
    std::shared_ptr<void> lock; // lock file of the save folder

    Task<> opening, waiting; // waiting: the save that begins in the next frame
    std::shared_ptr<SaveJob> writing;
    CancelSource lifetime;
};

} // namespace

void IHandleLocalDataServices::SaveInBackground() {
    // The task is a parameter and not a capture: the coroutine keeps its parameters, while the
    // lambda is gone when this method returns.
    auto save = [](Task<> saving) -> Task<> {
        try {
            co_await saving;
        } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
            Log::Warning("The game isn't saved yet: {0}", error.what());
        }
    };
    save(SaveCurrentProfile()).Forget();
}

std::unique_ptr<IHandleLocalDataServices>
MakeLocalDataServices(LocalSaveConfig config, std::string gameVersion,
                      std::vector<std::shared_ptr<IDataMigration>> migrations) {
    return std::make_unique<LocalDataServices>(std::move(config), std::move(gameVersion), std::move(migrations));
}

} // namespace Kit
