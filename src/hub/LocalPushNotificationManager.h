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

// Reminders of what waits for the player. One that is due while the game runs behind other windows calls him by the
// desktop's notifications and from the task bar; a closed game only when he has said yes to that. Beside each stands
// the game's own sign, by which he knows at once who calls: desktops show any other picture no larger.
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
    // Where a click on what was shown leads, by the type's name; it tells who listens.
    static UIFeedNavigation Open(std::string_view type);

    // In place of the one of that type. None for less than a second, for a type that is switched off, or for somebody
    // who has just begun.
    void SetNotification(LP_TYPE type, std::int64_t timeInSeconds, const std::string& notificationTitle,
                         const std::string& notificationmsg);
    void LoadConfig();  // which types are on
    void Update();
    void LeaveToDesktop() const;  // when the game ends

    std::map<LP_TYPE, Notification> scheduled;

private:
    bool IsEnabled(LP_TYPE type) const;
    struct LpConfig {
        LP_TYPE lpType{};
        bool enabled = false;
        FIELDS(lpType, enabled)
    };
    struct LPConfigList {
        std::vector<LpConfig> lpConfigs;  // all others are on
        FIELDS(lpConfigs)
        static constexpr bool MayBeEmpty = true;
    };
    LPConfigList lpConfigList;
};
