#pragma once
#include <algorithm>
#include <cstdint>
#include <string>

// Settings that the developers can change through the service. They are read at each start of the game.
struct GameSwitches {
    static const GameSwitches& Now();
    static inline bool IsLocalProfile = false;  // nobody is signed in at the service

    bool m_checkInternetInGame = Flag("CHECK_INTERNET_IN_INGAME");
    bool m_checkInternetOnFightEnd = Flag("CHECK_INTERNET_ON_FIGHT_END");
    float m_SecondsForRequiredFiles = Decimal("TIME_TO_WAIT_FOR_REQUIRED_FILES_IN_SEC", 5);
    std::string m_ForceUpdateConfig = Text("forceUpdateConfig");
    int m_CheckBalancingTimeIntervalInMins = Number("TIME_IN_MIN_TO_CHECK_BALANCING", 1);
    int m_CheckRunningLeagueTimeIntervalInMins = Number("TIME_IN_MIN_TO_CHECK_RUNNING_LEAGUE", 1);
    std::int64_t m_EventsRefreshIntervalSec = Long("EVENTS_REFRESH_INTERVAL_SEC", 120);
    bool m_loadingTipsActive = Flag("SHOW_LOADING_TEXT", true);
    bool m_loadingTextCenter = IsOne("CENTRE_LOADING_TEXT_ENABLE");
    std::string m_loadingImageUrl = Text("DOWNLOAD_LOADING_IMAGE_URL");
    std::string m_loadingImageName = Text("LOADING_IMAGE_NAME");
    bool IsHintChatStatusEnabled = IsOne("HINT_CHAT_STATUS_ENABLED");
    bool IsHintServerErrorEnabled = IsOne("HINT_SERVER_ERROR_ENABLED");
    bool m_TellsServerErrors = Flag("ENABLE_SERVER_ERROR");
    // The popup about an error shows the service's own message.
    bool m_ServerErrorInWords = Flag("ENABLE_SERVER_ERROR_MSG");
    bool m_ServerErrorAsLine = Flag("ENABLE_FLOATING_SERVER_ERROR");
    bool m_DeveloperQVA = IsOne("ENABLED_DEVELOPER_QVA", 1);

    bool m_SavesWhatChanged = Flag("OPTIMIAL_SAVING", true);
    bool m_DeletesAccounts = IsTrue("ENABLE_DELETE_ACCOUNT");
    // Players who come from this version or a later one start new totals of what they earned and spent, unless the game
    // is newer than `m_SourcesToVersion`.
    std::string m_SourcesFromVersion = Text("SOURCE_SINK_CHECK_MIN_VERSION");
    std::string m_SourcesToVersion = Text("SOURCE_SINK_CHECK_MAX_VERSION");

    bool IsHolidayThemeEnabled = IsOne("HOLIDAY_THEME_ENABLED");  // the menus have a holiday's colours
    int m_trackNewsFeedID = Number("TRACK_DISPLAY_NEWS_FEED_ID", -1);
    bool m_MoreGamesAtHome = Flag("ENABLE_HOMESCREEN_MORE_GAMES");
    bool m_OffersAtHome = Flag("ENABLE_HOME_SCREEN_OFFER_ICON");
    int m_tickerDuration = Number("TICKER_DURATION_SEC", 0);
    bool m_tickerEnabled = Flag("ENABLE_TICKER") && m_tickerDuration != 0;
    // Hours after which a message of the player that couldn't be sent is dropped.
    int m_TickerMessageHours = Number("TICKER_MESSAGE_VALID_TIME_IN_HOURS", 24);
    // After so many failures to fetch messages, the game skips one attempt.
    int m_TickerFailures = Number("TICKER_UNSUCCESSFUL_SERVER_REQUEST_COUNT", 3);
    int m_TickerMessagesAskedFor = Number("QV_TICKER_MSG_MAX_ROW_COUNT", 20);
    std::int64_t m_RateUsSeconds = Long("RATEUS_INBETWEEN_TIME_SECS", -1);
    int m_RateUsTimes = Number("RATEUS_POPUP_COUNTER", -1);
    int m_RateUsFights = Number("RATEUS_FIGHTCOUNT_PER_SESSION", -1);
    std::string m_RateUsUrl = Text("RATEUS_STORE_URL");

