// Event timeline: windows open and close at the exact second.

#include "Game/Rules/EventTimeline/EventTimeline.h"
#include "Engine/Base/Log.h"

#include <gtest/gtest.h>

namespace Game {
namespace {

// Writes event rows as CSV and asks the real service for their state at chosen times. The fixture
// is itself the service's clock, so At sets the time by storing it in now and returns the state as
// a short text. That time stays in force for direct calls to calendar that follow. The tests cover
// single and repeated windows, several in one period, rows that cannot run and the key that names
// a window.
struct EventTimelineTest : testing::Test, IGameTimeProvider {
    DateTime UtcNow() const override { return now; }

    // Adds a row; missing cells are empty.
    void Event(std::string_view cells) {
        // The text grows and is read again as a whole, so earlier rows remain in the table.
        csv += std::string(cells) + "\n";
        table.DeserializeFromCsv(csv);
    }
    // "active until 12:00 · next 13:00 · shown until 14:00", the 1st of January without its date.
    std::string At(const char* time, const std::string& id = "e") {
        // A text that begins with "20" is taken as a full date, so a time such as 20:15 has to be
        // written with its date.
        now = *DateTime::Parse(time[0] == '2' && time[1] == '0' ? time : "2026-01-01 " + std::string(time));
        const EventTimelineState state = calendar.GetState(id);
        std::string text;
        auto tell = [&](const char* what, const std::optional<DateTime>& when) {
            // A time that the state does not have leaves no trace in the text. An event that is
            // neither active, coming nor shown gives an empty string.
            if (!when) return;
            // The day is written unless it is the 1st, and the month is left out.
            std::string day = when->Day() == 1 ? "" : Format("{0}. ", when->Day());
            text += (text.empty() ? "" : ", ") + Format("{0} {1}{2:hh\\:mm}", what, day, when->TimeOfDay());
        };
        tell("active until", state.CurrentActiveEndUtc);
        tell("next", state.NextActiveStartUtc);
        tell("shown until", state.CurrentDisplayEndUtc);
        return text;
    }

