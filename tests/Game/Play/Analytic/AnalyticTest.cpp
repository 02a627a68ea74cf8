// Analytics events and counters.
#include "Game/Play/Analytic/AnalyticServiceHandler.h"

#include "Engine/Services/Ads.h"
#include "Engine/Services/Reports.h"
#include "Foundation/TutorialSystem/TutorialManager.h"
#include "Game/Data/Blueprints/Places.h"
#include "Game/Data/Blueprints/Quests.h"
#include "Game/Data/Blueprints/Shop.h"
#include "Game/Rules/QuestModule/Manager/QuestJournal.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/Shop/Signals.h"
#include "Game/Rules/TownModel/TownManager.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/World/GameMode/Signals.h"
#include "Support/Worlds.h"

#include <set>

namespace Game {
namespace {

TEST(AnalyticServiceHandler, FindsTheStoresNumberOfAnOrder) {
    const std::pair<std::string, std::string> cases[] = {
        {R"({"Payload": "{\"json\": \"{\\\"orderId\\\": \\\"GPA.12-3\\\"}\"}"})", "GPA.12-3"},
        {R"(broken \"orderId\":\"GPA.45-6\",\"more\")", "GPA.45-6"},
        {R"({"Payload": "x"})", ""},
        {"", ""},
    };
    // The table goes from an id behind nested, escaped quotes over broken text to receipts without
    // any; only the last two may give an empty id.
    for (auto& [receipt, id] : cases) EXPECT_EQ(AnalyticServiceHandler::OrderIdOf(receipt), id) << receipt;
}

// No frame passes between the call and the check, so the report must be there as soon as
// MarkTutorialAsCompleted returns.
TEST_F(WorldsTest, TheStudioHearsWhatHeHasLearnt) {
    Get<TutorialManager>().MarkTutorialAsCompleted(40);
    Get<TutorialManager>().MarkTutorialAsCompleted(40);
    const Report* report = Get<LocalAnalytics>().Find("tutorial_step");
    ASSERT_TRUE(report);
    EXPECT_EQ(report->Parameters["step_id"].AsInt(), 40);
}

TEST_F(WorldsTest, TheStudioHearsWhereHeGoes) {
    const RegionRecord& region = Get<RegionBlueprint>().GetDataById(Get<UserCommonManager>().CurrentRegionId());
    auto& reports = Get<LocalAnalytics>();
    auto go = [&](int zone) {
        // Goes by the position of a zone in the region, since the signal wants its key.
        Get<SignalBus>().Fire(EnterAreaSignal{std::next(region.ZoneRecords.begin(), zone)->first});
        Frames(5);
    };
    // Gives -1 for an event that has not been reported, so that a missing report differs from a
    // value of 0.
    auto said = [&](std::string_view event, std::string_view what) {
        const Report* report = reports.Find(event);
        return report ? report->Parameters[what].AsInt() : -1;
    };
    go(0);
    EXPECT_EQ(said("campaign_area_enter", "area_id"), 1001);
    // One signal makes two reports: the exit names the area he was in, the enter the one he comes
    // to.
    go(1);
    EXPECT_EQ(said("campaign_area_exit", "area_id"), 1001);
    EXPECT_EQ(said("campaign_area_enter", "area_id"), 1002);
    EXPECT_EQ(said("campaign_area_enter", "is_first_time"), 1);
    go(0);
    EXPECT_EQ(said("campaign_area_enter", "is_first_time"), 0);

    // A dungeon room is reported with the same events as a zone and differs by its area_type.
    // Entering it also closes the visit to the zone, with "teleport" as the way out.
    const auto& dungeon = *Get<DungeonRoomBlueprint>().begin();
    const auto& layout = *dungeon.second.Layouts.begin();
    Get<SignalBus>().Fire(DungeonEnterRoomSignal{dungeon.first, layout.first, layout.second.DungeonRooms.at(1).RoomId});
    Frames(5);
    EXPECT_EQ(said("campaign_area_enter", "area_id"), 101'002);
    EXPECT_EQ(reports.Find("campaign_area_enter")->Parameters["area_type"].AsText(), "Dungeon");
    EXPECT_EQ(reports.Find("campaign_area_exit")->Parameters["exit_method"].AsText(), "teleport");
}

TEST_F(WorldsTest, TheStudioCountsEverythingOnce) {
    auto& reports = Get<LocalAnalytics>();
    auto& bus = Get<SignalBus>();
    // Counts all reports with this name, where Find gives only one of them; a missing report and a
    // double one both show.
    auto times = [&](std::string_view event) { return std::ranges::count(reports.Calls, event, &Report::What); };
    Get<LocalAds>().OnEvent(AdEvent{.Kind = EAdEvent::RevenuePaid, .Format = EAdFormat::Rewarded, .Revenue = 0.5});
    Frames(5);
    EXPECT_EQ(times("ad_impression"), 1);

    // An area is counted when it is left for the first time.
    const RegionRecord& region = Get<RegionBlueprint>().GetDataById(Get<UserCommonManager>().CurrentRegionId());
    auto stages = [&] { return Get<IAnalyticServices>().UserProperties().Get("StageCurrent").AsInt(); };
    // Each pair is the zone he enters and the count expected then. Entering 0 twice leaves
    // nothing: 0. Going to 1 leaves 0 for the first time: 1. Back in 0, he has left 1 for the
    // first time: 2. Going to 1 again leaves 0 a second time, and it stays 2.
    const std::pair<int, int> ways[] = {{0, 0}, {0, 0}, {1, 1}, {0, 2}, {1, 2}};
    for (const auto& [zone, expected] : ways) {
        bus.Fire(EnterAreaSignal{std::next(region.ZoneRecords.begin(), zone)->first});
        Frames(2);
        EXPECT_EQ(stages(), expected);
    }

    auto& towns = Get<TownManager>();
    towns.AddTown("1", true);
    for (int level = 1; level <= 2; ++level) {
        // Result waits until the building has been started, as only then can it be finished. The
        // last argument of the loop's check is the newest report: in the second round, that of
        // level 1 is already there.
        towns.StartBuildBuilding("1", 0, "Town_Center", level, true, true).Result();
        EXPECT_TRUE(towns.FinishBuildBuilding("1", 0));
        Frames(2);
        EXPECT_EQ(reports.Find("building")->Parameters["level"].AsInt(), level);
    }

    // Each task has a unique number.
    std::set<int64_t> numbers;
    const MainQuestBlueprint& quests = Get<MainQuestBlueprint>();
    // The set drops repeated numbers while this counts every task. Three tasks numbered 5, 6 and 6
    // would give a set of two against a count of three.
    size_t tasks = 0;
    // Rows and tasks are taken by reference, since the logs keep pointers to them; pointers to
    // copies would dangle after each round.
    for (const auto& [id, row] : quests) {
        auto quest = std::make_shared<QuestLog>();
        quest->QuestId = id;
        quest->BaseQuestRecord = &row;
        for (const auto& task : row.TaskRecords)
            quest->TaskProgress.push_back({.TaskId = task.TaskId, .TaskRecord = &task});
        // A loop of its own: the signal carries a pointer to an entry of TaskProgress, so the list
        // must be complete and stay as it is before the first one is fired.
        for (TaskLog& task : quest->TaskProgress) {
            task.TaskStatus = QuestStatus::Completed;
            bus.Fire(TaskChangeStatusSignal{quest, &task});
            numbers.insert(reports.Find("achievement")->Parameters["achievement_id"].AsInt());
            ++tasks;
        }
    }
    EXPECT_EQ(numbers.size(), tasks);
}

TEST_F(WorldsTest, TheStudioHearsOfOffersAndHealth) {
    auto& reports = Get<LocalAnalytics>();
    // The offer names a package, but the report must name its product, "gem". The second package
    // is one the tables do not know, and it must not keep the report from being made.
    const InterstitialRecord row{.Id = "welcome", .ExchangePackageName = {"gold_small", "nobody knows it"}};
    const InterstitialOffer offer{.StaticData = &row};
    Get<SignalBus>().Fire(ShowInterstitialOfferSignal{&offer, "gold_small", ShowInterstitialOfferSignal::ClickOpen});
    Entity hero = AddHero();
    Frames(5);
    const Report* shown = reports.Find("product_show");
    ASSERT_TRUE(shown);
    EXPECT_EQ(shown->Parameters["type"].AsText(), "click_open");
    EXPECT_EQ(shown->Parameters["product_id"].AsText(), "gem");
    // Nothing but StaticData is set in the offer, and -1 is what is reported for its time.
    EXPECT_EQ(shown->Parameters["remaining_time"].AsInt(), -1);
    // No signal is fired for this: the change of the stat alone must reach the user property
    // within a few frames.
    World().Edit<StatHashMap>(hero).SetStatValue("Health", 7);
    Frames(5);
    EXPECT_EQ(Get<IAnalyticServices>().UserProperties().Get("health").AsFloat(), 7);
}

} // namespace
} // namespace Game
