#pragma once
#include <cstdint>
#include <map>
#include <string>

#include "engine/base/Enum.h"

// Reminders that bring the player back. A phone shows them while the game is closed; on a desktop nobody does, so they
// are only kept as they were asked for.
class LocalPushNotificationManager {
public:
    MEMBER_ENUM(LP_TYPE, LP_TYPE_GACHA_4HR, LP_TYPE_GACHA_24HR, ENERGY_REFILL = 4, PLAYER_IDLE_1_DAY = 6,
                PLAYER_IDLE_2_DAY, PLAYER_IDLE_3_DAY, PLAYER_IDLE_4_DAY, PLAYER_IDLE_5_DAY, PLAYER_IDLE_6_DAY,
                PLAYER_IDLE_7_DAY, LP_TYPE_RIVAL_REWARD_READY, UNCOLLECTED_REWARDS, STASH_ITEMS_EXPIRED,
                EVERY_THREE_DAY, STARTER_PACK_HALF_TIME, STARTER_PACK_LAST_DAY)
    struct Notification {
        std::int64_t seconds = 0;  // from when it was asked for
        std::string title, text;
    };

    // A later one of the same type takes its place; nothing for less than a second.
    void SetNotification(LP_TYPE type, std::int64_t timeInSeconds, const std::string& notificationTitle,
                         const std::string& notificationmsg) {
        if (timeInSeconds >= 1) scheduled[type] = {timeInSeconds, notificationTitle, notificationmsg};
    }

    std::map<LP_TYPE, Notification> scheduled;
    int unCollectedRewardsCount = 0;
};
