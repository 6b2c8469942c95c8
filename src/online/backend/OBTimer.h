#pragma once
#include <cstdint>
#include <string>

#include "engine/base/Dates.h"
#include "engine/base/Enum.h"
#include "engine/base/Ptr.h"
#include "online/backend/BackendEvent.h"

class OBUser;

ENUM(TimerType, TIMER_UNKNOWN, TIMER_ONE_SHOT, TIMER_PERIODIC)

// The service's clock, and alarms that it keeps for a user; their end comes as a notice.
class OBTimer : public std::enable_shared_from_this<OBTimer> {
public:
    Ptr<OBUser> owner;
    std::string timer_id;
    std::int64_t timestamp = 0;  // when it goes off, seconds since 1970
    TimerType type = TimerType::TIMER_ONE_SHOT;

    static DateTime ConvertToDateTime(double seconds) { return DateTime::FromUnixSeconds(0).AddSeconds(seconds); }
    static std::int64_t ConvertToUnixTime(DateTime date) { return date.UnixMilliseconds() / 1000; }

    static void GetCurrentTime(const std::string& tag);
    static void AddTimer(Ptr<OBUser> owner, std::int64_t seconds, TimerType type, const std::string& tag);
    void Cancel(const std::string& tag);
};

namespace Events {
struct Timer {
    static inline Answer<std::int64_t, DateTime> OnCurrentTimeRequestSuccess;
    static inline Answer<Ptr<OBTimer>> OnTimerAddSuccess, OnTimerCancelSuccess;
    static inline Refusal OnCurrentTimeRequestFailed, OnTimerAddFailed, OnTimerCancelFailed;
};
}  // namespace Events
