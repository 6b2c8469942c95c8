#pragma once
#include <systemd/sd-bus.h>

#include <memory>

// A D-Bus connection. Include this header only in sources of this folder.
namespace engine {

struct BusCloser {
    void operator()(sd_bus* bus) const;
};
using Bus = std::unique_ptr<sd_bus, BusCloser>;

// Connects to the bus that `open` stands for. Null if the machine doesn't have it. Requests that are sent at once wait
// for the handshake.
Bus OpenBus(int (*open)(sd_bus**));
// Like `OpenBus`, but finishes the handshake. Also null if that takes more than a second. Requests on this connection
// time out after a second.
Bus OpenGreetedBus(int (*open)(sd_bus**));

}  // namespace engine
