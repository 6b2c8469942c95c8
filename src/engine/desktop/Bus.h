#pragma once
#include <systemd/sd-bus.h>

#include <memory>

// A connection to one of the machine's message buses, on which the desktop's services are spoken to. Include it in
// sources of this folder only.
namespace engine {

struct BusCloser {
    void operator()(sd_bus* bus) const;
};
using Bus = std::unique_ptr<sd_bus, BusCloser>;

// Empty where there is none: nobody has to ask first. What is asked on it waits until it has greeted.
Bus OpenBus(int (*open)(sd_bus**));
// Empty as well when it doesn't greet within a second. What it is asked then may take another one, unlike the library's
// 90 and 25.
Bus OpenGreetedBus(int (*open)(sd_bus**));

}  // namespace engine
