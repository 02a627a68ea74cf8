/*
 * Works out from a table row and a moment which window of an event is active, which comes next and
 * which is visible. The service looks up the row, rejects invalid ones and passes the rest to
 * BuildState, which limits the durations in a Schedule and then handles either a single window or
 * periodic ones. Nothing is stored between calls, so the result depends only on the row and the
 * time. Windows include their start and exclude their end. The helper turns an active window into
 * a key by which callers recognize a new one.
 */
#include "Game/Rules/EventTimeline/EventTimeline.h"

#include "Engine/Base/Log.h"
#include "Engine/Inject/Container.h"

#include <charconv>

namespace Game {

namespace {

// Tables contain UTC times without a time zone.
DateTime AsUtc(DateTime written) { return {written.Ticks, DateKind::Utc}; }

// Returns a view into `text`, which must outlive it. Text of blanks alone gives an empty view.
std::string_view Trim(std::string_view text) {
    constexpr auto Blanks = " \t\r\n";
    const size_t first = text.find_first_not_of(Blanks);
    return first == text.npos ? "" : text.substr(first, text.find_last_not_of(Blanks) + 1 - first);
}

constexpr int64_t LastTick = 3'155'378'975'999'999'999;                // the last tick of the year 9999
// Limited to this, a duration multiplied by the ticks per second still fits into 64 bits, and so
// does the sum of an offset and a duration.
constexpr int64_t LongestSeconds = LastTick / TimeSpan::PerSecond + 1; // longer ones would overflow

// Compares in seconds before multiplying, so that the product can't overflow. Results outside the
// calendar stop at its first or last tick.
DateTime SafeAddSeconds(DateTime time, int64_t seconds) {
    const int64_t earliest = -time.Ticks, latest = LastTick - time.Ticks;
    if (seconds <= earliest / TimeSpan::PerSecond) return {0, DateKind::Utc};
    if (seconds >= latest / TimeSpan::PerSecond) return {LastTick, DateKind::Utc};
    return time + TimeSpan{seconds * TimeSpan::PerSecond};
}
int64_t ToElapsedSeconds(DateTime now, DateTime start) {
    return std::max<int64_t>((now - start).Ticks, 0) / TimeSpan::PerSecond;
}

// A row with its durations limited to safe values.
struct Schedule {
    // Keeps a reference to the row, so the plan must not outlive it. Only the upper side is
    // limited here; IsValid rejects negative durations. A period of 0 or less stays as it is and
    // means a single window.
    explicit Schedule(const EventTimelineRecord& row)
        : Row(row), Start(AsUtc(row.StartDateUtc)), End(AsUtc(row.EndDateUtc)),
          Duration(std::min(row.DurationSeconds, LongestSeconds)),
          Period(std::min(row.RecurringSeconds, LongestSeconds)), Pre(std::min(row.PreDurationSeconds, LongestSeconds)),
          Post(std::min(row.PostDurationSeconds, LongestSeconds)), HasOffsets(!Trim(row.ActiveOffsetsSeconds).empty()) {
    }

    DateTime CycleStart(int64_t cycle) const { return SafeAddSeconds(Start, cycle * Period); }
    // Needs a period above 0. With a period of 7 days, a moment 10 days after the start is in
    // cycle 1; moments before the start count as cycle 0.
    int64_t CycleAt(DateTime time) const { return ToElapsedSeconds(time, Start) / Period; }

