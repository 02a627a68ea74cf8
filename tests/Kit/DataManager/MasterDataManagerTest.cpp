// Start sequence: tables, records, managers.
#include "Kit/DataManager/MasterDataManager.h"

#include "Engine/Async/Background.h"
#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Files.h"
#include "Engine/Services/Device.h"
#include "Kit/DataManager/ApplicationService.h"
#include "Kit/DataManager/Blueprints.h"
#include "Kit/DataManager/DataManagerInstaller.h"
#include "Kit/Utilities/ApplicationVersionService.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <unistd.h>

namespace Kit {
namespace {

// Runs the start, reload and end of a small game with two managers, built from the same installers
// as the program. The tower reads the purse's record when it starts, although it is bound first,
// so the tests fail if a manager starts before all records are there. Counters and a signal
// subscription in the tower show how often it started, ended and listens. The later tests advance
// clock and loop by hand and open second services on the same folder to see what a killed game
// would leave behind. Those services are released and the container disposed before the folder is
// deleted.
struct TowerData {
    int Floor = 1;
    std::vector<std::string> Keys;
    REFLECT(TowerData, Floor, Keys)
};
struct PurseData {
    int Coins = 10;
    REFLECT(PurseData, Coins)
};

struct PurseManager : BaseDataManager<PurseData> {
    int Earn(int coins) { return Data->Coins += coins; }
};
struct ClimbSignal {};
struct TowerManager : BaseDataManager<TowerData> {
    TowerManager(PurseManager& purse, SignalBus& bus) : purse(purse), bus(bus) {}

    void OnDataInitialized() override {
        ++Started;
        // Follows a pointer that belongs to another manager, which is null until that manager was
        // given its record.
        CoinsAtStart = purse.Data->Coins;
        // The subscription is kept with the manager. If a reload didn't end it, one signal would
        // raise Floor twice.
        subscriptions += bus.Subscribe<ClimbSignal>([this] { ++Data->Floor; });
    }
    void Dispose() override { ++Ended; }

    int Started = 0, Ended = 0, CoinsAtStart = 0;
    PurseManager& purse;
    SignalBus& bus;
};

// A game with two managers, of which the wallet registers last.
struct MasterData : testing::Test {
    MasterData() {
        InstallApplicationServices(game);
        InstallDataManager(game);
        game.Rebind<LocalSaveConfig>().FromInstance(config);
        game.DeclareSignal<ClimbSignal>();
        game.Bind<TowerManager>();
        game.Bind<PurseManager>();
    }
    MasterDataManager& Master() { return game.Resolve<MasterDataManager>(); }

