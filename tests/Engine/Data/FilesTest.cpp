// Atomic writes, preferences, and damaged zip archives.

#include "Engine/Data/Files.h"
#include "Engine/Base/Error.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Preferences.h"
#include "Engine/Data/Zip.h"

#include <csignal>
#include <filesystem>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace Engine;

namespace {

// The process id in the name keeps test processes that run at the same time apart. The folder
// isn't created here; the first WriteFileWhole makes it along with any folders below it. The
// destructor removes everything, also after a failed assertion.
struct Files : testing::Test {
    std::string folder = testing::TempDir() + "files" + std::to_string(getpid());
    ~Files() { std::filesystem::remove_all(folder); }
};
using PreferencesFile = Files;

// A zip archive with "tables/Hero.csv" (deflated) and "note.txt" (stored, "hello").
std::string Archive() {
    static constexpr std::string_view hex =
        "504b03041400000000000000215a000000000000000000000000070000007461626c65732f504b030414000000080000"
        "00215a0c5e19a319000000e80100000f0000007461626c65732f4865726f2e637376f34cd1f14bcc4de5722c2ac9282d"
        "d2f1cecc4b1f650f433600504b03041400000000000000215a86a610360500000005000000080000006e6f74652e7478"
        "7468656c6c6f504b010214031400000000000000215a0000000000000000000000000700000000000000000000008001"
        "000000007461626c65732f504b010214031400000008000000215a0c5e19a319000000e80100000f0000000000000000"
        "0000008001250000007461626c65732f4865726f2e637376504b010214031400000000000000215a86a6103605000000"
        "0500000008000000000000000000000080016b0000006e6f74652e747874504b05060000000003000300a80000009600"
        "00000000";
    std::string bytes;
    // Two hex digits make one byte, so the text must have an even length.
    for (size_t i = 0; i < hex.size(); i += 2)
        bytes += static_cast<char>(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
    return bytes;
}

} // namespace

TEST_F(Files, AKilledWriterLeavesTheOldContentOrTheNew) {
    // The two contents differ in both letter and length, so a file that is cut short or mixed from
    // both equals neither.
    std::string path = folder + "/saves/hero.json", contents[] = {std::string(300'000, 'a'), std::string(500'000, 'b')};
    WriteFileWhole(path, contents[0]);
    for (int round = 0; round < 20; ++round) {
        pid_t writer = fork();
        if (writer == 0) {
            // The child never leaves this loop; only the signal ends it, so it can't run on into
            // the rest of the test.
            for (int i = 0;; ++i) WriteFileWhole(path, contents[i % 2]);
        }
        usleep(200 + round * 150); // kills the writer at a random point
        kill(writer, SIGKILL);
        // Waits until the writer is really gone, so that nothing changes the file during the read
        // and no dead process is left behind.
        waitpid(writer, nullptr, 0);
        std::string found = ReadFile(path);
        ASSERT_TRUE(found == contents[0] || found == contents[1]) << found.size() << " bytes";
    }
    // A writer killed halfway may leave other files behind, but a listing by ".json" must show
    // only the save. Paths are relative to the folder that is listed.
    EXPECT_EQ(ListFiles(folder, ".json"), std::vector<std::string>{"saves/hero.json"});
}

TEST_F(Files, AFullDiskIsReportedAndLeavesTheOldContent) {
    std::string path = folder + "/hero.json";
    WriteFileWhole(path, "old");
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    // Stands in for a full disk: no file of this process may grow beyond 1000 bytes, so writing
    // 5000 fails partway. The hard limit stays as it was, because an ordinary process could not
    // raise it again afterwards.
    rlimit small{1000, before.rlim_max};
    // By default this signal ends the process when the limit is hit. Ignored, it lets the write
    // call return an error, which WriteFileWhole can report.
    auto handler = std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &small);
    EXPECT_THROW(WriteFileWhole(path, std::string(5000, 'x')), Error);
    // The limit and the signal handler belong to the whole process, so both are put back before
    // anything else writes.
    setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, handler);
    EXPECT_EQ(ReadFile(path), "old");
    // One entry in the folder means that the failed attempt left no partial file next to the old
    // one.
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder), {}), 1);

    EXPECT_THROW(WriteFileWhole(path + "/below.json", "x"), Error); // the parent is a file
    EXPECT_THROW(ReadFile(folder), Error);
    EXPECT_FALSE(ReadFileIfThere(folder + "/none"));
    EXPECT_TRUE(ListFiles(folder + "/none").empty());
}

