/*
 * Converts between calendar dates, text and 100 ns ticks, and keeps the state behind the clock
 * functions. Parse() reads text from left to right through a Reader and ends with one DateTime,
 * moved to UTC if the text has an offset. Local time comes from OffsetAt(), which both ToUtc() and
 * ToLocal() ask. UtcNow() and RealTime() follow the system until Set() or Advance() fills
 * fixedNow; from then on time stands still between such calls, until Reset().
 */
#include "Engine/Base/Clock.h"

#include <charconv>
#include <ctime>

namespace Engine {

namespace {
using namespace std::chrono;
constexpr int64_t UnixEpoch = 621'355'968'000'000'000; // 1 January 1970, in ticks

year_month_day Calendar(int64_t ticks) {
    // Division rounds toward zero, so a negative remainder takes off one more day: one tick before
    // 1970 gives day -1, 31 December 1969.
    return year_month_day(sys_days(
        days(static_cast<int>((ticks - UnixEpoch) / TimeSpan::PerDay - ((ticks - UnixEpoch) % TimeSpan::PerDay < 0)))));
}

// Cursor that parses numbers and separators.
struct Reader {
    std::string_view rest;
    // Takes at most `most` digits; nine always fit an int. The check of the first character keeps
    // out the minus sign that from_chars would accept.
    bool Number(int& value, size_t most = 9) {
        auto end = rest.data() + std::min(rest.size(), most);
        if (rest.empty() || rest[0] < '0' || rest[0] > '9') return false;
        auto [stop, error] = std::from_chars(rest.data(), end, value);
        rest.remove_prefix(stop - rest.data());
        return error == std::errc();
    }
    bool Take(char c) {
        if (rest.empty() || rest[0] != c) return false;
        rest.remove_prefix(1);
        return true;
    }
    void Blanks() {
        while (Take(' ')) {}
    }
};
} // namespace

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, DateKind kind) : Kind(kind) {
    auto date = sys_days(std::chrono::year(year) / month / day);
    Ticks = UnixEpoch + date.time_since_epoch().count() * TimeSpan::PerDay +
            ((hour * 60 + minute) * 60LL + second) * TimeSpan::PerSecond;
}

int DateTime::Year() const { return int(Calendar(Ticks).year()); }
int DateTime::Month() const { return int(unsigned(Calendar(Ticks).month())); }
int DateTime::Day() const { return int(unsigned(Calendar(Ticks).day())); }

std::optional<DateTime> DateTime::Parse(std::string_view text) {
    Reader in{text};
    in.Blanks();
    int a = 0, b = 0, c = 0, hour = 0, minute = 0, second = 0;
    if (!in.Number(a)) return std::nullopt;
    char separator = in.rest.empty() ? 0 : in.rest[0];
    if ((separator != '-' && separator != '/') || !in.Take(separator) || !in.Number(b) || !in.Take(separator) ||
        !in.Number(c))
        return std::nullopt;
    // Year first, or the American month/day/year.
    bool yearFirst = text.find(separator) - text.find_first_not_of(' ') >= 4;
    int year = yearFirst ? a : c, month = yearFirst ? b : a, day = yearFirst ? c : b;
    // Must precede the constructor below, which computes ticks without checking; ok() turns down
    // dates such as 30 February.
    if (year < 1 || year > 9999 || !(std::chrono::year(year) / month / day).ok()) return std::nullopt;

    int64_t fraction = 0;
    if (!in.Take('T')) in.Blanks();
    if (in.Number(hour)) {
        if (!in.Take(':') || !in.Number(minute)) return std::nullopt;
        if (in.Take(':') && !in.Number(second)) return std::nullopt;
        if (in.Take('.')) {
            // ".5" adds 5 * 1,000,000 ticks. After seven digits `digit` is 0, so further ones are
            // read but add nothing.
            for (int64_t digit = TimeSpan::PerSecond / 10; !in.rest.empty() && in.rest[0] >= '0' && in.rest[0] <= '9';
                 digit /= 10) {
                fraction += (in.rest[0] - '0') * digit;
                in.rest.remove_prefix(1);
            }
        }
        in.Blanks();
        if (in.Take('P')) {
            // 12 PM stays 12 and 1 PM becomes 13; 12 AM becomes 0 below.
            if (hour < 12) hour += 12;
            if (!in.Take('M')) return std::nullopt;
        } else if (in.Take('A')) {
            if (hour == 12) hour = 0;
            if (!in.Take('M')) return std::nullopt;
        }
    }
    if (hour > 23 || minute > 59 || second > 59) return std::nullopt;

    DateTime date(year, month, day, hour, minute, second);
    date.Ticks += fraction;
    in.Blanks();
    if (in.Take('Z')) {
        date.Kind = DateKind::Utc;
    } else if (!in.rest.empty() && (in.rest[0] == '+' || in.rest[0] == '-')) {
        int sign = in.rest[0] == '+' ? 1 : -1, hours = 0, minutes = 0;
        in.rest.remove_prefix(1);
        // Two digits at most, so that "+0700" splits into 07 and 00 without a colon.
        if (!in.Number(hours, 2)) return std::nullopt;
        in.Take(':');
        in.Number(minutes, 2);
        // Local time is ahead of UTC by the offset, so it is subtracted: 08:00+07:00 becomes 01:00
        // UTC.
        date = date - TimeSpan::Minutes(sign * (hours * 60 + minutes));
        date.Kind = DateKind::Utc;
    }
    in.Blanks();
    // Text left over makes the whole date invalid.
    return in.rest.empty() ? std::optional(date) : std::nullopt;
}

