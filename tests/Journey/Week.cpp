/*
 * Plays days of a game through its buttons and judges each against a table of goals. Play goes
 * through gifts, town, pack and trials in a fixed order, gives the remaining time to the main
 * quest, and hands over to GoToBed, which reckons up the day. Nearly every activity runs inside
 * Try, so an Error costs only that activity and is noted in troubles. That text and news gather
 * during one day, while known lasts across days and decides what still counts as new. Within a
 * quest, the conditions passed to Hunt and PlayUntil decide when he stops.
 */
#include "Journey/Week.h"

#include "Engine/Base/Clock.h"
#include "Engine/UI/Testing.h"
#include "Game/Data/Blueprints/Passes.h"
#include "Game/Play/Analytic/AnalyticServiceHandler.h"
#include "Game/Rules/BattlePass/BattlePassMileStoneManager.h"
#include "Game/Rules/QuestModule/Manager/QuestManager.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/ModeProgress.h"
#include "Game/Rules/UserData/TowerProgress.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/BattlePassScreens/BattlePassMileStoneScreen.h"
#include "Game/Screens/DailyAndBattlePass/DailyAndBattlePassScreen.h"
#include "Game/Screens/EventPassScreens/NewbieEventButtons.h"
#include "Game/Screens/EventPassScreens/NewbieEventPopup.h"
#include "Game/Screens/MailBoxScreens/MailBoxScreen.h"

#include <cstdio>

using namespace Game;
using Engine::Testing::Find;

// Only the quest loop asks here whether it is late; the activities before it run whatever the
// time, and quests fill what is left of the 30 minutes.
void Week::Play(int day) {
    evening = player.Minutes() + 30;
    deeds.Attention = 0.6f; // nobody sees everything that is red
    news.clear();
    player.Wait(4); // an offer may greet him
    Try("thanks", [&] { deeds.Claim(); });
    Try("home", [&] {
        GoToRegion("1");
        deeds.FlyHome();
    });
    TakeGifts();
    Try("town", [&] { LookAfterTown(); });
    Try("pack", [&] {
        // A third of the gold price of the next lamp, in whole numbers: a price of 1000 gives 333.
        // With no lamp left to pay for, it is 0.
        deeds.Savings = PriceOfNextLamp() / 3;
        deeds.MakeReady(deeds.Savings);
        deeds.Promote(5);
        deeds.Improve(10);
    });
    Try("oak", [&] { deeds.Delve({16, 0, 95.5f}, [&](const std::string& room) { tell("is in " + room, false); }); });
    Try("mill", [&] {
        const auto& mill = player.Get<DefenderUserDataService>();
        // Two stages at most, ended early by a loss or by reaching saved stage 10. PlayStage comes
        // first in the condition, so one stage is played even if 10 was reached on an earlier day.
        for (int key = 0; key < 2 && trials.PlayStage() && mill.GetSavedStage("OldMill") < 10; ++key) {}
        IsNew("the Old Mill");
        IsNew(Format("stage {0} of the mill", mill.GetSavedStage("OldMill"))); // others come there
    });
    Try("tower", [&] {
        trials.PlayFloors();
        IsNew("the Windy Tower");
        const int floor = player.Get<TowerUserDataService>().GetCurrentFloor("WindyTower");
        IsNew(Format("the guest of floor {0}", floor)); // each has a rule of his own
    });
    Try("expedition", [&] {
        // Leaves only this lambda; the day goes on with the quests.
        if (player.Get<InventoryManager>().GetExpeditionTickets().empty()) return;
        trials.FollowMap();
        IsNew("an expedition");
    });
    while (!IsLate()) Try("quest", [&] { FollowQuest(); });
    GoToBed(day);
}

