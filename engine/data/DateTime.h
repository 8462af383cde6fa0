#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// A length of time, in steps of 100 ns.
struct TimeSpan {
    static constexpr int64_t PerSecond = 10'000'000;

    int64_t ticks = 0;

    static TimeSpan FromSeconds(double seconds) { return {static_cast<int64_t>(seconds * PerSecond)}; }
    static TimeSpan FromMinutes(double minutes) { return FromSeconds(minutes * 60); }
    static TimeSpan FromHours(double hours) { return FromSeconds(hours * 3600); }
    static TimeSpan FromDays(double days) { return FromSeconds(days * 86400); }

    double TotalSeconds() const { return static_cast<double>(ticks) / PerSecond; }
    double TotalHours() const { return TotalSeconds() / 3600; }

    // As a clock shows it: 1 day, 2 hours (0-23), 3 minutes (0-59), 4 seconds (0-59).
    int Hours() const { return static_cast<int>(ticks / PerSecond / 3600 % 24); }
    int Minutes() const { return static_cast<int>(ticks / PerSecond / 60 % 60); }
    int Seconds() const { return static_cast<int>(ticks / PerSecond % 60); }

    TimeSpan operator+(TimeSpan other) const { return {ticks + other.ticks}; }
    TimeSpan operator-(TimeSpan other) const { return {ticks - other.ticks}; }
    auto operator<=>(const TimeSpan&) const = default;
};

// A date with its time of day, in steps of 100 ns. It carries no time zone; what is stored is UTC.
class DateTime {
public:
    DateTime() = default;   // 1 January of year 1
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
    static DateTime FromUnix(int64_t seconds);   // since 1970 in UTC

    static DateTime UtcNow();     // by the game's clock, which tests set
    static DateTime LocalNow();   // the same moment in the device's time zone

    // Month first or ISO 8601, with or without time, fraction and zone; a given zone leads to UTC.
    static std::optional<DateTime> Parse(std::string_view text);

    std::string Text() const { return Format("MM/dd/yyyy HH:mm:ss"); }             // as saved games hold it
    std::string Iso() const { return Format("yyyy-MM-ddTHH:mm:ss.fffffffZ"); }
    std::string Format(std::string_view pattern) const;   // yyyy MM dd HH mm ss, f for each digit of the fraction

    int Day() const { return GetParts().day; }
    TimeSpan TimeOfDay() const { return {ticks % PerDay}; }
    DateTime Date() const { return DateTime(ticks - ticks % PerDay); }   // its midnight
    DateTime WholeSeconds() const { return DateTime(ticks - ticks % TimeSpan::PerSecond); }
    int64_t Ticks() const { return ticks; }   // since 1 January of year 1

    DateTime operator+(TimeSpan span) const { return DateTime(ticks + span.ticks); }
    DateTime operator-(TimeSpan span) const { return DateTime(ticks - span.ticks); }
    TimeSpan operator-(DateTime other) const { return {ticks - other.ticks}; }
    auto operator<=>(const DateTime&) const = default;

private:
    static constexpr int64_t PerDay = 86400 * TimeSpan::PerSecond;
    struct Parts {
        int year, month, day;
    };
    explicit DateTime(int64_t ticks) : ticks(ticks) {}
    Parts GetParts() const;

    int64_t ticks = 0;
};
