// The wallet with the game's tables and a real save.
#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Data/Blueprints/Blueprints.h"
#include "Game/Rules/Services/DropTableService.h"
#include "Kit/DataManager/DataManagerInstaller.h"
#include "Kit/DataManager/MasterDataManager.h"
#include "Kit/Utilities/ApplicationVersionService.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <unistd.h>

namespace Game {
namespace {

TEST(SavedWallet, KeepsWhatWasEarnedAndSpent) {
    LocalSaveConfig config;
    // The process id keeps test runs that share a temporary folder apart.
    config.Folder = testing::TempDir() + "wallet-" + std::to_string(::getpid());
    // A save left in this folder would be loaded by the first run.
    std::filesystem::remove_all(config.Folder);
    Loop loop;
    // Each run builds its own container, so the second one can know the 700 gold only from the
    // files of the first.
    for (int run = 0; run < 2; ++run) {
        Container game;
        InstallApplicationServices(game);
        InstallDataManager(game);
        // Has to follow InstallDataManager, whose binding it replaces, and come before Start().
        game.Rebind<LocalSaveConfig>().FromInstance(config);
        BindGameBlueprints(game);
        InstallWallet(game);
        InstallTransactions(game);
        InstallRandomRewards(game);
        game.Start();
        auto& master = game.Resolve<MasterDataManager>();
        master.InitializeAllRegisteredDataManagers().Result();

        auto& wallet = game.Resolve<WalletManager>();
        auto& transactions = game.Resolve<TransactionManager>();
        if (run == 0) {
            TransactionResult chest("chest", game.Resolve<PoolSampler>().Sample("gold_large"));
            transactions.ReceivePayouts(chest).Result();
            // What the chest gives is drawn at random, so the balance is brought to exactly 1000
            // first; 1000 - 300 leaves 700.
            wallet.Add("gold", 1000 - wallet.Get("gold")->Get());
            transactions.MakePayments({{"gold", 300, "Currency"}}, "shop").Result();
            // Saving goes on while the loop is updated, so waiting without Update would not end.
            // Result() then rethrows a failed save.
            auto saving = master.SaveAllData();
            while (!saving.IsDone()) loop.Update(0.01f);
            saving.Result();
        }
        EXPECT_EQ(wallet.Get("gold")->Get(), 700);
        EXPECT_EQ(wallet.Get("elite_ticket")->CurrencyCap, 5);
    }
    std::filesystem::remove_all(config.Folder);
}

} // namespace
} // namespace Game
