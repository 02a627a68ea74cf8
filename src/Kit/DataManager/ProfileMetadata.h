#pragma once
// Metadata of a save: owner, times, versions. Stored unencrypted beside the records, on disk and in the cloud.

#include "Engine/Base/Clock.h"
#include "Engine/Base/Ordered.h"
#include "Engine/Base/Reflect.h"

namespace Kit {

// Record of one completed migration step.
struct MigrationHistoryEntry {
    std::string FromVersion, ToVersion;
    DateTime MigratedAt;
    int64_t DurationMs = 0;
    std::string Description;
    std::vector<std::string> MigratedTypes;
    bool Success = false;
    std::string Error;
    REFLECT(MigrationHistoryEntry, FromVersion, ToVersion, MigratedAt, DurationMs, Description, MigratedTypes, Success,
            Error)
};

// Unique id of one cloud backup.
struct BackupOrigin {
    std::string PlayerId, DeviceId;
    int BackupVersion = 0;
    std::optional<DateTime> Timestamp;
    DateTime SavedAt; // LastSavedAt of the uploaded save
    REFLECT(BackupOrigin, PlayerId, DeviceId, BackupVersion, Timestamp, SavedAt)
    bool operator==(const BackupOrigin&) const = default;
};

struct ProfileMetadata {
    std::string ProfileId, DisplayName;
    DateTime CreatedAt, LastPlayedAt, LastSavedAt;
    int64_t PlayTimeSeconds = 0;
    int SaveCount = 0;
    std::string GameVersion, DeviceId;
    int BackupVersion = 0;
    std::optional<DateTime> LastBackupTimestamp;
    std::optional<BackupOrigin> KnownBackup; // the cloud backup that this device has written or restored last
    std::vector<MigrationHistoryEntry> MigrationHistory;
    OrderedSet<std::string> DataKeys; // keys of all records
    REFLECT(ProfileMetadata, ProfileId, DisplayName, CreatedAt, LastPlayedAt, LastSavedAt, PlayTimeSeconds, SaveCount,
            GameVersion, DeviceId, BackupVersion, LastBackupTimestamp, KnownBackup, MigrationHistory, DataKeys)
};

// List of the profiles on this device.
struct ProfileRegistry {
    std::string CurrentProfileId;
    OrderedSet<std::string> ProfileIds;
    REFLECT(ProfileRegistry, CurrentProfileId, ProfileIds)

    static ProfileRegistry CreateDefault(const std::string& id) { return {id, {id}}; }
    bool HasProfile(std::string_view id) const { return ProfileIds.contains(id); }
    void AddProfile(std::string id) { ProfileIds.insert(std::move(id)); }
    bool RemoveProfile(std::string_view id) { return ProfileIds.erase(id) > 0; }
};

// Converts the type's member names to camel case ("profileId") in files.
void UseCamelCase(TypeInfo& type);

} // namespace Kit

namespace Engine::Detail {
template<class T>
requires std::is_same_v<T, Kit::ProfileMetadata> || std::is_same_v<T, Kit::ProfileRegistry> ||
    std::is_same_v<T, Kit::MigrationHistoryEntry> || std::is_same_v<T, Kit::BackupOrigin>
struct Describer<T> {
    static void Describe(TypeInfo& info) {
        DescribeClass<T>(info);
        Kit::UseCamelCase(info);
    }
};
} // namespace Engine::Detail
