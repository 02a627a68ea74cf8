// Who does not want to wait for a house asks the shop.

#include "Engine/Base/Clock.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Rules/TownModel/TownManager.h"
#include "Game/Screens/TownScreens/TownScreens.h"
#include "Journey/Player.h"
#include "Kit/UIModule/ScreenManager.h"

#include <gtest/gtest.h>

using namespace Game;

TEST(TownPopup, AHouseIsReadySoonerForGemsOrAFilm) {
    Player player(testing::TempDir() + "town-popup");
    player.Start();
    auto& towns = player.Get<TownManager>();
    auto& wallet = player.Get<WalletManager>();
    wallet.Add("gold", 10'000);
    wallet.Add("gem", 100);
    const int gems = wallet.Get("gem")->Get();
    auto build = [&](int level) {
        towns.StartBuildBuilding("1", 0, "Town_Center", level, true, true).Result();
        OpenBuildingPopup(player.Get<ScreenManager>(), towns, {"1", 0});
        player.Wait(0.5f);
    };
    const BuildingSlot& plot = *towns.GetBuildingSlotFromTown("1", 0);
    build(1);
    player.Tap("InBuildView/fastFinishButton");
    player.Wait(0.5f);
    EXPECT_EQ(plot.BuildingInfo.Level, 1);
    EXPECT_EQ(wallet.Get("gem")->Get(), gems - 5);
    EXPECT_FALSE(player.Sees("InBuildView"));

    build(3); // 300 s; what is left is less than one film
    player.Tap("InBuildView/watchAdsButton");
    player.Wait(3);
    EXPECT_EQ(plot.BuildingInfo.Level, 3);
    EXPECT_EQ(wallet.Get("gem")->Get(), gems - 5);

    // Nobody hurries it: it is done while he looks on, and again when the clock was wrong for a day.
    build(2);
    Clock::Advance(-86'400);
    player.Wait(1);
    EXPECT_TRUE(player.Sees("InBuildView"));
    Clock::Advance(86'400 + 61);
    player.Wait(2);
    EXPECT_EQ(plot.BuildingInfo.Level, 2);
    EXPECT_FALSE(player.Sees("InBuildView"));
    EXPECT_TRUE(player.Sees("MainScreenView/BtnInventory"));
}
