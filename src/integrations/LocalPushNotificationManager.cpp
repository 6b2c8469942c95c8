#include "integrations/LocalPushNotificationManager.h"

#include <algorithm>

#include "config/iCDNZuvioJSON.h"
#include "core/GameClock.h"
#include "engine/desktop/Notices.h"
#include "engine/render/Window.h"
#include "engine/resources/Settings.h"
#include "fight/events/TutorialEvents.h"
#include "integrations/ClosedReminders.h"
#include "progression/tutorial/TutorialProgressionData.h"

namespace {

// Where the player finds what he is reminded of.
const char* ScreenOf(LocalPushNotificationManager::LP_TYPE type) {
    using enum LocalPushNotificationManager::LP_TYPE;
    switch (type) {
        case GACHA_4HR:
        case GACHA_24HR:
            return "LOOT";
        case PVP_STARS_READY:
            return "VERSUS";
        case EVERY_THREE_DAY:
        case STARTER_PACK_HALF_TIME:
        case STARTER_PACK_LAST_DAY:
            return "STORE";
        case ENERGY_REFILL:
            return "STORY";
        default:
            return "";
    }
}

}  // namespace

void LocalPushNotificationManager::SetNotification(LP_TYPE type, std::int64_t timeInSeconds,
                                                   const std::string& notificationTitle,
                                                   const std::string& notificationmsg) {
    if (timeInSeconds < 1 || !IsEnabled(type) || !TutorialProgressionData::HasLearnt(eTutorial::UPGRADE_1)) return;
    scheduled[type] = {GameClock::Seconds() + timeInSeconds, notificationTitle, notificationmsg};
}

bool LocalPushNotificationManager::IsEnabled(LP_TYPE type) const {
    return std::ranges::none_of(lpConfigList.lpConfigs,
                                [type](const LpConfig& row) { return row.lpType == type && !row.enabled; });
}

void LocalPushNotificationManager::LoadConfig() {
    iCDNZuvioJSON::ReadInto("GameBalancing/LocalPushConfig", lpConfigList);
    std::erase_if(scheduled, [this](const auto& entry) { return !IsEnabled(entry.first); });
}

void LocalPushNotificationManager::Update() {
    std::erase_if(scheduled, [now = GameClock::Seconds()](const auto& entry) {
        const Notification& notice = entry.second;
        if (notice.time > now) return false;
        Window::CallPlayer(notice.title + ": " + notice.text);
        if (!Window::HasFocus()) Notices::Show({notice.title, notice.text, ScreenOf(entry.first)});
        return true;
    });
}

void LocalPushNotificationManager::LeaveToDesktop() {
    if (!Settings::GetBool("RemindWhenClosed")) return;
    std::vector<Reminder> all;
    for (const auto& [type, notice] : scheduled)
        all.push_back({notice.time, notice.title, notice.text, ScreenOf(type)});
    ClosedReminders::Leave(std::move(all));
}
