#include "Kit/DataManager/HandleLocalDataServices.h"

#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/JsonObjects.h"
#include "Kit/DataManager/DataMigration.h"
#include "Kit/DataManager/RecordSnapshot.h"
#include "Kit/DataManager/SaveFolder.h"
#include "Kit/Utilities/VersionComparer.h"

#include <atomic>
#include <thread>

namespace Kit {

namespace {

const std::string MetadataKey = "ProfileMetadata", RegistryKey = "__ProfileRegistry__", DefaultProfile = "default";

// One save on its way to the disk.
struct SaveJob {
    struct Record {
        std::string Key;
        RecordSnapshot State;
        bool Always; // even if it has not changed
    };
    std::vector<Record> Records;
    ProfileMetadata Metadata;
    bool MetadataChanged = false; // by itself; any changed record changes it too

    std::vector<SavedRecord> Changed;
    std::exception_ptr Failure;
    std::atomic<bool> IsDone = false;
    std::thread Thread;
};

class LocalDataServices final : public IHandleLocalDataServices {
public:
    LocalDataServices(LocalSaveConfig config, std::string version,
                      std::vector<std::shared_ptr<IDataMigration>> migrations)
        : config(std::move(config)), version(std::move(version)), migrations(std::move(migrations)),
          encryption(this->config.EncryptionKey) {}

    ~LocalDataServices() override {
        if (!waiting.IsDone()) Dispose(); // its frame will not come
        FinishWriting();
    }

    // The game ends.
    void Dispose() override {
        try {
            Close();
        } catch (const std::exception& error) { Log::Error("The last save has failed: {0}", error.what()); }
    }

    Task<> InitializeAsync() override {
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
            if (waiting.IsDone()) waiting = SaveNextFrame();
            co_await waiting;
        }
    }

    void SaveNow() override {
        RequireOpen();
        FinishWriting();
        auto job = Prepare();
        Write(*job);
        Finish(*job);
    }

    Task<> DeleteCurrentProfile() override {
        FinishWriting();
        if (!IsInMemory()) ProfileFolder().Delete();
        stored.clear();
        live.clear();
        initialized = false;
        co_await InitializeAsync();
    }

    void Close() override {
        if (!initialized) return;
        SaveNow();
        live.clear();
        initialized = false;
    }

    ProfileMetadata* GetCurrentProfileMetadata() override { return initialized ? &metadata : nullptr; }

    void IncrementBackupVersion() override {
        RequireOpen();
        ++metadata.BackupVersion;
        metadata.LastBackupTimestamp = Clock::UtcNow();
    }

    Task<> SaveCurrentProfileMetadataAsync() override {
        metadataChanged = true;
        return SaveCurrentProfile();
    }

    Task<BackupData> GetProfileDataForBackupAsync() override {
        RequireOpen();
        BackupData backup;
        for (const std::string& key : metadata.DataKeys) {
            const RecordType* type = RecordType::Find(key);
            auto text = stored.find(key);
            if (type && type->InBackup && text != stored.end()) backup.emplace(key, text->second);
        }
        co_return backup;
    }

    Task<> ApplyBackupDataAsync(BackupData data, bool saveMetadata) override {
        RequireOpen();
        FinishWriting();
        std::vector<SavedRecord> records;
        for (auto& [name, text] : data) {
            std::string key = name.starts_with("LD-") ? name : "LD-" + name;
            if (!text.empty() && RecordType::Find(key)) records.push_back({key, text});
        }
        // Everything is read before anything is replaced.
        OrderedMap<std::string, LiveRecord> replaced;
        for (const SavedRecord& record : records) {
            const RecordType& type = *RecordType::Find(record.Key);
            auto object = type.Make();
            if (!FromJson(Json::Parse(record.Text, record.Key), type.Fields(), object.get(), {.Name = record.Key})) {
                throw Error("The backup of {0} can't be read", record.Key);
            }
            replaced[record.Key] = {&type, std::move(object)};
            metadata.DataKeys.insert(record.Key);
        }
        if (saveMetadata) {
            ++metadata.SaveCount;
            metadata.LastSavedAt = Clock::UtcNow();
        }
        SaveTexts(std::move(records));
        for (auto& [key, record] : replaced) live[key] = std::move(record);
        co_return;
    }

