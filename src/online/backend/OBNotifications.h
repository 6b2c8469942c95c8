#pragma once
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"
#include "online/backend/BackendEvent.h"

class OBUser;
struct OBNotificationMessage;

// The mailbox of the signed-in user, asked again and again, and notices to others. Outcomes: Events::Notifications.
class OBNotifications {
public:
    static void StartNotificationLoop(bool oneTime, const std::string& tag);  // takes the place of a running loop
    static void StopNotificationLoop();

    static void RegisterDevice(Ptr<OBUser> user, const std::string& device, const std::string& tag);
    static void UnregisterDevice(Ptr<OBUser> user, const std::string& tag);
    // `push` is the service's number for how the receiver's devices hear of it; -1: as he has set it.
    static void Post(Ptr<OBUser> receiver, const std::string& message, int push, bool pushOnly,
                     const OrderedMap<std::string, std::string>& customData, const std::string& tag);
};

namespace Events {
struct Notifications {
    static inline Answer<> OnDeviceRegistrationSucceeded, OnDeviceUnregistrationSucceeded, OnPostNotificationSuccess;
    static inline Answer<const std::vector<Ptr<OBNotificationMessage>>&> OnNotificationMsgsReceived;
    static inline Refusal OnDeviceRegistrationFailed, OnDeviceUnregistrationFailed, OnNotificationReqFailed,
        OnPostNotificationFailed;
};
}  // namespace Events
