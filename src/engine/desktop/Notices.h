#pragma once
#include <string>

#include "engine/base/Event.h"

// Notifications of the desktop. They appear above all windows and stay in the desktop's list.
namespace engine::Notices {

struct Notice {
    std::string title, text;
    std::string screen;  // the screen that a click opens
    // True if the notification must stay until the player has seen it. Otherwise the desktop decides how long it stays.
    bool stays = false;
};

bool Show(const Notice& notice);  // false if the machine has no message bus
void Handle();                    // processes messages from the desktop without waiting
void Clear();                     // removes all notifications of this run
bool Wait(double seconds);        // waits for a message from the desktop; false if none came
// The number of notifications that can still be clicked. Some desktops remove them when the program ends, or ignore
// clicks.
int Count();

extern Event<const std::string& /*screen*/, const std::string& /*token*/> OnClick;  // see SecondStart::Call

}  // namespace engine::Notices

namespace Notices = engine::Notices;