    Task<> ApplyCloudProfileMetadataAsync(std::optional<ProfileMetadata> source) override {
        if (!source) co_return;
        RequireOpen();
        FinishWriting();
        std::string id = source->ProfileId.empty() ? metadata.ProfileId : source->ProfileId;
        metadata = std::move(*source);
        metadata.ProfileId = id;
        DateTime saved = metadata.LastSavedAt.Ticks ? metadata.LastSavedAt : Clock::UtcNow();
        if (!metadata.LastBackupTimestamp || *metadata.LastBackupTimestamp < metadata.LastSavedAt) {
            metadata.LastBackupTimestamp = saved;
        }
        SaveTexts({});
    }

protected:
    std::shared_ptr<void> LoadRecord(const RecordType& type) override {
        if (!initialized && !migrating) RequireOpen();
        LiveRecord& record = live[type.Key];
        if (!record.Object) record = {&type, ReadRecord(type)};
        return record.Object;
    }

    Task<> SaveRecord(const RecordType& type, std::shared_ptr<void> record, bool force) override {
        RequireOpen();
        live[type.Key] = {&type, std::move(record)};
        if (force) forced.insert(type.Key);
        return SaveCurrentProfile();
    }

private:
    struct LiveRecord {
        const RecordType* Type = nullptr;
        std::shared_ptr<void> Object;
    };

    bool IsInMemory() const { return config.Folder.empty(); }
    SaveFolder ProfileFolder() const { return {config.Folder + "/" + profile, version, encryption}; }
    void RequireOpen() const {
        if (!initialized) throw Error("HandleLocalDataServices not initialized! Call InitializeAsync() first.");
    }

    // ---- Opening

    Task<> Open() {
        if (!IsInMemory()) ReadFiles();
        auto text = stored.find(MetadataKey);
        metadata = {};
        if (text != stored.end()) FromJson(Json::Parse(text->second, MetadataKey), metadata, {.Name = MetadataKey});
        if (metadata.ProfileId.empty()) {
            metadata.ProfileId = profile;
            metadata.CreatedAt = Clock::UtcNow();
        }
        if (metadata.GameVersion.empty()) metadata.GameVersion = oldestVersion.empty() ? version : oldestVersion;
        if (VersionComparer::IsBelow(version, metadata.GameVersion)) {
            throw Error("This game was saved by version {0}, and version {1} can't read it. It is left as it is.",
                        metadata.GameVersion, version);
        }
        for (auto& [key, _] : stored) {
            if (key.starts_with("LD-")) metadata.DataKeys.insert(key);
        }
        metadata.LastPlayedAt = Clock::UtcNow();
        countedUntil = Clock::RealTime();
        co_await MigrateAll();
        initialized = true;
    }

    void ReadFiles() {
        // The folder of all profiles holds the registry, and the records of versions that knew one profile only.
        SaveFolder folder(config.Folder, version, encryption);
        auto above = folder.Open();
        ProfileRegistry registry = ProfileRegistry::CreateDefault(DefaultProfile);
        bool isNew = !above.contains(RegistryKey);
        if (!isNew) FromJson(Json::Parse(above.at(RegistryKey), RegistryKey), registry, {.Name = RegistryKey});
        profile = registry.CurrentProfileId.empty() ? DefaultProfile : registry.CurrentProfileId;

        SaveFolder current = ProfileFolder();
        stored = current.Open();
        oldestVersion = stored.empty() ? "" : current.OldestVersion();
        if (!isNew) return;
        std::vector<SavedRecord> older;
        for (auto& [key, text] : above) {
            if (stored.empty() && key != RegistryKey) older.push_back({key, text, key != MetadataKey});
        }
        if (!older.empty()) {
            Log::Info("The saved game of an older version is taken over");
            current.Save(older);
            for (SavedRecord& record : older) stored.emplace(record.Key, std::move(record.Text));
            oldestVersion = folder.OldestVersion();
        }
        SavedRecord record{RegistryKey, JsonText(registry), false};
        folder.Save({&record, 1});
    }

