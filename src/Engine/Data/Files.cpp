/*
 * Reads, writes, lists and locks files through POSIX calls and std::filesystem, and throws with
 * the path and the system's reason when a read, write or rename fails. A write goes to a file
 * beside the target, which is flushed, closed and renamed over it before the folder is flushed;
 * ListFiles leaves out what an interrupted write left behind. Descriptor closes the open files on
 * each way out, and as a shared object it also holds the folder lock. The profile folder is one
 * setting for the whole process.
 */
#include "Engine/Data/Files.h"

#include "Engine/Base/Error.h"

#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

namespace Engine {

namespace {

constexpr std::string_view HalfWritten = ".half-written";

// Owns an open file. It must not be copied, since both copies would close the same number.
struct Descriptor {
    explicit Descriptor(int number) : Number(number) {}
    int Number;
    ~Descriptor() {
        if (Number >= 0) ::close(Number);
    }
    // Forgets the number first, so the destructor doesn't close it again. The result matters after
    // writing, because some file systems report a failed write only here.
    int Close() { return ::close(std::exchange(Number, -1)); }
};

// Takes the reason as a value, since errno may change while the message is built.
[[noreturn]] void Fail(std::string_view action, const std::string& path, int reason) {
    const Error error("Can't {0} {1}: {2}", action, path, std::generic_category().message(reason));
    if (reason == ENOENT) throw error; // a wrong path, not a full or broken disk
    throw Unavailable(error.what());
}

void WriteAll(int file, std::string_view content, const std::string& path) {
    // A call may write less than asked: of 10000 bytes it may take 4096, and the loop goes on with
    // the other 5904. An interruption by a signal is no failure and is repeated.
    while (!content.empty()) {
        ssize_t written = ::write(file, content.data(), content.size());
        if (written >= 0)
            content.remove_prefix(written);
        else if (errno != EINTR)
            Fail("write", path, errno);
    }
}

} // namespace

std::optional<std::string> ReadFileIfThere(const std::string& path) {
    Descriptor file{::open(path.c_str(), O_RDONLY | O_CLOEXEC)};
    // ENOTDIR means that a part of the path is a file, so nothing can exist below it.
    if (file.Number < 0 && (errno == ENOENT || errno == ENOTDIR)) return std::nullopt;
    struct stat info {};
    if (file.Number < 0 || ::fstat(file.Number, &info) != 0) Fail("read", path, errno);
    std::string content;
    content.resize(std::max<off_t>(info.st_size, 0) + 1); // the read that returns 0 marks the end, and needs room, too
    size_t size = 0;
    while (true) {
        // Reached if the file grew after its size was taken, or if it reports size 0 despite
        // having content, as files in /proc do.
        if (size == content.size()) content.resize(size + 4096);
        ssize_t count = ::read(file.Number, content.data() + size, content.size() - size);
        if (count == 0) break;
        if (count > 0)
            size += count;
        else if (errno != EINTR)
            Fail("read", path, errno);
    }
    content.resize(size);
    return content;
}

std::string ReadFile(const std::string& path) {
    std::optional<std::string> content = ReadFileIfThere(path);
    if (!content) Fail("read", path, ENOENT);
    return std::move(*content);
}

void WriteFileWhole(const std::string& path, std::string_view content) {
    // The temporary file is in the target's folder because a rename can't cross file systems.
    std::string folder = std::filesystem::path(path).parent_path().string(), beside = path + std::string(HalfWritten);
    // A bare name such as "a.json" has an empty parent path, which can be neither created nor
    // opened.
    if (folder.empty()) folder = ".";
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    if (error) Fail("create", folder, error.value());
    try {
        Descriptor file{::open(beside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644)};
        if (file.Number < 0) Fail("write", path, errno);
        WriteAll(file.Number, content, path);
        // The content must be on the disk before the rename. Otherwise a crash could leave the new
        // name with an empty or partial file.
        if (::fsync(file.Number) != 0 || file.Close() != 0) Fail("write", path, errno);
        if (::rename(beside.c_str(), path.c_str()) != 0) Fail("replace", path, errno);
    } catch (const Error&) {
        ::unlink(beside.c_str());
        throw;
    }
    FlushFolder(folder); // the new name survives a crash only after its folder was flushed
}

void FlushFolder(const std::string& folder) {
    Descriptor file{::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)};
    // EINVAL comes from file systems that can't flush a folder, which is accepted.
    if (file.Number < 0 || (::fsync(file.Number) != 0 && errno != EINVAL)) Fail("flush", folder, errno);
}

