#pragma once
// Files of the player and of the game. Whatever goes wrong throws an Error with the path and the reason.

namespace Engine {

std::string ReadFile(const std::string& path);
std::optional<std::string> ReadFileIfThere(const std::string& path); // none when there is no such file

// Replaces the file as a whole, folders included: a crash at any moment, or a full disk, leaves the old content or the
// new one. One writer at a time for each file; any thread may be it.
void WriteFileWhole(const std::string& path, std::string_view content);

bool FileExists(const std::string& path);
void DeleteFile(const std::string& path); // fine when it is not there
void MoveFile(const std::string& from, const std::string& to);
void FlushFolder(const std::string& folder); // moves and deletions in it survive a power cut from now on

// The files of a folder and of the folders in it, as sorted names like "views/Main.json"; none when there is no such
// folder. Files that a crash left half written are no files.
std::vector<std::string> ListFiles(const std::string& folder, std::string_view ending = {});

// One program at a time works with a folder: it is held as long as the lock exists, or until the program ends, however
// that happens. None when another program holds it. Within one program all share it.
std::shared_ptr<void> LockFolder(const std::string& folder);

// A name that comes from data, inside a folder. A name that would lead out of it throws.
std::string PathInside(const std::string& folder, std::string_view name);

// Where everything lies that belongs to the player: saves, preferences, what the services outside remember. The
// application names it, or takes the machine's own place for such things. A test has one for itself, gone with its end.
const std::string& ProfileFolder();
void SetProfileFolder(std::string folder);
std::string UsualProfileFolder();

} // namespace Engine