    std::shared_ptr<void> ReadRecord(const RecordType& type) {
        std::shared_ptr<void> object = type.Make();
        auto text = stored.find(type.Key);
        if (text == stored.end()) return object;
        int skipped = 0;
        auto read = [&](const std::string& json) {
            object = type.Make();
            JsonOptions options{.Name = type.Key, .Skipped = &skipped};
            return FromJson(Json::Parse(json, type.Key), type.Fields(), object.get(), options);
        };
        bool isRead = read(text->second);
        if (isRead && skipped == 0) return object;
        FinishWriting();
        if (isRead) {
            if (!IsInMemory()) ProfileFolder().KeepCopy(type.Key);
            return object;
        }
        std::optional<std::string> last;
        if (!IsInMemory()) last = ProfileFolder().Recover(type.Key, "can't be read", read);
        if (last) {
            text->second = std::move(*last);
        } else {
            stored.erase(type.Key);
            object = type.Make();
        }
        return object;
    }

    // ---- Migrating

    bool WasDone(const IDataMigration& step) const {
        return std::any_of(metadata.MigrationHistory.begin(), metadata.MigrationHistory.end(), [&](auto& entry) {
            return entry.Success && entry.FromVersion == step.FromVersion && entry.ToVersion == step.ToVersion &&
                   entry.Description == step.Description;
        });
    }

    Task<> MigrateAll() {
        std::vector<IDataMigration*> steps;
        for (auto& step : migrations) {
            if (VersionComparer::IsBelow(metadata.GameVersion, step->ToVersion) &&
                !VersionComparer::IsBelow(version, step->ToVersion) && stored.contains(step->TargetType().Key) &&
                !WasDone(*step)) {
                steps.push_back(step.get());
            }
        }
        std::stable_sort(steps.begin(), steps.end(), [](auto* a, auto* b) {
            int order = VersionComparer::Compare(a->ToVersion, b->ToVersion);
            return order != 0 ? order < 0 : a->Priority < b->Priority;
        });
        struct Flag {
            bool& Value;
            explicit Flag(bool& value) : Value(value) { Value = true; }
            ~Flag() { Value = false; }
        } flag(migrating);
        for (IDataMigration* step : steps) co_await Migrate(*step);
        metadata.GameVersion = version;
    }

    // The record and the note that this step is done are saved together, so that it runs once whatever happens.
    Task<> Migrate(IDataMigration& step) {
        const RecordType& type = step.TargetType();
        MigrationContext context(*this);
        MigrationHistoryEntry entry{step.FromVersion, step.ToVersion, Clock::UtcNow()};
        entry.Description = step.Description;
        entry.MigratedTypes = {type.Key.substr(3)};
        double begin = Clock::RealTime();
        try {
            auto record = LoadRecord(type);
            if (!stored.contains(type.Key)) co_return; // it could not be read, and is a new one
            std::string json = stored.at(type.Key);
            co_await WithCancel(step.MigrateRecord(record.get(), json, context), lifetime.Token());
        } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
            entry.Error = error.what();
        }
        entry.DurationMs = static_cast<int64_t>((Clock::RealTime() - begin) * 1000);
        entry.Success = entry.Error.empty();
        for (const std::string& line : context.Lines) Log::Info("{0}", line);
        if (!entry.Success) {
            live.clear(); // half changed
            throw Error("The saved game can't be brought from version {0} to {1} ({2}): {3}", step.FromVersion,
                        step.ToVersion, step.Description, entry.Error);
        }
        metadata.MigrationHistory.push_back(std::move(entry));
        std::vector<SavedRecord> records;
        for (auto& [key, record] : live) {
            records.push_back({key, ToJson(record.Type->Fields(), record.Object.get()).ToText()});
        }
        SaveTexts(std::move(records));
    }

    // ---- Saving

