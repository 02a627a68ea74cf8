#include "Journey/Week.h"

#include "Engine/Base/Clock.h"
#include "Engine/UI/Testing.h"
#include "Game/Data/Blueprints/Passes.h"
#include "Game/Rules/BattlePass/BattlePassMileStoneManager.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/ModeProgress.h"
#include "Game/Rules/UserData/TowerProgress.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/DailyAndBattlePass/DailyAndBattlePassScreen.h"
#include "Game/Screens/DailyAndBattlePass/QuestCells.h"

#include <cstdio>

using namespace Game;
using Engine::Testing::Find;

bool Week::Play() {
    bool isWell = TellEvening(1);
    for (int day = 2; day <= 7; ++day) {
        Wake();
        TakeGift();
        DoErrands();
        deeds.MakeReady(day == 4 ? 250 : 0);
        TryTrials();
        if (day == 4) {
            CrossBridge();
        } else if (day > 4) {
            OpenWorldMap();
            TravelTo("2");
        }
        const std::vector<Vector3> homes =
            day < 4 ? std::vector<Vector3>{{0, 0, 160}} : std::vector<Vector3>{{-3.4f, 0, -12.6f}, {20, 0, -14}};
        deeds.Hunt(
            "", [&] { return player.Minutes() >= evening; }, homes);
        deeds.Claim();
        isWell &= TellEvening(day);
    }
    return isWell;
}

void Week::Wake() {
    Clock::Advance(23.5f * 3600);
    player.Start();
    evening = player.Minutes() + 30;
    news.clear();
    player.Wait(2);
    deeds.Claim();
    if (player.Get<UserCommonManager>().CurrentRegionId() != "1") {
        OpenWorldMap();
        TravelTo("1");
    }
    deeds.FlyHome();
}

void Week::TakeGift() {
    const int before = deeds.Gold();
    player.Tap("BtnShop");
    player.Wait(1);
    player.Tap("ShopItemGiftView/btnPurchase");
    player.Wait(1);
    deeds.Claim();
    trials.LeaveScreens();
    if (deeds.Gold() <= before) throw Error("There is no gift on the cart");
}

void Week::DoErrands() {
    player.Tap("BtnDailyAndBattlePass");
    player.Wait(1);
    for (int i = 0; i < 10; ++i) {
        const auto errands = Find<DailyAndBattlePassScreenView>("DailyAndBattlePassScreenView")
                                 .Owner()
                                 .GetAllInChildren<DailyQuestItemView>(false);
        const auto done = std::ranges::find_if(errands, [](auto* one) { return one->objCanClaim->IsActive(); });
        if (done == errands.end()) break;
        player.Tap((*done)->btnClaim->Owner());
        player.Wait(1);
        deeds.Claim();
    }
    trials.LeaveScreens();
}

void Week::TryTrials() {
    for (int key = 0; key < 2 && trials.PlayStage(); ++key) {}
    trials.PlayFloors();
    if (player.Get<InventoryManager>().GetExpeditionTickets().empty()) return;
    trials.FollowMap();
    news += " an expedition";
}

void Week::OpenWorldMap() {
    player.Tap("OpenFullMapBtn");
    player.Wait(0.5f);
    player.Tap("openWorldMapBtn");
    player.Wait(0.5f);
}

void Week::TravelTo(const std::string& region) {
    player.Tap("region_" + region);
    player.Wait(1);
    tell("sees the map of region " + region);
    player.Tap("TeleportPoint/btnPoint");
    player.Wait(0.8f); // the map glides there
    player.Tap("TeleportPoint/btnInteract");
    auto isThere = [&] {
        return player.Get<UserCommonManager>().CurrentRegionId() == region && player.Sees("BtnInventory");
    };
    if (!player.Until(isThere, 10)) throw Error("The lamp does not carry him to region {0}", region);
    player.Wait(3);
    tell("is in region " + region);
}

void Week::CrossBridge() {
    deeds.Light({45.5f, 0, 7.9f});
    tell("lights the way to Millbrook");
    deeds.GoTo({111.5f, 0, 4.1f}, 1.5f);
    tell("stands before the bridge");
    player.Tap("Region_Bridge/button");
    player.Wait(1);
    TravelTo("2");
    news += " Ebbmarsh";
}

bool Week::TellEvening(int day) {
    struct Goal {
        int Level, Stages, Floors, Season;
    };
    constexpr Goal goals[] = {{9, 0, 0, 0},   {12, 3, 6, 2},  {14, 3, 8, 3}, {16, 4, 10, 4},
                              {17, 4, 12, 5}, {18, 5, 13, 6}, {19, 5, 15, 8}};
    const Goal& goal = goals[day - 1];
    auto best = Rarity::Common;
    for (const auto& [id, thing] : player.Get<InventoryManager>().GetStorageItems())
        best = std::max(best, thing->Rarity);
    const auto* season = player.Get<BattlePassMileStoneManager>().GetCurrentAndNextProgress(1).first;
    auto& user = player.Get<UserDataManager>();
    bool isWell = true;
    auto shown = [&](int is, int meant) {
        isWell &= is * 3 >= meant * 2;
        return Format("{0} ({1})", is, meant);
    };
    const std::string line =
        Format("day {0}: level {1}, mill {2}, tower {3}, season {4}; power {5}, gold {6}, gems {7}, best thing {8};{9}",
               day, shown(user.PlayerLevelValue(), goal.Level),
               shown(player.Get<DefenderUserDataService>().GetSavedStage("OldMill") - 1, goal.Stages),
               shown(player.Get<TowerUserDataService>().GetCurrentFloor("WindyTower") - 1, goal.Floors),
               shown(season ? season->Level : 0, goal.Season), user.PlayerPower().Get(), deeds.Gold(), deeds.Has("gem"),
               EnumText(best), news);
    std::printf("%s%s\n", line.c_str(), isWell ? "" : "  MISSED");
    std::fflush(stdout);
    return isWell;
}