// Runs one action. A failure is reported in the evening, and the day continues.
void Week::Try(const std::string& what, const std::function<void()>& deed) {
    try {
        deed();
    } catch (const Error& error) {
        troubles += Format("    {0}: {1}\n", what, error.what());
        std::fprintf(stderr, "%s: %s\n", what.c_str(), error.what());
        tell("has trouble with " + what, true);
        player.Push({});
        trials.LeaveScreens();
        // Uses up time, so that the quest loop in Play still reaches the evening when an action
        // fails at once on every turn.
        player.Wait(20);
    }
}

// Each text counts once over all days, so callers may report the same thing daily. GoToBed needs
// at least one entry in news from the second day on.
void Week::IsNew(const std::string& what) {
    if (!known.insert(what).second) return;
    news += (news.empty() ? "" : ", ") + what;
    tell("has something new: " + what, false);
}

// ---- Gifts

template<class Cell> static std::vector<Cell*> Cells(std::string_view screen) {
    return Engine::Testing::FindControl(screen).GetAllInChildren<Cell>(false);
}

// A button that is not shown means there is nothing to take, not trouble. The other overload taps
// without asking.
void Week::TakeFrom(const std::string& way, const std::function<Object*()>& next) {
    if (player.Sees(way)) TakeFrom(Engine::Testing::FindControl(way), next);
}

// Calls next again after each tap, because a claim changes what the screen offers. A null pointer
// ends the round, and 20 taps end it even if a gift stays claimable.
void Week::TakeFrom(Object& way, const std::function<Object*()>& next) {
    Try("gifts", [&] {
        player.Tap(way);
        player.Wait(1);
        for (int i = 0; i < 20; ++i) {
            Object* gift = next();
            if (!gift) break;
            player.Tap(*gift);
            player.Wait(1.5f);
            deeds.Settle();
        }
        trials.LeaveScreens();
    });
}

void Week::TakeGifts() {
    trials.LeaveScreens();
    TakeFrom("BtnDailyAndBattlePass", []() -> Object* {
        for (auto* errand : Cells<DailyQuestItemView>("DailyAndBattlePassScreenView"))
            if (errand->objCanClaim->IsActive()) return &errand->btnClaim->Owner();
        for (auto* chapter : Cells<BattlePassInfoItemView>("DailyAndBattlePassScreenView"))
            if (chapter->btnClaim->Owner().IsActive()) return &chapter->btnClaim->Owner();
        return nullptr;
    });
    TakeFrom("btnBattlePassMileStone", []() -> Object* {
        for (auto* step : Cells<BattlePassMileStoneItemView>("BattlePassMileStoneScreenView"))
            if (step->objCanClaimNext->IsActive()) return &step->btnClaim->Owner();
        return nullptr;
    });
    for (auto* event : Cells<NewbieEventButtonView>("newbieEventCollapsibleView")) {
        // Event buttons are told apart by their icon alone; the first one with this sprite is
        // opened and the rest are left.
        if (event->eventIcon->Sprite.View().find("newbie_point") == std::string_view::npos) continue;
        TakeFirstWeek(event->button->Owner());
        break;
    }
    TakeFrom("BtnMail", [isTaken = false]() mutable -> Object* {
        Button& all = *Find<MailBoxScreenView>("MailBoxScreenView").QuickClaim;
        // The flag makes this button come up once at most, even if it stays interactable after the
        // tap. TakeFrom hands the function on by reference, so the flag survives between calls.
        return !std::exchange(isTaken, true) && all.Interactable ? &all.Owner() : nullptr;
    });
    TakeFrom("BtnShop", [isTaken = false]() mutable -> Object* {
        Object& gift = Engine::Testing::FindControl("ShopItemGiftView/btnPurchase");
        return std::exchange(isTaken, true) || !gift.IsActive() ? nullptr : &gift;
    });
    Try("chest", [&] { DrawFromChest(); });
}

