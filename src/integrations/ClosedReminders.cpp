#include "integrations/ClosedReminders.h"

#include <algorithm>
#include <ctime>

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/MainThread.h"
#include "engine/desktop/Alarm.h"
#include "engine/desktop/Notices.h"
#include "engine/desktop/SecondStart.h"

namespace ClosedReminders {
namespace {

constexpr int Morning = 9, Evening = 22;  // hours of the player's clock
constexpr int LongestWait = 12 * 3600;    // for a click on what is shown

struct List {
    std::vector<Reminder> reminders;
    FIELDS(reminders)
};

std::string File() { return Files::DataFolder() + "/reminders.json"; }

}  // namespace

std::int64_t Awake(std::int64_t time) {
    std::tm clock{};
    localtime_r(&time, &clock);
    if (clock.tm_hour >= Morning && clock.tm_hour < Evening) return time;
    if (clock.tm_hour >= Evening) ++clock.tm_mday;
    clock.tm_hour = Morning, clock.tm_min = clock.tm_sec = 0, clock.tm_isdst = -1;
    return std::mktime(&clock);
}

void Forget() { Files::Remove(File()); }

void Leave(std::vector<Reminder> all) {
    if (all.empty()) return Forget();
    std::ranges::sort(all, {}, &Reminder::time);
    if (Files::Keep(File(), ToJson(List{all}).Print())) engine::Alarm::Set(Awake(all.front().time), "--remind");
}

int Tell() {
    List list;
    auto text = Files::Read(File());
    if (!text || !ReadJson(*text, list)) return 0;
    std::int64_t now = std::time(nullptr);
    auto& all = list.reminders;
    auto later = std::ranges::find_if(all, [now](const Reminder& reminder) { return reminder.time > now; });
    if (Awake(now) != now) return engine::Alarm::Set(Awake(now), "--remind"), 0;
    std::vector<Reminder> due(all.begin(), later);
    Leave({later, all.end()});
    if (due.empty()) return 0;

    // After days away the last one says enough.
    Notices::OnClick.Add([](const std::string& wish, const std::string& token) { SecondStart::Become({wish, token}); });
    Notices::Show({due.back().title, due.back().text, due.back().wish, true});
    auto isNeeded = [end = now + LongestWait] {  // not by who plays already
        return Notices::Count() > 0 && std::time(nullptr) < end && !SecondStart::IsHeard(Files::DataFolder());
    };
    while (isNeeded()) {
        Notices::Wait(10);
        Notices::Handle();
        MainThread::Drain();
    }
    Notices::Clear();
    return 0;
}

}  // namespace ClosedReminders
