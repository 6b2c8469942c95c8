#include "integrations/LocalPushNotificationManager.h"

#include <algorithm>

#include "config/iCDNZuvioJSON.h"
#include "core/GameClock.h"
#include "engine/render/Window.h"
#include "progression/tutorial/TutorialManager.h"

void LocalPushNotificationManager::SetNotification(LP_TYPE type, std::int64_t timeInSeconds,
                                                   const std::string& notificationTitle,
                                                   const std::string& notificationmsg) {
    if (timeInSeconds < 1 || !IsEnabled(type) || !TutorialManager::IsComplete(eTutorial::UPGRADE_1)) return;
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
        return true;
    });
}