    bool m_AccountNews = Flag("ENABLE_ACCOUNT_LOGIN_BANNER", true),
         m_FollowNews = Flag("ENABLE_FOLLOW_US_BANNER", true);
    int m_AccountLoginReward = Number("ACCOUNT_LOGIN_REWARD", 50),
        m_FollowReward = Number("FOLLOW_REWARD", 50);  // gold
    std::string m_LocalRewardPush = Text("LOCAL_REWARD_PUSH");
    bool m_DebugsDailyReward = Flag("ENABLE_DEBUG_DAILY_REWARD_TIME");
    std::string m_DebugDailyRewardTime = Text("DEBUG_DAILY_REWARD_TIME");
    int m_stashInventoryClearLimit = Number("STASH_INVENTORY_CLEAR_LIMIT", 999999);
    int m_bLootDropRatesEnabled = Number("LOOT_DROP_RATES_ACTIVE", 0);
    int m_GachaPityCount = Number("GACHA_PITY_COUNT", 10);
    int m_LootOpenAllCount = Number("LOOT_OPEN_ALL_COUNT", 5);
    int m_MaxShardFills = Number("MAX_SHARD_FILL_COUNT", 0);
    bool m_PremiumConversionEnabled = IsOne("PREMIUM_CONVERSION_ENABLED");
    bool m_SharedConversionEnabled = IsOne("SHARED_CONVERSION_ENABLED");
    bool m_SandboxStore = Flag("SANDBOX_STORE");
    bool m_IAPForcedServerEnabled = IsOne("IAP_FORCE_SERVER_ENABLED", 1);
    bool m_DisableSlashedPricing = Flag("DISABLE_SLASHED_PRICING");
    bool m_NewPricing = IsTrue("QV_SHOULD_USE_NEW_PRICING_PLUGIN");
    float m_SubscriptionHours = Decimal("SUBSCRIPTION_COLLECTION_DURATION", 24);
    bool m_allianceEnergyPurchaseEnabled = IsOne("ENABLE_SELL_ALLIANCE_ENERGY");
    bool m_DailyOffers = Flag("ENABLE_DAILY_OFFERS"), m_IngameOffers = Flag("ENABLE_INGAME_OFFERS");
    int m_OffersPerSession = Number("MAX_INGAME_OFFERS_PER_SESSION", 10);
    bool m_UpgradeOffers = Flag("ENABLE_UPGRADE_OFFERS"), m_TitleOffers = Flag("ENABLE_TITLE_MATCH_OFFERS");
    int m_UpgradeOfferMinutes = Number("UPGRADE_OFFERS_DURATION_MINS", 3);
    std::string m_AdCountry = Text("QV_AD_COUNTRY_TEMP");  // empty means the player's own country

    bool m_EnableFiveStarRating = IsOne("FIVE_STAR_RARITY_ENABLE");
    bool m_EnableSixStarRating = IsOne("SIX_STAR_RARITY_ENABLE");
    bool m_AutoFightEnabled = IsOne("AUTO_FIGHT_ENABLE");
    int m_AutoFightUnlockLevel = Number("AutoFightUnlockLevel", 0);
    bool m_pvpExhaustDisabled = IsOne("DISABLE_EXHAUST_COST_PER_MINUTE");
    bool EnableInjureCharacteronForceQuit = IsOne("INJURE_CHARACTER_ON_FORCE_CLOSE");
    int ForceQuitHealthPercentage = Number("FORCE_CLOSE_HEALTH_PERCENTAGE", 50);
    int m_LocalDummyBotsInVS = Number("LOCAL_DUMMY_BOTS_IN_VS", 1);

