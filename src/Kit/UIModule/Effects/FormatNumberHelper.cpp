/*
 * Turns time spans, moments and numbers into display text. Several duration functions only choose
 * a first unit and a count, and leave it to Units to join the two-digit fields with colons or
 * localised letters. Seconds given as floating-point numbers are rounded to whole milliseconds
 * first, while moments in milliseconds pass through Left.
 */
#include "Kit/UIModule/Effects/FormatNumberHelper.h"

#include "Kit/Localization/StringTables.h"
#include "Kit/UIModule/Effects/Countdown.h"

#include <sstream>

namespace Kit {

namespace {

// To the nearest millisecond, so that 59.99999 seconds of a float are a minute.
TimeSpan FromSeconds(double seconds) { return {std::llround(seconds * 1000) * (TimeSpan::PerSecond / 1000)}; }

// The difference is clamped before it becomes ticks: now 5000 and end 3000 give a zero span, so
// the callers never see a negative one.
TimeSpan Left(int64_t now, int64_t end) { return {std::max<int64_t>(end - now, 0) * (TimeSpan::PerSecond / 1000)}; }

// Index of the largest non-zero unit: 0 days … 3 seconds.
int LargestUnit(TimeSpan span) { return span.Day() >= 1 ? 0 : span.Hour() >= 1 ? 1 : span.Minute() >= 1 ? 2 : 3; }

// In the player's language: the text "duration_units" has the four units, separated by blanks.
std::string Units(TimeSpan span, int first, int count, bool colons, bool space) {
    const int values[] = {span.Day(), span.Hour(), span.Minute(), span.Second()};
    std::string letters[] = {"d", "h", "m", "s"};
    if (!colons) {
        std::istringstream localised(StringTables::Find(DefaultTable, "duration_units"));
        // When the words run out, the extraction leaves its string unchanged, so a text with fewer
        // than four units keeps the English letters for the rest.
        for (std::string& letter : letters) localised >> letter;
    }
    std::string text;
    // The range ends at seconds: first 2 with count 3 gives only minutes and seconds.
    for (int unit = first; unit < std::min(first + count, 4); ++unit) {
        if (unit > first && colons) text += ':';
        if (unit > first && space) text += ' ';
        text += Format("{0:00}", std::abs(values[unit]));
        if (!colons) text += letters[unit];
    }
    return text;
}

} // namespace

std::string FormatNumberHelper::ToTimeString(TimeSpan span, bool useSemiColon, bool space) {
    // The first unit is capped at minutes so that two fields remain: 5 seconds give 00m05s here,
    // but 05s in ToShortTimeString.
    return Units(span, std::min(LargestUnit(span), 2), 2, useSemiColon, space);
}
std::string FormatNumberHelper::ToLongTimeString(TimeSpan span, bool useSemiColon, bool space) {
    return Units(span, std::min(LargestUnit(span), 2), 3, useSemiColon, space);
}
std::string FormatNumberHelper::ToShortTimeString(TimeSpan span, bool useSemiColon) {
    return Units(span, LargestUnit(span), 1, useSemiColon, false);
}
std::string FormatNumberHelper::ConvertSecondToTime(double seconds, bool useSemiColon, bool space) {
    return ToTimeString(FromSeconds(seconds), useSemiColon, space);
}
std::string FormatNumberHelper::ConvertSecondToShortTime(double seconds, bool useSemiColon) {
    return ToShortTimeString(FromSeconds(seconds), useSemiColon);
}

std::string FormatNumberHelper::ToCountdownString(TimeSpan span, std::string_view format) {
    if (span.Ticks <= 0) return "00:00:00";
    if (span.Day() < 1) return Units(span, 1, 3, true, false);
    std::string text = Format(format, span.Day(), span.Hour(), span.Minute());
    // Format returns an unusable pattern unchanged.
    bool isUsable = !format.empty() && (text != format || format.find('{') == format.npos);
    // A result equal to its pattern means that the pattern was rejected, unless it has no brace at
    // all: then it is plain text and is shown as it stands. An empty or rejected pattern gives way
    // to the English form.
    return isUsable ? text : Format("{0}d {1}h {2}m", span.Day(), span.Hour(), span.Minute());
}

std::string FormatNumberHelper::ConvertToTimeElapsed(int64_t endTime) {
    TimeSpan elapsed = FromSeconds(static_cast<double>(GlobalCountDown::CurrentTimeSecond() - endTime));
    auto tell = [](int count, double total, std::string_view unit) {
        // The plural follows the exact total, not the printed count: 90 seconds have a total of
        // 1.5 and give "1 minute ago", 120 seconds have a total of 2 and give "2 minutes ago".
        return Format("{0} {1}{2} ago", std::abs(count), unit, total > 0 && total < 2 ? "" : "s");
    };
    if (elapsed.TotalHours() < 1) return tell(elapsed.Minute(), elapsed.TotalMinutes(), "minute");
    if (elapsed.TotalHours() < 24) return tell(elapsed.Hour(), elapsed.TotalHours(), "hour");
    return tell(elapsed.Day(), elapsed.TotalDays(), "day");
}

void FormatNumberHelper::SetTimeRemain(Text& text, int64_t currentTime, int64_t nextTimeRemain) {
    text.Value = Units(Left(currentTime, nextTimeRemain), 1, 3, true, false);
}
void FormatNumberHelper::SetTimeRemainWithHHMMSS(Text& text, int64_t currentTime, int64_t endTime) {
    TimeSpan left = Left(currentTime, endTime);
    // Whole days are folded into the hours, so one day and one hour give 1 * 24 + 1 = 25. The
    // letters are fixed here, not localised.
    text.Value = Format("{0:00}h:{1:00}m:{2:00}s", left.Day() * 24 + left.Hour(), left.Minute(), left.Second());
}
void FormatNumberHelper::SetTimeRemainWithDDHHMMSS(Text& text, int64_t currentTime, int64_t endTime,
                                                   std::string_view originString) {
    TimeSpan left = Left(currentTime, endTime);
    // The prefix goes only once the end lies before the current time; when both are equal it still
    // precedes the zeros.
    text.Value = Format("{0}{1:00}d:{2:00}h:{3:00}m:{4:00}s", endTime < currentTime ? "" : originString, left.Day(),
                        left.Hour(), left.Minute(), left.Second());
}
void FormatNumberHelper::FormatNumberToMMHHDD(Text& text, int64_t seconds, std::string_view originString) {
    // With a start of 0, Left serves as a converter from milliseconds and raises negative input to
    // zero: 11045 seconds give 03:04:05.
    text.Value = std::string(originString) + Units(Left(0, seconds * 1000), 1, 3, true, false);
}

float FormatNumberHelper::RoundToDecimal(float value, int decimalPlaces) {
    float power = std::pow(10.0f, static_cast<float>(decimalPlaces));
    // Rounds towards positive infinity: 0.123 with two places becomes 12.3, then 13, then 0.13,
    // while -0.129 becomes -0.12.
    return std::ceil(value * power) / power;
}
std::string FormatNumberHelper::FloatToString(float value, int decimalPlaces) {
    return Format("{0}", RoundToDecimal(value, decimalPlaces));
}

} // namespace Kit
