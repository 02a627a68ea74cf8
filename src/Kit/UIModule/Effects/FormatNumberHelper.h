#pragma once
// Formats durations and numbers:
//
//     ToTimeString(span)              the two largest units: 01d05h, 02h05m, 12m05s; with colons 02:05
//     ToLongTimeString(span)          three: 01d05h12m, 02h05m12s, 12m05s
//     ToShortTimeString(span)         one: 01d, 02h, 12m, 05s
//     ToCountdownString(span)         05:04:03, and from one day on 2d 5h 7m
//     ConvertToTimeElapsed(moment)    2 minutes ago
//     RoundToDecimal(0.123f, 2)       0.13: upwards
//
// Negative durations are shown without their sign. The letters of the units follow the player's language.

#include "Engine/Base/Clock.h"
#include "Engine/UI/Text.h"

namespace Kit::FormatNumberHelper {

std::string ToTimeString(TimeSpan span, bool useSemiColon = false, bool space = false);
std::string ToLongTimeString(TimeSpan span, bool useSemiColon = false, bool space = false);
std::string ToShortTimeString(TimeSpan span, bool useSemiColon = false);
std::string ConvertSecondToTime(double seconds, bool useSemiColon = false, bool space = false);
std::string ConvertSecondToShortTime(double seconds, bool useSemiColon = false);

// The pattern (usually a localised one) gets days, hours and minutes; an invalid pattern is ignored.
std::string ToCountdownString(TimeSpan span, std::string_view daysHoursMinutesFormat = {});

std::string ConvertToTimeElapsed(int64_t endTime); // in seconds since 1970

// Time left until a moment, both in milliseconds; 0 when it has passed.
void SetTimeRemain(Text& text, int64_t currentTime, int64_t nextTimeRemain);     // 01:02:03, without whole days
void SetTimeRemainWithHHMMSS(Text& text, int64_t currentTime, int64_t endTime);  // 25h:02m:03s
void SetTimeRemainWithDDHHMMSS(Text& text, int64_t currentTime, int64_t endTime, // 01d:02h:03m:04s
                               std::string_view originString);
void FormatNumberToMMHHDD(Text& text, int64_t seconds, std::string_view originString); // 03:04:05

float RoundToDecimal(float value, int decimalPlaces);
std::string FloatToString(float value, int decimalPlaces);

} // namespace Kit::FormatNumberHelper