std::string DateTime::ToIso() const {
    std::string text = Format("{0:yyyy-MM-dd}T{0:HH:mm:ss.fffffff}", *this);
    if (Kind == DateKind::Utc) return text + "Z";
    if (Kind == DateKind::Unspecified) return text;
    TimeSpan offset = *this - ToUtc();
    return text + (offset.Ticks < 0 ? "-" : "+") + Format("{0:hh\\:mm}", TimeSpan{std::abs(offset.Ticks)});
}

// ---- Clocks

namespace {
const auto started = steady_clock::now();
std::optional<DateTime> fixedNow;
std::optional<TimeSpan> fixedOffset;
double extra = 0; // real time added by Advance()
double game = 0;
float timeScale = 1;

TimeSpan OffsetAt(int64_t utcTicks) {
    if (fixedOffset) return *fixedOffset;
    std::time_t seconds = (utcTicks - UnixEpoch) / TimeSpan::PerSecond;
    std::tm local{};
    localtime_r(&seconds, &local);
    return TimeSpan::Seconds(static_cast<double>(local.tm_gmtoff));
}
} // namespace

DateTime DateTime::ToUtc() const {
    if (Kind == DateKind::Utc) return *this;
    // OffsetAt() wants UTC, so the first lookup takes local ticks for UTC and the second corrects
    // it. If the offset goes from +1 to +2 hours at 01:00 UTC, local 01:30 first gets +2, hence
    // 23:30, where the offset is +1: the result is 00:30.
    return {Ticks - OffsetAt(Ticks - OffsetAt(Ticks).Ticks).Ticks, DateKind::Utc};
}
DateTime DateTime::ToLocal() const {
    if (Kind == DateKind::Local) return *this;
    return {Ticks + OffsetAt(Ticks).Ticks, DateKind::Local};
}

DateTime Clock::UtcNow() {
    if (fixedNow) return *fixedNow;
    auto now = duration_cast<nanoseconds>(system_clock::now().time_since_epoch()).count() / 100;
    return DateTime(UnixEpoch + now, DateKind::Utc);
}
DateTime Clock::Now() { return UtcNow().ToLocal(); }
double Clock::RealTime() { return extra + (fixedNow ? 0 : duration<double>(steady_clock::now() - started).count()); }
double Clock::GameTime() { return game; }

void Clock::Set(DateTime utcNow) { fixedNow = DateTime(utcNow.Ticks, DateKind::Utc); }
void Clock::Advance(double seconds) {
    // Without Set() the clock stops at the present moment and moves on from there.
    if (!fixedNow) fixedNow = UtcNow();
    *fixedNow = *fixedNow + TimeSpan::Seconds(seconds);
    extra += seconds;
    // Passes through the time scale: at 0.5, ten seconds here add five to game time.
    AdvanceGame(seconds);
}
void Clock::SetLocalOffset(TimeSpan offset) { fixedOffset = offset; }
void Clock::Reset() {
    fixedNow.reset();
    fixedOffset.reset();
    extra = 0;
    timeScale = 1;
}
void Clock::AdvanceGame(double seconds) { game += seconds * timeScale; }
float Clock::TimeScale() { return timeScale; }
void Clock::SetTimeScale(float scale) { timeScale = std::max(scale, 0.0f); }

} // namespace Engine
