// Several devices of one player, one cloud, and every possible failure between them. Progress is only ever replaced by
// newer progress, or by the player's choice.
#include "Kit/Backup/BackupManager.h"

#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Files.h"
#include "Engine/Services/Cloud.h"
#include "Engine/Services/Device.h"
#include "Kit/Utilities/LogService.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <thread>
#include <unistd.h>

namespace Kit {
namespace {

// Plays whole devices against one cloud folder, with a step count as the only progress. A Phone
// builds the game's services over its own profile folder, and its calls to the cloud pass through
// RoughCloud, which can spoil one of them by number. Creating a Phone with a known name restarts
// that device, and leaving its scope kills it. The fixture owns the loop that all of them run on,
// and the profile folder is a global setting, so the Phone created last determines it.
struct TravelData {
    int Steps = 0;
    REFLECT(TravelData, Steps)
};

// Refused and Never strike before the cloud is touched. AnswerLost and AnswerLate strike after the
// work is done, so the cloud has changed while the caller does not know it. AnswerLate works only
// for calls without a result.
enum class Trouble { None, Refused, AnswerLost, AnswerLate, Never };

// A cloud save that fails at the nth call.
struct RoughCloud final : ICloudSave {
    explicit RoughCloud(ICloudSave& cloud) : cloud(cloud) {}

    template<class T> Task<T> Call(std::function<Task<T>()> work) {
        // Calls count from 1, so a TroubleAt of 0 never matches. Just the one call is hit and
        // later ones pass; a test sets Calls back to 0 to count from its next call.
        const Trouble now = ++Calls == TroubleAt ? Kind : Trouble::None;
        if (now == Trouble::Refused) throw ServiceError(1, "refused");
        if (now == Trouble::Never) co_await silence.AsTask();
        if constexpr (std::is_void_v<T>) {
            co_await work();
            if (now == Trouble::AnswerLost) throw ServiceError(0, "lost");
            if (now == Trouble::AnswerLate) co_await silence.AsTask();
        } else {
            T answer = co_await work();
            if (now == Trouble::AnswerLost) throw ServiceError(0, "lost");
            co_return answer;
        }
    }
    using Texts = OrderedMap<std::string, std::string>;
    Task<> Save(Texts values) override {
        // The values are captured by copy, because the call may still be suspended long after Save
        // has returned.
        return Call<void>([=, this] { return cloud.Save(values); });
    }
    Task<Texts> Load(std::vector<std::string> keys) override {
        return Call<Texts>([=, this] { return cloud.Load(keys); });
    }
    // Delete and LoadShared are passed on without counting, so they neither fail nor shift the
    // numbers the tests aim at.
    Task<> Delete(std::string key) override { return cloud.Delete(key); }
    Task<Texts> LoadShared(std::string item, std::vector<std::string> keys) override {
        return cloud.LoadShared(item, keys);
    }

    ICloudSave& cloud;
    int Calls = 0, TroubleAt = 0;
    Trouble Kind = Trouble::None;
    // Holds back both Never and AnswerLate until a test sets it.
    CompletionSource<> silence;
};

struct Backups : testing::Test {
    Backups() {
        std::filesystem::remove_all(root);
        SetCloudFolder(root + "/cloud");
    }
    ~Backups() override {
        SetCloudFolder("");
        SetProfileFolder(usual);
        std::filesystem::remove_all(root);
    }

    template<class T> T Finish(Task<T> task) {
        // Up to 5000 s of game time, enough for every timeout to run out. The pauses after the
        // first steps give the writing threads real time, since game time alone would race ahead
        // of them.
        for (int i = 0; i < 20'000 && !task.IsDone(); ++i) {
            loop.Update(0.25f);
            if (i > 20)
                std::this_thread::sleep_for(std::chrono::microseconds(50)); // records are written beside the game
        }
        if (!task.IsDone()) throw Error("It does not end");
        return task.Result();
    }

