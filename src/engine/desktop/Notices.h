#pragma once
#include <string>

#include "engine/base/Event.h"

// The desktop's own notifications, which stand over all windows and wait in its list.
namespace engine::Notices {

struct Notice {
    std::string title, text;
    std::string wish;    // what a click asks for
    bool stays = false;  // until he has seen it, for who may be elsewhere; else as long as the desktop shows any
};

bool Show(const Notice& notice);  // false where the machine has no message bus
void Handle();                    // hears what the desktop tells; never waits
void Clear();                     // takes away those that stand
bool Wait(double seconds);        // until it tells something; false when nothing came
// Of those that may still be clicked. A desktop may take them away when the program ends, or let a click do nothing.
int Count();

extern Event<const std::string& /*wish*/, const std::string& /*token*/> OnClick;  // see SecondStart::Call

}  // namespace engine::Notices

namespace Notices = engine::Notices;
