#pragma once
#include <systemd/sd-bus.h>

#include <memory>

// A D-Bus connection, for talking to the desktop's services. Include this header only in sources of this folder.
namespace engine {

struct BusCloser {
    void operator()(sd_bus* bus) const;
};
using Bus = std::unique_ptr<sd_bus, BusCloser>;

// Returns null if the machine has no such bus. Requests that are sent at once wait for the handshake.
Bus OpenBus(int (*open)(sd_bus**));
// Also returns null if the handshake takes more than a second. Requests then time out after a second, not after the
// library's 25.
Bus OpenGreetedBus(int (*open)(sd_bus**));

}  // namespace engine