    std::string folders = std::filesystem::exists("/dev/shm") ? "/dev/shm/" : testing::TempDir();
    // The process id keeps test runs that go on side by side apart. `usual` is read before the
    // first Phone changes the profile folder, so the destructor can put it back.
    std::string root = folders + "backups-" + std::to_string(::getpid()), usual = ProfileFolder();
    Loop loop;
    Log::Capture log;
};

// A device with the game on it. Destroying the object kills the game.
struct Phone {
    Phone(Backups& test, const std::string& name, const std::string& token = "me") : test(test) {
        // Must come first: the save folder below is taken from the current profile folder.
        SetProfileFolder(test.root + "/" + name);
        account = std::make_unique<LocalAccount>();
        device = std::make_unique<LocalDevice>();
        save = std::make_unique<LocalCloudSave>(*account);
        cloud = std::make_unique<RoughCloud>(*save);
        auth = MakeUGSAuthService(*account);
        data = MakeLocalDataServices({.Folder = ProfileFolder() + "/save"}, BuildInformation::Current().Version);
        provider = MakeUGSBackupProvider(*cloud, config, logs);
        bus.Declare<BackupConflictSignal>();
        bus.Declare<BackupNeedsUpdateSignal>();
        followingUpdates = bus.Subscribe<BackupNeedsUpdateSignal>([this](BackupNeedsUpdateSignal signal) {
            NeededVersion = signal.GameVersion;
            signal.Seen.Set();
        });
        asking = bus.Subscribe<BackupConflictSignal>([this](const BackupConflictSignal& signal) {
            ++Questions;
            CompletionSource<ConflictChoice> answer = signal.Resolution;
            // Without an Answer the question stays open, as with a player who does not react. The
            // check has to end all the same.
            if (Answer) answer.Set(*Answer);
        });
        backup = std::make_unique<BackupManager>(*provider, *data, *auth, config, logs, bus, network, *device);
        test.Finish(data->InitializeAsync());
        // A restarted device finds its session and does not sign in again. An empty token leaves a
        // new device signed out.
        if (!test.Finish(auth->InitializeAsync()).IsSuccess && !token.empty()) SignIn(token);
    }
    void SignIn(const std::string& token) {
        ASSERT_TRUE(test.Finish(auth->SignInWithProviderAsync(AuthProvider::Apple, token)).IsSuccess);
    }

    int Steps() { return data->LoadData<TravelData>()->Steps; }
    void Walk(int to) {
        data->LoadData<TravelData>()->Steps = to;
        data->SaveNow();
    }
    void Leave() { test.Finish(backup->BackupCurrentProfileAsync(true)); }
    RecoveryOutcome Check() { return test.Finish(backup->CheckAndRecoverAsync()).Outcome; }

    Backups& test;
    std::unique_ptr<LocalAccount> account;
    std::unique_ptr<LocalDevice> device;
    std::unique_ptr<LocalCloudSave> save;
    std::unique_ptr<RoughCloud> cloud;
    std::unique_ptr<IAuthService> auth;
    std::unique_ptr<IHandleLocalDataServices> data;
    std::unique_ptr<IBackupProvider> provider;
    BackupConfig config;
    LogService logs;
    SignalBus bus;
    LocalNetwork network;
    Subscription asking, followingUpdates;
    // Declared after everything it refers to, so it is destroyed first, while the services, the
    // bus and the network still exist.
    std::unique_ptr<BackupManager> backup;

