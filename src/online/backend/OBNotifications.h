#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"
#include "online/backend/OBLeague.h"

class OBUser;
struct OBHistoryRecord;

ENUM(OBMsgType, MSG_TYPE_NONE, MSG_TYPE_SESSION_CLOSED, MSG_TYPE_USER_JOINED_SESSION, MSG_TYPE_USER_LEFT_SESSION,
     MSG_TYPE_USER_ACTION, MSG_TYPE_NEW_CHALLENGE, MSG_TYPE_CHALLENGE_REPLY, MSG_TYPE_NEW_COMPLETED_SESSION,
     MSG_TYPE_TIMER_COMPLETED, MSG_TYPE_TIMER_CANCELLED, MSG_TYPE_ACHIEVEMENT_COMPLETED, MSG_TYPE_LEAGUE_COMPLETED,
     MSG_TYPE_LEAGUE_UPCOMING, MSG_TYPE_LEAGUE_STARTED, MSG_TYPE_EVENT_JOINED, MSG_TYPE_FRIEND_REQUEST,
     MSG_TYPE_GIFT_REQUEST_RECEIVED, MSG_TYPE_GIFT_RECEIVED, MSG_TYPE_GROUP_INVITE, MSG_TYPE_GROUP_MEMB_REQ_ACCEPTED,
     MSG_TYPE_GROUP_MEMB_REQ_REJECTED, MSG_TYPE_GROUP_MEMBER_LEFT, MSG_TYPE_GROUP_MEMBER_REMOVED,
     MSG_TYPE_GROUP_DISSOLVED, MSG_TYPE_TEST)

// A notice from the user's mailbox. `raw` is all that came; what a record exists for is decoded too.
struct OBNotificationMessage {
    Ptr<OBUser> receiver;
    OBMsgType type = OBMsgType::MSG_TYPE_NONE;
    std::shared_ptr<const engine::Json> raw;
    const engine::Json& custom() const;

    Ptr<OBHistoryRecord> session;    // of a completed session, as the receiver sees it
    std::optional<OBLeague> league;  // of one that starts, ends or is to come

    static Ptr<OBNotificationMessage> Read(const engine::Json& message, Ptr<OBUser> receiver);
};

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
