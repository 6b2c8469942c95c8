#pragma once
#include <memory>

#include "engine/base/Enum.h"
#include "engine/base/JsonForward.h"

ENUM(OBMsgType, MSG_TYPE_NONE, MSG_TYPE_SESSION_CLOSED, MSG_TYPE_USER_JOINED_SESSION, MSG_TYPE_USER_LEFT_SESSION,
     MSG_TYPE_USER_ACTION, MSG_TYPE_NEW_CHALLENGE, MSG_TYPE_CHALLENGE_REPLY, MSG_TYPE_NEW_COMPLETED_SESSION,
     MSG_TYPE_TIMER_COMPLETED, MSG_TYPE_TIMER_CANCELLED, MSG_TYPE_ACHIEVEMENT_COMPLETED, MSG_TYPE_LEAGUE_COMPLETED,
     MSG_TYPE_LEAGUE_UPCOMING, MSG_TYPE_LEAGUE_STARTED, MSG_TYPE_EVENT_JOINED, MSG_TYPE_FRIEND_REQUEST,
     MSG_TYPE_GIFT_REQUEST_RECEIVED, MSG_TYPE_GIFT_RECEIVED, MSG_TYPE_GROUP_INVITE, MSG_TYPE_GROUP_MEMB_REQ_ACCEPTED,
     MSG_TYPE_GROUP_MEMB_REQ_REJECTED, MSG_TYPE_GROUP_MEMBER_LEFT, MSG_TYPE_GROUP_MEMBER_REMOVED,
     MSG_TYPE_GROUP_DISSOLVED, MSG_TYPE_TEST)

// A notice from the user's mailbox on the service.
struct OBNotificationMessage {
    OBMsgType type = OBMsgType::MSG_TYPE_NONE;
    std::shared_ptr<const engine::Json> raw_msg;
    const engine::Json& custom() const;
    // The data of the event that the notice is about. If the notice names no event, the same as `custom`.
    const engine::Json& details() const;
    const engine::Json& from() const;
    const engine::Json& league() const;  // the league that starts, ends or is announced

    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
};