    std::optional<ConflictChoice> Answer;
    int Questions = 0;
    std::string NeededVersion;
};

TEST_F(Backups, ProgressFollowsThePlayerToAnotherPhone) {
    Phone old(*this, "old");
    old.Walk(10);
    EXPECT_EQ(old.Check(), RecoveryOutcome::NoBackup);
    // Finding no backup, the check has made the first one itself. That is why the next check is in
    // sync.
    EXPECT_EQ(old.data->GetCurrentProfileMetadata()->BackupVersion, 1);
    EXPECT_EQ(old.Check(), RecoveryOutcome::InSync);
    old.Walk(20);
    old.Leave();

    Phone fresh(*this, "fresh");
    EXPECT_EQ(fresh.Steps(), 0);
    // The new device has no progress of its own, so the backup is taken over without a question.
    EXPECT_EQ(fresh.Check(), RecoveryOutcome::Restored);
    EXPECT_EQ(fresh.Steps(), 20);
    EXPECT_EQ(fresh.Questions, 0);
    EXPECT_EQ(fresh.Check(), RecoveryOutcome::InSync);
}

// Both devices have changes. Neither may replace the other without asking, whatever their version numbers are.
TEST_F(Backups, TheOwnerDecidesBetweenTwo) {
    for (auto choice : {std::optional(ConflictChoice::KeepLocal), std::optional(ConflictChoice::KeepCloud),
                        std::optional<ConflictChoice>()}) {
        std::filesystem::remove_all(root);
        Phone a(*this, "a");
        a.Walk(10);
        a.Check();
        Phone b(*this, "b");
        b.Check();
        b.Walk(22);
        b.Leave(); // version 2
        a.Walk(31);
        // The cloud has version 2 from b, while a last saw version 1. Uploading 31 now would wipe
        // out b's 22, so nothing is sent, which c confirms below.
        a.Leave(); // has version 1, and sees that somebody else was there
        EXPECT_EQ(a.Questions, 0) << "nobody looks at a game that is left";
        Phone c(*this, "c");
        c.Check();
        EXPECT_EQ(c.Steps(), 22);

        a.Answer = choice;
        EXPECT_EQ(a.Check(), RecoveryOutcome::ConflictResolved);
        EXPECT_EQ(a.Questions, 1);
        EXPECT_EQ(a.Steps(), choice == ConflictChoice::KeepCloud ? 22 : 31);
        // An unanswered question changes nothing, and comes again.
        EXPECT_EQ(a.Check(), choice ? RecoveryOutcome::InSync : RecoveryOutcome::ConflictResolved);

        // If a kept its own progress, its 31 is now the backup and b takes it over. In the other
        // two cases the cloud still has b's 22.
        b.Answer = ConflictChoice::KeepCloud;
        b.Check();
        EXPECT_EQ(b.Steps(), choice == ConflictChoice::KeepLocal ? 31 : 22);
    }
}

// Staged release: the new device still has the old version of the game, and gets the new one after some hours of play.
TEST_F(Backups, ABackupOfANewerVersionWaitsForTheUpdate) {
    const BuildInformation old = BuildInformation::Current();
    BuildInformation newer = old;
    newer.Version = "0.6.0";
    // Set before the Phone is made, because its data services take the version when they are
    // created.
    BuildInformation::Set(newer);
    {
        Phone updated(*this, "updated");
        updated.Walk(50);
        updated.Check();
    }
    BuildInformation::Set(old);
    {
        Phone fresh(*this, "fresh");
        fresh.Check();
        EXPECT_EQ(fresh.NeededVersion, "0.6.0");
        // The player goes on with the old version. Neither leaving nor checking may replace these
        // 3 steps or the 50 in the cloud, and the hint is not repeated.
        fresh.Walk(3);
        fresh.NeededVersion.clear();
        fresh.Leave();
        fresh.Check();
        EXPECT_EQ(fresh.Steps(), 3);
        EXPECT_EQ(fresh.NeededVersion, "") << "once is enough";
    }
    BuildInformation::Set(newer);
    // The unanswered first round keeps the 3 steps and leaves the question open. The second round
    // restarts the same device, is asked again and takes the 50.
    for (auto choice : {std::optional<ConflictChoice>(), std::optional(ConflictChoice::KeepCloud)}) {
        Phone fresh(*this, "fresh");
        fresh.Answer = choice;
        fresh.Check();
        EXPECT_EQ(fresh.Questions, 1);
        EXPECT_EQ(fresh.Steps(), choice ? 50 : 3);
    }
    BuildInformation::Set(old);
}

// A player who alternates between two devices is never asked.
TEST_F(Backups, ByTurnsThereIsNothingToAsk) {
    Phone a(*this, "a"), b(*this, "b");
    for (int steps = 1; steps < 6; ++steps) {
        Phone& phone = steps % 2 ? a : b;
        phone.Check();
        // Each device takes over what the other has just left: in round 3, a has 1 step of its own
        // and gets the 2 of b.
        EXPECT_EQ(phone.Steps(), steps - 1);
        phone.Walk(steps);
        phone.Leave();
    }
    EXPECT_EQ(a.Questions + b.Questions, 0);
}

TEST_F(Backups, EqualNumbersOfTwoPhonesAreNoAgreement) {
    Phone a(*this, "a"), b(*this, "b");
    a.Walk(10);
    a.Check();
    // This device was offline when it was new, and has counted its own versions.
    b.data->GetCurrentProfileMetadata()->BackupVersion = 1;
    b.Walk(99);
    b.Answer = ConflictChoice::KeepCloud;
    // Both sides say version 1, but one has 99 steps and the other 10. A comparison of the numbers
    // alone would report them as in sync and hide the difference.
    EXPECT_EQ(b.Check(), RecoveryOutcome::ConflictResolved);
    EXPECT_EQ(b.Steps(), 10);
}

// Every call of a backup and of a restore fails in every way, and the game may be killed right then.
TEST_F(Backups, NothingIsLostWhateverFails) {
    for (Trouble trouble : {Trouble::Refused, Trouble::AnswerLost, Trouble::Never}) {
        for (int at = 1; at <= 3; ++at) {
            for (bool killed : {false, true}) {
                SCOPED_TRACE(Format("trouble {0} at call {1}, killed: {2}", int(trouble), at, killed));
                std::filesystem::remove_all(root);
                {
                    Phone a(*this, "a");
                    a.Walk(10);
                    a.Check();
                    a.Walk(20);
                    // Armed after the first backup, so that the trouble hits the second one, which
                    // carries the 20 steps.
                    a.cloud->Calls = 0, a.cloud->TroubleAt = at, a.cloud->Kind = trouble;
                    Task<> leaving = a.backup->BackupCurrentProfileAsync(true);
                    if (killed) {
                        // Small steps, so that the game is stopped close to the chosen call. The
                        // short sleeps let the files be written meanwhile.
                        for (int i = 0; i < 200 && a.cloud->Calls < at; ++i) loop.Update(0.01f), ::usleep(100);
                        loop.Update(0.01f);
                    } else {
                        Finish(leaving); // it never hangs, and never throws
                        EXPECT_EQ(a.Steps(), 20);
                        a.Leave(); // the next one is fine
                        EXPECT_EQ(a.Questions, 0);
                    }
                }
                Phone again(*this, "a");
                // The restarted device may find its last upload absent, partial or complete. In
                // each case it must recognize its own work and keep the 20 steps.
                again.Check();
                EXPECT_EQ(again.Questions, 0) << "it was his own backup";
                EXPECT_EQ(again.Steps(), 20);
                again.Leave();

                // The same on the way down.
                {
                    Phone b(*this, "b");
                    b.cloud->TroubleAt = at, b.cloud->Kind = trouble;
                    Task<RecoveryResult> check = b.backup->CheckAndRecoverAsync();
                    if (killed) {
                        for (int i = 0; i < 5; ++i) loop.Update(0.01f);
                    } else if (at <= 2) {
                        EXPECT_EQ(Finish(check).Outcome, RecoveryOutcome::Failed);
                        EXPECT_EQ(b.Steps(), 0);
                        b.Check();
                        EXPECT_EQ(b.Steps(), 20);
                    }
                }
                Phone b(*this, "b");
                b.Check();
                EXPECT_EQ(b.Steps(), 20);
                EXPECT_EQ(b.Questions, 0);
            }
        }
    }
}

// The answer to one backup was lost, and the next one was interrupted: both still count as this device's own.
TEST_F(Backups, TwoThatWereCutOffAreNoConflict) {
    for (int at = 1; at <= 3; ++at) {
        SCOPED_TRACE(at);
        std::filesystem::remove_all(root);
        int steps = 10;
        auto playAndDie = [&](Trouble trouble, int call) {
            Phone a(*this, "a");
            a.Check();
            EXPECT_EQ(a.Questions, 0);
            // Each round adds 10 steps: 20, 30, 40 and 50 after the four calls below. The last
            // Phone must still have the 50.
            a.Walk(steps += 10);
            a.cloud->Calls = 0, a.cloud->TroubleAt = call, a.cloud->Kind = trouble;
            Task<> leaving = a.backup->BackupCurrentProfileAsync(true);
            for (int i = 0; i < 200 && a.cloud->Calls < call; ++i) loop.Update(0.01f), ::usleep(100);
            // A few more steps let the result of the chosen call arrive before the Phone is
            // destroyed.
            for (int i = 0; i < 5; ++i) loop.Update(0.01f);
        };
        // With Trouble::None nothing is disturbed; the first backup gets its time and is the base
        // for the rounds that are cut off.
        playAndDie(Trouble::None, 4);
        playAndDie(Trouble::AnswerLost, 3);
        playAndDie(Trouble::Never, at);
        playAndDie(Trouble::Never, 3);
        Phone a(*this, "a");
        a.Check();
        EXPECT_EQ(a.Questions, 0);
        EXPECT_EQ(a.Steps(), steps);
    }
}

// Killed between signing in to another account and restoring its backup: neither account's progress may replace the
// other's.
TEST_F(Backups, AnotherPlayersProgressIsNotOverwritten) {
    {
        Phone his(*this, "his", "him");
        his.Walk(500);
        his.Check();
    }
    Phone mine(*this, "mine", "me");
    mine.Walk(7);
    mine.Check();
    mine.Walk(8); // this step is nowhere else
    mine.SignIn("him");
    // The progress on the device still belongs to "me". Leaving must not upload the 8 steps to the
    // account that is signed in now.
    mine.Leave();
    mine.Answer = ConflictChoice::KeepCloud;
    EXPECT_EQ(mine.Check(), RecoveryOutcome::ConflictResolved);
    EXPECT_EQ(mine.Steps(), 500);

    // the normal case
    mine.SignIn("me");
    // The last backup of "me" has 7 steps. The eighth was never uploaded and was given up by the
    // choice of KeepCloud.
    Finish(mine.backup->RestoreProfileAsync("default"));
    EXPECT_EQ(mine.Steps(), 7);
    EXPECT_EQ(mine.Check(), RecoveryOutcome::InSync);
}

// The player signs in to another account during a backup: the rest of it must not reach that account.
TEST_F(Backups, NobodysBackupEndsAsAnothers) {
    Phone his(*this, "his", "him");
    his.Walk(500);
    his.Check();
    for (int at : {2, 3}) { // the records, the manifest
        Phone mine(*this, "mine" + std::to_string(at), "me");
        mine.Check();
        mine.Walk(at);
        mine.cloud->Calls = 0, mine.cloud->TroubleAt = at, mine.cloud->Kind = Trouble::AnswerLate;
        // The backup now hangs in call `at`: its data has reached the account of "me", but the
        // answer is held back. The account changes in this gap, and the released backup must stop
        // there.
        Task<> leaving = mine.backup->BackupCurrentProfileAsync(true);
        for (int i = 0; i < 30; ++i) loop.Update(0.01f);
        EXPECT_EQ(mine.cloud->Calls, at);
        mine.SignIn("him");
        mine.cloud->silence.Set();
        Finish(leaving);
        his.Walk(500 + at);
        his.Check();
        // Had the rest of the backup reached this account, his check would find a foreign version
        // and ask.
        EXPECT_EQ(his.Questions, 0) << "nobody else has played for him";
        his.Leave();
    }
    EXPECT_EQ(his.Steps(), 503);
}

// The start waits for the manifest as long as the caller says, and not at all for an upload.
TEST_F(Backups, ASilentCloudKeepsNobodyWaiting) {
    Phone a(*this, "a");
    a.Walk(10);
    const double begin = loop.RealTime();
    a.cloud->TroubleAt = 1, a.cloud->Kind = Trouble::Never;
    EXPECT_EQ(Finish(a.backup->CheckAndRecoverAsync(4)).Outcome, RecoveryOutcome::Failed);
    // The limit is 4 s. The margin covers the steps of 0.25 s in which Finish advances the loop.
    EXPECT_LT(loop.RealTime() - begin, 4.6);
    // Now the manifest can be read and the upload after it hangs. Finish still has to return,
    // though `silence` is never set.
    a.cloud->Calls = 0, a.cloud->TroubleAt = 2;
    Task<RecoveryResult> check = a.backup->CheckAndRecoverAsync(4);
    for (int i = 0; i < 10; ++i) loop.Update(0.01f);
    EXPECT_EQ(a.backup->Status(), BackupStatus::BackingUp);
    Finish(check);
    // The upload that hung has left no backup behind. The count has passed 2, so this time the
    // upload goes through and the next check is in sync.
    EXPECT_EQ(a.Check(), RecoveryOutcome::NoBackup);
    EXPECT_EQ(a.Check(), RecoveryOutcome::InSync);
}

// A record lost on the device is restored from the cloud.
TEST_F(Backups, ADamagedSaveDoesNotReplaceItsBackup) {
    {
        Phone a(*this, "a");
        a.Walk(10);
        a.Check();
    }
    // Both files of the record are deleted, since one of them alone could bring the 10 steps back.
    for (auto ending : {".json", ".last"}) DeleteFile(root + "/a/save/default/LD-TravelData" + ending);
    Phone a(*this, "a");
    EXPECT_EQ(a.Steps(), 0);
    a.Walk(1);
    // The device knows of its backup, but its progress has restarted from 0. Uploading the 1 step
    // here would destroy the only copy of the 10, so the choice is left to the next check.
    a.Leave();
    a.Answer = ConflictChoice::KeepCloud;
    a.Check();
    EXPECT_EQ(a.Questions, 1);
    EXPECT_EQ(a.Steps(), 10);
}

// A device that lost its backup's origin asks before it replaces its progress.
TEST_F(Backups, AProfileThatForgotItsBackupsAsks) {
    {
        Phone a(*this, "a");
        a.Walk(10);
        a.Check();
        a.Walk(20);
    }
    // The steps survive and just the knowledge of earlier backups is gone. The device cannot tell
    // that the 10 steps in the cloud are its own, so it has to ask.
    for (auto ending : {".json", ".last"}) DeleteFile(root + "/a/save/default/ProfileMetadata" + ending);
    Phone a(*this, "a");
    a.Answer = ConflictChoice::KeepLocal;
    a.Check();
    EXPECT_EQ(a.Questions, 1);
    EXPECT_EQ(a.Steps(), 20);
}

TEST_F(Backups, SignedOutOrOfflineNothingHappens) {
    Phone a(*this, "a", "");
    a.Walk(3);
    EXPECT_EQ(a.Check(), RecoveryOutcome::Offline);
    a.SignIn("me");
    a.network.Answer = EAnswer::Fails;
    EXPECT_EQ(a.Check(), RecoveryOutcome::Offline);
    a.Leave();
    // The network is back before the next check, so the switched-off backup is the only reason
    // left. The manager must notice a change of the configuration made after its creation.
    a.config.enableBackup = false;
    a.network.Answer = EAnswer::Succeeds;
    EXPECT_EQ(a.Check(), RecoveryOutcome::Offline);
    // Being signed out, offline or switched off is found out before the cloud is called, not by a
    // failed call.
    EXPECT_EQ(a.cloud->Calls, 0);
    EXPECT_EQ(a.Steps(), 3);
}

} // namespace
} // namespace Kit
