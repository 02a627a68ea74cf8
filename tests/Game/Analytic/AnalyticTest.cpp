// What the studio hears of a player.
#include "Game/Analytic/AnalyticServiceHandler.h"

#include <gtest/gtest.h>

namespace Game {
namespace {

TEST(AnalyticServiceHandler, FindsTheStoresNumberOfAnOrder) {
    const std::pair<std::string, std::string> cases[] = {
        {R"({"Payload": "{\"json\": \"{\\\"orderId\\\": \\\"GPA.12-3\\\"}\"}"})", "GPA.12-3"},
        {R"(broken \"orderId\":\"GPA.45-6\",\"more\")", "GPA.45-6"},
        {R"({"Payload": "x"})", ""},
        {"", ""},
    };
    for (auto& [receipt, id] : cases) EXPECT_EQ(AnalyticServiceHandler::OrderIdOf(receipt), id) << receipt;
}

} // namespace
} // namespace Game
