#include "engine/desktop/Greeting.h"

#include <cstdlib>

#include "engine/base/Log.h"
#include "engine/desktop/Alarm.h"
#include "engine/desktop/Bus.h"

namespace engine {

static void Greet(int (*open)(sd_bus**), const char* address) {
    if (!OpenBus(open) || OpenGreetedBus(open)) return;
    Log::Warn("Desktop", "the message bus doesn't answer: no notices and no reminders this time");
    setenv(address, "disabled:", 1);
}

void GreetDesktop() {
    Greet(sd_bus_open_user, "DBUS_SESSION_BUS_ADDRESS");
    Greet(sd_bus_open_system, "DBUS_SYSTEM_BUS_ADDRESS");
    Alarm::IsPossible();
}

}  // namespace engine