void Week::TakeFirstWeek(Object& way) {
    TakeFrom(way, []() -> Object* {
        for (auto* deed : Cells<NewbieEventDayQuestItemView>("NewbieEventView"))
            if (deed->claimableView->Owner().IsActive()) return &deed->claimableView->btnClaim->Owner();
        for (auto* gift : Cells<NewbieEventMilestoneNodeView>("NewbieEventView"))
            if (gift->canClaimView->Owner().IsActive()) return &gift->canClaimView->button->Owner();
        // Day tabs come last: with nothing left to claim in view, a tab with a red dot is opened,
        // and the next call looks through its gifts. The selected tab is skipped, or it would be
        // tapped again and again.
        for (auto* day : Cells<NewbieEventDayTabView>("NewbieEventView"))
            if (day->redDot->IsActive() && !day->selectedImage->IsActive()) return &day->button->Owner();
        return nullptr;
    });
}

// Draws as often as the player can pay.
void Week::DrawFromChest() {
    player.Tap("BtnShop");
    player.Wait(1);
    // One key or 30 gems pay for a draw. If no result appears, the loop breaks off, since the
    // stock might then never shrink.
    while (deeds.Has("premium_chest_key") > 0 || deeds.Has("gem") >= 30) {
        player.Tap("ShopItemGachaBannerView/btnPurchase");
        if (!player.Until([&] { return player.Sees("GachaResultView/btnClose"); }, 10)) break;
        player.Tap("GachaResultView/btnClose");
        player.Wait(2);
        IsNew("a chest");
    }
    trials.LeaveScreens();
}

// ---- Home

void Week::LookAfterTown() {
    // The same two places as Mining and Smelting below. Claims come before new work is given out.
    for (const Vector3 house : {Vector3{-1.5f, 0, 12}, {1.5f, 0, 12}}) {
        deeds.GoTo(house, 0.5f);
        player.Wait(0.5f);
        if (player.Sees("claimPanel/btn")) player.Tap("claimPanel/btn");
        player.Wait(1);
    }
    deeds.GoTo({-1.5f, 0, 7}, 0.5f);
    deeds.TakeApart(3);
    if (deeds.GiveAStar()) IsNew("a star");
    if (deeds.TryARarity()) IsNew("a thing in the teapot");
    // Produces upgrade kits and iron. 30 stone are kept for the next building.
    const auto spare = [this](int each) { return (deeds.Has("stone") - 30) / each; };
    deeds.GoTo({1.5f, 0, 12}, 0.5f);
    // The scarcer material decides: 20 ore and 75 stone allow min(10, 15) = 10 kits, and 12 is the
    // limit. With 32 stone or fewer, spare(3) is not positive and nothing is smelted.
    if (const int kits = std::min(deeds.Has("iron_ore") / 2, spare(3)); kits > 0)
        deeds.Employ("BuildingInteract_Smelting", "item_upgrade_mat", std::min(kits, 12));
    deeds.GoTo({-1.5f, 0, 12}, 0.5f);
    // Counts the stone anew after the smelting. Five pieces need at least 50 stone, as (50 - 30) /
    // 4 = 5; below that the mine digs stone instead.
    if (const int iron = spare(4); iron >= 5) {
        deeds.Employ("BuildingInteract_Mining", "iron_ore", std::min(iron, 20));
    } else {
        deeds.Employ("BuildingInteract_Mining", "stone", 20);
    }
    for (const auto& [house, place] : {std::pair("Center", Vector3{0, 0, 13.8f}),
                                       {"Mining", {-1.5f, 0, 12}},
                                       {"Smelting", {1.5f, 0, 12}},
                                       {"Salvage", {-1.5f, 0, 7}}}) {
        deeds.GoTo(place, 0.5f);
        // The counter starts at 0 and stands for level 1, so the first successful raise is
        // reported as level 2.
        if (deeds.Raise(Format("BuildingInteract_{0}", house)))
            IsNew(Format("{0} of level {1}", house, ++houses[house] + 1));
    }
    tell("has looked after the town", false);
}

// ---- The main quest