    const EventTimelineRecord& Row;
    DateTime Start, End;
    int64_t Duration, Period, Pre, Post; // seconds
    bool HasOffsets;
};

// The windows around one moment.
struct Windows {
    // `Shown` can be the current window, one that is still to come or one that is over, depending
    // on the time before and after it.
    std::optional<EventCycleRange> Current, Next, Shown;
};

Windows LookOnce(const Schedule& plan, DateTime now) {
    // A duration of 0 means that the window lasts until the end date; a longer one never goes past
    // that date.
    const DateTime end = plan.Duration < 1 ? plan.End : std::min(SafeAddSeconds(plan.Start, plan.Duration), plan.End);
    const auto &shownFrom = plan.Row.StartDisplayDateUtc, &shownUntil = plan.Row.EndDisplayDateUtc;
    // Here the display dates replace `Pre` and `Post`, whereas in a periodic schedule they can
    // only extend the visible time.
    const EventCycleRange only{plan.Row.Id,
                               0,
                               plan.Start,
                               end,
                               shownFrom ? AsUtc(*shownFrom) : SafeAddSeconds(plan.Start, -plan.Pre),
                               shownUntil ? AsUtc(*shownUntil) : SafeAddSeconds(end, plan.Post)};
    Windows windows;
    if (now < plan.Start) windows.Next = only;
    if (now >= plan.Start && now < end) windows.Current = only;
    if (now >= only.DisplayStartUtc && now < only.DisplayEndUtc) windows.Shown = only;
    return windows;
}

// Start offsets of the windows in each period. Empty when one of them can't be parsed.
std::vector<int64_t> OffsetsOf(const Schedule& plan) {
    // Without offsets, each period has one window, at its start.
    if (!plan.HasOffsets) return {0};
    const std::string &id = plan.Row.Id, &text = plan.Row.ActiveOffsetsSeconds;
    std::vector<int64_t> offsets;
    // For "0|43200" the first pass reads "0", and the second finds no further separator, reads the
    // rest and ends the loop.
    for (size_t begin = 0, end = 0; end != text.npos; begin = end + 1) {
        end = text.find('|', begin);
        const std::string_view piece = Trim(std::string_view(text).substr(begin, end - begin));
        int64_t offset = 0;
        auto read = std::from_chars(piece.data(), piece.data() + piece.size(), offset);
        // from_chars stops at the first character that isn't part of the number, so the end is
        // compared too: "12h" is rejected, and so is the empty piece after a trailing separator.
        // One bad offset discards the whole list, and the event then has no windows.
        if (read.ec != std::errc() || read.ptr != piece.data() + piece.size()) {
            Log::Error("[EventTimeline] Id='{0}': malformed offset '{1}' in ActiveOffsetsSeconds='{2}'.", id, piece,
                       text);
            return {};
        }
        if (offset < 0) {
            Log::Error("[EventTimeline] Id='{0}': negative offset {1} in ActiveOffsetsSeconds='{2}'.", id, offset,
                       text);
            return {};
        }
        // An offset of a full period or more would belong to a later cycle.
        if (offset >= plan.Period) {
            Log::Error("[EventTimeline] Id='{0}': offset {1} >= RecurringSeconds {2}.", id, offset, plan.Period);
            return {};
        }
        // Only a warning: the offset is used all the same.
        if (offset + plan.Duration > plan.Period)
            Log::Warning("[EventTimeline] Id='{0}': offset {1} + DurationSeconds {2} > RecurringSeconds {3} - window "
                         "overlaps cycle boundary (capped).",
                         id, offset, plan.Duration, plan.Period);
        offsets.push_back(offset);
    }
    return offsets;
}

class PeriodicWindows {
public:
    // Keeps a reference to the plan, whose period must be above 0.
    explicit PeriodicWindows(const Schedule& plan) : plan(plan), offsets(OffsetsOf(plan)) {}

    Windows Look(DateTime now) const {
        if (offsets.empty()) return {};
        return {Current(now), Next(now), Shown(now)};
    }

private:
    EventCycleRange WindowOf(int64_t cycle, int64_t offset) const {
        const DateTime start = SafeAddSeconds(plan.CycleStart(cycle), offset);
        // The last window is cut off at the end of the schedule.
        const DateTime end = std::min(SafeAddSeconds(start, plan.Duration), plan.End);
        EventCycleRange window{
            plan.Row.Id, cycle, start, end, SafeAddSeconds(start, -plan.Pre), SafeAddSeconds(end, plan.Post)};
        // With offsets, the display dates of the row aren't used. Otherwise they affect only the
        // first and the last cycle, and min and max ensure that they never shorten the visible
        // time.
        if (plan.HasOffsets) return window;
        // StartDisplayDateUtc and EndDisplayDateUtc extend the visible time of the whole schedule.
        if (auto from = plan.Row.StartDisplayDateUtc; from && cycle == 0)
            window.DisplayStartUtc = std::min(window.DisplayStartUtc, AsUtc(*from));
        if (auto until = plan.Row.EndDisplayDateUtc; until && cycle == LastCycle())
            window.DisplayEndUtc = std::max(window.DisplayEndUtc, AsUtc(*until));
        return window;
    }
    // The end is exclusive, hence the tick less: a schedule of exactly 2 periods has the cycles 0
    // and 1, and without the subtraction this would return 2.
    int64_t LastCycle() const { return ((plan.End - plan.Start).Ticks - 1) / TimeSpan::PerSecond / plan.Period; }

