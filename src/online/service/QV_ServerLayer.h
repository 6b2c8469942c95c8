#pragma once
#include <cstdint>
#include <string>

#include "engine/base/Enum.h"
#include "engine/base/Ptr.h"

// The settings of the online layer: its switches, intervals and addresses, and who this game and device are. Written
// before the service starts; Init then makes the way to the backend from them.
class QV_ServerLayer {
public:
    MEMBER_ENUM(DisplayName, UserName, FirstName, FirstName_LastName, Email, Default, Max)

    // --- switches
    static bool IsEnabled;  // the online layer runs at all
    static bool IsLeagueEnabled, IsUsingRunningLeagues_QV, IsUsingUpcomingLeagues_QV, IsUsingCompletedLeagues_QV;
    static bool IsSandbox, IgnoreUserNameCase, IsAutoSyncTime, WorkOfflineEnabled;
    static bool IsChatEnabled, IsGiftingEnabled, IsClanEnabled;

    // --- intervals in seconds, and limits
    static int AutoSyncDuration, NotificationPollInterval, NotificationPollMsgLimit;
    static int ClanActivityPollInterval, ClanActivityPollMsgLimit;
    static std::int64_t ClanActivityBeforeSeconds;
    static int retry_count, connect_timeout;
    static constexpr int StartPatience = 2;  // the same until the service has first answered: the player waits

    // --- addresses; empty ones are those of the local service
    static std::string BackendUrl, LeagueBaseUrl, CurrentTimeUrl_QV;
    static std::string RunningLeaguesUrl_QV, UpcomingLeaguesUrl_QV, CompletedLeaguesUrl_QV, LeagueInfoUrl_QV;
    static std::string GlobalLeaderboardId;

    // --- who we are; AppId and SecretKey may be replaced by $GAME_APP_ID and $GAME_SECRET_KEY
    static std::string AppId, SecretKey, QV_GameID, QV_GameName, QV_DeviceID, QV_Version;
    static DisplayName DisplayNameSetting;

    // --- the chat
    static constexpr const char* ClanSpecificChatChannelPrefix = "<clan_id>";  // in a channel's name: the alliance's id
    static int ChatHistoryLimit, LocalChatHistoryLimit;
    static std::int64_t ChatHistorySecondsBefore, LocalChatHistoryExpirySeconds;
    static std::string ProfanityReplaceBy;

    static void Init();  // later calls do nothing
    static void CreateOBManager();
    static void Reset();  // everything as at the program's start
};