    Task<> SaveNextFrame() {
        // One save at a time; whoever asks from the next frame on gets the following one.
        auto isFree = [this] { return !writing; };
        co_await Until(isFree, lifetime.Token());
        co_await NextFrame(lifetime.Token());
        waiting = {};
        if (!initialized) co_return; // closed or deleted meanwhile
        std::shared_ptr<SaveJob> job = Prepare();
        job->Thread = std::thread([this, job = job.get()] { Write(*job); });
        writing = job;
        auto isDone = [job] { return job->IsDone.load(); };
        co_await Until(isDone, lifetime.Token());
        if (writing == job) FinishWriting();
        if (job->Failure) std::rethrow_exception(job->Failure);
    }

    // On the main loop: what has to be known of the records while nobody changes them.
    std::shared_ptr<SaveJob> Prepare() {
        auto job = std::make_shared<SaveJob>();
        for (auto& [key, record] : live) {
            job->Records.push_back(
                {key, RecordSnapshot(record.Type->Fields(), record.Object.get()), forced.contains(key)});
            metadata.DataKeys.insert(key);
        }
        forced.clear();
        job->MetadataChanged = std::exchange(metadataChanged, false);
        auto played = static_cast<int64_t>(Clock::RealTime() - countedUntil);
        countedUntil += static_cast<double>(played);
        metadata.PlayTimeSeconds += played;
        job->Metadata = metadata;
        ++job->Metadata.SaveCount;
        job->Metadata.LastSavedAt = Clock::UtcNow();
        return job;
    }

    // Beside the game. Nobody changes `stored` meanwhile.
    void Write(SaveJob& job) const {
        try {
            for (auto& record : job.Records) {
                std::string text = record.State.ToJsonText();
                auto before = stored.find(record.Key);
                if (record.Always || before == stored.end() || before->second != text) {
                    job.Changed.push_back({record.Key, std::move(text)});
                }
            }
            if (!job.Changed.empty() || job.MetadataChanged) {
                job.Changed.push_back({MetadataKey, JsonText(job.Metadata), false});
                if (!IsInMemory()) ProfileFolder().Save(job.Changed);
            }
        } catch (...) { job.Failure = std::current_exception(); }
        job.IsDone = true;
    }

    void Finish(SaveJob& job) {
        if (job.Failure) std::rethrow_exception(job.Failure);
        if (job.Changed.empty()) return;
        metadata.SaveCount = job.Metadata.SaveCount;
        metadata.LastSavedAt = job.Metadata.LastSavedAt;
        for (SavedRecord& record : job.Changed) stored[record.Key] = std::move(record.Text);
    }

    // Waits for the disk. A failure is told to those who wait for the save.
    void FinishWriting() {
        std::shared_ptr<SaveJob> job = std::exchange(writing, nullptr);
        if (!job) return;
        job->Thread.join();
        if (!job->Failure) Finish(*job);
    }

    // Small things, at once: the metadata, and records that come as text.
    void SaveTexts(std::vector<SavedRecord> records) {
        records.push_back({MetadataKey, JsonText(metadata), false});
        if (!IsInMemory()) ProfileFolder().Save(records);
        for (SavedRecord& record : records) stored[record.Key] = std::move(record.Text);
    }

    LocalSaveConfig config;
    std::string version, profile = DefaultProfile, oldestVersion;
    std::vector<std::shared_ptr<IDataMigration>> migrations;
    EncryptionService encryption;

    OrderedMap<std::string, std::string> stored; // what is on disk
    OrderedMap<std::string, LiveRecord> live;
    OrderedSet<std::string> forced;
    ProfileMetadata metadata;
    double countedUntil = 0; // of the time played
    bool initialized = false, migrating = false, metadataChanged = false;

    Task<> opening, waiting; // a save that begins in the next frame
    std::shared_ptr<SaveJob> writing;
    CancelSource lifetime;
};

} // namespace

std::unique_ptr<IHandleLocalDataServices>
MakeLocalDataServices(LocalSaveConfig config, std::string gameVersion,
                      std::vector<std::shared_ptr<IDataMigration>> migrations) {
    return std::make_unique<LocalDataServices>(std::move(config), std::move(gameVersion), std::move(migrations));
}

} // namespace Kit
