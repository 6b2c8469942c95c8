#include "plugins/manager/QVPluginsCPPManager.h"

#include "engine/base/Log.h"
#include "plugins/manager/PluginsManager.h"
#include "plugins/prefs/QVPlayerPref.h"

namespace {
constexpr const char* userIdKey = "QV_PLUGINS_OB_USER_ID_FOR_QVA";
std::string userId, config;
}  // namespace

engine::Event<const QVPluginsCPPManager::AnalyticsEvent&> QVPluginsCPPManager::OnAnalyticsEvent;

void QVPluginsCPPManager::Initialize() { userId = QVPlayerPref::GetString(userIdKey); }

void QVPluginsCPPManager::SendQVAEvent(const std::string& eventName, const std::string& subEventName,
                                       const std::string& currencyName, const std::string& currencyValue,
                                       const std::string& accountBalance) {
    Log::Debug("Analytics", "{}: {} {} {} {}", eventName, subEventName, currencyName, currencyValue, accountBalance);
    OnAnalyticsEvent({eventName, subEventName, currencyName, currencyValue, accountBalance});
}
