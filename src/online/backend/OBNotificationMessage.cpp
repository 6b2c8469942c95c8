#include "online/backend/OBNotificationMessage.h"

#include "engine/base/Json.h"
#include "engine/base/Text.h"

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
const Json& OBNotificationMessage::details() const {
    const Json &event = (*raw_msg)["event"], &inner = event["event"];
    return inner ? inner : event ? event : custom();
}
const Json& OBNotificationMessage::from() const {
    static const Json nobody;
    for (auto& [name, value] : details().Members())
        for (const char* known : {"from", "from_user", "by_user"})
            if (engine::EqualsIgnoreCase(name, known)) return value;
    return nobody;
}
const Json& OBNotificationMessage::league() const { return (*raw_msg)["event"]["event"]["league"]; }

void OBNotificationMessage::ReadFrom(const engine::JsonNode& node, engine::JsonReader&) {
    raw_msg = std::make_shared<const Json>(node.Copy());
    const Json &said = *raw_msg, &event = said["event"];
    type = TypeOf(said["msg"].Text(), event);
    if (type == OBMsgType::MSG_TYPE_NONE) type = TypeOf(event["type"].Text(), event);
}
