#include "online/backend/QV_ServerLayer.h"

#include <cstdlib>

#include "config/PluginsManager.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/scene/SceneObject.h"
#include "online/backend/OBManager.h"
#include "online/backend/QV_TestProfile.h"
#include "platform/manager/ProjectManager.h"
#include "platform/native/DeviceInfoManager.h"

static std::string FromEnvironment(const char* name, const char* fallback) {
    const char* value = std::getenv(name);
    return value && *value ? value : fallback;
}
static std::string Variable(const char* name, const std::string& fallback) {
    std::string value = PluginsManager::GetVariableValue(name);
    return value.empty() ? fallback : value;
}

PerRun<std::string> QV_ServerLayer::AppId = FromEnvironment("GAME_APP_ID", "10001");
PerRun<std::string> QV_ServerLayer::SecretKey = FromEnvironment("GAME_SECRET_KEY", "0123456789abcdef0123456789abcdef");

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
    WorkOfflineEnabled = Variable("OB_WORK_OFFLINE", "") == "1";
    retry_count = ParseInt(Variable("OB_CONNECTION_RETRY_COUNT", ""), retry_count);
    connect_timeout = ParseInt(Variable("OB_CONNECTION_TIMEOUT", ""), connect_timeout);

    manager.connectionSettings = {2, StartPatience};
    manager.app_id = AppId, manager.secret_key = SecretKey;
    manager.env = IsSandbox ? ENVIRONMENT::SANDBOX : ENVIRONMENT::PRODUCTION;
    if (Variable("OB_SHOW_SERVER", "") == "1")
        engine::Log::Info("Online", "{} {} {} timeout {} retryCount {}", QV_Version, NameOf(manager.env),
                          OBManager::HostURL(), int(connect_timeout), int(retry_count));
    OnServiceChosen();
}
