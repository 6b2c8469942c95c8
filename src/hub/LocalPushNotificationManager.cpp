#include "hub/LocalPushNotificationManager.h"

#include <algorithm>
#include <ctime>

#include "config/PluginsManager.h"
#include "config/iCDNZuvioJSON.h"
#include "core/GameClock.h"
#include "engine/desktop/Notices.h"
#include "engine/render/Window.h"
#include "hub/ClosedReminders.h"
#include "hub/Permission.h"
#include "player/TutorialProgressionData.h"
#include "ui/events/TutorialEvents.h"

Event<LocalPushNotificationManager::LP_TYPE> LocalPushNotificationManager::OnNotificationOpened;

namespace {

UIFeedNavigation ScreenOf(LocalPushNotificationManager::LP_TYPE type) {
    using enum LocalPushNotificationManager::LP_TYPE;
    using Screen = UIFeedNavigation;
    switch (type) {
        case GACHA_4HR:
        case GACHA_24HR:
            return Screen::LOOT_CASES;
        case PVP_STARS_READY:
        case RIVAL_REWARD_READY:
            return Screen::PVP_MODE;
        case UNCOLLECTED_REWARDS:
            return Screen::SOCIAL;
        case STASH_ITEMS_EXPIRED:
            return Screen::LOOT_STASH;
        case EVERY_THREE_DAY:
        case STARTER_PACK_HALF_TIME:
        case STARTER_PACK_LAST_DAY:
            return Screen::STORE_OFFERS;
        case ENERGY_REFILL:
            return Screen::STORY;
        default:  // a reminder of something on the home screen
            return Screen::NONE;
    }
}

}  // namespace

UIFeedNavigation LocalPushNotificationManager::Open(std::string_view name) {
    auto type = ParseEnum(name, LP_TYPE::MAX);
    if (type == LP_TYPE::MAX) return UIFeedNavigation::NONE;
    OnNotificationOpened(type);
    return ScreenOf(type);
}

void LocalPushNotificationManager::SetNotification(LP_TYPE type, std::int64_t timeInSeconds,
                                                   const std::string& notificationTitle,
                                                   const std::string& notificationmsg) {
    scheduled.erase(type);  // even if no new reminder follows, the old one is outdated
    if (timeInSeconds < 1 || !IsEnabled(type) || !TutorialProgressionData::HasLearnt(eTutorial::UPGRADE_1)) return;
    scheduled[type] = {GameClock::Seconds() + timeInSeconds, notificationTitle, notificationmsg};
}

bool LocalPushNotificationManager::IsEnabled(LP_TYPE type) const {
    return std::ranges::none_of(lpConfigList.lpConfigs,
                                [type](const LpConfig& row) { return row.lpType == type && !row.enabled; });
}

void LocalPushNotificationManager::LoadConfig() {
    iCDNZuvioJSON::ReadInto("GameBalancing/LocalPushConfig.txt", lpConfigList);
    std::erase_if(scheduled, [this](const auto& entry) { return !IsEnabled(entry.first); });
    ClosedReminders::SetNight(PluginsManager::GetVariableValue("qv_night_push_config_data"));
}

void LocalPushNotificationManager::Update() {
    std::erase_if(scheduled, [now = GameClock::Seconds()](const auto& entry) {
        const Notification& notice = entry.second;
        if (ClosedReminders::Awake(notice.time) > now) return false;
        Window::CallPlayer(notice.title + ": " + notice.text);
        if (!Window::HasFocus() && Permission::IsGranted(Permission::Kind::Reminders))
            Notices::Show({notice.title, notice.text, std::string(NameOf(entry.first))});
        return true;
    });
}

void LocalPushNotificationManager::LeaveToDesktop() const {
    if (!Permission::IsGranted(Permission::Kind::Reminders)) return;
    // Seconds by which the game's clock is ahead of the machine's. While the game is closed, reminders follow the
    // machine's.
    const std::int64_t ahead = GameClock::Seconds() - std::time(nullptr);
    std::vector<Reminder> all;
    for (const auto& [type, notice] : scheduled)
        all.push_back({notice.time - ahead, notice.title, notice.text, std::string(NameOf(type))});
    ClosedReminders::Leave(std::move(all));
}
