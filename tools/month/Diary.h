#pragma once
#include <array>
#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <vector>

// Records what a simulated player meets, wins and spends each day, and prints a table of it.
class Diary {
public:
    struct Mode {
        // Known: fights whose combination of opponents, kind of match and arena wasn't new.
        int fights = 0, won = 0, known = 0;
        double strength = 0;  // sum of the team's strength compared with the opponents'
        double cash = 0, gold = 0, minutes = 0;
    };
    struct Day {
        int number = 0, level = 0, season = 0;
        float best = 0, three = 0;        // rating of the best robot, and the average of the best three
        std::int64_t cash = 0, gold = 0;  // balance at the end of the day
        // longestWait: longest time without anything new, in minutes.
        double cashSpent = 0, minutes = 0, longestWait = 0;
        int metBefore = 0;  // fights whose opponents, kind and arena had all been met before
        int mostLost = 0;   // most defeats in a row in one mode
        double stuck = 0;   // minutes left when there was no fight to play
        int quiet = 0;      // days in a row without a new robot, event, episode, map, arena, outfit or badge
        int robots = 0, ranks = 0, news = 0, wishes = 0;
        std::map<std::string, Mode> modes;
    };

    Diary(std::string who, bool isTold) : who_(std::move(who)), isTold_(isTold) {}
    void Begin(int day);
    void End();
    Day& Today() { return today_; }
    Mode& In(const std::string& mode) { return today_.modes[mode]; }

    void Spend(const std::string& mode, double minutes);
    void Fought(const std::string& mode, bool won, const std::string& against);
    bool Knows(const std::string& thing) const { return known_.contains(thing); }
    bool IsFirst(const std::string& thing) { return known_.insert(thing).second; }
    void News(const std::string& kind, const std::string& what);

    static void PrintHead();
    void Print();  // prints a row for the days since the last row

private:
    std::string who_;
    bool isTold_;  // prints each piece of news at once
    Day today_;
    std::vector<Day> days_;  // days for the next row of the table
    std::set<std::string> known_;
    std::map<std::string, int> lostInRow_;
    double waited_ = 0;
    int lastSight_ = 0;  // last day with one of the things that `quiet` names
};
