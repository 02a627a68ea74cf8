/*
 * Finds the start of the current period by counting whole periods from an anchor that depends on
 * the period's length.
 */
#include "Game/Services/DateTimeExtension.h"

namespace Game {

DateTime GetNearestTimeFromPeriod(DateTime previous, int periodSeconds) {
    if (periodSeconds < 1) return previous;
    constexpr int day = 86'400;
    const DateTime now = Clock::UtcNow();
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
    // The integer division drops the period that has begun: with an hourly period, an anchor at
    // 10:00 and now 12:30, two hours are added, giving 12:00.
    return anchor + TimeSpan{(now - anchor).Ticks / period * period};
}

} // namespace Game
