#pragma once
// File access for assets and saves: atomic writes, folder locks, safe paths. Failures throw an Error with the path and
// the reason.

namespace Engine {

std::string ReadFile(const std::string& path);
std::optional<std::string> ReadFileIfThere(const std::string& path); // none if the file doesn't exist

// Atomic write: after a crash or on a full disk the file has the old or the new content, never a part. Creates missing
// folders. Thread-safe with one writer per file.
void WriteFileWhole(const std::string& path, std::string_view content);

bool FileExists(const std::string& path);
void DeleteFile(const std::string& path); // does nothing if it doesn't exist
void MoveFile(const std::string& from, const std::string& to);
void FlushFolder(const std::string& folder); // fsync: after it, renames and deletions in the folder survive a power cut

// The files of a folder, recursively, as sorted names such as "views/Main.json". Empty if the folder doesn't exist.
// Leaves out temporary files of interrupted writes.
std::vector<std::string> ListFiles(const std::string& folder, std::string_view ending = {});

// Inter-process lock: null if another program holds the folder. Released with the last copy or when the program ends,
// also by a crash. Within one program all callers share the lock.
std::shared_ptr<void> LockFolder(const std::string& folder);

// Joins a folder and a name from data. Throws if the name would lead out of the folder (path traversal).
std::string PathInside(const std::string& folder, std::string_view name);

// Folder with all data of the player: saves, preferences, state of the offline services. Set by the application, by
// default the system's usual place. Each test has a temporary one.
const std::string& ProfileFolder();
void SetProfileFolder(std::string folder);
std::string UsualProfileFolder();

} // namespace Engine
