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
// With a key the records of the game ("LD-…") are encrypted; what describes the profile stays readable. As soon as one
// record is encrypted, a plain one is somebody else's work and counts as damaged.
//
// One thread at a time works with it.

#include "Engine/Base/Ordered.h"
#include "Kit/DataManager/EncryptionService.h"

namespace Kit {

struct SavedRecord {
    std::string Key, Text;
    std::string Version = {}; // of the game whose form the text has; this one's if nothing is said
};

class SaveFolder {
public:
    SaveFolder(std::string path, std::string version, const EncryptionService& encryption)
        : path(std::move(path)), version(std::move(version)), encryption(encryption) {}

    struct Content {
        std::string Text, Version; // "0" when the file does not say which
    };
    // All records; one that begins anew has an empty text. Throws, and changes nothing, when a newer version or an
    // unknown key has written one of them.
    OrderedMap<std::string, Content> Open();

    void Save(std::span<const SavedRecord> records);
    void Delete(); // as a whole too

    // Sets a record aside that has turned out to be unusable. Gives the last good copy if there is one that is
    // accepted.
    using Accept = std::function<bool(const std::string& text)>;
    std::optional<Content> Recover(const std::string& key, std::string_view problem, const Accept& accept);
    // Keeps the record as it is under another name, too: the next save will lack what could not be read of it.
    void KeepCopy(const std::string& key);

private:
    struct File {
        std::string Problem; // empty for a good one
        Content Record;
        std::string KeyMark; // of the key that it is encrypted with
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