    std::optional<EventCycleRange> Current(DateTime now) const {
        if (now < plan.Start || now >= plan.End) return {};
        // The position within the cycle. With a period of 86400, offsets 0 and 43200 and a
        // duration of 3600, a moment 131400 seconds after the start is at 45000 of cycle 1, which
        // lies in the window from 43200 to 46800. If windows overlap, the first in the list wins.
        const int64_t place = ToElapsedSeconds(now, plan.Start) % plan.Period;
        for (int64_t offset : offsets) {
            if (offset <= place && place < offset + plan.Duration) return WindowOf(plan.CycleAt(now), offset);
        }
        return {};
    }

    std::optional<EventCycleRange> Next(DateTime now) const {
        const int64_t first = plan.CycleAt(now);
        // Two cycles are enough: the following one begins after `now`, so all its windows are
        // still to come. The search ends early when the schedule does.
        for (int64_t cycle = first; cycle <= first + 1 && plan.CycleStart(cycle) < plan.End; ++cycle) {
            std::optional<EventCycleRange> next;
            for (int64_t offset : offsets) {
                EventCycleRange window = WindowOf(cycle, offset);
                // The offsets needn't be sorted, so all of them are compared to find the earliest
                // start.
                if (window.ActiveStartUtc > now && window.ActiveStartUtc < plan.End &&
                    (!next || window.ActiveStartUtc < next->ActiveStartUtc))
                    next = std::move(window);
            }
            if (next) return next;
        }
        return {};
    }

    // The earliest visible window.
    std::optional<EventCycleRange> Shown(DateTime now) const {
        // Limits the search to cycles that can matter: a window that started before `over` is no
        // longer visible, and one that starts after `soon` isn't visible yet. If even the first
        // cycle is too far ahead, `last` is -1 and the loop is skipped.
        const DateTime over = SafeAddSeconds(SafeAddSeconds(now, -plan.Duration), -plan.Post);
        const int64_t first = std::max<int64_t>(over < plan.Start ? 0 : plan.CycleAt(over) - plan.HasOffsets, 0);
        const DateTime soon = SafeAddSeconds(now, plan.Pre);
        const int64_t last = soon < plan.Start ? -1 : plan.CycleAt(soon);
        // The first cycle is checked separately, and the last one below, because the display dates
        // can make them visible outside the range computed here.
        if (auto window = ShownOf(0, now)) return window;
        for (int64_t cycle = first; cycle <= last; ++cycle) {
            if (auto window = ShownOf(cycle, now)) return window;
        }
        return ShownOf(LastCycle(), now);
    }
    std::optional<EventCycleRange> ShownOf(int64_t cycle, DateTime now) const {
        if (plan.CycleStart(cycle) >= plan.End) return {};
        for (int64_t offset : offsets) {
            EventCycleRange window = WindowOf(cycle, offset);
            // An offset can put a window past the end of the schedule although its cycle begins
            // before it; such a window doesn't exist.
            if (window.ActiveStartUtc < plan.End && window.DisplayStartUtc <= now && now < window.DisplayEndUtc)
                return window;
        }
        return {};
    }

