// What the studio hears of a player.
#include "Game/Analytic/AnalyticServiceHandler.h"

#include "Engine/Outside/Reports.h"
#include "Game/Blueprints/Places.h"
#include "Game/Services/Signals.h"
#include "Game/UserData/UserCommonManager.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

// The first receipt is JSON inside a JSON string inside another, so its id stands behind several
// layers of escaped quotes. The second cannot be parsed as JSON, and its id is found all the same.
// A receipt without an id and an empty one both give an empty string.
TEST(AnalyticServiceHandler, FindsTheStoresNumberOfAnOrder) {
    const std::pair<std::string, std::string> cases[] = {
        {R"({"Payload": "{\"json\": \"{\\\"orderId\\\": \\\"GPA.12-3\\\"}\"}"})", "GPA.12-3"},
        {R"(broken \"orderId\":\"GPA.45-6\",\"more\")", "GPA.45-6"},
        {R"({"Payload": "x"})", ""},
        {"", ""},
    };
    for (auto& [receipt, id] : cases) EXPECT_EQ(AnalyticServiceHandler::OrderIdOf(receipt), id) << receipt;
}

TEST_F(WorldsTest, TheStudioHearsWhereHeGoes) {
    const RegionRecord& region = Get<RegionBlueprint>().GetDataById(Get<UserCommonManager>().CurrentRegionId());
    auto& reports = Get<LocalAnalytics>();
    // The zone is a position in the region's ZoneRecords, counted from 0, and not an id; it must
    // be less than their number.
    auto go = [&](int zone) {
        Get<SignalBus>().Fire(EnterAreaSignal{std::next(region.ZoneRecords.begin(), zone)->first});
        Frames(5);
    };
    // An event that was never reported gives -1, which cannot be mistaken for the 0 of a second
    // visit.
    auto said = [&](std::string_view event, std::string_view what) {
        const Report* report = reports.Find(event);
        return report ? report->Parameters[what].AsInt() : -1;
    };
    go(0);
    EXPECT_EQ(said("campaign_area_enter", "area_id"), 1001);
    go(1);
    EXPECT_EQ(said("campaign_area_exit", "area_id"), 1001);
    EXPECT_EQ(said("campaign_area_enter", "area_id"), 1002);
    EXPECT_EQ(said("campaign_area_enter", "is_first_time"), 1);
    go(0);
    EXPECT_EQ(said("campaign_area_enter", "is_first_time"), 0);
}

} // namespace
} // namespace Game