// Dots are fine inside a name, as in "b..c" or ".d". Refused are an empty name, an absolute path
// and ".." as a whole step, also between backslashes. "a/.." is refused too, although it would not
// lead out of the folder.
TEST_F(Files, NamesFromDataStayInTheirFolder) {
    EXPECT_EQ(PathInside("/data", "a/b..c/.d"), "/data/a/b..c/.d");
    for (std::string name : {"", "/etc/passwd", "..", "../x", "a/../../x", "a/..", "a\\..\\x"})
        EXPECT_THROW(PathInside("/data", name), Error) << name;
}

TEST_F(PreferencesFile, LastAndSurviveDamage) {
    std::string path = folder + "/preferences.json";
    Preferences preferences;
    preferences.Open(path);
    preferences.Set("Language", "vi");
    preferences.Set("Volume", 7);
    preferences.Set("Old", 1);
    preferences.Delete("Old");
    preferences.Flush();

    Preferences again;
    again.Open(path);
    EXPECT_EQ(again.GetText("Language"), "vi");
    EXPECT_EQ(again.GetInt("Volume"), 7);
    // A value of another kind counts as absent: "vi" is no number, so the given default 3 is
    // returned.
    EXPECT_EQ(again.GetInt("Language", 3), 3);
    EXPECT_FALSE(again.Has("Old"));

    // Cut off in the middle, valid JSON that is no object, and an empty file. Open must not throw
    // on these. It names the file in the log, forgets what the same object had loaded before, and
    // keeps the damaged text beside the file, where each round replaces the last copy.
    for (std::string damaged : {"{\"Language\":", "[1]", ""}) {
        WriteFileWhole(path, damaged);
        Log::Capture log;
        again.Open(path);
        EXPECT_TRUE(log.Contains(path));
        EXPECT_FALSE(again.Has("Language"));
        EXPECT_EQ(ReadFile(path + ".damaged"), damaged);
    }
}

TEST(Zip, UnpacksAndChecks) {
    // Builds the text expected from the archive: 8 bytes of header and 40 rows of 12 bytes, 488 in
    // all. The limit of 400 in the last check lies below that, and the constructor already throws,
    // before any entry is read.
    std::string table = "Id,Name\n";
    for (int i = 0; i < 40; ++i) table += "Arthur,King\n";
    ZipReader zip(Archive());
    ASSERT_EQ(zip.Entries().size(), 2u);
    EXPECT_EQ(zip.Read(*zip.Find("tables/Hero.csv")), table);
    EXPECT_EQ(zip.Read(*zip.Find("note.txt")), "hello");
    EXPECT_EQ(zip.Find("none"), nullptr);
    EXPECT_THROW(ZipReader(Archive(), "Catalog", 400), Error); // exceeds the limit for unpacked data
}

// An archive with any byte changed, or cut anywhere, gives an error or the true content.
TEST(Zip, DamageNeverPassesForContent) {
    // The entry comes from one reader and is read by another over the same bytes. Both temporaries
    // live until the end of the full expression, so the reference stays valid.
    std::string archive = Archive(), table = ZipReader(archive).Read(ZipReader(archive).Entries()[0]);
    int errors = 0;
    // Either an Error is thrown and counted, or each entry yields one of the true contents or
    // nothing. Any other exception escapes and fails the test.
    auto check = [&](std::string bytes) {
        try {
            ZipReader zip(std::move(bytes));
            for (const ZipReader::Entry& entry : zip.Entries()) {
                std::string content = zip.Read(entry);
                EXPECT_TRUE(content == table || content == "hello" || content.empty());
            }
        } catch (const Error&) { ++errors; }
    };
    for (size_t i = 0; i < archive.size(); ++i) {
        check(archive.substr(0, i));
        // Flips the lowest bit, the highest bit and then all bits of the byte. With the cut above,
        // that makes four damaged archives for each position.
        for (int flip : {1, 0x80, 0xFF}) {
            std::string changed = archive;
            changed[i] = static_cast<char>(changed[i] ^ flip);
            check(changed);
        }
    }
    // Shows that damage is really refused; a reader that lists no entries for a broken archive
    // would otherwise pass every check.
    EXPECT_GT(errors, 600);
}
