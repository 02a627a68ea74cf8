/*
 * Keeps records as files in one folder and replaces a set of them atomically. Save writes each
 * record as ".next" and then the marker "Finished"; CompleteInterrupted makes these files current
 * if the marker exists and deletes them if not. Replace keeps the former state as ".last", which
 * Recover uses when the current file is unusable. Open must come first, since it settles an
 * interrupted save and finds out whether the folder is encrypted, which Check needs to judge plain
 * files.
 */
#include "Kit/DataManager/SaveFolder.h"

#include "Engine/Base/Error.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Files.h"
#include "Engine/Data/Json.h"
#include "Kit/Utilities/VersionComparer.h"

#include <filesystem>

namespace Kit {

namespace {

constexpr std::string_view Current = ".json", Next = ".next", Last = ".last", Finished = "/Finished";
constexpr size_t ChecksumSize = 32;

// This is the prefix that RecordType gives its keys. Other files stay readable text even when
// there is a key.
bool IsSecret(std::string_view key) { return key.starts_with("LD-"); }

// Builds the checksum, a header line in JSON and the text. The checksum covers the header, too, so
// a changed version or key mark counts as damage. A record without a version of its own gets the
// game's.
std::string Pack(const SavedRecord& record, std::string_view version, const EncryptionService& encryption) {
    Json about = Json::Object(
        {{"Record", record.Key}, {"Version", record.Version.empty() ? version : std::string_view(record.Version)}});
    bool encrypted = encryption.HasKey() && IsSecret(record.Key);
    if (encrypted) about["Key"] = encryption.KeyMark();
    std::string content = " " + about.ToText() + "\n" + (encrypted ? encryption.Encrypt(record.Text) : record.Text);
    return EncryptionService::Checksum(content) + content;
}

bool IsJsonObject(std::string_view text) {
    try {
        return Json::Parse(text).IsObject();
    } catch (const Error&) { return false; }
}

} // namespace

std::string SaveFolder::FileOf(std::string_view key, std::string_view ending) const {
    return PathInside(path, std::string(key).append(ending));
}

std::vector<std::string> SaveFolder::KeysOf(std::string_view ending) const {
    std::vector<std::string> keys;
    for (std::string& name : ListFiles(path, ending)) {
        name.resize(name.size() - ending.size());
        // A name with a slash lies in a subfolder and is no record.
        if (name.find('/') == name.npos) keys.push_back(std::move(name));
    }
    return keys;
}

// Returns a Problem for a file that its last good copy may replace. Throws for one that is intact
// but can't be read here, being from a newer version or under an unknown key, so that the caller
// stops before replacing it.
SaveFolder::File SaveFolder::Check(std::string_view file, std::string_view key) const {
    // A plain secret record is refused only once Open has met an encrypted one. A folder that was
    // never encrypted can therefore still be read after a key is introduced.
    const bool plainIsFine = !isEncrypted || !encryption.HasKey() || !IsSecret(key);
    if (file.starts_with('{')) {
        if (!IsJsonObject(file)) return {.Problem = "is no valid JSON"};
        if (!plainIsFine) return {.Problem = "is not encrypted"};
        // Bare JSON without a header counts as version "0", older than any real one.
        return {.Record = {std::string(file), "0"}};
    }
    // The min keeps substr from throwing on a file shorter than a checksum; the empty content then
    // counts as damaged.
    std::string_view content = file.substr(std::min(ChecksumSize, file.size()));
    size_t lineEnd = content.find('\n');
    if (lineEnd == content.npos || EncryptionService::Checksum(content) != file.substr(0, ChecksumSize)) {
        return {.Problem = "is damaged"};
    }
    const Json about = Json::Parse(content.substr(0, lineEnd));
    const std::string &writer = about["Version"].AsText(), &mark = about["Key"].AsText();
    if (about["Record"].AsText() != key) return {.Problem = Format("holds \"{0}\"", about["Record"].AsText())};
    if (VersionComparer::IsBelow(version, writer)) {
        throw Error("This game was saved by version {0}, and version {1} can't read it. It is left as it is; a newer "
                    "version of the game is needed.",
                    writer, version);
    }
    if (!mark.empty() && !encryption.KnowsKey(mark)) {
        throw Error("\"{0}\" was encrypted with another key. It is left as it is.", key);
    }
    content.remove_prefix(lineEnd + 1);
    if (mark.empty() && !plainIsFine) return {.Problem = "is not encrypted"};
    if (mark.empty()) return {.Record = {std::string(content), writer}};
    std::optional<std::string> text = encryption.Decrypt(content, mark);
    if (!text) return {.Problem = "can't be decrypted"};
    return {.Record = {std::move(*text), writer}, .KeyMark = mark};
}

SaveFolder::File SaveFolder::Read(const std::string& key, std::string_view ending) const {
    std::optional<std::string> file = ReadFileIfThere(FileOf(key, ending));
    return file ? Check(*file, key) : File{.Problem = "is missing"};
}

OrderedMap<std::string, SaveFolder::Content> SaveFolder::Open() {
    // Check for files of a newer version before changing anything.
    bool hasOtherKey = false;
    // Plain files pass until the first encrypted one is met in the loop below.
    isEncrypted = false;
    for (std::string_view ending : {Current, Next, Last}) {
        for (const std::string& key : KeysOf(ending)) {
            File file = Read(key, ending);
            if (!IsSecret(key) || !file.Problem.empty()) continue;
            isEncrypted |= !file.KeyMark.empty();
            hasOtherKey |= file.KeyMark != encryption.KeyMark();
        }
    }
    try {
        CompleteInterrupted();
    } catch (const Error& error) {
        if (FileExists(path + std::string(Finished))) throw; // the newest progress is in that file
        Log::Warning("What is left of a save that was cut off stays: {0}", error.what());
    }
    std::error_code ignored;
    // Removes what an interrupted Delete left behind.
    std::filesystem::remove_all(path + ".deleted", ignored);

    OrderedSet<std::string> keys;
    // A key with nothing but a last good copy counts, too, so that Recover can restore it.
    for (std::string_view ending : {Current, Last}) {
        for (std::string& key : KeysOf(ending)) keys.insert(std::move(key));
    }
    OrderedMap<std::string, Content> records;
    for (const std::string& key : keys) {
        File file = Read(key, Current);
        // Without a good copy the key stays in the result with empty content.
        records[key] =
            file.Problem.empty() ? std::move(file.Record) : Recover(key, file.Problem, nullptr).value_or(Content());
    }
    if (hasOtherKey) EncryptAnew(records);
    return records;
}

// Writes all records with the current key; twice, so that the last good copies have it, too.
void SaveFolder::EncryptAnew(const OrderedMap<std::string, Content>& records) {
    std::vector<SavedRecord> all;
    for (auto& [key, record] : records) {
        if (IsSecret(key) && !record.Text.empty()) all.push_back({key, record.Text, record.Version});
    }
    try {
        // The first Save turns the files with the old key into the last copies, and the second
        // replaces those as well.
        Save(all);
        Save(all);
    } catch (const Error& error) { Log::Warning("The saved game keeps its old key for now: {0}", error.what()); }
}

// Takes the first free number: if ".damaged-1" exists, the file becomes ".damaged-2". Returns the
// end of a log sentence, empty if there was no file.
std::string SaveFolder::SetAside(const std::string& key) {
    std::string file = FileOf(key, Current), aside;
    if (!FileExists(file)) return "";
    for (int number = 1; aside.empty() || FileExists(aside); ++number) {
        aside = FileOf(key, Format(".damaged-{0}", number));
    }
    MoveFile(file, aside);
    return Format(" and was set aside as {0}", aside);
}

// Sets the current file aside before looking at the last copy. `accept` lets the caller refuse a
// copy that is intact but of no use to it; when empty, any intact copy will do.
std::optional<SaveFolder::Content> SaveFolder::Recover(const std::string& key, std::string_view problem,
                                                       const Accept& accept) {
    std::string aside = SetAside(key);
    File last = Read(key, Last);
    if (!last.Problem.empty() || (accept && !accept(last.Record.Text))) {
        Log::Error("The saved record {0} {1}{2}. There is no good copy of it, so it begins anew.", key, problem, aside);
        return std::nullopt;
    }
    Log::Error("The saved record {0} {1}{2}. Its last good copy takes its place.", key, problem, aside);
    try {
        // Copied byte by byte, so version and encryption stay as they were, and the last copy
        // remains.
        WriteFileWhole(FileOf(key, Current), ReadFile(FileOf(key, Last)));
    } catch (const Error& error) { Log::Warning("{0}", error.what()); } // the next start tries again
    return std::move(last.Record);
}

void SaveFolder::KeepCopy(const std::string& key) {
    try {
        std::string record = ReadFile(FileOf(key, Current));
        std::string copy = FileOf(key, ".kept-" + EncryptionService::Checksum(record).substr(0, 8)); // one per state
        WriteFileWhole(copy, record);
        Log::Warning("Parts of the saved record {0} can't be read. It is kept as {1}.", key, copy);
    } catch (const Error& error) {
        Log::Error("Parts of the saved record {0} can't be read, and it can't be kept: {1}", key, error.what());
    }
}

// Can be repeated after an interruption: if current was already moved, last exists and only the
// final move is left. A record saved for the first time gets a last copy of its new state.
void SaveFolder::Replace(const std::string& key) {
    std::string current = FileOf(key, Current), next = FileOf(key, Next), last = FileOf(key, Last);
    if (FileExists(current)) {
        MoveFile(current, last);
    } else if (!FileExists(last)) {
        try {
            WriteFileWhole(last, ReadFile(next));
        } catch (const Error& error) { Log::Warning("{0} has no copy yet: {1}", key, error.what()); }
    }
    MoveFile(next, current);
}

void SaveFolder::CompleteInterrupted() {
    bool finished = FileExists(path + std::string(Finished));
    std::vector<std::string> keys = KeysOf(Next);
    for (const std::string& key : keys) finished ? Replace(key) : DeleteFile(FileOf(key, Next));
    if (!finished) return;
    // The renames must reach the disk before the marker goes. Otherwise a power cut could leave
    // ".next" files without a marker, and they would be deleted as half a save.
    FlushFolder(path);
    DeleteFile(path + std::string(Finished));
    // An old marker that reappeared would commit the unfinished files of the next save.
    FlushFolder(path);
}

void SaveFolder::Save(std::span<const SavedRecord> records) {
    // Leftover ".next" files would otherwise be committed by this save's marker.
    CompleteInterrupted();
    std::string finished = path + std::string(Finished);
    try {
        for (const SavedRecord& record : records) {
            WriteFileWhole(FileOf(record.Key, Next), Pack(record, version, encryption));
        }
        // The save counts from here on: cut off earlier, it is dropped; cut off later, the next
        // CompleteInterrupted finishes it.
        WriteFileWhole(finished, "");
    } catch (const Error&) {
        DeleteFile(finished); // first: the marker must not commit half a save
        CompleteInterrupted();
        throw;
    }
    CompleteInterrupted();
}

void SaveFolder::Delete() {
    std::string deleted = path + ".deleted";
    // A folder left by an earlier attempt would be in the way of the rename.
    std::filesystem::remove_all(deleted);
    if (std::filesystem::exists(path)) MoveFile(path, deleted); // atomic, unlike deleting files
    std::filesystem::remove_all(deleted);
}

} // namespace Kit
