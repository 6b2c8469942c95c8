#include "online/backend/OBNotificationMessage.h"

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "online/backend/OBUser.h"

namespace {

OBMsgType TypeOf(std::string kind, const Json& event) {
    static const OrderedMap<std::string, OBMsgType> types{
        {"new_challenge", OBMsgType::MSG_TYPE_NEW_CHALLENGE},
        {"challenge_reply", OBMsgType::MSG_TYPE_CHALLENGE_REPLY},
        {"new_completed_session", OBMsgType::MSG_TYPE_NEW_COMPLETED_SESSION},
        {"new_completed_challenge", OBMsgType::MSG_TYPE_NEW_COMPLETED_SESSION},
        {"friend_request", OBMsgType::MSG_TYPE_FRIEND_REQUEST},
        {"session_closed", OBMsgType::MSG_TYPE_SESSION_CLOSED},
        {"session_joined", OBMsgType::MSG_TYPE_USER_JOINED_SESSION},
        {"session_left", OBMsgType::MSG_TYPE_USER_LEFT_SESSION},
        {"user_action", OBMsgType::MSG_TYPE_USER_ACTION},
        {"event_joined", OBMsgType::MSG_TYPE_EVENT_JOINED},
        {"test_msg", OBMsgType::MSG_TYPE_TEST},
        {"achievements_completed", OBMsgType::MSG_TYPE_ACHIEVEMENT_COMPLETED},
        {"gift_received", OBMsgType::MSG_TYPE_GIFT_RECEIVED},
        {"gift_requested", OBMsgType::MSG_TYPE_GIFT_REQUEST_RECEIVED},
        {"league_started", OBMsgType::MSG_TYPE_LEAGUE_STARTED},
        {"upcoming_league", OBMsgType::MSG_TYPE_LEAGUE_UPCOMING},
        {"league_completed", OBMsgType::MSG_TYPE_LEAGUE_COMPLETED},
        {"invite", OBMsgType::MSG_TYPE_GROUP_INVITE},
        {"membership_accepted", OBMsgType::MSG_TYPE_GROUP_MEMB_REQ_ACCEPTED},
        {"membership_rejected", OBMsgType::MSG_TYPE_GROUP_MEMB_REQ_REJECTED},
        {"member_left", OBMsgType::MSG_TYPE_GROUP_MEMBER_LEFT},
        {"member_removed", OBMsgType::MSG_TYPE_GROUP_MEMBER_REMOVED},
        {"dissolved", OBMsgType::MSG_TYPE_GROUP_DISSOLVED}};
    kind = ToLower(kind);
    if (kind == "timer") {
        std::string status = ToLower(event["event"]["status"].Text());
        return status == "cancelled"   ? OBMsgType::MSG_TYPE_TIMER_CANCELLED
               : status == "completed" ? OBMsgType::MSG_TYPE_TIMER_COMPLETED
                                       : OBMsgType::MSG_TYPE_NONE;
    }
    for (const char* group : {"clan_", "faction_", "team_"})
        if (kind.starts_with(group)) kind = kind.substr(std::string_view(group).size());
    const OBMsgType* type = types.Find(kind);
    return type ? *type : OBMsgType::MSG_TYPE_NONE;
}

}  // namespace

const Json& OBNotificationMessage::custom() const { return (*raw_msg)["custom"]; }
const Json& OBNotificationMessage::league() const { return (*raw_msg)["event"]["event"]["league"]; }

Ptr<OBNotificationMessage> OBNotificationMessage::Read(const Json& message, Ptr<OBUser> receiver) {
    auto read = Make<OBNotificationMessage>();
    read->receiver = receiver;
    read->raw_msg = std::make_shared<const Json>(message);
    read->type = TypeOf(message["msg"].Text(), message["event"]);
    if (read->type == OBMsgType::MSG_TYPE_NONE) read->type = TypeOf(message["event"]["type"].Text(), message["event"]);
    try {  // one that can't be decoded costs the others nothing
        read->ReadDetails();
    } catch (const std::exception& lack) {
        Log::Warn("Online", "a notice can't be read: {}", lack.what());
    }
    return read;
}

void OBNotificationMessage::ReadDetails() {
    const Json &said = custom(), &event = (*raw_msg)["event"];
    for (const Json* from : {&said["from"], &said["from_user"], &said["user"], &event["event"]["from"]})
        if (from->IsObject() && !oppn) oppn = OBUser::ReadFlat(*from);
}
