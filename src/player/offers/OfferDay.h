#pragma once
#include <cstdint>

#include "engine/base/Dates.h"

// The day of a daily offer. It begins at 06:00 UTC.
namespace OfferDay {

inline engine::DateTime ShiftedTime(std::int64_t now) { return engine::DateTime::FromUnixSeconds(now).AddHours(-6); }
inline std::int64_t IdOf(std::int64_t now) { return ShiftedTime(now).Date().UnixSeconds(); }
inline std::int64_t SecondsLeft(std::int64_t now) {
    return 86400 - std::int64_t(ShiftedTime(now).TimeOfDay().TotalSeconds());
}

}  // namespace OfferDay
