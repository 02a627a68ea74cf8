#pragma once
// The files of one saved profile, one for each record: "LD-WalletData.json".
//
// What it must do
// - A save of several records is on disk as a whole or not at all, whenever the program dies.
// - Damage is noticed: a cut, changed or swapped file is never read as a record.
// - A record that can't be read is set aside, never deleted, and its last good copy takes its place.
// - What a newer version has written stays as it is.
//
// How it goes
// 1. The new records are written beside the old ones ("LD-WalletData.next").
// 2. The file "Finished" appears: from now on the save counts. Everything before this moment is forgotten after a
// crash,
//    everything after it is completed.
// 3. The old records become the last good copies ("LD-WalletData.last"), the new ones take their places. The first of a
//    kind is its own last good copy.
// 4. "Finished" goes.
//
// A file is one line about the record and then its JSON text, or that text encrypted. The line begins with a checksum
// of all that follows. A file of JSON alone is a record of an older version and is read too.
//
// One thread at a time works with it.

#include "Engine/Base/Ordered.h"
#include "Kit/DataManager/EncryptionService.h"

namespace Kit {

struct SavedRecord {
    std::string Key, Text;
    bool Encrypted = true; // if there is a key
};

class SaveFolder {
public:
    SaveFolder(std::string path, std::string version, const EncryptionService& encryption)
        : path(std::move(path)), version(std::move(version)), encryption(encryption) {}

    // The texts of all records that can be read. Throws, and changes nothing, when a newer version or another key has
    // written one of them.
    OrderedMap<std::string, std::string> Open();
    const std::string& OldestVersion() const { return oldest; } // that has written one of them; "0" when it did not say

    void Save(std::span<const SavedRecord> records);
    void Delete(); // as a whole too

    // Sets a record aside that has turned out to be unusable. Gives the last good copy if there is one that is
    // accepted.
    using Accept = std::function<bool(const std::string& text)>;
    std::optional<std::string> Recover(const std::string& key, std::string_view problem, const Accept& accept);
    // Keeps the record as it is under another name, too: the next save will lack what could not be read of it.
    void KeepCopy(const std::string& key);

private:
    struct Content {
        std::string Text, Version;
        std::string Problem; // empty for a good one
    };
    void CompleteInterrupted();
    void Replace(const std::string& key);
    Content Read(const std::string& key, std::string_view ending) const;
    Content Check(std::string_view file, std::string_view key) const;
    std::string FileOf(std::string_view key, std::string_view ending) const;
    std::vector<std::string> KeysOf(std::string_view ending) const;

    std::string path, version, oldest;
    const EncryptionService& encryption;
};

} // namespace Kit
