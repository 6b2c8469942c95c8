#pragma once
#include <cstdint>
#include <optional>

#include "online/backend/ServiceCall.h"

struct GetServerTime {
    static constexpr ServiceCall Way{.type = GET, .path = "timer/current_time", .answer = "timestamp", .isAside = true};
    using Reply = std::int64_t;  // seconds since 1970
    FIELDS_SOME()
    bool IsAnsweredBy(const Reply& now) const { return now > 0; }
};

// Alarms that the service keeps for a user: their end comes as a notice. The game's own countdowns need none, as they
// follow the service's clock.
struct AddTimer {
    static constexpr ServiceCall Way{GET, "timer/{mode}/{id}/add", "timer_id"};
    using Reply = std::string;
    UserId owner;
    std::optional<std::int64_t> timeout, period;  // seconds: it goes off once, or again and again
    FIELDS(owner, timeout, period)
};
struct CancelTimer {
    static constexpr ServiceCall Way{GET, "timer/{timer_id}/cancel"};
    using Reply = Done;
    std::string timer_id;
    FIELDS(timer_id)
};
