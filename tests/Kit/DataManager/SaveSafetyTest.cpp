// Progress survives a killed program, damaged files and a full disk.
#include "Profile.h"

#include "Engine/Base/Log.h"
#include "Engine/Base/Random.h"

#include <csignal>
#include <sys/resource.h>
#include <sys/wait.h>

namespace Kit {
namespace {

// In every saved state both records have the same turn.
void PlayTurn(IHandleLocalDataServices& data, int turn) {
    data.LoadData<WalletData>()->Turn = turn;
    data.LoadData<WalletData>()->Balances["gold"] = turn * 10;
    auto bag = data.LoadData<BagData>();
    bag->Turn = turn;
    // The number of items changes with the turn, so the file grows and shrinks: turn 49 has 49
    // swords, turn 50 has none.
    bag->Items.assign(turn % 50, {"sword", turn});
    data.SaveNow();
}
int ReadTurn(IHandleLocalDataServices& data) {
    int turn = data.LoadData<WalletData>()->Turn;
    EXPECT_EQ(data.LoadData<BagData>()->Turn, turn) << "half a save counts";
    EXPECT_EQ(data.LoadData<BagData>()->Items.size(), turn % 50);
    return turn;
}

TEST_F(Profile, ASaveThatNobodyAwaitsFailsWithAWarning) {
    auto data = Open();
    data->LoadData<BagData>()->Turn = 1;
    std::filesystem::remove_all(config.Folder);
    WriteFileWhole(config.Folder, "a file where the folder should be");
    Log::Capture log;
    data->SaveInBackground();
    do loop.Update(0.01f);
    while (data->IsSavingCurrentProfile());
    // One more frame, so that the failure of a task nobody awaits can reach the log after the
    // saving has ended.
    loop.Update(0.01f);
    EXPECT_TRUE(log.Contains("The game isn't saved yet"));
    EXPECT_EQ(log.Count(Log::Level::Error), 0u);
    DeleteFile(config.Folder);
}

TEST_F(Profile, SurvivesBeingKilledAtAnyMoment) {
    int saved = 0;
    // A fixed seed, so each run draws the same random numbers, though the moments of the kills
    // still depend on the machine.
    Random random(7);
    for (int kill = 0; kill < 300; ++kill) {
        int report[2];
        ASSERT_EQ(::pipe(report), 0);
        pid_t player = ::fork();
        // The child plays until it is killed. It leaves with _exit, so that it never runs the rest
        // of the tests or the fixture's destructor, which would delete the folder.
        if (player == 0) {
            try {
                auto data = Open();
                // The turn is reported first when the save is open, and then after each finished
                // save. So a number in the pipe is always on disk already, and the disk may be one
                // turn ahead of the last report.
                for (int turn = saved;; PlayTurn(*data, ++turn)) {
                    if (::write(report[1], &turn, sizeof turn) != sizeof turn) break;
                }
            } catch (const std::exception& error) { std::fprintf(stderr, "%s\n", error.what()); }
            ::_exit(1);
        }
        ::close(report[1]);
        // Some die while they open their save, most while they play.
        if (kill % 4 && ::read(report[0], &saved, sizeof saved) != sizeof saved) FAIL() << "the save can't be opened";
        ::usleep(random.NextInt(0, saved * 10 < kill ? 30000 : 3000)); // on a busy machine a turn takes longer
        ::kill(player, SIGKILL);
        ::waitpid(player, nullptr, 0);
        // Empties the pipe to find the last turn the child reported. The parent closed its own
        // writing end above, so read returns 0 at the end instead of waiting forever.
        for (int turn; ::read(report[0], &turn, sizeof turn) == sizeof turn;) saved = turn;
        ::close(report[0]);

        Log::Capture log;
        auto data = Open();
        int found = ReadTurn(*data);
        // A kill between the save and its report leaves saved + 1. Less would be lost progress,
        // and more can't have been played.
        ASSERT_TRUE(found == saved || found == saved + 1) << found << " instead of " << saved;
        // An interrupted save is an ordinary event and must not be reported as damage.
        ASSERT_EQ(log.Count(Log::Level::Error), 0) << log.Text();
        saved = found;
    }
    EXPECT_GT(saved, 10) << "too few saves took place to show anything";
}

// Each kind of damage to each file of a profile: the last good state is loaded, and the unreadable file is kept.
TEST_F(Profile, SurvivesDamagedFiles) {
    // Flips a single bit. With at = 13 and a text of 10 characters, that is bit 5 of the character
    // at index 3.
    auto flip = [](size_t at) { return [at](std::string& text) { text[at % text.size()] ^= 1 << at % 8; }; };
    std::vector<std::function<void(std::string&)>> damages = {
        [](std::string& text) { text.clear(); },
        [](std::string& text) { text.resize(text.size() / 2); },
        [](std::string& text) { text.pop_back(); },
        [](std::string& text) { text = std::string(text.size(), '\0'); },
        [](std::string& text) { text = "{\"Turn\": 1"; },
        [&](std::string& text) { text = ReadFile(File("LD-BagData.json")); }, // of another record
    };
    // Adds 43 damages, from 0 to 294. The step of 7 shares no factor with 8, so each of the eight
    // bits has its turn.
    for (size_t at = 0; at < 300; at += 7) damages.push_back(flip(at));

    for (std::string key : {"", "a secret"}) {
        config.EncryptionKey = key;
        for (std::string name : {"default/LD-WalletData.json", "default/LD-WalletData.last",
                                 "default/ProfileMetadata.json", "__ProfileRegistry__.json"}) {
            for (auto& damage : damages) {
                std::filesystem::remove_all(config.Folder);
                auto before = Open();
                PlayTurn(*before, 1);
                // After the second turn the current file holds 2 and the former copy holds 1.
                PlayTurn(*before, 2);
                before.reset();
                std::string file = config.Folder + "/" + name, text = ReadFile(file);
                damage(text);
                WriteFileWhole(file, text);

                Log::Capture log;
                auto data = Open();
                bool isWallet = name == "default/LD-WalletData.json", isLast = name.ends_with(".last");
                // A damaged wallet falls back to its copy from turn 1, while damage to the other
                // files costs no progress.
                EXPECT_EQ(data->LoadData<WalletData>()->Turn, isWallet ? 1 : 2) << name;
                EXPECT_EQ(data->LoadData<BagData>()->Turn, 2);
                EXPECT_GT(data->GetCurrentProfileMetadata()->SaveCount, 0);
                // A damaged copy is no error while the current file is good, since nothing was
                // lost.
                EXPECT_EQ(log.Count(Log::Level::Error), isLast ? 0 : 1) << log.Text();
                if (isLast) continue;
                // Takes off the five characters of ".json", so LD-WalletData.json is kept as
                // LD-WalletData.damaged-1.
                std::string aside = file.substr(0, file.size() - 5) + ".damaged-1";
                EXPECT_EQ(ReadFileIfThere(aside), text);
                PlayTurn(*data, 3);
                EXPECT_EQ(ReadTurn(*Open()), 3);
                EXPECT_TRUE(FileExists(aside));
            }
        }
    }
}

TEST_F(Profile, TellsWhenNothingGoodIsLeft) {
    // The services live until the end of this statement, so the profile is closed again before its
    // files are changed.
    PlayTurn(*Open(), 1);
    WriteFileWhole(File("LD-WalletData.json"), "x");
    WriteFileWhole(File("LD-WalletData.last"), "y");
    Log::Capture log;
    auto data = Open();
    EXPECT_EQ(data->LoadData<WalletData>()->Turn, 0);
    EXPECT_TRUE(log.Contains("LD-WalletData is damaged"));
    EXPECT_EQ(ReadFile(File("LD-WalletData.damaged-1")), "x");
}

TEST_F(Profile, TellsWhenARecordIsGone) {
    PlayTurn(*Open(), 1);
    for (auto name : {"LD-WalletData.json", "LD-WalletData.last"}) DeleteFile(File(name));
    Log::Capture log;
    auto data = Open();
    EXPECT_EQ(data->LoadData<WalletData>()->Turn, 0);
    EXPECT_TRUE(log.Contains("LD-WalletData is gone")) << log.Text();
    data->SaveNow();
    // Losing a record is reported once. After the next save its absence is known, and opening
    // again adds no error.
    EXPECT_EQ(log.Count(Log::Level::Error), 1);
    Open();
    EXPECT_EQ(log.Count(Log::Level::Error), 1) << log.Text();
}

TEST_F(Profile, KeepsOtherProgramsOut) {
    PlayTurn(*Open(), 1);
    int ready[2];
    ASSERT_EQ(::pipe(ready), 0);
    pid_t other = ::fork();
    if (other == 0) {
        auto data = Open();
        // Reports only after Open, so the parent tries its luck while the other process surely
        // holds the profile. The child then sleeps until it is killed.
        ssize_t told = ::write(ready[1], "x", 1);
        while (told == 1) ::pause();
        ::_exit(1);
    }
    char answer;
    ASSERT_EQ(::read(ready[0], &answer, 1), 1);
    EXPECT_THROW(Open(), Error);
    ::kill(other, SIGKILL);
    ::waitpid(other, nullptr, 0);
    // The hold must end with the process that had it, even when it was killed and couldn't clean
    // up.
    EXPECT_EQ(ReadTurn(*Open()), 1);
}

TEST_F(Profile, StaysInItsFolder) {
    PlayTurn(*Open(), 1);
    std::string outside = config.Folder + "-outside";
    WriteFileWhole(outside + "/precious", "x");
    auto name = std::filesystem::path(outside).filename().string();
    // A path that climbs out, the save folder itself, the folder above it and an absolute path. As
    // the profile's id names a folder, each would let the game write or delete in the wrong place.
    for (const std::string& id : {"../" + name, std::string("."), std::string(".."), outside}) {
        WriteFileWhole(config.Folder + "/__ProfileRegistry__.json", R"({"currentProfileId": ")" + id + "\"}");
        // Made without Open, which would throw and leave no object on which deleting could be
        // tried.
        auto data = MakeLocalDataServices(config, version);
        EXPECT_THROW(data->InitializeAsync().Result(), Error) << id;
        EXPECT_THROW(data->DeleteCurrentProfile().Result(), Error) << id;
        EXPECT_TRUE(FileExists(outside + "/precious"));
    }
    std::filesystem::remove_all(outside);
}

TEST_F(Profile, KeepsWhatItCannotUnderstand) {
    Open();
    // Gold is an object where a number is expected, but gem is fine. The readable part is loaded.
    std::string strange = R"({"Turn": 4, "Balances": {"gold": {"Amount": 7}, "gem": 2}})";
    WriteFileWhole(File("LD-WalletData.json"), strange);
    Log::Capture log;
    auto data = Open();
    EXPECT_EQ(data->LoadData<WalletData>()->Balances["gem"], 2);
    // This save replaces the file and would lose the amount of gold, so an exact copy of the
    // original must have been set aside.
    data->SaveNow();
    int copies = 0;
    for (auto& name : ListFiles(config.Folder + "/default")) {
        if (name.find(".kept-") != name.npos) copies += ReadFile(File(name)) == strange;
    }
    EXPECT_EQ(copies, 1);
}

// Content of all files, to see that nothing has changed.
std::string Everything(const std::string& folder) {
    std::string all;
    for (auto& name : ListFiles(folder)) all += name + ":" + ReadFile(folder + "/" + name) + "\n";
    return all;
}

TEST_F(Profile, LeavesWhatItCannotJudge) {
    version = "0.6.0";
    config.EncryptionKey = "first";
    PlayTurn(*Open(), 1);
    // Taken once and compared after each refusal, so even a rewritten or an added file is noticed.
    std::string before = Everything(config.Folder);

    auto expectRefusal = [&](std::string_view reason) {
        auto data = MakeLocalDataServices(config, version);
        try {
            data->InitializeAsync().Result();
            FAIL() << "should be refused";
        } catch (const Error& error) {
            EXPECT_NE(std::string_view(error.what()).find(reason), std::string_view::npos) << error.what();
        }
        // After a refused start, saving or loading must fail too, or empty records could overwrite
        // a save that the right version or key can still open.
        EXPECT_THROW(data->SaveNow(), Error);
        EXPECT_THROW(data->LoadData<WalletData>(), Error);
        data.reset();
        EXPECT_EQ(Everything(config.Folder), before);
    };
    // An older program meets a save of 0.6.0, and the message must name that version.
    version = "0.5.9";
    expectRefusal("0.6.0");
    version = "0.6.0";
    config.EncryptionKey = "second";
    expectRefusal("another key");
    config.EncryptionKey = "first";
    EXPECT_EQ(ReadTurn(*Open()), 1);
}

// An encrypted record can't be replaced by a plain one.
TEST_F(Profile, RefusesPlainRecordsOnceItIsEncrypted) {
    PlayTurn(*Open(), 1);
    config.EncryptionKey = "first";
    PlayTurn(*Open(), 2); // it was plain, and is taken over
    // The copies of turn 1 were plain text. After the first save with a key no such copy may
    // remain.
    for (auto& name : ListFiles(config.Folder, ".last")) {
        bool isPlain = ReadFile(config.Folder + "/" + name).find("{\"Turn\"") != std::string::npos;
        EXPECT_FALSE(isPlain) << name;
    }
    PlayTurn(*Open(), 3);
    WriteFileWhole(File("LD-WalletData.json"), R"({"Turn": 999})");
    Log::Capture log;
    // The forged file is valid JSON, but it is refused for being plain. The former copy counts, so
    // the answer is 2, not 999 and not 3.
    EXPECT_EQ(Open()->LoadData<WalletData>()->Turn, 2);
    EXPECT_TRUE(log.Contains("is not encrypted")) << log.Text();

    // A release with another key names the former one.
    config.EncryptionKey = "second";
    EXPECT_THROW(Open(), Error);
    // The right key is the second in the list, so the search can't stop at the first one that
    // fails.
    config.FormerEncryptionKeys = {"zeroth", "first"};
    EXPECT_EQ(Open()->LoadData<BagData>()->Turn, 3);
    config.FormerEncryptionKeys.clear();
    EXPECT_EQ(Open()->LoadData<BagData>()->Turn, 3) << "the new one encrypts them now";
}

// Limits how large a file this process may write, so that writes fail as on a full disk. The limit
// applies to the whole process until the object is destroyed.
struct FullDisk {
    explicit FullDisk(rlim_t room) {
        ::getrlimit(RLIMIT_FSIZE, &limit);
        // Lowers only the soft limit. An ordinary process could not raise the hard one again, and
        // the destructor has to restore it.
        rlimit full{room, limit.rlim_max};
        ::setrlimit(RLIMIT_FSIZE, &full);
    }
    ~FullDisk() {
        ::setrlimit(RLIMIT_FSIZE, &limit);
        std::signal(SIGXFSZ, noSignal);
    }
    rlimit limit{};
    // Exceeding the limit raises SIGXFSZ, which ends the process by default. Members are
    // initialized before the constructor's body, so the signal is ignored before the limit
    // applies, and write reports an error instead.
    void (*noSignal)(int) = std::signal(SIGXFSZ, SIG_IGN);
};

TEST_F(Profile, KeepsTheOldStateWhenTheDiskIsFull) {
    auto data = Open();
    PlayTurn(*data, 1);
    {
        // Turn 1 with a single item fits into 600 bytes, but the 49 items of turn 49 don't.
        FullDisk full(600);
        EXPECT_THROW(PlayTurn(*data, 49), Error);
        EXPECT_EQ(ReadTurn(*Open()), 1);
    }
    // The failed turn is still in memory, so saving again is enough to bring 49 to disk.
    data->SaveNow(); // there is room again
    EXPECT_EQ(ReadTurn(*Open()), 49);
}

// A readable save can be played although nothing can be written.
TEST_F(Profile, StartsOnAFullDisk) {
    // Opens the profile while not a byte can be written, expects the given turn, then lifts the
    // limit and checks that the same state can be saved and read again.
    auto start = [&](int expected, size_t damages = 0) {
        Log::Capture log;
        std::unique_ptr<IHandleLocalDataServices> data;
        {
            FullDisk full(0);
            data = Open();
            EXPECT_EQ(data->LoadData<WalletData>()->Turn, expected);
            EXPECT_GT(log.Count(Log::Level::Warning), 0);
            EXPECT_EQ(log.Count(Log::Level::Error), damages) << log.Text(); // a full disk is only a warning
        }
        data->SaveNow();
        EXPECT_EQ(Open()->LoadData<WalletData>()->Turn, expected);
    };
    // Of an older version
    WriteFileWhole(config.Folder + "/LD-WalletData.json", R"({"Turn": 8})");
    start(8);
    // A damaged record
    PlayTurn(*Open(), 2);
    PlayTurn(*Open(), 3);
    WriteFileWhole(File("LD-WalletData.json"), "x");
    // The wallet falls back from turn 3 to its copy with turn 2. The one error is about the
    // damage.
    start(2, 1);
    // A save that was interrupted, of a record that has no copy
    std::string record = ReadFile(File("LD-WalletData.json"));
    for (auto ending : {".json", ".last"}) DeleteFile(File(std::string("LD-WalletData") + ending));
    // Builds the state of a save that was cut off after its new files were complete: the record
    // exists only as .next, beside the file Finished. It has to be found there even though nothing
    // can be written.
    WriteFileWhole(File("LD-WalletData.next"), record);
    WriteFileWhole(File("Finished"), "");
    Log::Capture log;
    FullDisk full(0);
    EXPECT_EQ(Open()->LoadData<WalletData>()->Turn, 2);
}

} // namespace
} // namespace Kit