    const Schedule& plan;
    std::vector<int64_t> offsets;
};

} // namespace

// ---- EventTimelineCalculator

bool EventTimelineCalculator::IsValid(const EventTimelineRecord& row) {
    if (row.Id.empty() || row.StartDateUtc >= row.EndDateUtc || row.DurationSeconds < 0 || row.PreDurationSeconds < 0 ||
        row.PostDurationSeconds < 0)
        return false;
    // Without offsets, a single window may have a duration of 0, but a recurring one needs a real
    // duration. With offsets, both the period and the duration must be above 0, and a missing one
    // is logged.
    if (Trim(row.ActiveOffsetsSeconds).empty()) return row.RecurringSeconds <= 0 || row.DurationSeconds > 0;
    const char* missing = row.RecurringSeconds <= 0  ? "RecurringSeconds"
                          : row.DurationSeconds <= 0 ? "DurationSeconds"
                                                     : nullptr;
    if (missing) Log::Error("[EventTimeline] Id='{0}': ActiveOffsetsSeconds requires {1} > 0.", row.Id, missing);
    return !missing;
}

// The row must have passed IsValid. Times that don't exist stay empty, for example the next start
// during the last window.
EventTimelineState EventTimelineCalculator::BuildState(const EventTimelineRecord& row, DateTime utcNow) {
    const Schedule plan(row);
    const Windows windows = plan.Period <= 0 ? LookOnce(plan, utcNow) : PeriodicWindows(plan).Look(utcNow);
    EventTimelineState state{
        row.Id, windows.Current.has_value(), windows.Shown.has_value(), plan.Period > 0, windows.Current, windows.Next};
    if (windows.Next) state.NextActiveStartUtc = windows.Next->ActiveStartUtc;
    if (windows.Current) state.CurrentActiveEndUtc = windows.Current->ActiveEndUtc;
    if (windows.Shown) state.CurrentDisplayEndUtc = windows.Shown->DisplayEndUtc;
    return state;
}

// ---- EventTimelineHelper

std::optional<std::string> EventTimelineHelper::GetActiveCycleKey(const EventTimelineState& state) {
    if (!state.IsActive || !state.CurrentCycle) return {};
    const EventCycleRange& cycle = *state.CurrentCycle;
    // Index 2 of the event "pass" gives "pass#2#" followed by the start in ticks, so a window that
    // is moved in the table gets another key. The event passes save these keys and name their
    // archives by them, so a new format would make running windows look unknown.
    return Format("{0}#{1}#{2}", cycle.EventId, cycle.CycleIndex, cycle.ActiveStartUtc.Ticks);
}

bool EventTimelineHelper::IsNewActiveCycle(const EventTimelineState& state, const std::string& lastCycleKey,
                                           std::string& currentCycleKey) {
    // Written in any case, and empty when no window is active. An empty `lastCycleKey` makes every
    // active window a new one.
    currentCycleKey = GetActiveCycleKey(state).value_or("");
    return !currentCycleKey.empty() && currentCycleKey != lastCycleKey;
}

bool EventTimelineHelper::BelongsTo(std::string_view eventId, std::string_view packageId) {
    // "winter" and "winter_2" belong to "winter", but "winter2" doesn't. The size is compared
    // first, so the index is within the text.
    return eventId.starts_with(packageId) && (eventId.size() == packageId.size() || eventId[packageId.size()] == '_');
}

// ---- EventTimelineService

const EventTimelineRecord* EventTimelineService::Find(const std::string& eventId) const {
    const EventTimelineRecord* row = table.TryGetValue(eventId);
    // An invalid row is treated like an unknown event.
    return row && EventTimelineCalculator::IsValid(*row) ? row : nullptr;
}

EventTimelineState EventTimelineService::GetState(const std::string& eventId) const {
    if (const EventTimelineRecord* row = Find(eventId)) return EventTimelineCalculator::BuildState(*row, Now());
    // Only the id is filled in, so callers get a state even for an unknown event.
    return {eventId};
}

std::optional<TimeSpan> EventTimelineService::GetTimeToNextTransition(const std::string& eventId) const {
    const EventTimelineState state = GetState(eventId);
    // Counts to the end of an active window, otherwise to the next start. Without either there is
    // no result.
    const auto target = state.IsActive ? state.CurrentActiveEndUtc : state.NextActiveStartUtc;
    if (!target) return {};
    const TimeSpan left = *target - Now();
    // The clock is read a second time here, so the transition may have passed since the state was
    // built.
    return left.Ticks > 0 ? std::optional(left) : std::nullopt;
}

std::vector<EventTimelineState> EventTimelineService::GetAllEvents() const {
    // The time is read once, so that all states describe the same moment.
    const DateTime now = Now();
    std::vector<EventTimelineState> states;
    for (const auto& [id, row] : table) {
        if (EventTimelineCalculator::IsValid(row)) states.push_back(EventTimelineCalculator::BuildState(row, now));
    }
    return states;
}
std::vector<EventTimelineState> EventTimelineService::GetActiveEvents() const {
    auto states = GetAllEvents();
    std::erase_if(states, [](const EventTimelineState& state) { return !state.IsActive; });
    return states;
}
std::vector<EventTimelineState> EventTimelineService::GetDisplayableEvents() const {
    auto states = GetAllEvents();
    std::erase_if(states, [](const EventTimelineState& state) { return !state.IsDisplayable; });
    return states;
}

void InstallEventTimeline(Container& project) {
    project.Bind<IGameTimeProvider>().To<UtcGameTimeProvider>();
    project.Bind<IEventTimelineService>().To<EventTimelineService>();
}

} // namespace Game
