#include "engine/desktop/Alarm.h"

#include <algorithm>
#include <cstdlib>
#include <ctime>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/desktop/Bus.h"

namespace engine::Alarm {

constexpr const char* Manager = "org.freedesktop.systemd1";

bool IsPossible() {
    static const bool isPossible = [] {
        Bus bus = OpenGreetedBus(sd_bus_open_user);
        return bus && sd_bus_call_method(bus.get(), Manager, "/", "org.freedesktop.DBus.Peer", "Ping", nullptr, nullptr,
                                         "") >= 0;
    }();
    return isPossible;
}

bool Set(std::int64_t unixSeconds, const std::string& argument) {
    Bus bus = OpenGreetedBus(sd_bus_open_user);
    if (!bus) return false;
    // A timer for a time that has passed would never start the game.
    unixSeconds = std::max<std::int64_t>(unixSeconds, std::time(nullptr) + 2);
    // The name contains the time. So if there already is a timer for that time, systemd refuses the new one.
    std::string name = fmt::format("iron-night-{}", unixSeconds), when = fmt::format("@{}", unixSeconds);
    std::string timer = name + ".timer", service = name + ".service", program = Files::Program();
    const char* set = std::getenv("XDG_DATA_HOME");
    std::string folder = fmt::format("XDG_DATA_HOME={}", set ? set : "");
    sd_bus_error error = SD_BUS_ERROR_NULL;
    int done = sd_bus_call_method(bus.get(), Manager, "/org/freedesktop/systemd1", "org.freedesktop.systemd1.Manager",
                                  "StartTransientUnit", &error, nullptr, "ssa(sv)a(sa(sv))", timer.c_str(), "fail", 3,
                                  "Description", "s", "Iron Night calls", "TimersCalendar", "a(ss)", 1, "OnCalendar",
                                  when.c_str(), "RemainAfterElapse", "b", 0,  // systemd then forgets a finished timer
                                  1, service.c_str(), 3, "Description", "s", "Iron Night calls", "Environment", "as", 1,
                                  folder.c_str(),  // so that the game finds the same player's files
                                  "ExecStart", "a(sasb)", 1, program.c_str(), 2, program.c_str(), argument.c_str(), 0);
    bool stands = done >= 0 || sd_bus_error_has_name(&error, "org.freedesktop.systemd1.UnitExists");
    if (!stands) Log::Info("Alarm", "none can be set: {}", error.message ? error.message : "no answer");
    sd_bus_error_free(&error);
    return stands;
}

}  // namespace engine::Alarm