    bool IsCompletionRewardCallback = Flag("PVE_EVENT_COMPLETION_REWARD_CALLBACK");
    int m_obTempSessionEnabled = Number("OB_TEMP_SESSION_ENABLED", 1);
    bool WaitForScoreResponse = Flag("WAIT_FOR_SCORE_RESPONSE");
    int WaitForScoreResponseRetryCount = std::max(1, Number("SCORE_RESPONSE_RETRY_COUNT", 1));
    bool m_LimitsDeltaScore = IsOne("EVT_DELTA_SCORE_CHECK_ACTIVE");
    int m_BoardTopCount = Number("LB_TOP_COUNT", 10), m_BoardNearbyCount = Number("LB_NEAR_BY_COUNT", 5);
    std::string m_GlobalBoard = Text("OB_AL_GLOBAL_LB_PRODUCTION");
    int m_FinishedEventShownHours = Number("FINISHED_PVP_EVENT_DISPLAY_DURATION_HRS", 0);
    int m_FinishedEventsAskedFor = Number("FINISHED_PVP_EVENT_SERVER_COUNT", 0);
    int m_FinishedEventAskedHours = Number("FINISHED_PVP_EVENT_DURATION_SERVER_HRS", 0);

    bool m_blockAllianceMode = IsOne("BLOCK_ALLIANCE_MODE");
    // Country codes separated by ","; these countries come first in the list.
    std::string m_PreferredCountries = Text("CLAN_PREFERRED_COUNTRIES");
    bool m_KeepsClanEvents = Flag("CLAN_EXISTING_EVENTS_DATA");
    bool m_RestrictsClanActions = Flag("RESTRICTED_CLAN_ACTIONS", true);
    bool m_RecountsMembers = Text("OB_ENABLE_RESET_CLAN_ROLES_COUNTS") != "0";
    bool m_TellsAllianceErrors = !IsFalse("ALLIANCE_SERVER_ERROR_FLYER");
    bool m_ChecksAccess = Flag("INGAME_ACCESS_CHECK", true);  // a member of an alliance fights on one device at a time
    int m_AccessLockMinutes = Number("INGAME_ACCESS_LOCK_MIN", 10);
    bool m_SingleSignOn = Flag("SINGLE_SIGN_ON", true);
    bool m_coOpEventCharEnabled = IsOne("ENABLE_CHAT_CO_OP_EVENT", 1);
    int m_ChatHistory = Number("OB_CHAT_HISTORY_LIMIT", 100);
    int m_LocalChatHistory = Number("OB_LOCAL_CHAT_HISTORY_LIMIT", 50);
    int m_LocalChatSeconds = Number("OB_LOCAL_CHAT_HISTORY_EXPIRY_SEC", 15 * 86400);
    int m_ClanActivitySeconds = Number("OB_CLAN_ACTIVITY_SEC_BEFORE", 3 * 86400);
    int m_AutoSyncSeconds = Number("OB_AUTO_SYNC_DURATION_SEC", 120);

    static inline bool AllowAlliance = true;  // the player may use alliances; decided when the menu first opens
    bool AllianceModeValid() const { return AllowAlliance && !m_blockAllianceMode; }

protected:
    static inline const GameSwitches* switches_ = nullptr;

private:
    // The functions below differ in which texts they take for "true". So a switch must keep its function, or its
    // meaning could change.
    static bool Flag(const char* variable, bool otherwise = false);  // only "1" means true
    // True for the number 1, even with blanks, such as " 1". `otherwise` is used if the text isn't a number.
    static bool IsOne(const char* variable, int otherwise = 0);
    static bool IsTrue(const char* variable);   // "1" or "true"
    static bool IsFalse(const char* variable);  // the word "false", not "0"
    static std::int64_t Long(const char* variable, std::int64_t otherwise);
    static int Number(const char* variable, int otherwise);
    static float Decimal(const char* variable, float otherwise);
    static std::string Text(const char* variable);
};
