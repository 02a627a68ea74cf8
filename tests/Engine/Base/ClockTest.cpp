/*
 * Checks parsing, calendar arithmetic, time zone conversion and the running clocks. The clock's
 * offset, time and scale are static state, so tests set what they depend on and the fixture resets
 * it afterwards.
 */
#include "Engine/Base/Clock.h"

#include <gtest/gtest.h>

using namespace Engine;

struct ClockTest : testing::Test {
    ~ClockTest() override { Clock::Reset(); }
};

TEST_F(ClockTest, ReadsTheDatesOfTablesAndSaves) {
    Clock::SetLocalOffset(TimeSpan::Hours(7));
    struct {
        std::string_view text, iso;
        DateKind kind;
    } cases[] = {
        {"2025-01-31", "2025-01-31T00:00:00.0000000", DateKind::Unspecified},
        {"2024-02-29 08:05:06", "2024-02-29T08:05:06.0000000", DateKind::Unspecified},
        {"1/31/2025 8:00", "2025-01-31T08:00:00.0000000", DateKind::Unspecified},
        {"2025-01-31T08:00:00.1234567Z", "2025-01-31T08:00:00.1234567Z", DateKind::Utc},
    };
    for (auto& c : cases) {
        auto date = DateTime::Parse(c.text);
        ASSERT_TRUE(date) << c.text;
        EXPECT_EQ(date->ToIso(), c.iso);
        EXPECT_EQ(date->Kind, c.kind);
        // Writing a date and reading it back must not lose a tick, hence the seven decimals.
        EXPECT_EQ(DateTime::Parse(date->ToIso())->Ticks, date->Ticks);
    }
    // A date with an offset is independent of the machine's time zone.
    EXPECT_EQ(DateTime::Parse("2025-01-31T08:00:00+02:00")->ToUtc(), DateTime(2025, 1, 31, 6));
    for (auto wrong : {"", "soon", "2025-02-30", "2025-13-01", "2025-01-31T25:00:00", "2025-01-31x", "2025-"})
        EXPECT_FALSE(DateTime::Parse(wrong)) << wrong;
}

TEST_F(ClockTest, CountsTicksSinceYearOne) {
    EXPECT_EQ(DateTime(1, 1, 1).Ticks, 0);
    // 719162 days of 864000000000 ticks each, a tick being 100 ns.
    EXPECT_EQ(DateTime(1970, 1, 1).Ticks, 621355968000000000);
    DateTime leap(2024, 2, 29, 23, 59, 59);
    EXPECT_EQ((leap + TimeSpan::Seconds(1)).ToIso(), "2024-03-01T00:00:00.0000000");
    // Days count from Sunday as 0, so this Thursday is 4.
    EXPECT_EQ(leap.DayOfWeek(), 4);
}

TEST_F(ClockTest, UnspecifiedDatesTurnByWhereTheyGo) {
    Clock::SetLocalOffset(TimeSpan::Hours(7));
    DateTime plain(2025, 1, 1, 12);
    // A date without a kind is taken as local time when converted to UTC, 12 - 7 = 5, but as UTC
    // when converted to local time, 12 + 7 = 19.
    EXPECT_EQ(plain.ToUtc().Hour(), 5);
    EXPECT_EQ(plain.ToLocal().Hour(), 19);
    EXPECT_EQ(plain.ToLocal().ToIso(), "2025-01-01T19:00:00.0000000+07:00");
    EXPECT_EQ(plain.ToLocal().ToUtc(), plain);
}

TEST_F(ClockTest, AllClocksMoveTogetherAndTheGamesMaySlowDown) {
    Clock::Set(DateTime(2025, 1, 1, 0, 0, 0, DateKind::Utc));
    // Only differences are compared, so it doesn't matter where these clocks start. Ten seconds at
    // scale 0.5 add 10 to real time and 5 to game time.
    double real = Clock::RealTime(), game = Clock::GameTime();
    Clock::SetTimeScale(0.5f);
    Clock::Advance(10);
    EXPECT_EQ(Clock::UtcNow(), DateTime(2025, 1, 1, 0, 0, 10));
    EXPECT_NEAR(Clock::RealTime() - real, 10, 1e-9);
    EXPECT_NEAR(Clock::GameTime() - game, 5, 1e-9);
}