int Week::PriceOfNextLamp() const {
    // Looks through region 1 before region 2 and returns the first gold price of a zone that is
    // still locked. Zones without a gold price are passed over.
    const auto& common = player.Get<UserCommonManager>();
    for (const char* region : {"1", "2"}) {
        for (const auto& [id, zone] : player.Get<RegionBlueprint>().GetDataById(region).ZoneRecords) {
            for (const CostRecord& cost : zone.CostRecords) {
                if (cost.CostAssetId == "gold" && !common.IsZoneUnlock(id, region)) return ToInt(cost.CostAmount);
            }
        }
    }
    return 0;
}

void Week::FollowQuests(float minutes) {
    // Replaces the evening set by Play. Unlike the loop there, this one also ends when no main
    // quest is left.
    evening = player.Minutes() + minutes;
    while (!IsLate() && player.Get<QuestManager>().GetCurrentMainQuestNotFinish()) Try("quest", [&] { FollowQuest(); });
}

// Works on the first unfinished task of the current main quest and picks the activity by its
// requirement type. If none is unfinished, type stays empty and the last branch hunts anything.
void Week::FollowQuest() {
    const float began = player.Minutes();
    deeds.Claim();
    const auto quest = player.Get<QuestManager>().GetCurrentMainQuestNotFinish();
    std::string task, type, id;
    // The conditional yields a copy of the list, or an empty one without a quest, and the copy
    // lives until the loop ends.
    for (const TaskLog& log : quest ? quest->TaskProgress : std::vector<TaskLog>()) {
        if (log.IsCompleted()) continue;
        task = log.TaskId, type = log.Progress.front().RequirementType, id = log.Progress.front().RequirementId;
        break;
    }
    if (!quest) { // the road ends here
        GoToRegion("2");
        return deeds.Hunt(
            "", [&] { return IsLate(); }, guide.HomesOf(""));
    }
    // The number of falls is fixed here, at the start of the quest: from 3 falls, the fifth one
    // makes him too weak. More than 300 gold is required too, so that there is something to spend
    // on getting stronger.
    auto isTooWeak = [&, falls = deeds.Falls] { return deeds.Falls > falls + 1 && deeds.Gold() > 300; };
    auto isEnough = [&] { return IsLate() || deeds.IsDone(task) || isTooWeak(); };
    if (type == "unlock_zone") {
        // Splits at the first underscore: "1_4" is zone "4" in region "1".
        LightZone(id.substr(0, id.find('_')), id.substr(id.find('_') + 1));
    } else if (type == "upgrade_item" || type == "upgrade_backpack" || type == "upgrade_hero") {
        // The goal is fixed when the lambda is made: 300 more gold than he has now, not 300 in
        // all.
        deeds.Hunt(
            "", [&, wanted = deeds.Gold() + 300] { return IsLate() || deeds.Gold() >= wanted; }, guide.HomesOf(""));
        GoToRegion("1"); // there is no fire on the other side
        deeds.MakeReady(0);
        // Asked again, because the hunt may have lasted until evening or the task may be done by
        // now.
        if (!isEnough()) type == "upgrade_hero" ? deeds.Promote(5) : deeds.Improve(3);
    } else if (type == "kill_enemy") {
        // Homes are looked up again after the journey, since the answer may differ in the other
        // region.
        if (guide.HomesOf(id).empty()) GoToOtherRegion();
        // Bosses of the tower have no spawner in a region; any enemy is hunted instead.
        const std::string wanted = guide.HomesOf(id).empty() ? "" : id;
        deeds.Hunt(wanted, isEnough, guide.HomesOf(wanted));
    } else if (type == "complete_event_poi" || type == "claim_miner") {
        // For a miner, the part before the underscore names the place: "iron_x" becomes
        // "Poi_iron". An id without an underscore is used whole.
        const std::string name = type == "claim_miner" ? "Poi_" + id.substr(0, id.find('_')) : id;
        if (!guide.PlaceOf(name)) GoToOtherRegion();
        const auto place = guide.PlaceOf(name);
        if (!place) throw Error("He does not find {0}", id);
        deeds.PlayUntil(isEnough, *place);
    } else {
        deeds.Hunt("", isEnough, guide.HomesOf(""));
    }
    if (deeds.IsDone(task)) {
        tell("has done " + task, false);
    } else if (isTooWeak() && !IsLate()) { // and does something about it
        GoToRegion("1");
        deeds.MakeReady(0);
    }
    // A turn that took no time would let the calling loop spin without ever reaching the evening.
    if (player.Minutes() == began) player.Wait(5);
}

