/*
 * Keeps a backup as JSON text in the player's cloud save, with one key for the manifest and one
 * for the records of each profile id. Each public operation hands its work to Try, which logs an
 * exception and throws it on. The work reaches the cloud through Load, Save or a direct Delete,
 * each limited by LongestAnswer and tied to the token of `lifetime`. Records and manifest are
 * written by separate calls that nothing here joins or orders, so the caller decides which of them
 * comes first.
 */
#include "Kit/Backup/BackupProvider.h"

#include "Engine/Async/Timeout.h"
#include "Engine/Data/JsonObjects.h"
#include "Engine/Services/Cloud.h"
#include "Kit/Utilities/LogService.h"

namespace Kit {

namespace {

constexpr double LongestAnswer = 15; // seconds

// JSON form of the manifest in the cloud.
struct ManifestText {
    // FetchManifestAsync puts an empty registry in the place of a missing one.
    std::optional<ProfileRegistry> registry;
    OrderedMap<std::string, ProfileMetadata> profileMetadata;
    DateTime lastUpdatedAt;
    REFLECT(ManifestText, registry, profileMetadata, lastUpdatedAt)
};

class UGSBackupProvider final : public IBackupProvider {
public:
    UGSBackupProvider(ICloudSave& cloud, BackupConfig config, ILogService& log)
        : cloud(cloud), config(std::move(config)), log(log) {}

    Task<std::optional<BackupManifest>> FetchManifestAsync() override {
        return Try("fetch manifest", [this]() -> Task<std::optional<BackupManifest>> {
            std::optional<std::string> text = co_await Load(config.manifestCloudKey);
            if (!text) {
                log.Log("[Backup] No manifest found on cloud.");
                co_return std::nullopt;
            }
            auto read = ReadJson<ManifestText>(*text, {.IgnoreCase = true, .Name = "The backup's manifest"});
            log.Log(Format("[Backup] Fetched manifest: {0} profiles", read.profileMetadata.size()));
            co_return BackupManifest{read.registry.value_or(ProfileRegistry()), std::move(read.profileMetadata),
                                     read.lastUpdatedAt};
        });
    }

    Task<> SaveManifestAsync(BackupManifest manifest) override {
        return Try("save manifest", [this, manifest = std::move(manifest)]() -> Task<> {
            // The time is taken from the device's clock at this moment; the LastUpdatedAt that the
            // caller passed is ignored.
            ManifestText written{manifest.Registry, manifest.ProfileMetadataMap, Clock::UtcNow()};
            std::string text = JsonText(written);
            // Measured before the text is moved into Save, because the log line below still needs
            // the size.
            const size_t size = SizeInKB(text);
            co_await Save(config.manifestCloudKey, std::move(text));
            log.LogWithColor(
                Format("[Backup] Saved manifest ({0} profiles, {1} KB)", written.profileMetadata.size(), size), Green);
        });
    }

    Task<> BackupProfileDataAsync(std::string profileId, ProfileData data) override {
        return Try(Format("backup profile '{0}'", profileId), [=, this]() -> Task<> {
            std::string text = JsonText(data);
            const size_t size = SizeInKB(text);
            // A negative threshold counts as 0; cast directly, it would become a huge number and
            // silence the warning. Sizes are whole KB, rounded down: with a threshold of 1024, a
            // text of 1,049,599 bytes counts as 1024 and passes, and one byte more gives 1025 and
            // warns. The upload goes ahead in both cases.
            if (size > static_cast<size_t>(std::max(0, config.maxSnapshotSizeWarningKB))) {
                log.Warning(Format("[Backup] Profile '{0}' data size ({1} KB) exceeds warning threshold ({2} KB)!",
                                   profileId, size, config.maxSnapshotSizeWarningKB));
            }
            co_await Save(KeyOf(profileId), std::move(text));
            log.LogWithColor(
                Format("[Backup] Backed up profile '{0}' ({1} keys, {2} KB)", profileId, data.size(), size), Green);
        });
    }

    Task<std::optional<ProfileData>> RestoreProfileDataAsync(std::string profileId) override {
        return Try(Format("restore profile '{0}'", profileId), [=, this]() -> Task<std::optional<ProfileData>> {
            std::optional<std::string> text = co_await Load(KeyOf(profileId));
            if (!text) {
                log.Log(Format("[Backup] No data found for profile '{0}'.", profileId));
                co_return std::nullopt;
            }
            auto data = ReadJson<ProfileData>(*text);
            log.Log(Format("[Backup] Restored profile '{0}' ({1} keys)", profileId, data.size()));
            co_return data;
        });
    }

    Task<> DeleteProfileDataAsync(std::string profileId) override {
        return Try(Format("delete profile '{0}'", profileId), [=, this]() -> Task<> {
            // Removes the records only. The manifest keeps its entry for this profile until the
            // caller saves another one.
            co_await WithTimeout(cloud.Delete(KeyOf(profileId)), LongestAnswer, lifetime.Token());
            log.Log(Format("[Backup] Deleted backup data for profile '{0}'.", profileId));
        });
    }

private:
    static constexpr Color Green{0, 1, 0, 1};

    // The prefix "backup_data_" and the id "default" give "backup_data_default". Backup, restore
    // and delete must all build the key here, or they would miss each other's data.
    std::string KeyOf(const std::string& profileId) const { return config.profileDataKeyPrefix + profileId; }
    static size_t SizeInKB(const std::string& text) { return text.size() / 1024; }

    // Runs `work`, and logs an error before passing it on.
    template<class F> auto Try(std::string what, F work) -> std::invoke_result_t<F&> {
        // `work` is a parameter by value, so it lives in this coroutine's frame until the task
        // ends. The lambdas are coroutines that reach their captures through the lambda object;
        // with a reference they would read a dead object once the public method has returned.
        // Cancellation is caught first and passes without a log entry.
        try {
            co_return co_await work();
        } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
            log.Failure(error, Format("[Backup] Failed to {0}: {1}", what, error.what()));
            throw;
        }
    }

    Task<std::optional<std::string>> Load(std::string key) {
        std::vector<std::string> keys(1, key);
        auto found = co_await WithTimeout(cloud.Load(keys), LongestAnswer, lifetime.Token());
        auto text = found.find(key);
        // An empty text counts as missing, so it never reaches the JSON reader.
        if (text == found.end() || text->second.empty()) co_return std::nullopt;
        co_return text->second;
    }
    Task<> Save(std::string key, std::string text) {
        OrderedMap<std::string, std::string> values;
        values[key] = std::move(text);
        co_await WithTimeout(cloud.Save(values), LongestAnswer, lifetime.Token());
    }

    ICloudSave& cloud;
    BackupConfig config;
    ILogService& log;
    // As the last member it is destroyed first, while the fields above still exist.
    CancelSource lifetime;
};

} // namespace

// `cloud` and `log` are kept as references and must outlive the provider. The configuration is its
// own copy, so later changes to the caller's have no effect here.
std::unique_ptr<IBackupProvider> MakeUGSBackupProvider(ICloudSave& cloud, BackupConfig config, ILogService& log) {
    return std::make_unique<UGSBackupProvider>(cloud, std::move(config), log);
}

} // namespace Kit
