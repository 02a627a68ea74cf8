// Saving while the game runs, migrations, backups.
#include "Profile.h"

#include "Engine/Async/Observable.h"
#include "Engine/Base/Log.h"
#include "Engine/Base/Math.h"
#include "Engine/Base/Name.h"
#include "Engine/Data/JsonObjects.h"
#include "Kit/DataManager/RecordSnapshot.h"

#include <thread>

namespace Kit {

// Saves records, opens the profile again and compares what comes back. The tests change records
// through the pointers that LoadData returns, save them with or without waiting, and mostly use a
// second Open to see what is on disk. One group compares a snapshot with the record's own JSON
// text. Another runs migration steps that leave a trace in Turn, so that a number shows which
// steps ran and how often. The last group takes a backup out of a profile and puts it, or a
// foreign or damaged one, back in.
enum class EMood { Calm, Angry };
REFLECT_ENUM(EMood, Calm, Angry)

namespace {

// Updates the loop until the task ends, for at most 20 seconds of real time, and yields so that
// other threads get to run. Result comes last because it throws the task's error, which the test
// of a failing save relies on.
void RunUntilDone(Loop& loop, const Task<>& task) {
    auto begin = std::chrono::steady_clock::now();
    while (!task.IsDone() && std::chrono::steady_clock::now() - begin < std::chrono::seconds(20)) {
        loop.Update(0.02f);
        std::this_thread::yield();
    }
    ASSERT_TRUE(task.IsDone());
    task.Result();
}

TEST_F(Profile, SavesBesideTheGame) {
    auto data = Open();
    auto wallet = data->LoadData<WalletData>();
    wallet->Turn = 1;
    // The second call comes before the first has taken the state, so both wait for the same save.
    Task<> first = data->SaveCurrentProfile(), joined = data->SaveCurrentProfile();
    wallet->Turn = 2; // still the same frame
    EXPECT_TRUE(data->IsSavingCurrentProfile());
    loop.Update(0.02f);
    loop.Update(0.02f); // the state is taken, and is being written
    // Too late for the save that is being written, which must still store 2. The 3 needs the save
    // that is asked for next.
    wallet->Turn = 3;
    Task<> following = data->SaveCurrentProfile();
    RunUntilDone(loop, first);
    EXPECT_TRUE(joined.IsDone());
    // The same process may open a profile that is already open. Here that shows what a restart
    // would find at this moment.
    EXPECT_EQ(Open()->LoadData<WalletData>()->Turn, 2);
    RunUntilDone(loop, following);
    EXPECT_FALSE(data->IsSavingCurrentProfile());
    EXPECT_EQ(Open()->LoadData<WalletData>()->Turn, 3);

    // What has not changed is not written again.
    auto time = std::filesystem::last_write_time(File("LD-WalletData.json"));
    int count = data->GetCurrentProfileMetadata()->SaveCount;
    RunUntilDone(loop, data->SaveCurrentProfile());
    // An unchanged record leaves its file alone, so the time of the last write stays the same.
    EXPECT_EQ(std::filesystem::last_write_time(File("LD-WalletData.json")), time);
    EXPECT_EQ(data->GetCurrentProfileMetadata()->SaveCount, count);

    // Nor is a record that no backup contains progress on this device.
    data->LoadData<DeviceData>()->Language = "vi";
    RunUntilDone(loop, data->SaveCurrentProfile());
    EXPECT_EQ(Open()->LoadData<DeviceData>()->Language, "vi");
    // DeviceData sets BackupExclude. Its file is written, but SaveCount stays, as that number
    // stands for progress a backup could hold.
    EXPECT_EQ(data->GetCurrentProfileMetadata()->SaveCount, count);

    // The game ends before the next frame comes.
    wallet->Turn = 4;
    data->SaveCurrentProfile().Forget();
    // No frame runs after the save was asked for, so destroying the services has to write the
    // waiting state itself.
    data.reset();
    EXPECT_EQ(Open()->LoadData<WalletData>()->Turn, 4);
}

TEST_F(Profile, TellsWhoWaitsThatASaveHasFailed) {
    auto data = Open();
    data->LoadData<WalletData>()->Turn = 1;
    // With a plain file in the place of the folder, the save can't create anything there.
    std::filesystem::remove_all(config.Folder);
    WriteFileWhole(config.Folder, "a file where the folder should be");
    EXPECT_THROW(RunUntilDone(loop, data->SaveCurrentProfile()), Error);
    DeleteFile(config.Folder);
    // Nothing was changed since the failure. The record must still count as unsaved, or this save
    // would skip it.
    RunUntilDone(loop, data->SaveCurrentProfile());
    EXPECT_EQ(Open()->LoadData<WalletData>()->Turn, 1);
}

// ---- Snapshots

struct Pet {
    virtual ~Pet() = default;
    std::string Name = "Rex";
    REFLECT(Pet, Name)
};
struct Dragon : Pet {
    float Fire = 0.1f;
    REFLECT_DERIVED(Dragon, Pet, Fire)
};
struct Ghost : Pet {}; // nobody has registered it

// One field for each kind of value that a snapshot has to carry over. UINT64_MAX would lose digits
// if it passed through a double, the pets include a null and a derived type, and the text in
// ByMood needs escaping.
struct Everything {
    bool Flag = true;
    uint64_t Large = UINT64_MAX;
    double Real = 1e-9;
    EMood Mood = EMood::Angry;
    Engine::Name Id = "Health";
    std::optional<int> None, Some = 3;
    DateTime Date{2025, 1, 31, 8, 0, 0, DateKind::Utc};
    Vector3 Place{1, 2.5f, 3};
    Observable<int> Level = 7;
    std::vector<std::shared_ptr<Pet>> Pets{std::make_shared<Pet>(), nullptr, std::make_shared<Dragon>()};
    OrderedMap<EMood, std::vector<std::pair<int, std::string>>> ByMood{{EMood::Angry, {{1, "é\"\n"}}}};
    std::map<int, float> ByNumber{{-4, 0.1f}};
    std::vector<bool> Bits{true, false};
    int Sum() const { return 12; }
    REFLECT(Everything, Flag, Large, Real, Mood, Id, None, Some, Date, Place, Level, Pets, ByMood, ByNumber, Bits)
    COMPUTED(Sum())
};

TEST(RecordSnapshot, IsWhatTheRecordWouldBeAsText) {
    // Pets holds pointers to Pet, so a Dragon can be written as one only after it was registered
    // under a name.
    Implementations<Pet>().Add<Dragon>("Game.Dragon, Scripts");
    Everything record;
    RecordSnapshot snapshot(TypeOf<Everything>(), &record);
    std::string text = JsonText(record);
    // The snapshot is turned into text only after the record has changed, so it must not depend on
    // the record's list any more.
    record.Pets.clear();
    EXPECT_EQ(snapshot.ToJsonText(), text);

    Log::Capture log;
    record.Pets = {std::make_shared<Ghost>(), std::make_shared<Pet>()};
    EXPECT_EQ(RecordSnapshot(TypeOf<Everything>(), &record).ToJsonText(), JsonText(record));
    // Ghost is not registered. The snapshot and JsonText each report it once, which makes two
    // errors.
    EXPECT_EQ(log.Count(Log::Level::Error), 2) << log.Text();
}

// ---- Migrations

std::vector<std::string> steps;

// Each run appends the digit 1 to Turn, so 5 becomes 51 and then 511. The number thus shows how
// many steps a record went through, and the global list steps shows in which order.
template<class T> struct Step final : BaseDataMigration<T> {
    Step(std::string_view from, std::string_view to, std::string_view name, int priority = 0, bool fails = false)
        : BaseDataMigration<T>(from, to, name, priority), fails(fails) {}
    Task<> Migrate(T& record, std::string_view json, IMigrationContext& context) override {
        record.Turn = record.Turn * 10 + 1;
        // Throws after the record was changed and before the step is listed, so a test can see
        // whether the half-done change is dropped.
        if (fails) throw Error("no shards");
        context.Log(Format("{0} of {1}", this->Description, json.size()));
        steps.push_back(this->Description);
        co_return;
    }
    bool fails;
};

TEST_F(Profile, UpgradesOldSavesStepByStepAndOnce) {
    version = "0.2.2";
    auto old = Open();
    old->LoadData<WalletData>()->Turn = 5;
    old->SaveNow();
    old.reset();

    auto add = [&](auto step) { migrations.push_back(std::make_shared<decltype(step)>(step)); };
    // Added out of order on purpose. They must run by version, and by priority where the versions
    // are equal, so "first" with 0 comes before "second" with 1.
    add(Step<WalletData>("0.4.4", "0.4.5", "later"));
    add(Step<WalletData>("0.2.3", "0.4.3", "second", 1));
    add(Step<WalletData>("0.2.3", "0.4.3", "first"));
    // This step ends at 0.2.0, before the save's 0.2.2, and must be skipped. So must the one to
    // 0.6.0, which lies beyond the program's 0.5.0, and the one for BagData, which was never saved
    // here.
    add(Step<WalletData>("0.1.0", "0.2.0", "long ago"));
    add(Step<BagData>("0.2.3", "0.4.3", "of nothing"));
    add(Step<WalletData>("0.5.0", "0.6.0", "not yet"));
    auto broken = std::make_shared<Step<WalletData>>("0.4.5", "0.5.0", "broken", 0, true);
    migrations.push_back(broken);

    // An error stops the migration: completed steps stay, and the failed step changes nothing.
    version = "0.5.0";
    steps.clear();
    Log::Capture log;
    EXPECT_THROW(Open(), Error);
    EXPECT_EQ(steps, (std::vector<std::string>{"first", "second", "later"}));
    EXPECT_TRUE(log.Contains("] first of "));

    broken->fails = false;
    steps.clear();
    // Three steps had made 5 into 5111 and were kept, and the repaired one adds the last digit. If
    // the failed attempt had been kept as well, there would be one more 1.
    EXPECT_EQ(Open()->LoadData<WalletData>()->Turn, 51111);
    EXPECT_EQ(steps, std::vector<std::string>{"broken"});
    steps.clear();
    auto data = Open();
    EXPECT_TRUE(steps.empty());
    EXPECT_EQ(data->GetCurrentProfileMetadata()->MigrationHistory.size(), 4);
    EXPECT_EQ(data->GetCurrentProfileMetadata()->GameVersion, "0.5.0");
}

// The record's version decides, not the profile's: a step that runs twice would take progress away.
TEST_F(Profile, UpgradesEachRecordFromItsOwnVersion) {
    version = "0.4.0";
    // Two saves, so that a former copy with turn 5 lies beside the current file with turn 6.
    for (int turn : {5, 6}) {
        auto data = Open();
        data->LoadData<WalletData>()->Turn = turn;
        data->LoadData<BagData>()->Turn = turn;
        data->SaveNow();
    }
    version = "0.5.0";
    migrations = {std::make_shared<Step<WalletData>>("0.4.0", "0.5.0", "wallet"),
                  std::make_shared<Step<BagData>>("0.4.0", "0.5.0", "bag")};
    EXPECT_EQ(Open()->LoadData<WalletData>()->Turn, 61);

    // Without its metadata the profile no longer knows its version. The record must know its own,
    // or the step would run again and make 61 into 611.
    for (auto ending : {".json", ".last"}) DeleteFile(File(std::string("ProfileMetadata") + ending));
    EXPECT_EQ(Open()->LoadData<WalletData>()->Turn, 61) << "it was up to date";

    // The last good copy is from before the update.
    WriteFileWhole(File("LD-BagData.json"), "x");
    Log::Capture log;
    EXPECT_EQ(Open()->LoadData<BagData>()->Turn, 61) << log.Text();
    // The restored record was upgraded once more from the old copy. A further start must not
    // repeat that.
    EXPECT_EQ(Open()->LoadData<BagData>()->Turn, 61);
}

TEST_F(Profile, TakesOverTheFilesOfOldVersionsOnce) {
    // The file lies directly in the save folder, not in the folder of the default profile, and
    // names no version. So even the step from 0.1.0 applies, and 8 becomes 81.
    WriteFileWhole(config.Folder + "/LD-WalletData.json", R"({"Turn": 8, "Balances": {"gold": 3}})");
    migrations = {std::make_shared<Step<WalletData>>("0.1.0", "0.2.0", "old")};
    auto data = Open();
    EXPECT_EQ(data->LoadData<WalletData>()->Turn, 81);
    EXPECT_EQ(data->LoadData<WalletData>()->Balances["gold"], 3);
    EXPECT_TRUE(FileExists(config.Folder + "/LD-WalletData.json")) << "the original stays";
    data->DeleteCurrentProfile().Result();
    // The old file is still there, but after the profile was deleted it must not bring the
    // progress back.
    EXPECT_EQ(Open()->LoadData<WalletData>()->Turn, 0);
}

// ---- Backups

TEST_F(Profile, GoesToTheCloudAndBack) {
    config.EncryptionKey = "a secret";
    auto data = Open();
    data->LoadData<WalletData>()->Turn = 3;
    data->LoadData<DeviceData>()->Language = "vi";
    data->SaveNow();
    data->IncrementBackupVersion();
    RunUntilDone(loop, data->SaveCurrentProfileMetadataAsync());
    BackupData backup = data->GetProfileDataForBackupAsync().Result();
    ASSERT_EQ(backup.size(), 1) << "what belongs to the device stays there";
    EXPECT_EQ(backup.begin()->first, "LD-WalletData");
    EXPECT_EQ(Open()->GetCurrentProfileMetadata()->BackupVersion, 1);
    EXPECT_NE(ReadFile(File("ProfileMetadata.json")).find("\"backupVersion\":1"), std::string::npos);

    data->DeleteCurrentProfile().Result();
    // A key that belongs to no record is passed over, and BagData is accepted without the LD- in
    // front.
    backup["LD-Unknown"] = "{}";
    backup["BagData"] = R"({"Turn": 4})";
    data->ApplyBackupDataAsync(backup, {}).Result();
    auto after = Open();
    EXPECT_EQ(after->LoadData<WalletData>()->Turn, 3);
    EXPECT_EQ(after->LoadData<BagData>()->Turn, 4);
    // Deleting the profile removed the "vi", and the backup didn't contain the language, so the
    // default is back.
    EXPECT_EQ(after->LoadData<DeviceData>()->Language, "en");

    // The wallet is fine but the bag is cut off. All records have to be read before the first is
    // replaced, or the wallet would become 9.
    backup = {{"WalletData", R"({"Turn": 9})"}, {"BagData", "{\"Turn\": "}};
    EXPECT_THROW(after->ApplyBackupDataAsync(backup, {}).Result(), Error);
    EXPECT_EQ(Open()->LoadData<WalletData>()->Turn, 3) << "a damaged backup changes nothing";
}

// A backup's records and metadata are restored together: from an older version, from another player, or not at all.
TEST_F(Profile, TakesOverAWholeBackup) {
    migrations = {std::make_shared<Step<WalletData>>("0.4.0", "0.5.0", "wallet")};
    auto data = Open();
    data->LoadData<WalletData>()->Turn = 3;
    data->LoadData<BagData>()->Turn = 3;
    data->LoadData<DeviceData>()->Language = "vi";
    BackupData backup{{"LD-WalletData", R"({"Turn": 7})"}};
    ProfileMetadata cloud{.ProfileId = "default", .GameVersion = "0.4.2", .BackupVersion = 9};
    cloud.DataKeys = {"LD-WalletData", "LD-LongGone"};

    // A backup from a newer game than the 0.5.0 running here is refused, because no migration
    // leads back.
    cloud.GameVersion = "0.6.0";
    EXPECT_THROW(data->ApplyBackupDataAsync(backup, cloud).Result(), Error);
    cloud.GameVersion = "0.4.2";
    // The metadata names a wallet, but no records came with it. Applying that would wipe the
    // progress.
    EXPECT_THROW(data->ApplyBackupDataAsync({}, cloud).Result(), Error);
    EXPECT_EQ(data->LoadData<WalletData>()->Turn, 3);

    data->ApplyBackupDataAsync(backup, cloud).Result();
    Log::Capture log;
    // The same checks run on the services that took the backup over and on newly opened ones that
    // read the disk. The second pointer was released from its owner, so the loop deletes it.
    for (auto* now : {data.get(), Open().release()}) {
        EXPECT_EQ(now->LoadData<WalletData>()->Turn, 71) << "brought to this version";
        EXPECT_EQ(now->LoadData<BagData>()->Turn, 0) << "the other player had none";
        EXPECT_EQ(now->LoadData<DeviceData>()->Language, "vi");
        EXPECT_EQ(now->GetCurrentProfileMetadata()->BackupVersion, 9);
        if (now != data.get()) delete now;
    }
    EXPECT_EQ(log.Text(), "");
}

} // namespace
} // namespace Kit
