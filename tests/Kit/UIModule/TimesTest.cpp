// Formatted durations and numbers, and countdowns.

#include "Kit/UIModule/Effects/Countdown.h"
#include "Kit/UIModule/Effects/FormatNumberHelper.h"
#include "Kit/Utilities/ApplicationVersionService.h"
#include "Kit/Utilities/InjectionUtils.h"

#include "Engine/Async/Loop.h"

#include <gtest/gtest.h>

namespace Kit {

using namespace FormatNumberHelper;

// The columns two, three and one tell how many units a text keeps. Smaller units are cut off, not
// rounded: 2 h 3 min 4 s is 02h03m in two units and 02h in one. Days may grow past two digits, as
// in 123d02h.
TEST(Times, AsTexts) {
    constexpr int64_t minute = 60, hour = 60 * minute, day = 24 * hour;
    struct {
        int64_t seconds;
        std::string_view two, three, one, countdown, colons;
    } cases[] = {
        {0, "00m00s", "00m00s", "00s", "00:00:00", "00: 00"},
        {59, "00m59s", "00m59s", "59s", "00:00:59", "00: 59"},
        {2 * hour + 3 * minute + 4, "02h03m", "02h03m04s", "02h", "02:03:04", "02: 03"},
        {day, "01d00h", "01d00h00m", "01d", "1d 0h 0m", "01: 00"},
        {123 * day + 2 * hour + 59 * minute, "123d02h", "123d02h59m", "123d", "123d 2h 59m", "123: 02"},
    };
    for (auto& c : cases) {
        TimeSpan span{c.seconds * TimeSpan::PerSecond};
        EXPECT_EQ(ToTimeString(span), c.two);
        EXPECT_EQ(ToLongTimeString(span), c.three);
        EXPECT_EQ(ToShortTimeString(span), c.one);
        EXPECT_EQ(ToCountdownString(span), c.countdown);
        // With both flags set, the unit letters give way to a colon and a space: 02h03m becomes
        // 02: 03.
        EXPECT_EQ(ToTimeString(span, true, true), c.colons);
    }
    // The seconds are rounded to 60 before they are split into units, so the minute carries over.
    EXPECT_EQ(ConvertSecondToTime(59.9999), "01m00s");
    EXPECT_EQ(ToCountdownString(TimeSpan::Days(2), "{0} Tage"), "2 Tage");
    // A pattern with an unclosed brace can't be filled in, so the built-in text is used instead.
    EXPECT_EQ(ToCountdownString(TimeSpan::Days(2), "{0 Tage"), "2d 0h 0m");
}

TEST(Times, LeftUntilAMoment) {
    // Moments are in milliseconds here, so 49 * hour + 63 * second is 49 h 1 min 3 s.
    constexpr int64_t now = 1'000'000, second = 1000, hour = 3600 * second;
    struct {
        int64_t left;
        std::string_view clock, hours, days, prefixed;
    } cases[] = {
        {-1 * second, "00:00:00", "00h:00m:00s", "00d:00h:00m:00s", "P00:00:00"},
        {0, "00:00:00", "00h:00m:00s", "P00d:00h:00m:00s", "P00:00:00"},
        {49 * hour + 63 * second, "01:01:03", "49h:01m:03s", "P02d:01h:01m:03s", "P01:01:03"},
    };
    Text text;
    for (auto& c : cases) {
        // The clock leaves out whole days: 49 h is two days and one hour, shown as 01:01:03. The
        // next call has no field for days and keeps all 49 hours. Both stop at zero for a moment
        // that has passed.
        SetTimeRemain(text, now, now + c.left);
        EXPECT_EQ(text.Value, c.clock);
        SetTimeRemainWithHHMMSS(text, now, now + c.left);
        EXPECT_EQ(text.Value, c.hours);
        // The prefix is left off once the moment has passed: one second late has no P, exactly
        // zero still has it.
        SetTimeRemainWithDDHHMMSS(text, now, now + c.left, "P");
        EXPECT_EQ(text.Value, c.days);
        // This one takes seconds, hence the division, and keeps its prefix below zero too.
        FormatNumberToMMHHDD(text, c.left / second, "P");
        EXPECT_EQ(text.Value, c.prefixed);
    }
}

TEST(Times, Ago) {
    Clock::Set(DateTime(2025, 6, 1, 12, 0, 0, DateKind::Utc));
    struct {
        int64_t seconds;
        std::string_view text;
    } cases[] = {{30, "0 minute ago"},  {90, "1 minute ago"},     {150, "2 minutes ago"},    {5400, "1 hour ago"},
                 {7200, "2 hours ago"}, {36 * 3600, "1 day ago"}, {3 * 86400, "3 days ago"}, {-300, "5 minutes ago"}};
    // The age is cut to whole units, so 90 s is 1 minute and 36 h is 1 day. A moment 300 s ahead
    // counts by its distance and reads as 5 minutes ago.
    for (auto& c : cases) EXPECT_EQ(ConvertToTimeElapsed(GlobalCountDown::CurrentTimeSecond() - c.seconds), c.text);
    GlobalCountDown::StartCountDown(TimeSpan::Seconds(10));
    Clock::Advance(4);
    EXPECT_EQ(GlobalCountDown::TimeLeft(), TimeSpan::Seconds(6));
    Clock::Advance(7);
    // By now 4 + 7 = 11 of the 10 seconds have gone, and what is left stops at zero instead of
    // turning negative.
    EXPECT_EQ(GlobalCountDown::TimeLeft(), TimeSpan());
    // The clock is shared by the whole process, so later tests need it put back.
    Clock::Reset();
}

TEST(Times, NumbersAreRoundedUp) {
    struct {
        float value;
        int places;
        std::string_view text;
    } cases[] = {{0.123f, 2, "0.13"}, {0.12f, 2, "0.12"}, {-0.123f, 2, "-0.12"}, {1.5f, 0, "2"}, {2.001f, 2, "2.01"}};
    // Up means towards plus infinity, so -0.123 becomes -0.12, while 0.12 has nothing left to
    // round and stays.
    for (auto& c : cases) EXPECT_EQ(FloatToString(c.value, c.places), c.text);
}

namespace {
struct CountdownTest : testing::Test {
    CountdownTest() { InstallApplicationServices(project); }

