#pragma once
#include <array>
#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <vector>

// What a simulated player meets, wins and spends, day by day, and the curves that come of it.
class Diary {
public:
    struct Mode {
        int fights = 0, won = 0, known = 0;  // known: fights whose like there was already
        double strength = 0;                 // of his robots in terms of theirs, summed up
        double cash = 0, gold = 0, minutes = 0;
    };
    struct Day {
        int number = 0, level = 0, season = 0;
        float best = 0, three = 0;                           // ratings of his best robot, and of his best three
        std::int64_t cash = 0, gold = 0;                     // in the purse at night
        double cashSpent = 0, minutes = 0, longestWait = 0;  // for something new
        int metBefore = 0;                                   // fights without anything new
        int mostLost = 0;                                    // in a row, in one mode
        double stuck = 0;                                    // minutes that were left when he found no fight
        int robots = 0, ranks = 0, news = 0, wishes = 0;
        std::map<std::string, Mode> modes;
    };

    Diary(std::string who, bool isTold) : who_(std::move(who)), isTold_(isTold) {}
    void Begin(int day);
    void End() { days_.push_back(today_); }
    Day& Today() { return today_; }
    Mode& In(const std::string& mode) { return today_.modes[mode]; }

    void Spend(const std::string& mode, double minutes);
    void Fought(const std::string& mode, bool won, const std::string& against);
    bool IsFirst(const std::string& thing) { return known_.insert(thing).second; }
    void News(const std::string& kind, const std::string& what);  // that he owns or reaches, and hadn't before

    static void PrintHead();  // of the table, whose rows stand there as soon as they are over
    void Print();             // the last row

private:
    std::string who_;
    bool isTold_;  // each piece of news, when it comes
    Day today_;
    std::vector<Day> days_;  // of the next row
    std::set<std::string> known_;
    std::map<std::string, int> lostInRow_;
    double waited_ = 0;
};
