#pragma once
#include <cstdint>
#include <string>

// What the makers switch remotely: each is read once per run from the variable named beside it.
struct GameSwitches {
    static const GameSwitches& Now();           // the running game's; without one as they are here
    static inline bool IsLocalProfile = false;  // playing without an account

    // read right after the balancing values are there
    bool m_checkInternetInGame = false;             // CHECK_INTERNET_IN_INGAME
    bool m_checkInternetOnFightEnd = false;         // CHECK_INTERNET_ON_FIGHT_END
    int m_localSaveCounter = 0;                     // LOCAL_SAVE_COUNTER
    bool m_loadingTipsActive = true;                // SHOW_LOADING_TEXT
    bool IsCompletionRewardCallback = false;        // PVE_EVENT_COMPLETION_REWARD_CALLBACK
    int m_stashInventoryClearLimit = 999999;        // STASH_INVENTORY_CLEAR_LIMIT
    std::int64_t m_EventsRefreshIntervalSec = 120;  // EVENTS_REFRESH_INTERVAL_SEC

    // read when the state has become INITIALIZATION
    int m_bLootDropRatesEnabled = 0;                   // LOOT_DROP_RATES_ACTIVE
    int m_LocalDummyBotsInVS = 1;                      // LOCAL_DUMMY_BOTS_IN_VS
    int m_obTempSessionEnabled = 1;                    // OB_TEMP_SESSION_ENABLED
    int m_GachaPityCount = 10;                         // GACHA_PITY_COUNT
    int m_LootOpenAllCount = 5;                        // LOOT_OPEN_ALL_COUNT
    int m_CheckBalancingTimeIntervalInMins = 1;        // TIME_IN_MIN_TO_CHECK_BALANCING
    int m_CheckRunningLeagueTimeIntervalInMins = 1;    // TIME_IN_MIN_TO_CHECK_RUNNING_LEAGUE
    bool m_coOpEventCharEnabled = true;                // ENABLE_CHAT_CO_OP_EVENT
    bool IsHintChatStatusEnabled = false;              // HINT_CHAT_STATUS_ENABLED
    bool IsHolidayThemeEnabled = false;                // HOLIDAY_THEME_ENABLED: the menus wear the season's colours
    bool IsHintServerErrorEnabled = false;             // HINT_SERVER_ERROR_ENABLED
    bool m_loadingTextCenter = true;                   // CENTRE_LOADING_TEXT_ENABLE
    std::string m_loadingImageUrl;                     // DOWNLOAD_LOADING_IMAGE_URL
    std::string m_loadingImageName;                    // LOADING_IMAGE_NAME
    int m_trackNewsFeedID = -1;                        // TRACK_DISPLAY_NEWS_FEED_ID
    bool m_PremiumConversionEnabled = false;           // PREMIUM_CONVERSION_ENABLED
    bool m_SharedConversionEnabled = false;            // SHARED_CONVERSION_ENABLED
    bool m_blockAllianceMode = false;                  // BLOCK_ALLIANCE_MODE
    bool WaitForScoreResponse = false;                 // WAIT_FOR_SCORE_RESPONSE
    int WaitForScoreResponseRetryCount = 1;            // SCORE_RESPONSE_RETRY_COUNT
    bool m_DeveloperQVA = false;                       // ENABLED_DEVELOPER_QVA
    bool m_EnableFiveStarRating = false;               // FIVE_STAR_RARITY_ENABLE
    bool m_EnableSixStarRating = false;                // SIX_STAR_RARITY_ENABLE
    bool m_AutoFightEnabled = false;                   // AUTO_FIGHT_ENABLE
    int m_tickerDuration = 0;                          // TICKER_DURATION_SEC
    bool m_tickerEnabled = false;                      // ENABLE_TICKER
    bool m_pvpExhaustDisabled = false;                 // DISABLE_EXHAUST_COST_PER_MINUTE
    bool EnableInjureCharacteronForceQuit = false;     // INJURE_CHARACTER_ON_FORCE_CLOSE
    int InjureOnForceQuitCoolDownTimeInMinutes = 360;  // INJURE_ON_FORCE_CLOSE_COOLDOWN_MINUTES
    int ForceQuitExhaustionPercentagePVP = 50;         // FORCE_CLOSE_EXHAUST_PERCENTAGE_PVP
    int ForceQuitHealthPercentage = 50;                // FORCE_CLOSE_HEALTH_PERCENTAGE

    bool AllowAlliance = false;  // where the player is
    bool AllianceModeValid() const { return AllowAlliance && !m_blockAllianceMode; }

protected:
    static inline const GameSwitches* switches_ = nullptr;
};

inline const GameSwitches& GameSwitches::Now() {
    static const GameSwitches asWritten;
    return switches_ ? *switches_ : asWritten;
}
