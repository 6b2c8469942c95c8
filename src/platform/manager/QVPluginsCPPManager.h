#pragma once
#include <string>

#include "engine/base/Event.h"

// All analytics events pass through this class. They aren't sent anywhere.
class QVPluginsCPPManager {
public:
    struct AnalyticsEvent {
        std::string eventName, subEvent, currencyName, currencyValue, accountBalance;
    };
    static engine::Event<const AnalyticsEvent&> OnAnalyticsEvent;

    static void SendQVAEvent(const std::string& eventName, const std::string& subEventName,
                             const std::string& currencyName = {}, const std::string& currencyValue = {},
                             const std::string& accountBalance = {});
    // The player to whom the following events belong, by the service's id.
    static void SetOBUserId(const std::string& obUserId);
    static void SetSavedOBUserId();
};