// Gathers the gold first, then the other materials, and lights the lamp last. Returns without
// lighting it when it is late or the lamp is not found, so callers cannot count on a lit zone.
void Week::LightZone(const std::string& region, const std::string& zone) {
    GoToRegion(region);
    const auto& record = player.Get<RegionBlueprint>().GetDataById(region).ZoneRecords.at(zone);
    for (const CostRecord& cost : record.CostRecords) {
        if (cost.CostAssetId != "gold") continue;
        deeds.Hunt(
            "", [&] { return IsLate() || deeds.Gold() >= ToInt(cost.CostAmount); }, guide.HomesOf(""));
    }
    for (const CostRecord& cost : record.CostRecords) {
        // "iron_ore" leads to "Poi_iron" and "stone" to "Poi_stone". A material without such a
        // place is skipped.
        const auto ore = guide.PlaceOf("Poi_" + cost.CostAssetId.substr(0, cost.CostAssetId.find('_')));
        auto isEnough = [&] { return IsLate() || deeds.Has(cost.CostAssetId) >= ToInt(cost.CostAmount); };
        if (ore && !isEnough()) deeds.PlayUntil(isEnough, *ore);
    }
    const auto lamp = guide.LampOf(zone);
    if (IsLate() || !lamp) return;
    deeds.Light(*lamp);
    tell("has lit " + record.ZonePrefabId, false);
    IsNew(record.ZonePrefabId);
}

void Week::GoToOtherRegion() { GoToRegion(player.Get<UserCommonManager>().CurrentRegionId() == "1" ? "2" : "1"); }

void Week::GoToRegion(const std::string& region) {
    auto& common = player.Get<UserCommonManager>();
    if (common.CurrentRegionId() == region) return;
    // The first journey to region 2 goes on foot over the bridge, later ones by the world map. The
    // mark is put into known directly, so it does not show up in the news. LightZone calls back
    // into this method, but with region 1, which cannot come here again.
    if (region == "2" && known.insert("bridge").second) {
        if (!common.IsZoneUnlock("4", "1")) LightZone("1", "4");
        deeds.GoTo({111.5f, 0, 4.1f}, 1.5f);
        deeds.ChaseOff(14); // nobody opens a map while he is chased
        // The chase may have led him away from the sign.
        deeds.GoTo({111.5f, 0, 4.1f}, 1.5f);
        tell("stands before the bridge", false);
        for (int tries = 0; tries < 5 && !player.Sees("region_2"); ++tries) { // the sign takes a moment to appear
            player.Tap("Region_Bridge/button");
            player.Wait(1);
        }
        IsNew("Ebbmarsh");
    } else {
        trials.LeaveScreens();
        player.Tap("OpenFullMapBtn");
        player.Wait(0.5f);
        player.Tap("openWorldMapBtn");
        player.Wait(0.5f);
    }
    // Both ways meet here, with the choice of regions on the screen.
    player.Tap("region_" + region);
    player.Wait(1);
    tell("sees the map of region " + region, false);
    player.Tap("TeleportPoint/btnPoint");
    player.Wait(0.8f); // the map glides there
    player.Tap("TeleportPoint/btnInteract");
    // The region alone is not enough: the main screen must be back too before the next action can
    // tap anything.
    auto isThere = [&] { return common.CurrentRegionId() == region && player.Sees("BtnInventory"); };
    if (!player.Until(isThere, 10)) throw Error("The lamp does not carry him to region {0}", region);
    player.Wait(3);
    tell("is in region " + region, false);
}

// ---- Evening

