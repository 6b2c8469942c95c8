#pragma once
#include <cstdint>
#include <string>

#include "core/PerRun.h"
#include "engine/base/Enum.h"
#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

// The settings of the online layer.
class QV_ServerLayer {
public:
    MEMBER_ENUM(DisplayName, UserName, FirstName, FirstName_LastName, Email, Default, Max)

    static inline PerRun<bool> IsEnabled = true;
    static inline PerRun<bool> IsLeagueEnabled = true;
    static inline PerRun<bool> IsUsingRunningLeagues_QV = true, IsUsingUpcomingLeagues_QV = true;
    static inline PerRun<bool> IsUsingCompletedLeagues_QV = true;
    static inline PerRun<bool> IsSandbox, IgnoreUserNameCase, WorkOfflineEnabled;
    static inline PerRun<bool> IsAutoSyncTime = true;
    static inline PerRun<bool> IsChatEnabled, IsGiftingEnabled, IsClanEnabled;
    static inline PerRun<bool> IsEnabledResetClanRolesCounts = true;

    static inline engine::Event<> OnServiceChosen;  // raised when the service's addresses are set

    // This and the other intervals below are in seconds.
    static inline PerRun<int> AutoSyncDuration = 300;
    static inline PerRun<int> NotificationPollInterval = 120, NotificationPollMsgLimit = 50;
    static inline PerRun<int> ClanActivityPollInterval = 30, ClanActivityPollMsgLimit = 10;
    static inline PerRun<std::int64_t> ClanActivityBeforeSeconds = 86400;
    static inline PerRun<int> retry_count = 3, connect_timeout = 13;
    // Seconds until an unanswered call is tried again or given up, before the service has first told the time.
    static constexpr int StartPatience = 2;

    // `Init` fills in addresses that are empty.
    static inline PerRun<std::string> BackendUrl, LeagueBaseUrl, CurrentTimeUrl_QV;
    static inline PerRun<std::string> RunningLeaguesUrl_QV, UpcomingLeaguesUrl_QV, CompletedLeaguesUrl_QV;
    static inline PerRun<std::string> LeagueInfoUrl_QV, GlobalLeaderboardId;

    // Taken from the environment variables GAME_APP_ID and GAME_SECRET_KEY, if they are set.
    static PerRun<std::string> AppId, SecretKey;
    static inline PerRun<std::string> QV_GameID, QV_DeviceID, QV_Version;
    static inline PerRun<std::string> QV_GameName = "ZELT2";
    static inline PerRun<DisplayName> DisplayNameSetting = DisplayName::Default;

    static constexpr const char* ClanSpecificChatChannelPrefix = "<clan_id>";
    static inline PerRun<int> ChatHistoryLimit = 100, LocalChatHistoryLimit = 100;
    static inline PerRun<std::int64_t> ChatHistorySecondsBefore, LocalChatHistoryExpirySeconds = 15 * 86400;
    static inline PerRun<std::string> ProfanityReplaceBy = "#####";

    static void Init();
    static void CreateOBManager();
};
