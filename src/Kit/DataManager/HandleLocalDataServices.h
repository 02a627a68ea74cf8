#pragma once
// The player's progress on this device. Every record is one live object that its manager changes in memory; a save
// writes all that has changed, as a whole or not at all.
//
//     auto wallet = data.LoadData<WalletData>();       // the live one; a new one when nothing is saved
//     data.SaveCurrentProfile().Forget();              // nobody needs to wait: the game runs on while it is written
//
// Whatever happens to the files, progress is not lost silently: a damaged record is reported, set aside under another
// name and replaced by its last good copy, and a save of a newer version of the game is refused and left as it is.

#include "Engine/Async/Task.h"
#include "Engine/Inject/Hooks.h"
#include "Kit/DataManager/ProfileMetadata.h"
#include "Kit/DataManager/RecordType.h"

namespace Kit {

class IDataMigration;

struct LocalSaveConfig {
    std::string Folder = "SaveData";               // empty: nothing is kept beyond this run, as tests like it
    std::string EncryptionKey;                     // empty: the records are readable
    std::vector<std::string> FormerEncryptionKeys; // of older versions, whose saves are taken over
    REFLECT(LocalSaveConfig, Folder, EncryptionKey, FormerEncryptionKeys)
};

using BackupData = OrderedMap<std::string, std::string>; // the JSON text of each record by its key

class IHandleLocalDataServices : public IDisposable {
public:
    // Opens the current profile and brings an older one up to date. Fails, and changes nothing, when it is a newer one.
    virtual Task<> InitializeAsync() = 0;
    virtual bool IsInitialized() const = 0;
    virtual bool IsSavingCurrentProfile() const = 0;

    template<class T> std::shared_ptr<T> LoadData() {
        return std::static_pointer_cast<T>(LoadRecord(RecordTypeOf<T>()));
    }
    // Makes it the live one and saves. With `force` it is written even if it has not changed.
    template<class T> Task<> SaveData(std::shared_ptr<T> record, bool force = false) {
        return SaveRecord(RecordTypeOf<T>(), std::move(record), force);
    }
    // Saves the state at the beginning of the next frame. Whoever asks while a save is being written gets the one after
    // it. A failure reaches those who wait for it.
    virtual Task<> SaveCurrentProfile() = 0;
    // The same at once: the game is about to be closed or to sleep.
    virtual void SaveNow() = 0;
    virtual Task<> DeleteCurrentProfile() = 0;
    // Saves and lets go of all records. The next InitializeAsync reads them again.
    virtual void Close() = 0;

    // For backups in the cloud.
    virtual ProfileMetadata* GetCurrentProfileMetadata() = 0; // none before a profile is open
    virtual Task<> SaveCurrentProfileMetadataAsync() = 0;
    virtual void IncrementBackupVersion() = 0;
    virtual Task<BackupData> GetProfileDataForBackupAsync() = 0;
    // Takes one over, and with it what it says of itself if that is known. One save holds both, and a failure changes
    // nothing. All live records are new afterwards: managers that have theirs already must be reloaded.
    virtual Task<> ApplyBackupDataAsync(BackupData data, std::optional<ProfileMetadata> metadata) = 0;

protected:
    friend class MasterDataManager;
    virtual std::shared_ptr<void> LoadRecord(const RecordType& type) = 0;
    virtual Task<> SaveRecord(const RecordType& type, std::shared_ptr<void> record, bool force) = 0;
};

std::unique_ptr<IHandleLocalDataServices>
MakeLocalDataServices(LocalSaveConfig config, std::string gameVersion,
                      std::vector<std::shared_ptr<IDataMigration>> migrations = {});

} // namespace Kit
