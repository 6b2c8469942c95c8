#pragma once
#include <cstdint>
#include <optional>

#include "online/backend/ServiceCall.h"

struct GetServerTime {
    static constexpr ServiceCall Way{
        .type = GET, .path = "timer/current_time", .answer = "timestamp", .inBackground = true};
    using Reply = std::int64_t;  // seconds since 1970
    FIELDS_SOME()
    bool IsAnsweredBy(const Reply& now) const { return now > 0; }
};

// A timer that the service keeps for a user. When it ends, the user gets a notice.
struct AddTimer {
    static constexpr ServiceCall Way{GET, "timer/{mode}/{id}/add", "timer_id"};
    using Reply = std::string;
    UserId owner;
    // In seconds. With `timeout`, the timer ends once. With `period`, it repeats.
    std::optional<std::int64_t> timeout, period;
    FIELDS(owner, timeout, period)
};
struct CancelTimer {
    static constexpr ServiceCall Way{GET, "timer/{timer_id}/cancel"};
    using Reply = Done;
    std::string timer_id;
    FIELDS(timer_id)
};
