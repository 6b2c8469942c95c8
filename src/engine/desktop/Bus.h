#pragma once
#include <systemd/sd-bus.h>

#include <memory>

// A connection to one of the machine's message buses, on which the desktop's services are spoken to. Include it in
// sources of this folder only.
namespace engine {

struct BusCloser {
    void operator()(sd_bus* bus) const { sd_bus_flush_close_unref(bus); }
};
using Bus = std::unique_ptr<sd_bus, BusCloser>;

// Empty where there is none: nobody has to ask first. What it is asked may take a second, unlike the library's 25.
inline Bus OpenBus(int (*open)(sd_bus**)) {
    sd_bus* bus = nullptr;
    if (open(&bus) < 0) return {};
    sd_bus_set_method_call_timeout(bus, 1'000'000);
    return Bus(bus);
}

}  // namespace engine
