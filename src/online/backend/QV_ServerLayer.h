#pragma once
#include <cstdint>
#include <string>

#include "core/PerRun.h"
#include "engine/base/Enum.h"
#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

// The settings of the online layer: switches, intervals, addresses, and the ids of this game and device. Set them
// before the service starts, because Init creates the connection to the backend from them.
class QV_ServerLayer {
public:
    MEMBER_ENUM(DisplayName, UserName, FirstName, FirstName_LastName, Email, Default, Max)

    // --- switches
    static inline PerRun<bool> IsEnabled = true;  // the online layer runs at all
    static inline PerRun<bool> IsLeagueEnabled = true;
    static inline PerRun<bool> IsUsingRunningLeagues_QV = true, IsUsingUpcomingLeagues_QV = true;
    static inline PerRun<bool> IsUsingCompletedLeagues_QV = true;
    static inline PerRun<bool> IsSandbox, IgnoreUserNameCase, WorkOfflineEnabled;
    static inline PerRun<bool> IsAutoSyncTime = true;
    static inline PerRun<bool> IsChatEnabled, IsGiftingEnabled, IsClanEnabled;
    static inline PerRun<bool> IsEnabledResetClanRolesCounts = true;

    static inline engine::Event<> OnServiceChosen;  // the addresses are set, but nothing was requested yet

    // --- intervals in seconds, and limits
    static inline PerRun<int> AutoSyncDuration = 300;
    static inline PerRun<int> NotificationPollInterval = 120, NotificationPollMsgLimit = 50;
    static inline PerRun<int> ClanActivityPollInterval = 30, ClanActivityPollMsgLimit = 10;
    static inline PerRun<std::int64_t> ClanActivityBeforeSeconds = 86400;
    static inline PerRun<int> retry_count = 3, connect_timeout = 13;
    // Seconds until another attempt starts in parallel, before the service has answered once; short, because the player
    // waits.
    static constexpr int StartPatience = 2;

    // --- addresses, and the leaderboard of all alliances; Init fills in addresses that are empty
    static inline PerRun<std::string> BackendUrl, LeagueBaseUrl, CurrentTimeUrl_QV;
    static inline PerRun<std::string> RunningLeaguesUrl_QV, UpcomingLeaguesUrl_QV, CompletedLeaguesUrl_QV;
    static inline PerRun<std::string> LeagueInfoUrl_QV, GlobalLeaderboardId;

    // --- who we are; AppId and SecretKey may be replaced by $GAME_APP_ID and $GAME_SECRET_KEY
    static PerRun<std::string> AppId, SecretKey;
    static inline PerRun<std::string> QV_GameID, QV_DeviceID, QV_Version;
    static inline PerRun<std::string> QV_GameName = "ZELT2";
    static inline PerRun<DisplayName> DisplayNameSetting = DisplayName::Default;

    // --- the chat
    static constexpr const char* ClanSpecificChatChannelPrefix = "<clan_id>";  // in a channel's name: the alliance's id
    static inline PerRun<int> ChatHistoryLimit = 100, LocalChatHistoryLimit = 100;
    static inline PerRun<std::int64_t> ChatHistorySecondsBefore, LocalChatHistoryExpirySeconds = 15 * 86400;
    static inline PerRun<std::string> ProfanityReplaceBy = "#####";

    static void Init();  // later calls do nothing
    static void CreateOBManager();
};
