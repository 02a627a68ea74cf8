#pragma once
// Dates, time spans and the clock that all code reads. The application advances game time; tests set the clock.

#include "Engine/Base/Format.h"

namespace Engine {

// A duration in ticks of 100 ns.
struct TimeSpan {
    int64_t Ticks = 0;

    static constexpr int64_t PerSecond = 10'000'000, PerDay = 86'400 * PerSecond;
    static constexpr TimeSpan Seconds(double seconds) { return {static_cast<int64_t>(seconds * PerSecond)}; }
    static constexpr TimeSpan Minutes(double minutes) { return Seconds(minutes * 60); }
    static constexpr TimeSpan Hours(double hours) { return Seconds(hours * 3600); }
    static constexpr TimeSpan Days(double days) { return Seconds(days * 86400); }

    constexpr double TotalSeconds() const { return static_cast<double>(Ticks) / PerSecond; }
    constexpr double TotalMinutes() const { return TotalSeconds() / 60; }
    constexpr double TotalHours() const { return TotalSeconds() / 3600; }
    constexpr double TotalDays() const { return TotalSeconds() / 86400; }
    // The parts of "2.03:04:05" (days.hours:minutes:seconds).
    constexpr int Day() const { return static_cast<int>(Ticks / PerDay); }
    constexpr int Hour() const { return static_cast<int>(Ticks / (3600 * PerSecond) % 24); }
    constexpr int Minute() const { return static_cast<int>(Ticks / (60 * PerSecond) % 60); }
    constexpr int Second() const { return static_cast<int>(Ticks / PerSecond % 60); }

    friend constexpr TimeSpan operator+(TimeSpan a, TimeSpan b) { return {a.Ticks + b.Ticks}; }
    friend constexpr TimeSpan operator-(TimeSpan a, TimeSpan b) { return {a.Ticks - b.Ticks}; }
    constexpr auto operator<=>(const TimeSpan&) const = default;
};

// Time zone of a date. Dates in tables without a zone are unspecified.
enum class DateKind : uint8_t { Unspecified, Utc, Local };

// A date with time, in ticks of 100 ns since 1 January of year 1.
struct DateTime {
    int64_t Ticks = 0;
    DateKind Kind = DateKind::Unspecified;

    DateTime() = default;
    constexpr DateTime(int64_t ticks, DateKind kind) : Ticks(ticks), Kind(kind) {}
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0,
             DateKind kind = DateKind::Unspecified);

    // ISO 8601 and the forms that tables use: "2025-01-31", "2025-01-31 08:00:00", "1/31/2025 8:00", with "Z" or "+07:00".
    static std::optional<DateTime> Parse(std::string_view text);
    std::string ToIso() const; // "2025-01-31T08:00:00.0000000Z"

    int Year() const, Month() const, Day() const;
    int Hour() const { return TimeOfDay().Hour(); }
    int Minute() const { return TimeOfDay().Minute(); }
    int Second() const { return TimeOfDay().Second(); }
    int DayOfWeek() const { return static_cast<int>((Ticks / TimeSpan::PerDay + 1) % 7); } // Sunday is 0
    DateTime Date() const { return {Ticks - Ticks % TimeSpan::PerDay, Kind}; }
    TimeSpan TimeOfDay() const { return {Ticks % TimeSpan::PerDay}; }
    DateTime ToUtc() const;   // an unspecified date counts as local
    DateTime ToLocal() const; // an unspecified date counts as UTC
    DateTime AddDays(double days) const { return *this + TimeSpan::Days(days); }

    friend DateTime operator+(DateTime a, TimeSpan b) { return {a.Ticks + b.Ticks, a.Kind}; }
    friend DateTime operator-(DateTime a, TimeSpan b) { return {a.Ticks - b.Ticks, a.Kind}; }
    friend TimeSpan operator-(DateTime a, DateTime b) { return {a.Ticks - b.Ticks}; }
    // Comparisons ignore the kind.
    friend bool operator==(DateTime a, DateTime b) { return a.Ticks == b.Ticks; }
    friend auto operator<=>(DateTime a, DateTime b) { return a.Ticks <=> b.Ticks; }
};

namespace Clock {

DateTime UtcNow();
DateTime Now();    // in local time
double RealTime(); // seconds since the program started
double GameTime(); // seconds of play: stretched by slow motion, and standing still in the background

// For tests: sets the clock and stops it until Advance().
void Set(DateTime utcNow);
void Advance(double seconds); // moves real and game time
void SetLocalOffset(TimeSpan offset);
void Reset(); // back to the system clock

void AdvanceGame(double seconds); // called by the application in each frame

// Speed of game time relative to real time: below 1 is slow motion, 0 pauses the game.
float TimeScale();
void SetTimeScale(float scale);

} // namespace Clock
} // namespace Engine
