#include "month/Diary.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

using Days = std::vector<Diary::Day>;

double Sum(const Days& days, auto of) {
    double sum = 0;
    for (const Diary::Day& day : days) sum += double(of(day));
    return sum;
}

Diary::Mode SumOf(const Days& days, const std::string& mode = "") {  // empty: of all
    Diary::Mode sum;
    for (const Diary::Day& day : days)
        for (const auto& [name, one] : day.modes) {
            if (!mode.empty() && name != mode) continue;
            sum.fights += one.fights, sum.won += one.won, sum.known += one.known, sum.strength += one.strength;
            sum.cash += one.cash, sum.gold += one.gold, sum.minutes += one.minutes;
        }
    return sum;
}

double Percent(double part, double whole) { return whole > 0 ? 100 * part / whole : 0; }

void PrintCurves(const std::string& period, const Days& days) {
    const Diary::Day& last = days.back();
    Diary::Mode all = SumOf(days);
    auto aDay = [&](auto of) { return Sum(days, of) / double(days.size()); };
    fmt::print(
        "{:>6} {:5} {:5.0f} {:5.0f} {:4.0f}% {:4.0f}% {:4.0f}% {:6.1f} {:5.1f} {:5} {:5.0f} {:6.0f} {:8.0f} {:8.0f} "
        "{:8} "
        "{:5.0f} {:5} {:6} {:3}\n",
        period, last.level, last.best, last.three, Percent(all.won, all.fights),
        Percent(Sum(days, [](auto& day) { return day.metBefore; }), all.fights), Percent(all.known, all.fights),
        aDay([](auto& day) { return day.robots; }), aDay([](auto& day) { return day.ranks; }),
        std::ranges::count(days, 0, &Diary::Day::news),
        std::ranges::max(days, {}, &Diary::Day::longestWait).longestWait, aDay([](auto& day) { return day.wishes; }),
        all.cash / double(days.size()), aDay([](auto& day) { return day.cashSpent; }), last.cash,
        all.gold / double(days.size()), last.gold, last.season,
        std::ranges::max(days, {}, &Diary::Day::mostLost).mostLost);
}

void PrintModes(const std::string& period, const Days& days) {
    fmt::print("{:>6}", period);
    for (const char* name : {"story", "tour", "event", "versus", "league", "alliance"}) {
        Diary::Mode mode = SumOf(days, name);
        if (mode.fights)
            fmt::print("  {} {:.0f}% at {:.1f}, {:.0f}%, {:.0f} cash", name, Percent(mode.won, mode.fights),
                       mode.strength / mode.fights, Percent(mode.known, mode.fights), mode.cash / mode.minutes);
    }
    fmt::print("\n");
}

}  // namespace

void Diary::Spend(const std::string& mode, double minutes) {
    In(mode).minutes += minutes, today_.minutes += minutes, waited_ += minutes;
    today_.longestWait = std::max(today_.longestWait, waited_);
}

void Diary::Fought(const std::string& mode, bool won) {
    In(mode).won += won;
    int& lost = lostInRow_[mode] = won ? 0 : lostInRow_[mode] + 1;
    today_.mostLost = std::max(today_.mostLost, lost);
}

void Diary::News(const std::string& kind, const std::string& what) {
    ++today_.news;
    if (isTold_) fmt::print("day {}, after {:.0f} minutes: {} {}\n", today_.number, waited_, kind, what);
    waited_ = 0;
}

void Diary::Print() const {
    auto each = [this](auto print) {
        constexpr std::array lastDays{1, 3, 7, 14, 21, 30, 45, 63, 84, 1000};
        int first = 1;
        for (int last : lastDays) {
            Days days;
            std::ranges::copy_if(days_, std::back_inserter(days),
                                 [&](auto& day) { return day.number >= first && day.number <= last; });
            if (!days.empty()) print(fmt::format("{}-{}", first, days.back().number), days);
            first = last + 1;
        }
    };
    fmt::print(
        "  days level  best three   won   met  same robots ranks empty  wait wishes cash won    spent     left  gold  "
        "left season row\n");
    each(PrintCurves);
    fmt::print("Won, own strength to theirs, how many were the same, and cash a minute:\n");
    each(PrintModes);
}
