#pragma once
#include <string>

#include "engine/base/Event.h"

namespace engine::Notices {

struct Notice {
    std::string title, text;
    std::string screen;  // the screen that a click opens
    // True shows the notification until the player closes it, false as long as the desktop decides.
    bool stays = false;
};

bool Show(const Notice& notice);  // false if it can't be sent
void Handle();                    // processes messages from the desktop without waiting
void Clear();
bool Wait(double seconds);  // waits for a message from the desktop; false if none came
// The number of notifications that can still be clicked.
int Count();

// Raised when the player clicks a notification. `token` is the desktop's permission to raise the window, if it gives
// one.
extern Event<const std::string& /*screen*/, const std::string& /*token*/> OnClick;

}  // namespace engine::Notices

namespace Notices = engine::Notices;
