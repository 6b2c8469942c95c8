#pragma once
#include <string>

#include "engine/base/Event.h"

// The one door through which every analytics event leaves the game. Nothing is sent anywhere: events go to whoever
// listens, and into the framework's log while that is on. So nothing is set up first, and no remote variable
// says how to send.
class QVPluginsCPPManager {
public:
    struct AnalyticsEvent {
        std::string eventName, subEvent, currencyName, currencyValue, accountBalance;
    };
    static engine::Event<const AnalyticsEvent&> OnAnalyticsEvent;

    static void SendQVAEvent(const std::string& eventName, const std::string& subEventName,
                             const std::string& currencyName = {}, const std::string& currencyValue = {},
                             const std::string& accountBalance = {});
    // Events belong to the player who was named last, by his id at the service; at a start to the last run's.
    static void SetOBUserId(const std::string& obUserId);
    static void SetSavedOBUserId();
};
