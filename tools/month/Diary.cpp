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

Diary::Mode SumOf(const Days& days, const std::string& mode = "") {  // for all modes if `mode` is empty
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

constexpr std::array LastDays{1,  3,   7,   14,  21,  30,  45,  60,  75,
                              90, 120, 150, 180, 210, 240, 270, 300, 330};  // last day of each row in the table

int RowOf(int day) { return int(std::ranges::lower_bound(LastDays, day) - LastDays.begin()); }

void PrintCurves(const std::string& name, const Days& days) {
    const Diary::Day& last = days.back();
    Diary::Mode all = SumOf(days);
    auto aDay = [&](auto of) { return Sum(days, of) / double(days.size()); };
    fmt::print(
        "{:<16} {:5} {:5.0f} {:5.0f} {:4.0f}% {:4.0f}% {:4.0f}% {:6.1f} {:5.1f} {:5} {:5.0f} {:6.0f} {:8.0f} {:8.0f} "
        "{:8} {:5.0f} {:5} {:6} {:3} {:5.0f} {:5}\n",
        name, last.level, last.best, last.three, Percent(all.won, all.fights),
        Percent(Sum(days, [](auto& day) { return day.metBefore; }), all.fights), Percent(all.known, all.fights),
        aDay([](auto& day) { return day.robots; }), aDay([](auto& day) { return day.ranks; }),
        std::ranges::count(days, 0, &Diary::Day::news),
        std::ranges::max(days, {}, &Diary::Day::longestWait).longestWait, aDay([](auto& day) { return day.wishes; }),
        all.cash / double(days.size()), aDay([](auto& day) { return day.cashSpent; }), last.cash,
        all.gold / double(days.size()), last.gold, last.season,
        std::ranges::max(days, {}, &Diary::Day::mostLost).mostLost, aDay([](auto& day) { return day.stuck; }),
        std::ranges::max(days, {}, &Diary::Day::quiet).quiet);
}

void PrintModes(const Days& days) {
    for (const char* name : {"story", "tour", "event", "versus", "league", "alliance"}) {
        Diary::Mode mode = SumOf(days, name);
        if (mode.fights)
            fmt::print("  {} {:.0f}% at {:.1f}, {:.0f}%, {:.0f} cash", name, Percent(mode.won, mode.fights),
                       mode.strength / mode.fights, Percent(mode.known, mode.fights), mode.cash / mode.minutes);
    }
    fmt::print("\n");
}

}  // namespace

void Diary::Begin(int day) {
    if (!days_.empty() && RowOf(day) != RowOf(days_.back().number)) Print();
    today_ = {.number = day};
}

void Diary::End() {
    today_.quiet = today_.number - lastSight_;
    days_.push_back(today_);
}

void Diary::Spend(const std::string& mode, double minutes) {
    In(mode).minutes += minutes, today_.minutes += minutes, waited_ += minutes;
    today_.longestWait = std::max(today_.longestWait, waited_);
}

void Diary::Fought(const std::string& mode, bool won, const std::string& against) {
    In(mode).won += won;
    int& lost = lostInRow_[mode] = won ? 0 : lostInRow_[mode] + 1;
    today_.mostLost = std::max(today_.mostLost, lost);
    if (isTold_ && lost > 4)
        fmt::print("{}, day {}, defeat {} in a row, in {}: {}\n", who_, today_.number, lost, mode, against);
}

void Diary::News(const std::string& kind, const std::string& what) {
    ++today_.news;
    if (kind != "rank of" && kind != "match" && !kind.starts_with("won ")) lastSight_ = today_.number;
    if (isTold_)
        fmt::print("{}, day {}, after {:.0f} minutes: {} {}\n", who_, today_.number, waited_, kind, what),
            std::fflush(stdout);
    waited_ = 0;
}

void Diary::Print() {
    if (days_.empty()) return;
    PrintCurves(fmt::format("{} {}-{}", who_, days_.front().number, days_.back().number), days_);
    PrintModes(days_);
    std::fflush(stdout);
    days_.clear();
}

void Diary::PrintHead() {
    fmt::print(
        "{:<16} level  best three   won   met  same robots ranks empty  wait wishes cash won    spent     left  gold  "
        "left season row stuck quiet\nbelow: won, own strength to theirs, how many were the same, and cash a minute\n",
        "who, days");
    std::fflush(stdout);
}
