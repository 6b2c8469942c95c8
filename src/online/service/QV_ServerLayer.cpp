#include "online/service/QV_ServerLayer.h"

#include <cstdlib>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/scene/Loop.h"
#include "engine/scene/SceneObject.h"
#include "online/backend/OBManager.h"
#include "online/service/QV_TestProfile.h"
#include "plugins/manager/PluginsManager.h"
#include "plugins/manager/ProjectManager.h"
#include "plugins/native/DeviceInfoManager.h"

using L = QV_ServerLayer;

bool L::IsEnabled, L::IsLeagueEnabled, L::IsUsingRunningLeagues_QV, L::IsUsingUpcomingLeagues_QV,
    L::IsUsingCompletedLeagues_QV, L::IsSandbox, L::IgnoreUserNameCase, L::IsAutoSyncTime, L::WorkOfflineEnabled,
    L::IsChatEnabled, L::IsGiftingEnabled, L::IsClanEnabled;
int L::AutoSyncDuration, L::NotificationPollInterval, L::NotificationPollMsgLimit, L::ClanActivityPollInterval,
    L::ClanActivityPollMsgLimit, L::retry_count, L::connect_timeout, L::ChatHistoryLimit, L::LocalChatHistoryLimit;
std::int64_t L::ClanActivityBeforeSeconds, L::ChatHistorySecondsBefore, L::LocalChatHistoryExpirySeconds;
std::string L::BackendUrl, L::LeagueBaseUrl, L::CurrentTimeUrl_QV, L::RunningLeaguesUrl_QV, L::UpcomingLeaguesUrl_QV,
    L::CompletedLeaguesUrl_QV, L::LeagueInfoUrl_QV, L::GlobalLeaderboardId, L::AppId, L::SecretKey, L::QV_GameID,
    L::QV_GameName, L::QV_DeviceID, L::QV_Version, L::ProfanityReplaceBy;
L::DisplayName L::DisplayNameSetting;

namespace {

std::string FromEnvironment(const char* name, const char* fallback) {
    const char* value = std::getenv(name);
    return value && *value ? value : fallback;
}
std::string Variable(const char* name, const std::string& fallback) {
    std::string value = PluginsManager::GetVariableValue(name);
    return value.empty() ? fallback : value;
}
[[maybe_unused]] const bool prepared = (L::Reset(), engine::OnReset(L::Reset), true);

}  // namespace

void QV_ServerLayer::Reset() {
    IsEnabled = IsLeagueEnabled = IsUsingRunningLeagues_QV = IsUsingUpcomingLeagues_QV = IsUsingCompletedLeagues_QV =
        true;
    IsAutoSyncTime = true;
    IsSandbox = IgnoreUserNameCase = WorkOfflineEnabled = IsChatEnabled = false;
    IsGiftingEnabled = IsClanEnabled = false;
    AutoSyncDuration = 300, NotificationPollInterval = 120, NotificationPollMsgLimit = 50;
    ClanActivityPollInterval = 30, ClanActivityPollMsgLimit = 10, ClanActivityBeforeSeconds = 86400;
    retry_count = 3, connect_timeout = 13;
    ChatHistoryLimit = LocalChatHistoryLimit = 100;
    ChatHistorySecondsBefore = 0, LocalChatHistoryExpirySeconds = 15 * 86400;
    ProfanityReplaceBy = "#####";
    for (std::string* address :
         {&BackendUrl, &LeagueBaseUrl, &CurrentTimeUrl_QV, &RunningLeaguesUrl_QV, &UpcomingLeaguesUrl_QV,
          &CompletedLeaguesUrl_QV, &LeagueInfoUrl_QV, &GlobalLeaderboardId})
        address->clear();
    AppId = FromEnvironment("GAME_APP_ID", "10001");
    SecretKey = FromEnvironment("GAME_SECRET_KEY", "0123456789abcdef0123456789abcdef");
    QV_GameID.clear(), QV_DeviceID.clear(), QV_Version.clear();
    QV_GameName = "ZELT2";
    DisplayNameSetting = DisplayName::Default;
}

void QV_ServerLayer::Init() {
    if (!IsEnabled || OBManager::instance) return;
    QV_DeviceID = DeviceInfoManager::GetDeviceUniqueIdentifier();
    QV_Version = DeviceInfoManager::GetBuildVersion();
    QV_GameID = ProjectManager::GetInstance().GameId();
    if (const std::string& name = ProjectManager::GetInstance().gameName; !name.empty()) QV_GameName = name;
    const QV_TestProfile tester = QV_TestProfile::LoadTestProfile();
    if (!tester.DeviceID.empty()) QV_DeviceID = tester.DeviceID;
    if (!tester.GameID.empty()) QV_GameID = tester.GameID;
    if (!tester.Version.empty()) QV_Version = tester.Version;
    CreateOBManager();
}

void QV_ServerLayer::CreateOBManager() {
    if (!OBManager::instance) SceneObject::New("OBManager")->Add<OBManager>();
    OBManager& manager = *OBManager::instance;
    if (BackendUrl.empty()) BackendUrl = ProjectManager::Full("/v1/app");
    OBManager::SetBaseUrl(ENVIRONMENT::SANDBOX, Variable("OB_SANDBOX_BASE_URL", BackendUrl));
    OBManager::SetBaseUrl(ENVIRONMENT::PRODUCTION, Variable("OB_PRODUCTION_BASE_URL", BackendUrl));
    // The variables' other addresses are those of the live service, which a sandbox leaves alone.
    std::string leagues =
        Variable(IsSandbox ? "OB_SANDBOX_LEAGUE_BASE_URL" : "OB_LEAGUE_BASE_URL", ProjectManager::Full("/qvgamesapi/"));
    auto live = [](const char* name, const std::string& standard) {
        return IsSandbox ? standard : Variable(name, standard);
    };
    auto fill = [](std::string& address, const std::string& standard) {
        if (address.empty()) address = standard;
    };
    fill(LeagueBaseUrl, leagues);
    std::string running = leagues + live("OB_URL_LEAGUES_RUNNING", "fetchRunningLeague2.0");
    fill(RunningLeaguesUrl_QV, live("QV_RUNNING_LEAGUE_URL", running));
    fill(UpcomingLeaguesUrl_QV, leagues + live("OB_URL_LEAGUES_UPCOMING", "fetchUpcomingLeague2.0"));
    fill(CompletedLeaguesUrl_QV, leagues + live("OB_URL_LEAGUES_COMPLETED", "fetchExpiredLeague2.0"));
    fill(LeagueInfoUrl_QV, leagues + "getLeagueInfo");
    fill(CurrentTimeUrl_QV, Variable("QV_CURRENT_TIME_URL", ProjectManager::Full("/ServerTime/currentTimeGMT.php")));
    retry_count = ParseInt(Variable("OB_CONNECTION_RETRY_COUNT", ""), retry_count);
    connect_timeout = ParseInt(Variable("OB_CONNECTION_TIMEOUT", ""), connect_timeout);

    manager.connectionSettings = {2, StartPatience};  // until the service has answered once
    manager.app_id = AppId, manager.secret_key = SecretKey;
    manager.env = IsSandbox ? ENVIRONMENT::SANDBOX : ENVIRONMENT::PRODUCTION;
    if (Variable("OB_SHOW_SERVER", "") == "1")
        engine::Log::Info("Online", "{} {} {} timeout {} retryCount {}", QV_Version, NameOf(manager.env),
                          OBManager::BaseURL(), connect_timeout, retry_count);
}