bool FileExists(const std::string& path) {
    std::error_code error;
    return std::filesystem::is_regular_file(path, error);
}

void DeleteFile(const std::string& path) {
    if (::unlink(path.c_str()) != 0 && errno != ENOENT) Fail("delete", path, errno);
}

void MoveFile(const std::string& from, const std::string& to) {
    // Replaces an existing target. Both paths must be on the same file system.
    if (::rename(from.c_str(), to.c_str()) != 0) Fail("move", from, errno);
}

std::vector<std::string> ListFiles(const std::string& folder, std::string_view ending) {
    namespace fs = std::filesystem;
    std::vector<std::string> names;
    std::error_code error;
    fs::recursive_directory_iterator at(folder, error), end;
    if (error == std::errc::no_such_file_or_directory) return names;
    // Increments with an error code, as ++ would throw an exception of another type. An error ends
    // the loop and is reported after it.
    for (; !error && at != end; at.increment(error)) {
        std::error_code ignored; // the file may have been deleted in the meantime
        std::string name = at->path().lexically_relative(folder).generic_string();
        if (name.ends_with(ending) && !name.ends_with(HalfWritten) && at->is_regular_file(ignored))
            names.push_back(std::move(name));
    }
    if (error) Fail("list", folder, error.value());
    // The file system returns names in no particular order.
    std::sort(names.begin(), names.end());
    return names;
}

std::shared_ptr<void> LockFolder(const std::string& folder) {
    // Weak pointers let the lock end with its last user. The map is needed because flock belongs
    // to one opening of the folder: a second one in the same program would be refused.
    static std::map<std::string, std::weak_ptr<Descriptor>> held;
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    // The canonical path makes "saves" and "./saves" share one entry.
    auto& known = held[std::filesystem::weakly_canonical(folder, error).string()];
    if (auto lock = known.lock()) return lock;
    auto lock = std::make_shared<Descriptor>(::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
    if (lock->Number < 0) Fail("open", folder, errno);
    // File systems without locks: assumes that no other program uses the folder.
    if (::flock(lock->Number, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) return nullptr;
    // Stored only after success, so a refused caller can try again later.
    known = lock;
    return lock;
}

std::string PathInside(const std::string& folder, std::string_view name) {
    bool bad = name.empty() || name[0] == '/' || name.find('\\') != std::string_view::npos ||
               name.find('\0') != std::string_view::npos;
    // Compares whole parts: "a/../b" is refused at its second part, while "a..b" passes.
    for (size_t begin = 0; begin <= name.size() && !bad;) {
        size_t end = std::min(name.find('/', begin), name.size());
        bad = name.substr(begin, end - begin) == "..";
        begin = end + 1;
    }
    if (bad) throw Error("\"{0}\" is no name of a file in {1}", name, folder);
    return folder + "/" + std::string(name);
}

namespace {
// Until another folder is set, data goes to a temporary one named after the process, so parallel
// runs don't mix. Only that one is deleted at the end, never a folder passed to SetProfileFolder.
struct Profile {
    std::string Own = (std::filesystem::temp_directory_path() / Format("wayfar-{0}", ::getpid())).string(),
                Folder = Own;
    ~Profile() {
        std::error_code ignored;
        std::filesystem::remove_all(Own, ignored);
    }
};
Profile& ProfileOfRun() {
    static Profile profile;
    return profile;
}
} // namespace

const std::string& ProfileFolder() { return ProfileOfRun().Folder; }
void SetProfileFolder(std::string folder) { ProfileOfRun().Folder = std::move(folder); }

std::string UsualProfileFolder() {
    const char* data = std::getenv("XDG_DATA_HOME");
    const char* home = std::getenv("HOME");
    // An empty XDG_DATA_HOME counts as unset. Without HOME, too, the path begins in the working
    // directory.
    return data && *data ? std::string(data) + "/wayfar" : std::string(home ? home : ".") + "/.local/share/wayfar";
}

} // namespace Engine
