#include "engine/desktop/Bus.h"

#include <chrono>

namespace engine {

// Closes the connection. First sends what is still waiting, but not if the handshake never finished, because that would
// wait for ever.
void BusCloser::operator()(sd_bus* bus) const {
    if (sd_bus_is_ready(bus) > 0) sd_bus_flush_close_unref(bus);
    else sd_bus_close_unref(bus);
}

Bus OpenBus(int (*open)(sd_bus**)) {
    sd_bus* bus = nullptr;
    return Bus(open(&bus) < 0 ? nullptr : bus);
}

Bus OpenGreetedBus(int (*open)(sd_bus**)) {
    using namespace std::chrono;
    Bus bus = OpenBus(open);
    if (!bus) return {};
    sd_bus_set_method_call_timeout(bus.get(), 1'000'000);
    for (auto end = steady_clock::now() + 1s; sd_bus_is_ready(bus.get()) == 0;) {
        int done = sd_bus_process(bus.get(), nullptr);
        auto left = duration_cast<microseconds>(end - steady_clock::now()).count();
        if (done < 0 || left <= 0) return {};
        if (done == 0) sd_bus_wait(bus.get(), std::uint64_t(left));
    }
    return sd_bus_is_ready(bus.get()) > 0 ? std::move(bus) : Bus();
}

}  // namespace engine