    DateTime now;
    std::string csv = "Id,StartDateUtc,EndDateUtc,DurationSeconds,RecurringSeconds,ActiveOffsetsSeconds,"
                      "PreDurationSeconds,PostDurationSeconds,StartDisplayDateUtc,EndDisplayDateUtc\n";
    EventTimelineBlueprint table;
    // Holds on to the table and to this fixture as its clock, so both must be ready before it.
    EventTimelineService calendar{table, *this};
};

// A window includes its first second and not its last: "e" is active at 10:00 and over at 12:00.
TEST_F(EventTimelineTest, SomethingThatHappensOnce) {
    Event("e,2026-01-01 10:00,2026-01-01 12:00,0,0,,0,0,,");
    // The duration of 3600 ends it at 11:00, before the end date. It is shown 1800 seconds earlier
    // and 600 later, from 09:30 until 11:10.
    Event("short,2026-01-01 10:00,2026-01-01 12:00,3600,0,,1800,600,,");
    Event("seen,2026-01-01 10:00,2026-01-01 12:00,0,0,,1800,0,2026-01-01 09:50,2026-01-01 15:00");
    EXPECT_EQ(At("09:59"), "next 10:00");
    EXPECT_EQ(At("10:00"), "active until 12:00, shown until 12:00");
    EXPECT_EQ(At("12:00"), "");
    EXPECT_EQ(At("09:29", "short"), "next 10:00");
    EXPECT_EQ(At("09:45", "short"), "next 10:00, shown until 11:10");
    EXPECT_EQ(calendar.GetTimeToNextTransition("short"), TimeSpan::Minutes(15));
    EXPECT_EQ(At("10:30", "short"), "active until 11:00, shown until 11:10");
    EXPECT_EQ(calendar.GetTimeToNextTransition("short"), TimeSpan::Minutes(30));
    EXPECT_EQ(At("11:00", "short"), "shown until 11:10");
    // The end of the display is not a transition, so nothing is left to wait for after 11:00.
    EXPECT_EQ(calendar.GetTimeToNextTransition("short"), std::nullopt);
    // The display dates replace the lead time: 1800 seconds would show it from 09:30, but it
    // appears at 09:50.
    EXPECT_EQ(At("09:45", "seen"), "next 10:00");
    EXPECT_EQ(At("14:59", "seen"), "shown until 15:00");
    EXPECT_EQ(calendar.GetDisplayableEvents().size(), 1u);
    EXPECT_EQ(calendar.GetAllEvents().size(), 3u);
}

TEST_F(EventTimelineTest, SomethingThatComesBack) {
    // One hour a day, shown ten minutes before and after. The end date cuts the window of the 3rd
    // to half an hour, and there is no next one. The first and last displays are stretched to the
    // two display dates.
    Event("e,2026-01-01,2026-01-03 00:30,3600,86400,,600,600,2025-12-29,2026-01-09");
    EXPECT_EQ(At("2025-12-28 23:00"), "next 00:00");
    EXPECT_EQ(At("2025-12-30 00:00"), "next 00:00, shown until 01:10");
    EXPECT_EQ(At("00:00"), "active until 01:00, next 2. 00:00, shown until 01:10");
    EXPECT_EQ(At("01:00"), "next 2. 00:00, shown until 01:10");
    // Between two windows the event is not shown, although the next start is known.
    EXPECT_EQ(At("12:00"), "next 2. 00:00");
    EXPECT_EQ(At("23:50"), "next 2. 00:00, shown until 2. 01:10");
    EXPECT_EQ(At("2026-01-03 00:10"), "active until 3. 00:30, shown until 9. 00:00"); // the last window is cut off
    EXPECT_EQ(At("2026-01-04 00:10"), "shown until 9. 00:00");
    EXPECT_EQ(At("2026-01-09 00:00"), "");
}

TEST_F(EventTimelineTest, SeveralWindowsInEachPeriod) {
    // The offsets are seconds from the start of the period, here noon and midnight. They are out
    // of order and have spaces around them, and both must be accepted.
    Event("e,2026-01-01,2027-01-01,3600,86400, 43200 | 0 ,0,0,,");
    // Starts at 23:00 and lasts two hours, so it crosses into the next period.
    Event("late,2026-01-01,2027-01-01,7200,86400,82800,0,0,,");
    EXPECT_EQ(At("00:30"), "active until 01:00, next 12:00, shown until 01:00");
    EXPECT_EQ(At("06:00"), "next 12:00");
    EXPECT_EQ(At("12:00"), "active until 13:00, next 2. 00:00, shown until 13:00");
    Log::Capture log;
    EXPECT_EQ(At("23:30", "late"), "active until 2. 01:00, next 2. 23:00, shown until 2. 01:00");
    // After midnight this window no longer counts as active, but it is still shown until 01:00.
    // The log mentions the overlap.
    EXPECT_EQ(At("2026-01-02 00:30", "late"), "next 2. 23:00, shown until 2. 01:00");
    EXPECT_TRUE(log.Contains("overlaps cycle boundary"));
}

// One row has an offset that is no number, one ends before it starts, one repeats without a
// duration and one has offsets without a period. The first stays known without a window, the other
// three are left out.
TEST_F(EventTimelineTest, RowsThatMakeNoSenseNeverRun) {
    Event("e,2026-01-01,2027-01-01,3600,86400,0|abc,0,0,,");
    Event("backwards,2027-01-01,2026-01-01,3600,0,,0,0,,");
    Event("endless,2026-01-01,2027-01-01,0,86400,,0,0,,");
    Event("once,2026-01-01,2027-01-01,3600,0,0,0,0,,");
    // The largest 64-bit numbers must not overflow when they are added to dates: the event is
    // still active.
    Event("long,0001-01-01,9999-12-31,9223372036854775807,9223372036854775807,,9223372036854775807,0,,");
    Log::Capture log;
    EXPECT_EQ(At("00:30"), "");
    EXPECT_TRUE(log.Contains("malformed offset 'abc'"));
    EXPECT_TRUE(calendar.HasEvent("e"));
    for (const char* id : {"backwards", "endless", "once", "nobody", ""}) EXPECT_FALSE(calendar.HasEvent(id)) << id;
    EXPECT_TRUE(log.Contains("requires RecurringSeconds > 0"));
    EXPECT_TRUE(calendar.IsActive("long"));
    // An unknown id gives a state that carries this id.
    EXPECT_EQ(calendar.GetState("nobody").EventId, "nobody");
}

TEST_F(EventTimelineTest, AWindowKeepsItsName) {
    // One hour in every two, so 00:10 and 00:50 share a window, 01:10 lies in a pause and 02:10 is
    // in the next window.
    Event("e,2026-01-01,2027-01-01,3600,7200,,0,0,,");
    std::string key, next;
    At("00:10");
    EXPECT_TRUE(EventTimelineHelper::IsNewActiveCycle(calendar.GetState("e"), "", key));
    // The key ends with the ticks of the window's start and not of the current time, so it is the
    // same however late it is asked for.
    EXPECT_EQ(key, Format("e#0#{0}", DateTime(2026, 1, 1).Ticks));
    At("00:50");
    EXPECT_FALSE(EventTimelineHelper::IsNewActiveCycle(calendar.GetState("e"), key, next));
    At("01:10");
    EXPECT_FALSE(EventTimelineHelper::IsNewActiveCycle(calendar.GetState("e"), key, next));
    At("02:10");
    EXPECT_TRUE(EventTimelineHelper::IsNewActiveCycle(calendar.GetState("e"), key, next));
    EXPECT_TRUE(EventTimelineHelper::BelongsTo("summer_1", "summer"));
    // The name must be followed by an underscore, and a mere common beginning is not enough.
    EXPECT_FALSE(EventTimelineHelper::BelongsTo("summertime", "summer"));
}

} // namespace
} // namespace Game