void Week::GoToBed(int day) {
    // Claims and gifts come before the reckoning, so that what the day has earned counts in it.
    Try("thanks", [&] { deeds.Claim(); });
    TakeGifts();
    Try("heroes", [&] {
        // BringAlong is tried only with 30 shards and while he is still unknown. A failed attempt
        // leaves him unknown, so it is repeated the next evening.
        if (deeds.Has("ironclad_heroshard") >= 30 && !known.contains("Ironclad") && deeds.BringAlong("ironclad"))
            IsNew("Ironclad");
    });
    struct Goal {
        int Level, Gold, Gems, Stages, Floors, Season;
        Rarity Best;
    };
    constexpr Goal goals[] = {{9, 5700, 150, 0, 0, 1, Rarity::Rare},    {12, 10500, 205, 3, 6, 2, Rarity::Rare},
                              {14, 16000, 245, 4, 9, 3, Rarity::Epic},  {16, 22500, 300, 5, 11, 5, Rarity::Epic},
                              {17, 29000, 350, 6, 12, 6, Rarity::Epic}, {18, 36500, 390, 8, 13, 7, Rarity::Epic},
                              {19, 44000, 450, 9, 15, 8, Rarity::Epic}};
    // The table has one row for each of seven days, so day must be from 1 to 7.
    const Goal& goal = goals[day - 1];
    auto best = Rarity::Common;
    for (const auto& [id, thing] : player.Get<InventoryManager>().GetStorageItems())
        best = std::max(best, thing->Rarity);
    auto& user = player.Get<UserDataManager>();
    if (best >= Rarity::Epic) IsNew(Format("something {0}", EnumText(best)));
    // Levels already passed are reported together: a hero of level 16 brings both 10 and 15, each
    // once.
    for (const int passive : {10, 15, 20}) { // what he can do by then
        if (user.GetSelectedCharacter()->CurrentLevel >= passive) IsNew(Format("a hero of level {0}", passive));
    }
    const auto* season = player.Get<BattlePassMileStoneManager>().GetCurrentAndNextProgress(1).first;

    std::string line = Format("day {0}", day);
    // Must be read before troubles is emptied below. The first day is excused from bringing news.
    bool isWell = best >= goal.Best && troubles.empty() && (day == 1 || !news.empty());
    auto show = [&](std::string_view what, int is, int meant) {
        // A third of the goal is allowed either way, but at least 1: level 12 accepts 8 to 16, and
        // a goal of 0 accepts 1. Too much progress misses the goal as well as too little.
        const bool isNear = std::abs(is - meant) <= std::max(meant / 3, 1);
        isWell &= isNear;
        line += Format("  {0} {1} ({2}){3}", what, is, meant, isNear ? "" : "!");
    };
    show("level", user.PlayerLevelValue(), goal.Level);
    const auto& earned = *player.Get<AnalyticServiceHandler>().Data; // since he has begun
    show("gold in all", earned.AchieveGold, goal.Gold);
    show("gems in all", earned.AchieveGem, goal.Gems);
    show("mill", player.Get<DefenderUserDataService>().GetSavedStage("OldMill") - 1, goal.Stages);
    show("tower", player.Get<TowerUserDataService>().GetCurrentFloor("WindyTower") - 1, goal.Floors);
    show("season", season ? season->Level : 0, goal.Season);
    line += Format("  best thing {0} ({1})  power {2}  hero {3}  fell {4} times  new: {5}{6}\n", EnumText(best),
                   EnumText(goal.Best), user.PlayerPower().Get(), user.GetSelectedCharacter()->CurrentLevel,
                   deeds.Falls, news, isWell ? "" : "  MISSED");
    // Prints the troubles and empties them in one step, so that they do not count against the next
    // day.
    line += std::exchange(troubles, "") + ledger.Close();
    std::printf("%s", line.c_str());
    tell("goes to bed", true);
    Report += line;
    // One missed day makes the whole run fail; later good days do not mend it.
    IsWell &= isWell;
}
