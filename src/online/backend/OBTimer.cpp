#include "online/backend/OBTimer.h"

#include "core/GameClock.h"
#include "engine/base/Text.h"
#include "online/backend/BaseRequest.h"
#include "online/backend/OBUser.h"
#include "online/backend/Reply.h"

void OBTimer::GetCurrentTime(const std::string& tag) {
    BaseRequest(REQ_TYPE::HTTP_GET, "timer/current_time", {}, tag)
        .Execute(
            [=](const Json& reply) {
                std::int64_t now = Need(reply, "timestamp").Long(-1);
                if (now < 0) throw std::runtime_error("the time is no number");
                Events::Timer::OnCurrentTimeRequestSuccess(now, ConvertToDateTime(double(now)), tag);
            },
            Events::Timer::OnCurrentTimeRequestFailed);
}

void OBTimer::AddTimer(Ptr<OBUser> owner, std::int64_t seconds, TimerType type, const std::string& tag) {
    BaseRequest request(REQ_TYPE::HTTP_GET, "timer/{}/{}/add", {owner->mode, owner->id}, tag);
    if (type == TimerType::TIMER_ONE_SHOT) request.AddField("timeout", NumberText(seconds));
    if (type == TimerType::TIMER_PERIODIC) request.AddField("period", NumberText(seconds));
    request.Execute(
        [=, end = GameClock::Seconds() + seconds](const Json& reply) {
            auto timer = Make<OBTimer>();
            timer->owner = owner;
            timer->timer_id = Need(reply, "timer_id").Text();
            timer->timestamp = end;
            timer->type = type;
            Events::Timer::OnTimerAddSuccess(timer, tag);
        },
        Events::Timer::OnTimerAddFailed);
}

void OBTimer::Cancel(const std::string& tag) {
    BaseRequest(REQ_TYPE::HTTP_GET, "timer/{}/cancel", {timer_id}, tag)
        .Execute([=, self = Ptr<OBTimer>(shared_from_this())](
                     const Json&) { Events::Timer::OnTimerCancelSuccess(self, tag); },
                 Events::Timer::OnTimerCancelFailed);
}
