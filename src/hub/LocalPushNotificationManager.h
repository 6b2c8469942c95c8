#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "config/news/UIFeedNavigation.h"
#include "core/OneARun.h"
#include "engine/base/Enum.h"
#include "engine/base/Event.h"
#include "engine/base/Fields.h"

// Reminders about things that wait for the player. Desktop notifications, also while the game is closed, only appear if
// the player has allowed them.
class LocalPushNotificationManager : public OneARun<LocalPushNotificationManager> {
public:
    MEMBER_ENUM(LP_TYPE, GACHA_4HR, GACHA_24HR, DAILY_REWARD_WEEKLY, DAILY_REWARD_MONTHLY, ENERGY_REFILL,
                PVP_STARS_READY, PLAYER_IDLE_1_DAY, PLAYER_IDLE_2_DAY, PLAYER_IDLE_3_DAY, PLAYER_IDLE_4_DAY,
                PLAYER_IDLE_5_DAY, PLAYER_IDLE_6_DAY, PLAYER_IDLE_7_DAY, RIVAL_REWARD_READY, UNCOLLECTED_REWARDS,
                STASH_ITEMS_EXPIRED, EVERY_THREE_DAY, STARTER_PACK_HALF_TIME, STARTER_PACK_LAST_DAY, MAX)
    struct Notification {
        std::int64_t time = 0;  // seconds since 1970
        std::string title, text;
    };

    static Event<LP_TYPE> OnNotificationOpened;
    // The player has clicked on a reminder, whose type is named `type`. Tells the listeners and returns the screen to
    // open. Other names do nothing and give NONE.
    static UIFeedNavigation Open(std::string_view type);

    // Replaces the reminder of this type. There will be none if `timeInSeconds` is below 1, the type is switched off,
    // or the player has just begun the game.
    void SetNotification(LP_TYPE type, std::int64_t timeInSeconds, const std::string& notificationTitle,
                         const std::string& notificationmsg);
    void LoadConfig();
    void Update();
    void LeaveToDesktop() const;

    std::map<LP_TYPE, Notification> scheduled;

private:
    bool IsEnabled(LP_TYPE type) const;
    struct LpConfig {
        LP_TYPE lpType{};
        bool enabled = false;
        FIELDS(lpType, enabled)
    };
    struct LPConfigList {
        std::vector<LpConfig> lpConfigs;  // types that aren't listed are on
        FIELDS(lpConfigs)
        static constexpr bool MayBeEmpty = true;
    };
    LPConfigList lpConfigList;
};
