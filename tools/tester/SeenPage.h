#pragma once
#include <map>
#include <set>
#include <string>

// What the page on the screen says at one moment, to be held against what it says later, or to somebody who comes there
// anew.
struct SeenPage {
    struct Countdown {
        int seconds, unit;  // the smallest that it shows, in seconds
    };
    std::set<std::string> names;                  // labels; not those on buttons, which come with a price or a count
    std::set<std::string> texts;                  // what they say, and all that stands on each button
    std::map<std::string, Countdown> countdowns;  // by their place, and what is written beside them
    std::set<std::string> ended;                  // the places of those at zero
    double ahead = 0;                             // the game's clock, of its running time

    static SeenPage Now();
    static bool IsPassing(int depth);  // what comes and goes by itself, in front of a page

    std::string MissingIn(const SeenPage& other) const;
    std::string LaterThan(const SeenPage& earlier) const;  // the first countdown that has gone up; empty: none
    std::set<std::string> StillSince(const SeenPage& earlier) const;  // those that show the same second
};
