#include "online/backend/OBNotifications.h"

#include "engine/base/Text.h"
#include "online/backend/BaseRequest.h"
#include "online/backend/OBManager.h"
#include "online/backend/OBNotificationMessage.h"
#include "online/backend/OBUser.h"
#include "online/backend/Reply.h"

using Events::Notifications;

namespace {

void Poll(const std::string& tag) {
    Ptr<OBUser> user = OBManager::User;
    if (!user) return;
    BaseRequest(GET, "notifications/{}/{}", {user->mode, user->id}, tag)
        .AddField("limit", NumberText(OBManager::instance->notification_msg_limit))
        .Execute(
            [=](const Json& reply) {
                std::vector<Ptr<OBNotificationMessage>> messages;
                const Json& mailbox = NeedObject(reply, "notifications");
                if (Need(mailbox, "count").Int() > 0)
                    for (const Json& message : NeedList(mailbox, "msgs").Items())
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
