#pragma once
#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

class TimeSpan {
public:
    constexpr TimeSpan() = default;
    static constexpr TimeSpan FromMilliseconds(std::int64_t count) { return TimeSpan(count); }
    static TimeSpan FromSeconds(double count);
    static TimeSpan FromMinutes(double count) { return FromSeconds(count * 60); }
    static TimeSpan FromHours(double count) { return FromSeconds(count * 3600); }

    // The parts as a clock shows them: 0 to 59 seconds and minutes, 0 to 23 hours, and the days. For a negative span,
    // they are negative.
    constexpr int Milliseconds() const { return int(count_ % 1000); }
    constexpr int Seconds() const { return int(count_ / 1000 % 60); }
    constexpr int Minutes() const { return int(count_ / 60000 % 60); }
    constexpr int Hours() const { return int(count_ / 3600000 % 24); }
    constexpr int Days() const { return int(count_ / 86400000); }

    constexpr std::int64_t TotalMilliseconds() const { return count_; }
    constexpr double TotalSeconds() const { return double(count_) / 1e3; }

    constexpr TimeSpan operator+(TimeSpan other) const { return TimeSpan(count_ + other.count_); }
    constexpr TimeSpan operator-(TimeSpan other) const { return TimeSpan(count_ - other.count_); }
    constexpr TimeSpan operator-() const { return TimeSpan(-count_); }
    constexpr auto operator<=>(const TimeSpan&) const = default;

private:
    explicit constexpr TimeSpan(std::int64_t count) : count_(count) {}
    std::int64_t count_ = 0;
};

// A date and time in UTC, to the millisecond. A default-constructed one is empty (the year 1).
class DateTime {
public:
    constexpr DateTime() = default;
    explicit DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, int millisecond = 0);
    static DateTime Now();
    static void MoveNowForTests(TimeSpan ahead);
    static constexpr DateTime FromUnixSeconds(std::int64_t seconds) { return FromUnixMilliseconds(seconds * 1000); }
    static constexpr DateTime FromUnixMilliseconds(std::int64_t count) { return DateTime(count, 0); }
    // Reads "yyyy-MM-dd" or "yyyy/MM/dd", then optionally "HH:mm[:ss[.fff]]" after a blank or "T", then optionally "Z"
    // or "+hh:mm". Also reads dates of HTTP headers. Returns null for a text that is no date, and for days that don't
    // exist.
    static std::optional<DateTime> Parse(std::string_view text);

    constexpr bool IsEmpty() const { return count_ == Year1; }
    constexpr std::int64_t UnixMilliseconds() const { return count_; }
    // Rounds down, also before 1970.
    constexpr std::int64_t UnixSeconds() const { return (count_ - (count_ < 0 ? 999 : 0)) / 1000; }
    int Year() const;
    int Month() const;
    int Day() const;
    int Hour() const { return TimeOfDay().Hours(); }
    int Minute() const { return TimeOfDay().Minutes(); }
    int Second() const { return TimeOfDay().Seconds(); }
    int Millisecond() const { return TimeOfDay().Milliseconds(); }
    int DayOfWeek() const;  // 0 is Sunday
    DateTime Date() const { return *this - TimeOfDay(); }
    TimeSpan TimeOfDay() const {
        return TimeSpan::FromMilliseconds(count_ - Year1 - (count_ - Year1) / DayLong * DayLong);
    }

    // Understands yyyy MM dd HH hh mm ss f ff fff ffff tt MMM MMMM ddd dddd zzz. Text between single quotes is printed
    // as it is, without the quotes.
    std::string Text(std::string_view format = "yyyy-MM-dd HH:mm:ss") const;

    DateTime AddHours(double count) const { return *this + TimeSpan::FromHours(count); }
    constexpr DateTime operator+(TimeSpan span) const { return DateTime(count_ + span.TotalMilliseconds(), 0); }
    constexpr DateTime operator-(TimeSpan span) const { return DateTime(count_ - span.TotalMilliseconds(), 0); }
    constexpr TimeSpan operator-(DateTime other) const { return TimeSpan::FromMilliseconds(count_ - other.count_); }
    constexpr auto operator<=>(const DateTime&) const = default;

private:
    static constexpr std::int64_t DayLong = 86400000, Year1 = -62135596800000;
    constexpr DateTime(std::int64_t count, int) : count_(count) {}
    std::int64_t count_ = Year1;
};

}  // namespace engine

using engine::DateTime;
using engine::TimeSpan;
