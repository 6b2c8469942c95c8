/*
 * Sends an analytics event two ways: as a debug line in the log, then to the listeners of
 * OnAnalyticsEvent. The values travel as texts, and empty ones are passed on unchanged.
 */
#include "plugins/manager/QVPluginsCPPManager.h"

#include "engine/base/Log.h"

engine::Event<const QVPluginsCPPManager::AnalyticsEvent&> QVPluginsCPPManager::OnAnalyticsEvent;

void QVPluginsCPPManager::SendQVAEvent(const std::string& eventName, const std::string& subEventName,
                                       const std::string& currencyName, const std::string& currencyValue,
                                       const std::string& accountBalance) {
    Log::Debug("Analytics", "{}: {} {} {} {}", eventName, subEventName, currencyName, currencyValue, accountBalance);
    OnAnalyticsEvent({eventName, subEventName, currencyName, currencyValue, accountBalance});
}
