#include "core/GameClock.h"

#include "engine/base/Dates.h"
#include "engine/scene/Loop.h"

namespace GameClock {
namespace {
std::function<std::int64_t()> server;
std::int64_t fixed = 0;
}  // namespace

std::int64_t Seconds() { return fixed ? fixed : server ? server() : DateTime::Now().UnixSeconds(); }

void SetServer(std::function<std::int64_t()> seconds) {
    static const bool resets = (engine::OnReset([] { server = nullptr; }), true);
    (void)resets;
    server = std::move(seconds);
}

void SetTest(std::int64_t seconds) { fixed = seconds; }

}  // namespace GameClock
