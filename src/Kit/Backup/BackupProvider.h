#pragma once
// Storage of backups: two keys in the player's cloud save, the manifest and the profile's records.

#include "Engine/Async/Task.h"
#include "Kit/Backup/BackupService.h"

namespace Engine {
class ICloudSave;
}

namespace Kit {

class ILogService;

struct BackupManifest {
    ProfileRegistry Registry;
    OrderedMap<std::string, ProfileMetadata> ProfileMetadataMap; // metadata of each profile at its last backup
    DateTime LastUpdatedAt;

    const ProfileMetadata* GetMetadata(const std::string& profileId) const {
        auto found = ProfileMetadataMap.find(profileId);
        return found == ProfileMetadataMap.end() ? nullptr : &found->second;
    }
    void SetMetadata(const std::string& profileId, ProfileMetadata metadata) {
        ProfileMetadataMap[profileId] = std::move(metadata);
    }
};

using ProfileData = OrderedMap<std::string, std::string>; // JSON text of each record, by key

// Errors are logged and thrown. Missing data is an empty optional.
class IBackupProvider {
public:
    virtual ~IBackupProvider() = default;
    virtual Task<std::optional<BackupManifest>> FetchManifestAsync() = 0;
    virtual Task<> SaveManifestAsync(BackupManifest manifest) = 0; // also sets the manifest's time
    virtual Task<> BackupProfileDataAsync(std::string profileId, ProfileData data) = 0;
    virtual Task<std::optional<ProfileData>> RestoreProfileDataAsync(std::string profileId) = 0;
    virtual Task<> DeleteProfileDataAsync(std::string profileId) = 0;
};

std::unique_ptr<IBackupProvider> MakeUGSBackupProvider(ICloudSave& cloud, BackupConfig config, ILogService& log);

} // namespace Kit
