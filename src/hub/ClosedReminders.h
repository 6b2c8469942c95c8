#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Fields.h"

struct Reminder {
    std::int64_t time = 0;  // seconds since 1970
    std::string title, text;
    std::string wish;  // what a click asks for
    FIELDS(time, title, text, wish)
};

// What calls the player while the game is closed: a list in his folder, and a timer that wakes the program for the next
// of it. At night nobody is called: from 22 to 9 o'clock, unless the makers say otherwise.
namespace ClosedReminders {

void Leave(std::vector<Reminder> all);  // when the game ends
void Forget();                          // when it has started: it tells them itself
int Tell();                             // `--remind`: shows what is due and waits for the click

void SetNight(const std::string& hours);  // "22-9"; "0-0" for none; any other text changes nothing
std::int64_t Awake(std::int64_t time);    // that moment, or the next morning

}  // namespace ClosedReminders
