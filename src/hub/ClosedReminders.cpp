#include "hub/ClosedReminders.h"

#include <algorithm>
#include <ctime>

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "engine/base/Text.h"
#include "engine/desktop/Alarm.h"
#include "engine/desktop/Notices.h"
#include "engine/desktop/SecondStart.h"

namespace ClosedReminders {
namespace {

int evening = 22, morning = 9;          // hours on the player's clock
constexpr int LongestWait = 12 * 3600;  // seconds to wait for a click on the notification

struct Kept {
    std::vector<Reminder> reminders;
    // Saved, because the program that shows the reminders doesn't load the developers' settings.
    std::string night = fmt::format("{}-{}", evening, morning);
    FIELDS(reminders, night)
};

std::string File() { return Files::DataFolder() + "/reminders.json"; }

}  // namespace

void SetNight(const std::string& told) {
    std::string hours = told;
    std::erase(hours, '\\');
    std::size_t bar = std::min(hours.find('-'), hours.size());
    int from = ParseInt(hours.substr(0, bar), -1), to = ParseInt(hours.substr(std::min(bar + 1, hours.size())), -1);
    if (std::min(from, to) >= 0 && std::max(from, to) < 24) evening = from, morning = to;
    else if (!hours.empty()) Log::Info("Reminders", "the night can't be read: {}", hours);
}

std::int64_t Awake(std::int64_t time) {
    std::tm clock{};
    localtime_r(&time, &clock);
    bool isLate = clock.tm_hour >= evening, isEarly = clock.tm_hour < morning;
    if (evening < morning ? !isLate || !isEarly : evening == morning || (!isLate && !isEarly)) return time;
    if (!isEarly) ++clock.tm_mday;
    clock.tm_hour = morning, clock.tm_min = clock.tm_sec = 0, clock.tm_isdst = -1;
    return std::mktime(&clock);
}

void Forget() { Files::Remove(File()); }

void Leave(std::vector<Reminder> all) {
    if (all.empty()) return Forget();
    std::ranges::sort(all, {}, &Reminder::time);
    if (Files::Keep(File(), ToJson(Kept{all}).Print())) engine::Alarm::Set(Awake(all.front().time), "--remind");
}

int Tell() {
    Kept list;
    auto text = Files::Read(File());
    if (!text || !ReadJson(*text, list)) return 0;
    SetNight(list.night);
    std::int64_t now = std::time(nullptr);
    auto& all = list.reminders;
    auto later = std::ranges::find_if(all, [now](const Reminder& reminder) { return reminder.time > now; });
    if (Awake(now) != now) return engine::Alarm::Set(Awake(now), "--remind"), 0;
    std::vector<Reminder> due(all.begin(), later);
    Leave({later, all.end()});
    if (due.empty()) return 0;

    Notices::OnClick.Add([](const std::string& wish, const std::string& token) { SecondStart::Become({wish, token}); });
    Notices::Show({due.back().title, due.back().text, due.back().wish, true});
    // False once the notification is gone or too old, or the game has started.
    auto isNeeded = [end = now + LongestWait] {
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
