#pragma once
// Refresh periods (daily, weekly, hourly limits), countdowns, and durations in the player's language.
//
//     offerEnds = CountDown(*View->txtTime, left, "shop_refresh_in", {}, [this] { Refresh(); });

#include "Engine/Base/Clock.h"
#include "Engine/Base/Subscription.h"
#include "Kit/Localization/StringTables.h"

namespace Engine {
class Text;
}

namespace Game {

// Start of the current period. Days begin at midnight UTC, weeks on Sunday, months (30 days) and years (365 days) on
// their first day; shorter periods are counted from `previous`.
DateTime GetNearestTimeFromPeriod(DateTime previous, int periodSeconds);

// Shows the remaining time in the text at once and then every second, as the last argument of its entry. It follows the
// clock, so it is also right after the device slept. When the time is over, `onOver` is called every second until the
// subscription ends.
[[nodiscard]] Subscription CountDown(Text& text, TimeSpan left, std::string key, TextArguments before,
                                     std::function<void()> onOver);

std::string ToLocalizedCountdownString(TimeSpan left); // 05:04:03, and from one day on 2d 5h
std::string SeasonTimeText(TimeSpan left);             // 05:04:03, 2d 5h 7m, and from 30 days on 2M 15d 5h
std::string FormatDurationText(double seconds);        // the two largest units: 1h 5m

} // namespace Game
