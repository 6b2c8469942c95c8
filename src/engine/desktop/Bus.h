#pragma once
#include <systemd/sd-bus.h>

#include <memory>

// A D-Bus connection. Include this header only in sources of this folder.
namespace engine {

struct BusCloser {
    void operator()(sd_bus* bus) const;
};
using Bus = std::unique_ptr<sd_bus, BusCloser>;

// Null if the machine has no such bus. Requests that are sent at once wait for the handshake.
Bus OpenBus(int (*open)(sd_bus**));
// Also null if the handshake takes more than a second. Requests on this connection time out after a second.
Bus OpenGreetedBus(int (*open)(sd_bus**));

}  // namespace engine
