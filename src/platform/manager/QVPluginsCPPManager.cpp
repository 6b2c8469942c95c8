#include "platform/manager/QVPluginsCPPManager.h"

#include "engine/base/Log.h"
#include "platform/prefs/QVPlayerPref.h"

static constexpr const char* userKey = "QV_PLUGINS_OB_USER_ID_FOR_QVA";

engine::Event<const QVPluginsCPPManager::AnalyticsEvent&> QVPluginsCPPManager::OnAnalyticsEvent;

void QVPluginsCPPManager::SendQVAEvent(const std::string& eventName, const std::string& subEventName,
                                       const std::string& currencyName, const std::string& currencyValue,
                                       const std::string& accountBalance) {
    Log::Debug("Analytics", "{}: {} {} {} {}", eventName, subEventName, currencyName, currencyValue, accountBalance);
    OnAnalyticsEvent({eventName, subEventName, currencyName, currencyValue, accountBalance});
}

void QVPluginsCPPManager::SetOBUserId(const std::string& obUserId) {
    if (obUserId.empty() || QVPlayerPref::GetString(userKey) == obUserId) return;
    QVPlayerPref::SetString(userKey, obUserId);
    SetSavedOBUserId();
}
void QVPluginsCPPManager::SetSavedOBUserId() {
    if (std::string id = QVPlayerPref::GetString(userKey); !id.empty()) SendQVAEvent("User_Id", id);
}
