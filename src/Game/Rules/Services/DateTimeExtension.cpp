/*
 * Turns times and time spans into what the player sees: the start of a refresh period, a running
 * countdown, and durations as text. The first two read the clock, while the text functions are
 * handed the time that is left. Wording and units come from the string tables, and the text
 * functions differ mainly in how many units they show.
 */
#include "Game/Rules/Services/DateTimeExtension.h"

#include "Engine/Async/Timers.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/Effects/FormatNumberHelper.h"

namespace Game {

// Sets an anchor at or before `previous` and goes on from it in whole periods. With a period of
// one hour, `previous` at 10:20 and now 12:50, two periods fit and the result is 12:20.
DateTime GetNearestTimeFromPeriod(DateTime previous, int periodSeconds) {
    if (periodSeconds < 1) return previous;
    constexpr int day = 86'400;
    const DateTime now = Clock::UtcNow();
    // Zero ticks count as now, so a period without a calendar start begins at this moment.
    if (previous.Ticks == 0) previous = now;
    DateTime anchor = previous;
    switch (periodSeconds) {
    case day: anchor = previous.Date(); break;
    case 7 * day: anchor = previous.Date().AddDays(-previous.DayOfWeek()); break;
    case 30 * day: anchor = DateTime(previous.Year(), previous.Month(), 1, 0, 0, 0, previous.Kind); break;
    case 365 * day: anchor = DateTime(previous.Year(), 1, 1, 0, 0, 0, previous.Kind); break;
    default: break;
    }
    const int64_t period = periodSeconds * TimeSpan::PerSecond;
    return anchor + TimeSpan{(now - anchor).Ticks / period * period};
}

Subscription CountDown(Text& text, TimeSpan left, std::string key, TextArguments before, std::function<void()> onOver) {
    auto tick = [text = Ref(text), end = Clock::UtcNow() + left, key = std::move(key), before = std::move(before),
                 onOver = std::move(onOver)] {
        if (!text) return false;
        // Rounds up: 0.2 seconds still show as 1, and zero appears only when the time is over.
        const double seconds = std::ceil((end - Clock::UtcNow()).TotalSeconds());
        const TimeSpan left = TimeSpan::Seconds(std::max(seconds, 0.0));
        // Needs a fresh copy each second, or the times would pile up behind the fixed arguments.
        TextArguments arguments = before;
        arguments.emplace_back(FormatNumberHelper::ToLongTimeString(left, false, true));
        text->Owner().Require<TextLocalizer>().SetEntry(key, std::move(arguments));
        if (left.Ticks == 0 && onOver) onOver();
        return true;
    };
    return Timer::EveryFromNow(1, std::move(tick), TimerClock::Real);
}

std::string ToLocalizedCountdownString(TimeSpan left) {
    return FormatNumberHelper::ToCountdownString(left, LocalizationHelper::GetLocalizedStringWithFallback(
                                                           DefaultTable, Texts::CountdownDaysHoursMinutesFormat, ""));
}

std::string SeasonTimeText(TimeSpan left) {
    // 75 days give 2 months of 30 days and 15 days.
    const int days = left.Day();
    return days < 30 ? FormatNumberHelper::ToCountdownString(left, Localized("countdown_season_format"))
                     : Localized("countdown_months_days_hours_format", days / 30, days % 30, left.Hour());
}

std::string FormatDurationText(double seconds) {
    struct Unit {
        int64_t Seconds;
        const char *Key, *Letter;
    };
    // Must stay sorted from large to small, since the search takes the first unit that fits and
    // the rest goes to the one after it.
    static constexpr Unit units[] = {{86'400, Texts::DurationCompactDayFormat, "d"},
                                     {3'600, Texts::DurationCompactHourFormat, "h"},
                                     {60, Texts::DurationCompactMinuteFormat, "m"},
                                     {1, Texts::DurationCompactSecondFormat, "s"}};
    auto part = [](int64_t count, const Unit& unit) {
        return LocalizationHelper::GetLocalizedStringWithFallback(DefaultTable, unit.Key,
                                                                  Format("{0}{1}", count, unit.Letter), count);
    };
    // Rounding comes before the choice of the unit: 59.2 seconds become 60 and show as one minute.
    // Negative input counts as 0.
    const int64_t whole = std::max<int64_t>(0, static_cast<int64_t>(std::ceil(seconds)));
    const Unit* unit = units;
    while (unit->Seconds > 1 && whole < unit->Seconds) ++unit;
    std::string text = part(whole / unit->Seconds, *unit);
    if (unit->Seconds == 1) return text;
    const Unit& smaller = unit[1];
    // 3,900 seconds leave 300, which adds 5 minutes. 3,605 leave less than a minute, so the hour
    // stands alone.
    if (const int64_t rest = whole % unit->Seconds / smaller.Seconds; rest > 0)
        text += StringTables::Find(DefaultTable, Texts::DurationCompactSeparator) + part(rest, smaller);
    return text;
}

} // namespace Game
