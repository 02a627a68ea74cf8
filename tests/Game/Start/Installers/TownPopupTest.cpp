// Speeding up a building in the town's popups.

#include "Engine/Base/Clock.h"
#include "Engine/Base/Log.h"
#include "Engine/Services/Links.h"
#include "Engine/UI/Interface.h"
#include "Engine/UI/Testing.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/TownModel/TownManager.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Screens/TownScreens/TownScreens.h"
#include "Journey/Player.h"
#include "Kit/UIModule/ScreenManager.h"

#include <gtest/gtest.h>

using namespace Game;

// Plays the town as a user would: a simulated player starts the game, buildings are begun through
// the town manager, and popups are opened by a call, a tap or a link. The checks then read the
// building's level, the wallet and which views are visible. Waits between the steps give the
// screens time to open and close, since a tap needs its control to be there. Some tests move the
// clock to see how timers and popups take it, and bring it back to the real time or close to it.
TEST(TownPopup, AHouseIsReadySoonerForGemsOrAFilm) {
    Player player;
    player.Start();
    auto& towns = player.Get<TownManager>();
    auto& wallet = player.Get<WalletManager>();
    wallet.Add("gold", 10'000);
    wallet.Add("gem", 100);
    // Read after the gems were added, so that the checks below hold whatever a new player owns at
    // the start.
    const int gems = wallet.Get("gem")->Get();
    auto build = [&](int level) {
        // The build has to be under way before the popup opens, because the taps below expect the
        // view of a running build.
        towns.StartBuildBuilding("1", 0, "Town_Center", level, true, true).Result();
        OpenBuildingPopup(player.Get<ScreenManager>(), towns, {"1", 0});
        player.Wait(0.5f);
    };
    // A reference into the town's data, so the checks below see the level as it is at that moment.
    const BuildingSlot& plot = *towns.GetBuildingSlotFromTown("1", 0);
    build(1);
    player.Tap("InBuildView/fastFinishButton");
    player.Wait(0.5f);
    EXPECT_EQ(plot.BuildingInfo.Level, 1);
    // Finishing at once costs five gems here; the film further down must leave this amount as it
    // is.
    EXPECT_EQ(wallet.Get("gem")->Get(), gems - 5);
    EXPECT_FALSE(player.Sees("InBuildView"));

    build(3); // 300 s; what is left is less than one film
    player.Tap("InBuildView/watchAdsButton");
    player.Wait(3);
    EXPECT_EQ(plot.BuildingInfo.Level, 3);
    EXPECT_EQ(wallet.Get("gem")->Get(), gems - 5);

    // Without a speed-up it ends by itself, and at once after the clock was set wrong for a day.
    build(2);
    // With the clock a day back the build must not count as finished. The next step goes forward
    // by a day and 61 seconds, so 61 seconds remain on balance, enough for this level to be done.
    Clock::Advance(-86'400);
    player.Wait(1);
    EXPECT_TRUE(player.Sees("InBuildView"));
    Clock::Advance(86'400 + 61);
    player.Wait(2);
    // The plot was at level 3 before, so a 2 shows that this build has ended and not an earlier
    // one.
    EXPECT_EQ(plot.BuildingInfo.Level, 2);
    EXPECT_FALSE(player.Sees("InBuildView"));
    EXPECT_TRUE(player.Sees("MainScreenView/BtnInventory"));
}

// All buildings, for a new player and for an old one, in both orientations.
TEST(TownPopup, EveryHouseOpensWhenItIsTapped) {
    // The position in this list is also the plot on which the house is built. Sign completes the
    // name of the button above the house, Popup is the view it must open, and Door is where the
    // hero has to stand.
    struct {
        const char *Building, *Sign, *Popup;
        Vector3 Door;
    } houses[] = {{"Town_Center", "Center", "CentralCommandView", {0, 0, 13.8f}},
                  {"Mining_Building", "Mining", "ManualResourceGeneratorAndWorkerBuildingView", {-1.5f, 0, 12}},
                  {"Smelting_Building", "Smelting", "ManualResourceGeneratorAndWorkerBuildingView", {1.5f, 0, 12}},
                  {"Salvage_Building", "Salvage", "ItemSalvageBuildingView", {-1.5f, 0, 7.6f}},
                  {"Armory", "ItemCollection", "ItemCollectionBuildingView", {1.5f, 0, 8.2f}}};
    // Once with an empty-handed start and once with 2000 more items in the storage, which fills
    // the lists in the popups.
    for (int things : {0, 2000}) {
        Player player;
        player.Start();
        for (int i = 0; i < things; ++i)
            player.Get<InventoryManager>().AddItemToStorage(Format("thing{0}", i), i % 2 ? "W_Dagger" : "E_PotHelmet",
                                                            1, 1 + i % 9, Rarity::Common, "test", true, false);
        auto& towns = player.Get<TownManager>();
        for (int plot = 0; plot < 5; ++plot) {
            // Begun and finished directly, so that all five plots are occupied without waiting for
            // their build times.
            towns.StartBuildBuilding("1", plot, houses[plot].Building, 1, true, true).Result();
            towns.FinishBuildBuilding("1", plot);
        }
        // Counted after the setup, so the comparison at the end is about errors from opening and
        // using the popups.
        const int errors = Log::ErrorCount();
        // Checks the open popup for layout faults in three screen sizes and then under a shifted
        // clock. It works on the active screen, so the popup must be open already.
        auto look = [&](const std::string& page) {
            const auto popup = player.Get<ScreenManager>().CurrentActiveScreen.Get();
            const Vector2 upright = Interface::ScreenSize();
            for (const Vector2 size : {upright, Vector2{720, 1280}, {1280, 720}}) {
                Interface::SetScreen(size);
                player.Wait(0.05f);
                EXPECT_EQ(Engine::Testing::FindLayoutFaults(popup->CurrentView()->Owner()), "") << page << size.x;
            }
            // The original size comes back before the next tap.
            Interface::SetScreen(upright);
            // A day back, then a day ahead of the real time, then the real time again: -1 + 2 - 1
            // = 0. Each stop lasts a little over a second, so that countdowns refreshed once a
            // second run with the wrong time too.
            for (const int days : {-1, 2, -1}) {
                Clock::Advance(days * 86'400);
                player.Wait(1.1f);
            }
        };
        for (const auto& house : houses) {
            ASSERT_TRUE(player.WalkTo(house.Door, 0.5f)) << house.Building;
            // The second round shows that the house can be opened again after it was closed; the
            // slower looks are left to the first.
            for (int times = 0; times < 2; ++times) {
                player.Wait(0.5f);
                player.Tap(std::string("BuildingInteract_") + house.Sign + "/button");
                player.Wait(0.7f);
                EXPECT_TRUE(player.Sees(house.Popup));
                EXPECT_FALSE(player.Sees("MainScreenView/BtnInventory"));
                if (times == 0) look(house.Building);
                for (const std::string tab : {"tabWorker", "tabStar", "tabRarity"}) {
                    // Not every popup has these tabs, so the missing ones are passed over.
                    if (times > 0 || !player.Sees(tab)) continue;
                    player.Tap(tab + "/changeTabButton");
                    player.Wait(0.3f);
                    look(tab);
                }
                player.Tap("exitButton");
                player.Wait(0.7f);
                EXPECT_TRUE(player.Sees("MainScreenView/BtnInventory"));
            }
        }
        EXPECT_EQ(Log::ErrorCount(), errors);
    }
}

TEST(TownPopup, TheShedKeepsGreatDeeds) {
    Player player;
    player.Start();
    auto& towns = player.Get<TownManager>();
    towns.StartBuildBuilding("1", 4, "Armory", 1, true, true).Result();
    towns.FinishBuildBuilding("1", 4);
    // Reported before the popup opens: a hundred wolves complete a deed, and its mark has to be on
    // the button already.
    player.Get<SignalBus>().Fire(TrackingQuestSignal{"kill_enemy", {"Wolf"}, 100});
    OpenBuildingPopup(player.Get<ScreenManager>(), towns, {"1", 4});
    player.Wait(0.7f);
    EXPECT_TRUE(player.Sees("deedsButton/news/objIcon"));
    player.Tap("deedsButton");
    player.Wait(0.7f);
    const auto* gems = player.Get<WalletManager>().Get("gem");
    // A new player may have no entry for gems yet, which counts as 0. After the claim the entry
    // must exist.
    const int before = gems ? gems->Get() : 0;
    player.Tap("AchievementTypeItemView/OpenDetailButton");
    player.Tap("AchievementItemView/ClaimButton");
    player.Wait(0.7f);
    player.Tap("ClaimRewardPopupView/panel/btnClaim");
    player.Wait(0.7f);
    EXPECT_EQ(player.Get<WalletManager>().Get("gem")->Get(), before + 5);
    EXPECT_FALSE(player.Sees("AchievementItemView/ClaimButton")) << "the next step is far";
    player.Tap("AchievementBuildingView/exitButton");
    player.Wait(0.7f);
    // With the reward claimed nothing is left to collect, so the mark has to go.
    EXPECT_FALSE(player.Sees("deedsButton/news/objIcon"));
}

// Each link has to open its popup from the main screen, and going back has to lead there again,
// which is also where the next link starts.
TEST(TownPopup, WhatHasNoHouseIsOpenedByALink) {
    Player player;
    player.Start();
    for (const auto& [link, popup] :
         {std::pair("deeds", "AchievementBuildingView"), {"fund", "AddFundView"}, {"bastion", "BastionBuildingView"}}) {
        Links::Open(std::string("rucktrail://open?") + link);
        player.Wait(1);
        EXPECT_TRUE(player.Sees(popup)) << link;
        player.Get<ScreenManager>().GoBack();
        player.Wait(1);
        EXPECT_TRUE(player.Sees("MainScreenView/BtnInventory")) << link;
    }
}
