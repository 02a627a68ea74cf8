#pragma once
// What a saved game says of itself: whose it is, how old, written by which version. Kept readable on disk and in the
// cloud, beside the records.

#include "Engine/Base/Clock.h"
#include "Engine/Base/Ordered.h"
#include "Engine/Base/Reflect.h"

namespace Kit {

// One step that brought the records of an older version up to date.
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

// One state of the player's cloud copy. No two are equal.
struct BackupOrigin {
    std::string PlayerId, DeviceId;
    int BackupVersion = 0;
    std::optional<DateTime> Timestamp;
    DateTime SavedAt; // when the game was saved last that went up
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
    std::optional<BackupOrigin> KnownBackup; // the cloud copy that this device has written or taken over last
    std::vector<MigrationHistoryEntry> MigrationHistory;
    OrderedSet<std::string> DataKeys; // of all records
    REFLECT(ProfileMetadata, ProfileId, DisplayName, CreatedAt, LastPlayedAt, LastSavedAt, PlayTimeSeconds, SaveCount,
            GameVersion, DeviceId, BackupVersion, LastBackupTimestamp, KnownBackup, MigrationHistory, DataKeys)
};

// Which profiles there are on this device.
struct ProfileRegistry {
    std::string CurrentProfileId;
    OrderedSet<std::string> ProfileIds;
    REFLECT(ProfileRegistry, CurrentProfileId, ProfileIds)

    static ProfileRegistry CreateDefault(const std::string& id) { return {id, {id}}; }
    bool HasProfile(std::string_view id) const { return ProfileIds.contains(id); }
    void AddProfile(std::string id) { ProfileIds.insert(std::move(id)); }
    bool RemoveProfile(std::string_view id) { return ProfileIds.erase(id) > 0; }
};

// Their names in files begin with a small letter: "profileId".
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
