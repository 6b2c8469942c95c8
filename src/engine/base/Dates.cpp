/*
 * Converts between calendar dates, text and a count of milliseconds since 1970 in UTC. Parse hands
 * a text with a comma to the HTTP header reader and reads other texts itself; both consume a
 * Scanner from the front and collect the numbers in Parts. A failed step mostly just clears the
 * scanner's flag, so the result counts only after that flag and IsSound have been checked. Text
 * goes the opposite way and takes its format one run of equal letters at a time.
 */
#include "engine/base/Dates.h"

#include <atomic>
#include <chrono>
#include <cmath>

#include "engine/base/Text.h"

namespace engine {
namespace {

using namespace std::chrono;

constexpr std::string_view monthNames[] = {"January", "February", "March",     "April",   "May",      "June",
                                           "July",    "August",   "September", "October", "November", "December"};
constexpr std::string_view dayNames[] = {"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};

// Floor rounds towards the past, so one millisecond before 1970 belongs to 31 December 1969. Plain
// integer division would give 1 January 1970.
sys_days DayOf(const DateTime& date) {
    return floor<days>(sys_time<milliseconds>(milliseconds(date.UnixMilliseconds())));
}

struct Scanner {
    std::string_view text;
    bool good = true;

    // Too few digits clear `good`, but what was read is still consumed and returned. Stopping at
    // `most` also keeps the value small: no caller asks for more than four digits.
    int Digits(std::size_t least, std::size_t most) {
        int value = 0;
        std::size_t count = 0;
        for (; count < most && count < text.size() && text[count] >= '0' && text[count] <= '9'; ++count)
            value = value * 10 + (text[count] - '0');
        good = good && count >= least;
        text.remove_prefix(count);
        return value;
    }
    // For optional signs: a miss consumes nothing and leaves `good` alone.
    bool Take(std::string_view signs) {
        bool found = !text.empty() && signs.find(text[0]) != signs.npos;
        if (found) text.remove_prefix(1);
        return found;
    }
    // Take stands first so that it runs even after an earlier failure.
    void Need(std::string_view signs) { good = Take(signs) && good; }
};

struct Parts {
    int year = 1, month = 1, day = 1, hour = 0, minute = 0, second = 0, millisecond = 0;
    // Digits never returns a negative number, so the clock needs upper limits only. A leap second
    // such as 23:59:60 is refused.
    bool IsSound() const {
        return year >= 1 && year <= 9999 &&
               year_month_day(std::chrono::year(year), std::chrono::month(unsigned(month)),
                              std::chrono::day(unsigned(day)))
                   .ok() &&
               hour < 24 && minute < 60 && second < 60;
    }
    DateTime Date() const { return DateTime(year, month, day, hour, minute, second, millisecond); }
};

// Seconds and fraction are optional. Whatever follows the clock stays in the scanner for the
// caller to judge.
void ReadClock(Scanner& scan, Parts& parts) {
    parts.hour = scan.Digits(1, 2);
    scan.Need(":");
    parts.minute = scan.Digits(2, 2);
    if (!scan.Take(":")) return;
    parts.second = scan.Digits(2, 2);
    if (!scan.Take(".")) return;
    // The fraction may have any number of digits. If they reach the end of the text, the search
    // gives npos, which min turns into the length.
    std::string fraction(scan.text.substr(0, std::min(scan.text.find_first_not_of("0123456789"), scan.text.size())));
    scan.text.remove_prefix(fraction.size());
    scan.good = scan.good && !fraction.empty();
    // Pads or cuts to exactly three digits: "5" becomes 500 milliseconds and "123987" becomes 123,
    // without rounding.
    fraction.resize(3, '0');
    parts.millisecond = ParseInt(fraction);
}

std::optional<DateTime> ReadHeaderDate(std::string_view text) {  // "Tue, 15 Nov 1994 08:12:31 GMT"
    // The weekday before the comma is skipped without comparing it to the date.
    Scanner scan{text.substr(text.find(',') + 1)};
    Parts parts;
    while (scan.Take(" ")) {
    }
    parts.day = scan.Digits(1, 2);
    scan.Need(" -");
    // Parts starts with month 1, so 0 is needed here to notice that no name matched.
    parts.month = 0;
    for (int i = 0; i < 12; ++i)
        if (scan.text.substr(0, 3) == monthNames[i].substr(0, 3)) parts.month = i + 1;
    if (parts.month == 0) return {};
    // A match proves that at least three characters are left to remove.
    scan.text.remove_prefix(3);
    scan.Need(" -");
    parts.year = scan.Digits(4, 4);
    scan.Need(" ");
    ReadClock(scan, parts);
    if (!scan.good || !parts.IsSound() || Trim(scan.text) != "GMT") return {};  // HTTP headers use no other time zone
    return parts.Date();
}

}  // namespace

// NaN gives 0, and huge values stop at the limit, because converting a double that doesn't fit
// into an integer is undefined. FromMinutes and FromHours rely on this too.
TimeSpan TimeSpan::FromSeconds(double count) {
    double limit = 9e15;
    return TimeSpan(std::isnan(count) ? 0 : std::int64_t(std::round(std::min(std::max(count * 1000, -limit), limit))));
}

// Doesn't check its arguments, which is why the readers above call IsSound first. The `ll` factors
// force 64-bit arithmetic: 597 hours in milliseconds would already overflow a 32-bit int.
DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, int millisecond) {
    sys_days start = std::chrono::year(year) / std::chrono::month(unsigned(month)) / std::chrono::day(unsigned(day));
    count_ = duration_cast<milliseconds>(start.time_since_epoch()).count() + hour * 3600000ll + minute * 60000ll +
             second * 1000ll + millisecond;
}

static std::atomic<std::int64_t> nowIsAhead = 0;

// Calls add up: moving by one hour twice puts Now two hours ahead.
void DateTime::MoveNowForTests(TimeSpan ahead) { nowIsAhead += ahead.TotalMilliseconds(); }
DateTime DateTime::Now() {
    return FromUnixMilliseconds(duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count() +
                                nowIsAhead);
}

std::optional<DateTime> DateTime::Parse(std::string_view given) {
    // The scanner only views its text, so this trimmed copy must live as long as the scanner does.
    std::string text = Trim(given);
    if (text.find(',') != text.npos) return ReadHeaderDate(text);
    Scanner scan{text};
    Parts parts;
    parts.year = scan.Digits(4, 4);
    scan.Need("-/");
    parts.month = scan.Digits(1, 2);
    scan.Need("-/");
    parts.day = scan.Digits(1, 2);
    int offset = 0;
    // Without a clock the time stays at midnight, as Parts has it.
    if (scan.Take(" T")) {
        ReadClock(scan, parts);
        while (scan.Take(" ")) {
        }
        // The sign must be looked at before Take consumes it.
        int sign = scan.text.starts_with('-') ? -1 : 1;
        if (scan.Take("+-")) {
            offset = scan.Digits(2, 2) * 60;
            scan.Take(":");
            // For "+05:30" this gives 5 * 60 + 30 = 330 minutes. The colon may be absent.
            offset = sign * (offset + scan.Digits(2, 2));
        } else {
            scan.Take("Z");
        }
    }
    // Left-over characters make the whole text invalid, so "2024-01-15x" gives null.
    if (!scan.good || !scan.text.empty() || !parts.IsSound()) return {};
    // Local time is ahead of UTC for a positive offset, so 10:00+05:30 becomes 04:30.
    return parts.Date() - TimeSpan::FromMinutes(offset);
}

int DateTime::Year() const { return int(year_month_day(DayOf(*this)).year()); }
int DateTime::Month() const { return int(unsigned(year_month_day(DayOf(*this)).month())); }
int DateTime::Day() const { return int(unsigned(year_month_day(DayOf(*this)).day())); }
int DateTime::DayOfWeek() const { return int(weekday(DayOf(*this)).c_encoding()); }

std::string DateTime::Text(std::string_view format) const {
    std::string text;
    auto number = [](int value, std::size_t width) { return fmt::format("{:0{}}", value, width); };
    for (std::size_t at = 0; at < format.size();) {
        char c = format[at];
        if (c == '\'') {
            // If the closing quote is missing, the rest of the format is printed as it is.
            std::size_t end = std::min(format.find('\'', at + 1), format.size());
            text += format.substr(at + 1, end - at - 1);
            at = end + 1;
            continue;
        }
        std::size_t run = std::min(format.find_first_not_of(c, at), format.size()) - at;
        at += run;
        switch (c) {
            case 'y':
                // Up to two letters print the year within its century: 2005 as "yy" gives "05".
                text += number(run > 2 ? Year() : Year() % 100, run);
                break;
            case 'M':
                text +=
                    run > 2 ? std::string(monthNames[Month() - 1].substr(0, run > 3 ? 99 : 3)) : number(Month(), run);
                break;
            case 'd':
                text += run > 2 ? std::string(dayNames[DayOfWeek()].substr(0, run > 3 ? 99 : 3)) : number(Day(), run);
                break;
            case 'H':
                text += number(Hour(), run);
                break;
            case 'h':
                // Maps 0 to 12, 12 to 12 and 13 to 1: (13 + 11) % 12 + 1.
                text += number((Hour() + 11) % 12 + 1, run);
                break;
            case 'm':
                text += number(Minute(), run);
                break;
            case 's':
                text += number(Second(), run);
                break;
            case 'f':
                // Digits are cut, not rounded: 45 milliseconds become "0450000", of which "ff"
                // prints "04".
                text += (number(Millisecond(), 3) + "0000").substr(0, std::min<std::size_t>(run, 7));
                break;
            case 't':
                text += std::string_view(Hour() < 12 ? "AM" : "PM").substr(0, run);
                break;
            case 'z':
                // The offset is constant because a DateTime is always in UTC.
                text += run > 2 ? "+00:00" : run > 1 ? "+00" : "+0";
                break;
            default:
                text.append(run, c);
        }
    }
    return text;
}

}  // namespace engine
