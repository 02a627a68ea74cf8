#pragma once
// Files of one saved profile, one for each record: "LD-WalletData.json".
//
// Requirements
// - A save of several records is on disk as a whole or not at all, whenever the program dies.
// - A truncated, changed or swapped file is never read as a record.
// - An unreadable record is renamed, never deleted, and its last good copy replaces it.
// - Files written by a newer version stay unchanged.
//
// Steps of a save
// 1. The new records are written beside the old ones ("LD-WalletData.next").
// 2. The file "Finished" is the commit marker: after a crash before it the save is rolled back, after it completed.
// 3. The old records become the last good copies ("LD-WalletData.last"), and the new ones replace them. The first
//    version of a record is its own last good copy.
// 4. "Finished" is deleted.
//
// A file is one header line followed by the record's JSON text, plain or encrypted. The header begins with a checksum
// of everything behind it. A file without a header is a record of an older version.
//
// With a key the game's records ("LD-…") are encrypted; the profile's metadata stays readable. As soon as one record is
// encrypted, a plain one counts as damaged.
//
// Not thread-safe.

#include "Engine/Base/Ordered.h"
#include "Kit/DataManager/EncryptionService.h"

namespace Kit {

struct SavedRecord {
    std::string Key, Text;
    std::string Version = {}; // game version whose format the text has; default: the current one
};

class SaveFolder {
public:
    SaveFolder(std::string path, std::string version, const EncryptionService& encryption)
        : path(std::move(path)), version(std::move(version)), encryption(encryption) {}

    struct Content {
        std::string Text, Version; // Version "0": the file names none
    };
    // Reads all records; a lost record has an empty text. Throws, and changes nothing, when a record was written by a
    // newer version or with an unknown key.
    OrderedMap<std::string, Content> Open();

    void Save(std::span<const SavedRecord> records);
    void Delete(); // atomic

    // Renames a record that turned out to be unusable. Returns its last good copy if `accept` approves it.
    using Accept = std::function<bool(const std::string& text)>;
    std::optional<Content> Recover(const std::string& key, std::string_view problem, const Accept& accept);
    // Keeps a second copy of a record that was only partly readable: the next save will lack the rest.
    void KeepCopy(const std::string& key);

private:
    struct File {
        std::string Problem; // empty for a valid file
        Content Record;
        std::string KeyMark; // mark of the key that encrypted it
    };
    void CompleteInterrupted();
    void Replace(const std::string& key);
    void EncryptAnew(const OrderedMap<std::string, Content>& records);
    std::string SetAside(const std::string& key);
    File Read(const std::string& key, std::string_view ending) const;
    File Check(std::string_view file, std::string_view key) const;
    std::string FileOf(std::string_view key, std::string_view ending) const;
    std::vector<std::string> KeysOf(std::string_view ending) const;

    std::string path, version;
    bool isEncrypted = false;
    const EncryptionService& encryption;
};

} // namespace Kit
