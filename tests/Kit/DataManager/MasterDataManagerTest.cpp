// How the game's data comes to life: tables, records, managers.
#include "Kit/DataManager/MasterDataManager.h"

#include "Engine/Base/Log.h"
#include "Engine/Data/Files.h"
#include "Engine/Scene/Assets.h"
#include "Kit/DataManager/Blueprints.h"
#include "Kit/DataManager/DataManagerInstaller.h"
#include "Kit/Utilities/ApplicationVersionService.h"

#include <gtest/gtest.h>

namespace Kit {
namespace {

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
        CoinsAtStart = purse.Data->Coins;
        subscriptions += bus.Subscribe<ClimbSignal>([this] { ++Data->Floor; });
    }
    void Dispose() override { ++Ended; }

    int Started = 0, Ended = 0, CoinsAtStart = 0;
    PurseManager& purse;
    SignalBus& bus;
};

// A game with two managers, whose purse registers last.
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

    LocalSaveConfig config{.Folder = ""};
    Container game;
};

TEST_F(MasterData, GivesAllRecordsBeforeAnyManagerStarts) {
    auto& tower = game.Resolve<TowerManager>();
    EXPECT_EQ(tower.Data, nullptr);
    auto waiting = Master().Get<PurseData>();
    int told = 0;
    auto subscription = game.Signals().Subscribe<MasterDataReadySignal>([&] { ++told; });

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
    auto scene = game.CreateChild();
    scene->Bind<PurseManager>();
    EXPECT_EQ(scene->Resolve<PurseManager>().Earn(5), 15);
    scene.reset();
    Master().ReloadAllDataManager().Result(); // the scene's manager is forgotten
}

TEST_F(MasterData, StartsTheSameManagersAnewFromWhatIsSaved) {
    auto& tower = game.Resolve<TowerManager>();
    Master().InitializeAllRegisteredDataManagers().Result();
    game.Resolve<PurseManager>().Earn(7);
    tower.Data->Keys = {"gate"};

    Master().ReloadAllDataManager().Result();
    game.Signals().Fire<ClimbSignal>();
    EXPECT_EQ(tower.Started, 2);
    EXPECT_EQ(tower.Ended, 1);
    EXPECT_EQ(tower.CoinsAtStart, 17);
    EXPECT_EQ(tower.Data->Floor, 2) << "only the new subscription counts";
    EXPECT_EQ(tower.Data->Keys, std::vector<std::string>{"gate"});

    Master().ClearAndReloadAllDataManager().Result();
    EXPECT_EQ(tower.Data->Floor, 1);
    EXPECT_EQ(tower.CoinsAtStart, 10);
}

} // namespace
} // namespace Kit