    // Declared before the container and so destroyed after it. Tests change it after it was bound,
    // and the services must see the change.
    LocalSaveConfig config{.Folder = ""};
    Container game;
};

TEST_F(MasterData, GivesAllRecordsBeforeAnyManagerStarts) {
    auto& tower = game.Resolve<TowerManager>();
    EXPECT_EQ(tower.Data, nullptr);
    // Asked for before any record exists. The task is completed by the initialization, with the
    // same record that the manager holds.
    auto waiting = Master().Get<PurseData>();
    int told = 0;
    auto subscription = game.Signals().Subscribe<MasterDataReadySignal>([&] { ++told; });

    // Three requests to initialize, of which one is not awaited, must lead to a single start and a
    // single signal.
    Master().Initialize().Forget();
    Master().InitializeAllRegisteredDataManagers().Result();
    Master().InitializeAllRegisteredDataManagers().Result();

    EXPECT_EQ(tower.CoinsAtStart, 10);
    EXPECT_EQ(tower.Started, 1);
    EXPECT_EQ(told, 1);
    EXPECT_EQ(waiting.Result(), game.Resolve<PurseManager>().Data);
}

TEST_F(MasterData, MakesLateManagersReadyAtOnce) {
    Master().InitializeAllRegisteredDataManagers().Result();
    EXPECT_EQ(game.Resolve<TowerManager>().CoinsAtStart, 10);
    // This manager is created after the initialization, so it has to get its record as it is
    // resolved: 10 coins and 5 make 15.
    auto scene = game.CreateChild();
    scene->Bind<PurseManager>();
    EXPECT_EQ(scene->Resolve<PurseManager>().Earn(5), 15);
    scene.reset();
    // The child container took its manager with it. If the master still had it in its list, the
    // reload would reach a destroyed object.
    Master().ReloadAllDataManager().Result(); // the scene's manager is forgotten
}

TEST_F(MasterData, StartsTheSameManagersAnewFromWhatIsSaved) {
    auto& tower = game.Resolve<TowerManager>();
    Master().InitializeAllRegisteredDataManagers().Result();
    game.Resolve<PurseManager>().Earn(7);
    tower.Data->Keys = {"gate"};

    // The test doesn't save by itself, so the 17 coins and the key are there afterwards only if
    // the reload keeps the current state first.
    Master().ReloadAllDataManager().Result();
    game.Signals().Fire<ClimbSignal>();
    EXPECT_EQ(tower.Started, 2);
    EXPECT_EQ(tower.Ended, 1);
    EXPECT_EQ(tower.CoinsAtStart, 17);
    // One signal after the reload raises 1 to 2. With the former subscription still alive it would
    // be 3.
    EXPECT_EQ(tower.Data->Floor, 2) << "only the new subscription counts";
    EXPECT_EQ(tower.Data->Keys, std::vector<std::string>{"gate"});

    // Clearing drops what was saved, so both records are back at their defaults, 1 floor and 10
    // coins.
    Master().ClearAndReloadAllDataManager().Result();
    EXPECT_EQ(tower.Data->Floor, 1);
    EXPECT_EQ(tower.CoinsAtStart, 10);
}

// The studio's tables are still on their way.
TEST(MasterDataManager, EndsWhileItLoads) {
    // Loop, network, config and task are declared outside the inner block, because they must
    // outlive the container that uses them.
    Loop loop;
    LocalNetwork network;
    BlueprintConfig tables{.CatalogAddress = "https://studio"};
    Task<> loading;
    {
        Container game;
        InstallApplicationServices(game);
        InstallDataManager(game);
        game.Bind<INetwork>().FromInstance(network);
        game.Rebind<LocalSaveConfig>().FromInstance(std::make_shared<LocalSaveConfig>(LocalSaveConfig{.Folder = ""}));
        game.Rebind<BlueprintConfig>().FromInstance(tables);
        loading = game.Resolve<MasterDataManager>().InitializeAllRegisteredDataManagers();
        EXPECT_FALSE(loading.IsDone());
    }
    EXPECT_TRUE(loading.IsDone());
    EXPECT_THROW(loading.Result(), Cancelled);
    // Whatever is still queued runs in these frames, after the container is gone, and must not
    // touch it.
    for (int frame = 0; frame < 9; ++frame) loop.Update(1);
}

// A save that fails is signalled once, and once when it works again.
TEST_F(MasterData, TellsOfADiskThatIsFull) {
    const std::string blocked = testing::TempDir() + "full-" + std::to_string(::getpid());
    WriteFileWhole(blocked, "a file where the folder should be");
    // A folder below a plain file can't be created, so every save fails until that file is
    // deleted.
    config.Folder = blocked + "/save";
    Loop loop;
    Log::Capture log;
    std::vector<bool> told;
    auto following =
        game.Signals().Subscribe<SaveTroubleSignal>([&](auto& trouble) { told.push_back(trouble.IsFailing); });
    Clock::Set({2025, 1, 31, 8, 0, 0, DateKind::Utc});
    game.Start();
    Master().InitializeAllRegisteredDataManagers().Result(); // the game begins all the same
    auto play = [&](int coins) {
        game.Resolve<PurseManager>().Earn(coins);
        for (int second = 0; second < 100; ++second) {
            Clock::Advance(1);
            game.Tick();
            // A save takes several frames. The loop runs until it is finished, and at least once,
            // before the clock moves to the next second.
            do loop.Update(1);
            while (game.Resolve<IHandleLocalDataServices>().IsSavingCurrentProfile());
        }
    };
    game.Resolve<IHandleLocalDataServices>().SaveCurrentProfile().Forget();
    play(1);
    // A hundred seconds went by on a disk that takes nothing, and still there is one signal, not
    // one for each attempt.
    EXPECT_EQ(told, std::vector<bool>{true});
    EXPECT_TRUE(log.Contains("A task that nobody awaits has failed")) << log.Text();
    EXPECT_EQ(log.Count(Log::Level::Error), 0) << log.Text(); // the program does nothing wrong
    DeleteFile(blocked);
    play(2);
    EXPECT_EQ(told, (std::vector<bool>{true, false}));
    // The first services stay open and are not asked to save, so this reads what a killed game
    // would have left: 10, 1 and 2 coins make 13.
    auto killed = MakeLocalDataServices(config, "9");
    killed->InitializeAsync().Result();
    EXPECT_EQ(killed->LoadData<PurseData>()->Coins, 13);
    Clock::Reset();
    killed.reset();
    game.Dispose();
    std::filesystem::remove_all(blocked);
}

TEST_F(MasterData, SavesWhileTheGameRuns) {
    config.Folder = testing::TempDir() + "playing-" + std::to_string(::getpid());
    std::filesystem::remove_all(config.Folder);
    Loop loop;
    Clock::Set({2025, 1, 31, 8, 0, 0, DateKind::Utc});
    game.Start();
    Master().InitializeAllRegisteredDataManagers().Result();
    game.Resolve<PurseManager>().Earn(1);
    auto& data = game.Resolve<IHandleLocalDataServices>();
    for (int second = 0; second < 60; ++second) {
        Clock::Advance(1);
        game.Tick();
        do loop.Update(1);
        while (data.IsSavingCurrentProfile());
    }
    // The coins changed once, so a minute of play may count one save, however often the game looks
    // for changes.
    EXPECT_EQ(data.GetCurrentProfileMetadata()->SaveCount, 1) << "only what has changed";
    auto killed = MakeLocalDataServices(config, "9");
    killed->InitializeAsync().Result();
    EXPECT_EQ(killed->LoadData<PurseData>()->Coins, 11);
    Clock::Reset();
    killed.reset();
    game.Dispose();
    std::filesystem::remove_all(config.Folder);
}

TEST_F(MasterData, SavesWhenThePlayerLeaves) {
    config.Folder = testing::TempDir() + "leaving-" + std::to_string(::getpid());
    std::filesystem::remove_all(config.Folder);
    // Reads the coins from disk through services of its own, so unsaved changes in the running
    // game don't show.
    auto coins = [&] {
        auto data = MakeLocalDataServices(config, "9");
        data->InitializeAsync().Result();
        return data->LoadData<PurseData>()->Coins;
    };
    // Collects two signals in one list to check their order: a pause as 1 or 0, and the time away
    // in seconds.
    std::vector<double> away;
    auto& bus = game.Signals();
    auto returned =
        bus.Subscribe<UpdateTimeAfterFocusSignal>([&](auto& signal) { away.push_back(signal.MinimizeTime); });
    auto paused = bus.Subscribe<ApplicationPauseSignal>([&](auto& signal) { away.push_back(signal.IsPaused); });
    game.Start();
    Master().InitializeAllRegisteredDataManagers().Result();
    Clock::Set({2025, 1, 31, 8, 0, 0, DateKind::Utc});
    game.Resolve<PurseManager>().Earn(1);
    // No frame runs between this and the check below. The save must be finished when the call
    // returns, as the system may end a program in the background.
    OnBackground(true);
    EXPECT_EQ(coins(), 11);
    Clock::Advance(90);
    Clock::SetLocalOffset(TimeSpan::Hours(9)); // another time zone
    OnBackground(false);
    // Paused, 90 seconds away, resumed. The nine hours of the new time zone must not count as time
    // away.
    EXPECT_EQ(away, (std::vector<double>{1, 90, 0}));
    OnBackground(true);
    Clock::Set({2025, 1, 30, 8, 0, 0, DateKind::Utc}); // the clock was set back
    OnBackground(false);
    // The clock now shows a time more than a day before the player left. The time away must be 0,
    // not negative.
    EXPECT_EQ(away[4], 0);
    Clock::Reset();
    game.Resolve<PurseManager>().Earn(1);
    game.Dispose(); // the game ends
    // Disposing the container has to save the last coin: 10, 1 and 1 make 12.
    EXPECT_EQ(coins(), 12);
    std::filesystem::remove_all(config.Folder);
}

} // namespace
} // namespace Kit
