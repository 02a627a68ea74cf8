#pragma once
// Local save. Each record is one live object that its manager changes in memory; a save writes all changed records
// atomically.
//
//     auto wallet = data.LoadData<WalletData>();       // the live object; a new one when nothing is saved
//     data.SaveCurrentProfile().Forget();              // writes in the background
//
// A damaged record is reported, renamed and replaced by its last good copy. A save written by a newer version of the
// game is refused and left unchanged.

#include "Engine/Async/Task.h"
#include "Engine/Inject/Hooks.h"
#include "Kit/DataManager/ProfileMetadata.h"
#include "Kit/DataManager/RecordType.h"

namespace Kit {

class IDataMigration;

struct LocalSaveConfig {
    std::string Folder = "SaveData";               // empty: nothing is written, as in tests
    std::string EncryptionKey;                     // empty: saves are readable text
    std::vector<std::string> FormerEncryptionKeys; // secrets of older versions, for reading their saves
    REFLECT(LocalSaveConfig, Folder, EncryptionKey, FormerEncryptionKeys)
};

using BackupData = OrderedMap<std::string, std::string>; // JSON text of each record, by key

class IHandleLocalDataServices : public IDisposable {
public:
    // Opens the current profile and migrates an older one. Throws, and changes nothing, when it is from a newer
    // version.
    virtual Task<> InitializeAsync() = 0;
    virtual bool IsInitialized() const = 0;
    virtual bool IsSavingCurrentProfile() const = 0;

    template<class T> std::shared_ptr<T> LoadData() {
        return std::static_pointer_cast<T>(LoadRecord(RecordTypeOf<T>()));
    }
    // Makes `record` the live object and saves. With `force` it is written even if unchanged.
    template<class T> Task<> SaveData(std::shared_ptr<T> record, bool force = false) {
        return SaveRecord(RecordTypeOf<T>(), std::move(record), force);
    }
    // Saves the state at the beginning of the next frame. A request during a running save starts another one. Errors
    // are thrown to those who await the task.
    virtual Task<> SaveCurrentProfile() = 0;
    // The same without awaiting it. An error is a warning, since the next save tries again.
    void SaveInBackground();
    // Saves synchronously, before the game is closed or paused.
    virtual void SaveNow() = 0;
    virtual Task<> DeleteCurrentProfile() = 0;
    // Saves and releases all records. The next InitializeAsync reads them again.
    virtual void Close() = 0;

    // ---- For cloud backups
    virtual ProfileMetadata* GetCurrentProfileMetadata() = 0; // null before a profile is open
    virtual Task<> SaveCurrentProfileMetadataAsync() = 0;
    virtual void IncrementBackupVersion() = 0;
    virtual Task<BackupData> GetProfileDataForBackupAsync() = 0;
    // Replaces the records by those of a backup, and the metadata if it is known, in one atomic save; an error changes
    // nothing. Managers must reload afterwards, since all live objects are new.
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
