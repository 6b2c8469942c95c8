#pragma once
#include <map>
#include <set>
#include <string>

// The texts on the screen at one moment.
struct SeenPage {
    struct Countdown {
        int seconds, unit;  // unit: the smallest unit that the countdown shows, in seconds
    };
    std::set<std::string> names;  // names of labels outside of buttons, and texts that say what is chosen
    std::set<std::string> texts;  // texts of the labels, and all text on each button
    std::map<std::string, Countdown> countdowns;  // by their place and the texts beside them
    std::set<std::string> ended;                  // places of countdowns at zero
    double ahead = 0;                             // how far the game's clock is ahead of the program's running time

    static SeenPage Now();
    // True for layers in front of the page, which hold news, lessons and answers, not the page's own texts.
    static bool IsPassing(int depth);

    std::string MissingIn(const SeenPage& other) const;
    std::string LaterThan(const SeenPage& earlier) const;  // the first countdown that has gone up, or an empty text
    std::set<std::string> StillSince(const SeenPage& earlier) const;  // countdowns that show the same time as before
};
