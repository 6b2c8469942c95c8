#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Fields.h"

struct Reminder {
    std::int64_t time = 0;  // seconds since 1970
    std::string title, text;
    std::string wish;  // says which screen opens after a click
    FIELDS(time, title, text, wish)
};

// Reminders while the game is closed. At night there are none: from 22 to 9 o'clock, unless the developers set other
// hours.
namespace ClosedReminders {

void Leave(std::vector<Reminder> all);  // stores the reminders, and sets an alarm for the first one
void Forget();                          // deletes the stored reminders, because the game is running
int Tell();                             // shows the latest reminder that is due, and waits for a click

void SetNight(const std::string& hours);  // such as "22-9"; "0-0": no night; a text that can't be read changes nothing
std::int64_t Awake(std::int64_t time);    // the same time, or the next morning if it is at night

}  // namespace ClosedReminders