    void CountDown(int64_t seconds) {
        timer->CountDown(
            seconds, [this](int64_t left) { told += Format("{0} ", left); }, [this] { told += "over "; });
    }
    // Empties the record, so each check sees just what was told since the last one.
    std::string Told() { return std::exchange(told, ""); }

    Loop loop;
    Container project;
    CurrentContainer current{project};
    // Declared after the loop and the containers, so the timer is destroyed before them.
    std::unique_ptr<AutoCooldownTimer> timer = std::make_unique<AutoCooldownTimer>();
    std::string told;
};
} // namespace

TEST_F(CountdownTest, LooksMoreOftenTowardsTheEnd) {
    CountDown(3601);
    loop.Update(59);
    // The start value is told at once. With more than an hour left the next look comes after 60 s,
    // so 59 s bring nothing new. At 3601 - 60 = 3541 the steps become single seconds.
    EXPECT_EQ(Told(), "3601 ");
    loop.Update(1);
    loop.Update(1);
    EXPECT_EQ(Told(), "3541 3540 ");
    // The countdown at 3540 is replaced: none of its values turn up again.
    CountDown(1); // anew
    loop.Update(1);
    loop.Update(1);
    EXPECT_EQ(Told(), "1 0 over ");
    // A start below zero is told as it is and ends at once, without a frame.
    CountDown(-5);
    EXPECT_EQ(Told(), "-5 over ");
}

TEST_F(CountdownTest, AnHourTakesAnHour) {
    CountDown(3600);
    int frames = 0;
    // Frames of 0.11 s don't divide a second evenly. If the rest were dropped at each tick, a
    // second would take 10 frames or 1.1 s, and the hour 3960 s. The limit of 40000 frames is 4400
    // s, enough to measure even that.
    for (; !told.ends_with("over ") && frames < 40000; ++frames) loop.Update(0.11f);
    EXPECT_NEAR(frames * 0.11, 3600, 1);
}

TEST_F(CountdownTest, TimeAwayCounts) {
    CountDown(100);
    Told();
    // The time away is cut to whole seconds: 100 - 30 = 70.
    project.Signals().Fire(UpdateTimeAfterFocusSignal{30.7});
    loop.Update(1);
    EXPECT_EQ(Told(), "70 69 ");
    project.Signals().Fire(UpdateTimeAfterFocusSignal{500});
    // The first signal has already ended the countdown, so the second must not tell the end twice.
    project.Signals().Fire(UpdateTimeAfterFocusSignal{500});
    EXPECT_EQ(Told(), "0 over ");
}

TEST_F(CountdownTest, EndsWithItsOwner) {
    timer->CountDown(10, [this](int64_t left) {
        told += Format("{0} ", left);
        // The timer is destroyed inside its own callback, so it must not touch its members after
        // the call returns. The frames that follow tell nothing more.
        if (left == 9) timer.reset();
    });
    for (int i = 0; i < 5; ++i) loop.Update(1);
    EXPECT_EQ(Told(), "10 9 ");
}

} // namespace Kit
