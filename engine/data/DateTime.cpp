/*
 * Converts between calendar dates and one count of 100 ns steps since 1 January of year 1, and
 * writes and reads such dates as text. The chrono library does the calendar work on days counted
 * from 1970, so a fixed number of days is added on the way in and taken off on the way out. Format
 * cuts the count into date and clock parts; Parse eats its text from the front and builds the
 * count from the pieces.
 */
#include "engine/data/DateTime.h"

#include <charconv>
#include <chrono>
#include <ctime>

#include "engine/time/Time.h"

namespace chrono = std::chrono;

namespace {

constexpr int64_t Year1970 = 719162;   // days from 1 January of year 1

}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second) {
    chrono::sys_days date = chrono::year(year) / month / day;
    // 1970-01-02 is day 1 for chrono and day 719163 here. The date must be a real one; Parse
    // checks that before it comes here.
    int64_t days = date.time_since_epoch().count() + Year1970;
    ticks = (((days * 24 + hour) * 60 + minute) * 60 + second) * TimeSpan::PerSecond;
}

DateTime DateTime::FromUnix(int64_t seconds) { return DateTime((seconds + Year1970 * 86400) * TimeSpan::PerSecond); }

DateTime DateTime::UtcNow() { return FromUnix(0) + TimeSpan{Time::UtcMicroseconds() * 10}; }

DateTime DateTime::LocalNow() {
    DateTime now = UtcNow();
    // Only whole seconds go to localtime_r; the fraction stays in now. The offset is the one that
    // holds at this moment, daylight saving included.
    std::time_t seconds = (now - FromUnix(0)).ticks / TimeSpan::PerSecond;
    std::tm local{};
    localtime_r(&seconds, &local);
    return now + TimeSpan{local.tm_gmtoff * TimeSpan::PerSecond};
}

DateTime::Parts DateTime::GetParts() const {
    chrono::year_month_day date{chrono::sys_days(chrono::days(ticks / PerDay - Year1970))};
    return {static_cast<int>(date.year()), static_cast<int>(static_cast<unsigned>(date.month())),
            static_cast<int>(static_cast<unsigned>(date.day()))};
}

std::string DateTime::Format(std::string_view pattern) const {
    Parts date = GetParts();
    TimeSpan time = TimeOfDay();
    std::string result;
    for (size_t i = 0; i < pattern.size();) {
        char letter = pattern[i];
        // A run of the same letter is one field, and its length the least number of digits: month
        // 3 gives 03 for MM and 3 for M.
        size_t length = std::min(pattern.find_first_not_of(letter, i), pattern.size()) - i;
        int64_t value;
        switch (letter) {
            case 'y': value = date.year; break;
            case 'M': value = date.month; break;
            case 'd': value = date.day; break;
            case 'H': value = time.Hours(); break;
            case 'm': value = time.Minutes(); break;
            case 's': value = time.Seconds(); break;
            case 'f':
                value = time.ticks % TimeSpan::PerSecond;
                // Ticks have seven digits below the second: 1234567 with fff loses four and leaves
                // 123.
                for (size_t dropped = length; dropped < 7; ++dropped) value /= 10;
                break;
            default: value = -1;
        }
        if (value < 0) {
            result.append(length, letter);
        } else {
            std::string digits = std::to_string(value);
            if (digits.size() < length) result.append(length - digits.size(), '0');
            result += digits;
        }
        i += length;
    }
    return result;
}

std::optional<DateTime> DateTime::Parse(std::string_view text) {
    auto skipBlanks = [&] {
        while (text.starts_with(' ')) text.remove_prefix(1);
    };
    auto take = [&](char c) { return text.starts_with(c) ? text.remove_prefix(1), true : false; };
    auto number = [&](int& value) {
        // from_chars would take a minus sign, hence the test for negative values. The text moves
        // on only after a success.
        auto [end, problem] = std::from_chars(text.data(), text.data() + text.size(), value);
        if (problem != std::errc() || value < 0) return false;
        text.remove_prefix(static_cast<size_t>(end - text.data()));
        return true;
    };

    skipBlanks();
    int first, second, third;
    if (!number(first) || text.empty()) return {};
    char between = text.front();
    if ((between != '/' && between != '-') || !take(between) || !number(second) || !take(between) || !number(third)) return {};
    // No month or day exceeds 31, so 2024-03-05 is read year first and 03/05/2024 month first.
    bool yearFirst = first > 31;
    int year = yearFirst ? first : third, month = yearFirst ? second : first, day = yearFirst ? third : second;
    if (year < 1 || year > 9999 || !(chrono::year(year) / month / day).ok()) return {};

    int hour = 0, minute = 0, seconds = 0;
    int64_t fraction = 0;
    if (!take('T')) skipBlanks();
    if (!text.empty()) {
        if (!number(hour) || !take(':') || !number(minute)) return {};
        if (take(':') && !number(seconds)) return {};
        if (take('.')) {
            // The first digit is worth 1000000 ticks, so .5 gives 5000000. From the eighth digit
            // on the worth is 0: such digits are read but add nothing.
            for (int64_t worth = TimeSpan::PerSecond / 10; !text.empty() && text.front() >= '0' && text.front() <= '9'; worth /= 10) {
                fraction += (text.front() - '0') * worth;
                text.remove_prefix(1);
            }
        }
        skipBlanks();
        if (text.starts_with("AM") || text.starts_with("PM")) {
            if (hour < 1 || hour > 12) return {};
            // 12 AM becomes 0, 12 PM stays 12 and 1 PM becomes 13.
            hour = hour % 12 + (text.front() == 'P' ? 12 : 0);
            text.remove_prefix(2);
        }
    }
    if (hour > 23 || minute > 59 || seconds > 59) return {};
    DateTime result = DateTime(year, month, day, hour, minute, seconds) + TimeSpan{fraction};

    if (text.starts_with('+') || text.starts_with('-')) {
        int sign = take('+') ? 1 : (take('-'), -1), hours, minutes = 0;
        if (!number(hours) || (take(':') && !number(minutes))) return {};
        // The zone's lead is taken off: 12:00+02:00 is 10:00 in UTC.
        result = result - TimeSpan::FromMinutes(sign * (hours * 60 + minutes));
    } else {
        take('Z');
    }
    skipBlanks();
    if (!text.empty()) return {};
    return result;
}
