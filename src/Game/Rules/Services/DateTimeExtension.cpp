#include "Game/Rules/Services/DateTimeExtension.h"

#include "Engine/Async/Timers.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/Effects/FormatNumberHelper.h"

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
    return anchor + TimeSpan{(now - anchor).Ticks / period * period};
}

Subscription CountDown(Text& text, TimeSpan left, std::string key, TextArguments before, std::function<void()> onOver) {
    auto tick = [text = Ref(text), end = Clock::UtcNow() + left, key = std::move(key), before = std::move(before),
                 onOver = std::move(onOver)] {
        if (!text) return false;
        const double seconds = std::ceil((end - Clock::UtcNow()).TotalSeconds());
        const TimeSpan left = TimeSpan::Seconds(std::max(seconds, 0.0));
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
                                                           DefaultTable, "countdown_days_hours_minutes_format", ""));
}

} // namespace Game
