#include "online/backend/OBNotificationMessage.h"

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "online/backend/OBHistoryRecord.h"
#include "online/backend/OBUser.h"
#include "online/backend/Reply.h"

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

Ptr<OBHistoryRecord> Fought(const Json& custom, const Ptr<OBUser>& receiver, const Ptr<OBUser>& oppn) {
    auto record = Make<OBHistoryRecord>();
    record->owner = receiver;
    record->oppn = record->creator = oppn;
    record->result = Need(custom, "result").Text();
    record->sess_id = custom["sessid"].Text(), record->league_id = custom["league_id"].Text();
    record->my_score = custom["score"]["you"].Double(), record->oppn_score = custom["score"]["oppn"].Double();
    record->start_time_timestamp = record->end_time_timestamp = custom["timestamp"].Long();
    record->oppn_custom_data = std::make_shared<const Json>(custom);
    return record;
}

OBSession Challenge(const Json& custom, const Ptr<OBUser>& receiver, const Ptr<OBUser>& oppn) {
    OBSession session;
    session.sess_id = custom["sessid"].Text();
    session.user = receiver, session.current_initiator = oppn;
    session.start_time_timestamp = custom["timestamp"].Long();
    session.round_scores = {{receiver}, {oppn, custom["score"].Double()}};
    return session;
}
OBSession Answered(const Json& custom, const Ptr<OBUser>& receiver, const Ptr<OBUser>& oppn) {
    OBSession session = Challenge(custom, receiver, oppn);
    session.current_initiator = receiver;
    std::string result = ToLower(custom["result"].Text());
    SessionResult& mine = session.round_scores[0].result;
    if (result == "win") mine = SessionResult::WIN, session.round_scores[1].result = SessionResult::LOSS;
    if (result == "loss") mine = SessionResult::LOSS, session.round_scores[1].result = SessionResult::WIN;
    return session;
}
OBSession Closed(const Json& event) {
    const Json& details = event["event"] ? event["event"] : event;
    OBSession session;
    session.sess_id = Need(details, "sessid").Text();
    session.end_time_timestamp = details["time"].Long();
    if (details["by_user"]) session.user = OBUser::ReadFlat(details["by_user"]);
    return session;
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
    if (type == OBMsgType::MSG_TYPE_SESSION_CLOSED) open_session = Closed(event);
    if (!said || !oppn) return;
    if (type == OBMsgType::MSG_TYPE_NEW_COMPLETED_SESSION) session = Fought(said, receiver, oppn);
    if (type == OBMsgType::MSG_TYPE_NEW_CHALLENGE) open_session = Challenge(said, receiver, oppn);
    if (type == OBMsgType::MSG_TYPE_CHALLENGE_REPLY) open_session = Answered(said, receiver, oppn);
}
