#include "app/GameManager.h"
#include "engine/base/Text.h"
#include "integrations/RateUsManager.h"
#include "integrations/adverts/AdMediationManager.h"
#include "plugins/manager/PluginsManager.h"

// How a remote variable becomes a switch. The rules differ on purpose: what an empty or odd text means was settled
// variable by variable, and the makers rely on it.
namespace {

std::string Text(const char* name) { return PluginsManager::GetVariableValue(name); }

void ReadFlag(const char* name, bool& flag) {  // an empty text keeps what is there
    if (std::string text = Text(name); !text.empty()) flag = text == "1";
}
bool IsOne(const char* name, int otherwise = 0) { return ParseInt(Text(name), otherwise) == 1; }
int NumberOr(const char* name, int otherwise) { return ParseInt(Text(name), otherwise); }
void ReadNumber(const char* name, int& number) { number = ParseInt(Text(name), number); }

}  // namespace

void GameManager::QV_Part_1() {
    ReadFlag("CHECK_INTERNET_IN_INGAME", m_checkInternetInGame);
    ReadFlag("CHECK_INTERNET_ON_FIGHT_END", m_checkInternetOnFightEnd);
    m_localSaveCounter = 0;  // the save is a file: every change is written at the next step
    ReadFlag("SHOW_LOADING_TEXT", m_loadingTipsActive);
    IsCompletionRewardCallback = Text("PVE_EVENT_COMPLETION_REWARD_CALLBACK") == "1";
    ReadNumber("STASH_INVENTORY_CLEAR_LIMIT", m_stashInventoryClearLimit);
    m_EventsRefreshIntervalSec = ParseLong(Text("EVENTS_REFRESH_INTERVAL_SEC"), m_EventsRefreshIntervalSec);
}

void GameManager::GetVariables() {
    if (!Text("LOOT_DROP_RATES_ACTIVE").empty()) m_bLootDropRatesEnabled = NumberOr("LOOT_DROP_RATES_ACTIVE", 0);
    ReadNumber("LOCAL_DUMMY_BOTS_IN_VS", m_LocalDummyBotsInVS);
    ReadNumber("OB_TEMP_SESSION_ENABLED", m_obTempSessionEnabled);
    ReadNumber("GACHA_PITY_COUNT", m_GachaPityCount);
    ReadNumber("LOOT_OPEN_ALL_COUNT", m_LootOpenAllCount);
    ReadNumber("TIME_IN_MIN_TO_CHECK_BALANCING", m_CheckBalancingTimeIntervalInMins);
    ReadNumber("TIME_IN_MIN_TO_CHECK_RUNNING_LEAGUE", m_CheckRunningLeagueTimeIntervalInMins);
    m_coOpEventCharEnabled = IsOne("ENABLE_CHAT_CO_OP_EVENT", 1);
    IsHintChatStatusEnabled = IsOne("HINT_CHAT_STATUS_ENABLED");
    IsHolidayThemeEnabled = IsOne("HOLIDAY_THEME_ENABLED");
    IsHintServerErrorEnabled = IsOne("HINT_SERVER_ERROR_ENABLED");
    m_loadingTextCenter = IsOne("CENTRE_LOADING_TEXT_ENABLE");
    m_loadingImageUrl = Text("DOWNLOAD_LOADING_IMAGE_URL");
    m_loadingImageName = Text("LOADING_IMAGE_NAME");
    m_trackNewsFeedID = NumberOr("TRACK_DISPLAY_NEWS_FEED_ID", -1);
    m_PremiumConversionEnabled = IsOne("PREMIUM_CONVERSION_ENABLED");
    m_SharedConversionEnabled = IsOne("SHARED_CONVERSION_ENABLED");
    m_blockAllianceMode = IsOne("BLOCK_ALLIANCE_MODE");
    WaitForScoreResponse = Text("WAIT_FOR_SCORE_RESPONSE") == "1";
    WaitForScoreResponseRetryCount = std::max(1, NumberOr("SCORE_RESPONSE_RETRY_COUNT", 1));
    m_DeveloperQVA = IsOne("ENABLED_DEVELOPER_QVA", 1);
    m_EnableFiveStarRating = IsOne("FIVE_STAR_RARITY_ENABLE");
    m_EnableSixStarRating = IsOne("SIX_STAR_RARITY_ENABLE");
    m_AutoFightEnabled = IsOne("AUTO_FIGHT_ENABLE");
    m_tickerDuration = NumberOr("TICKER_DURATION_SEC", 0);
    m_tickerEnabled = Text("ENABLE_TICKER") == "1" && m_tickerDuration != 0;
    m_pvpExhaustDisabled = IsOne("DISABLE_EXHAUST_COST_PER_MINUTE");
    EnableInjureCharacteronForceQuit = IsOne("INJURE_CHARACTER_ON_FORCE_CLOSE");
    InjureOnForceQuitCoolDownTimeInMinutes = NumberOr("INJURE_ON_FORCE_CLOSE_COOLDOWN_MINUTES", 360);
    ForceQuitExhaustionPercentagePVP = NumberOr("FORCE_CLOSE_EXHAUST_PERCENTAGE_PVP", 50);
    ForceQuitHealthPercentage = NumberOr("FORCE_CLOSE_HEALTH_PERCENTAGE", 50);
    m_rateUsManager->UpdateBackendVars();
    AdMediationManager::InitializeAdMediation(-1);
}
