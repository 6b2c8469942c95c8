#include "online/backend/OBNotifications.h"

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "online/backend/BackendEvents.h"
#include "online/backend/BaseRequest.h"
#include "online/backend/OBHistoryRecord.h"
#include "online/backend/OBManager.h"
#include "online/backend/OBUser.h"
#include "online/backend/Reply.h"

using Events::Notifications;
constexpr REQ_TYPE GET = REQ_TYPE::HTTP_GET, POST = REQ_TYPE::HTTP_POST;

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

// Attributes and scores in one flat object, as the mailbox names people.
Ptr<OBUser> Sender(const Json& from) {
    auto user = Make<OBUser>(from["mode"].Text(), from["id"].Text());
    Json attributes = Json::Object();
    for (auto& [name, value] : from.Members())
        if (!value.IsObject() && name != "mode" && name != "id") attributes.Set(name, value);
    user->UpdateAttribs(Json::Object({{"attribs", attributes}}));
    user->UpdateFlags(from);
    if (from["profile_scores"]) user->profile_scores.Set(from["profile_scores"]);
    return user;
}

Ptr<OBHistoryRecord> Session(const Json& custom, const Ptr<OBUser>& receiver) {
    auto record = Make<OBHistoryRecord>();
    record->owner = receiver;
    record->oppn = record->creator = Sender(NeedObject(custom, "from"));
    record->result = Need(custom, "result").Text();
    record->sess_id = custom["sessid"].Text(), record->league_id = custom["league_id"].Text();
    record->my_score = custom["score"]["you"].Double(), record->oppn_score = custom["score"]["oppn"].Double();
    record->start_time_timestamp = record->end_time_timestamp = custom["timestamp"].Long();
    record->oppn_custom_data = std::make_shared<const Json>(custom);
    return record;
}

void Poll(const std::string& tag) {
    Ptr<OBUser> user = OBManager::User;
    if (!user) return;
    BaseRequest(GET, "notifications/{}/{}", {user->mode, user->id}, tag)
        .AddField("limit", NumberText(OBManager::instance->notification_msg_limit))
        .Execute(
            [=](const Json& reply) {
                std::vector<Ptr<OBNotificationMessage>> messages;
                for (const Json& message : NeedObject(reply, "notifications")["msgs"].Items())
                    messages.push_back(OBNotificationMessage::Read(message, user));
                Notifications::OnNotificationMsgsReceived(messages, tag);
            },
            Notifications::OnNotificationReqFailed);
}

void Repeat(std::string tag) {
    Poll(tag);
    OBManager::instance->CallLater("notifications", float(OBManager::instance->notification_poll_interval),
                                   [tag] { Repeat(tag); });
}

void Confirmed(const BaseRequest& request, Event<const std::string&>& done, const BaseRequest::Failed& failed,
               const std::string& tag) {
    request.Execute([&done, tag](const Json&) { done(tag); }, failed);
}

}  // namespace

const Json& OBNotificationMessage::custom() const { return (*raw)["custom"]; }

Ptr<OBNotificationMessage> OBNotificationMessage::Read(const Json& message, Ptr<OBUser> receiver) {
    auto read = Make<OBNotificationMessage>();
    read->receiver = receiver;
    read->raw = std::make_shared<const Json>(message);
    read->type = TypeOf(message["msg"].Text(), message["event"]);
    if (read->type == OBMsgType::MSG_TYPE_NONE) read->type = TypeOf(message["event"]["type"].Text(), message["event"]);
    try {  // one that can't be decoded costs the others nothing
        if (read->type == OBMsgType::MSG_TYPE_NEW_COMPLETED_SESSION) read->session = Session(read->custom(), receiver);
        if (const Json& league = message["event"]["event"]["league"]) read->league = OBLeague::Read(league);
    } catch (const std::exception& lack) {
        Log::Warn("Online", "a notice can't be read: {}", lack.what());
        read->type = OBMsgType::MSG_TYPE_NONE;
    }
    return read;
}

void OBNotifications::StartNotificationLoop(bool oneTime, const std::string& tag) {
    if (!OBManager::instance) return;
    if (oneTime) return Poll(tag);
    StopNotificationLoop();
    Repeat(tag);
}
void OBNotifications::StopNotificationLoop() {
    if (OBManager::instance) OBManager::instance->CancelCall("notifications");
}

void OBNotifications::RegisterDevice(Ptr<OBUser> user, const std::string& device, const std::string& tag) {
    Confirmed(BaseRequest(POST, "notifications/push/{}/{}/register", {user->mode, user->id}, tag)
                  .AddField("os", "android")
                  .AddField("device_id", device),
              Notifications::OnDeviceRegistrationSucceeded, Notifications::OnDeviceRegistrationFailed, tag);
}
void OBNotifications::UnregisterDevice(Ptr<OBUser> user, const std::string& tag) {
    Confirmed(
        BaseRequest(POST, "notifications/push/{}/{}/unregister", {user->mode, user->id}, tag).AddField("os", "android"),
        Notifications::OnDeviceUnregistrationSucceeded, Notifications::OnDeviceUnregistrationFailed, tag);
}
void OBNotifications::Post(Ptr<OBUser> receiver, const std::string& message, int push, bool pushOnly,
                           const OrderedMap<std::string, std::string>& customData, const std::string& tag) {
    BaseRequest request(POST, "notifications/{}/{}/post", {receiver->mode, receiver->id}, tag);
    request.AddField("msg", message).AddField("push", NumberText(push));
    if (pushOnly) request.AddField("push_only", "1");
    for (auto& [name, value] : customData)
        request.AddField(name.starts_with("custom:") ? name : "custom:" + name, value);
    Confirmed(request, Notifications::OnPostNotificationSuccess, Notifications::OnPostNotificationFailed, tag);
}
