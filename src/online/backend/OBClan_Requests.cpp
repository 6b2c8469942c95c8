// What can be asked of the service about alliances.
#include "engine/base/Text.h"
#include "online/backend/BaseRequest.h"
#include "online/backend/OBClan.h"
#include "online/backend/OBGiftRequest.h"
#include "online/backend/OBManager.h"
#include "online/backend/OBUser.h"
#include "online/backend/Reply.h"
#include "online/backend/WireText.h"

using Events::Clan;

namespace {

template <class Record>
std::vector<Record> ReadRecords(const Json& reply, const char* name) {
    std::vector<Record> records;
    for (const Json& data : NeedList(reply, name).Items()) records.push_back(Record::Read(data));
    return records;
}
std::vector<Ptr<OBClan>> ReadClans(const Json& reply) {
    std::vector<Ptr<OBClan>> clans;
    for (const Json& data : NeedList(reply, "clans").Items()) clans.push_back(OBClan::Read(data));
    return clans;
}

BaseRequest& AddUser(BaseRequest& request, const OBUser& user, const std::string& prefix = "") {
    return request.AddField(prefix + "mode", user.mode).AddField(prefix + "id", user.id);
}
// Texts as they are, anything else as JSON.
void AddMembers(BaseRequest& request, const Json& members) {
    for (auto& [name, value] : members.Members())
        request.AddField(name, value.IsText() ? value.Text() : WireJson(value));
}

using RoleEvent = Event<Ptr<OBClan>, Ptr<OBUser>, const std::string&, const std::string&>;
void ChangeRole(const char* path, Ptr<OBClan> clan, Ptr<OBUser> member, const std::string& newRole,
                const std::string& tag, const RoleEvent& done, const BaseRequest::Failed& failed) {
    Ptr<OBUser> caller = OBManager::User;
    BaseRequest request(POST, path, {clan->id, caller->mode, caller->id}, tag);
    AddUser(request, *member, "user:").AddField("target_role", newRole);
    request.Execute([=, &done](const Json&) { done(clan, member, newRole, tag); }, failed);
}

}  // namespace

// ---- Founding, finding ----

void OBClan::Create(Ptr<OBUser> owner, const Json& attributes, const std::string& tag) {
    BaseRequest request(POST, "groups/clan/user/{}/{}/new", {owner->mode, owner->id}, tag);
    AddMembers(request, attributes);
    request.Execute(
        [=](const Json& reply) { Clan::OnClanCreated(owner, OBClan::Read(NeedObject(reply, "clan")), tag); },
        Clan::OnClanCreationFailed);
}

void OBClan::Search(const Texts& queries, int start, std::optional<int> limit, const std::string& tag) {
    BaseRequest request(POST, "groups/clan/search", {}, tag);
    for (auto& [name, value] : queries) request.AddField("query", QueryText(name, value));
    request.AddField("start", NumberText(start));
    if (limit) request.AddField("limit", NumberText(*limit));
    request.Execute(
        [=](const Json& reply) { Clan::OnClanSearchCompleted(ReadClans(reply), reply["total_count"].Long(-1), tag); },
        Clan::OnClanSearchFailed);
}

void OBClan::ListClanInvites(Ptr<OBUser> user, const std::string& tag) {
    BaseRequest(GET, "groups/clan/user/{}/{}/invites", {user->mode, user->id}, tag)
        .Execute(
            [=](const Json& reply) {
                bool some = bool(Need(reply, "clan_invites"));
                Clan::OnClanInvitesRetrieved(
                    user, some ? ReadRecords<OBGroupInvite>(reply, "clan_invites") : std::vector<OBGroupInvite>(), tag);
            },
            Clan::OnClanInviteListFailed);
}

void OBClan::GetDetails(const std::string& tag) {
    BaseRequest(GET, "groups/clan/{}", {id}, tag)
        .Execute(
            [=, clan = Self()](const Json& reply) {
                clan->Update(NeedObject(reply, "clan"));
                Clan::OnClanDetailsRetrieved(clan, tag);
            },
            Clan::OnClanDetailsFailed);
}

// ---- Membership ----

void OBClan::Join(Ptr<OBUser> user, const std::string& inviteId, const std::string& role, const std::string& tag) {
    BaseRequest request(POST, "groups/clan/{}/user/{}/{}/join", {id, user->mode, user->id}, tag);
    if (!inviteId.empty()) request.AddField("invite_id", OBClan(inviteId).id);
    if (!role.empty()) request.AddField("role", role);
    request.Execute(
        [=, clan = Self()](const Json& reply) {
            std::string waiting = reply["membership_request_id"].Text();
            if (waiting.empty()) clan->member_role.name = role;
            Clan::OnClanJoined(user, clan, waiting, reply["existing_member"].Bool(), tag);
        },
        Clan::OnClanJoinFailed);
}

void OBClan::Leave(Ptr<OBUser> user, const std::string& tag) {
    BaseRequest(POST, "groups/clan/{}/user/{}/{}/leave", {id, user->mode, user->id}, tag)
        .Execute([=, clan = Self()](const Json&) { Clan::OnClanLeft(user, clan, tag); }, Clan::OnClanLeaveFailed);
}

void OBClan::ListMembers(const std::string& tag) {
    BaseRequest(GET, "groups/clan/{}/members", {id}, tag)
        .Execute(
            [=, clan = Self()](const Json& reply) {
                Clan::OnClanMemberListRetrieved(clan, ReadRecords<OBClanMember>(reply, "members"), tag);
            },
            Clan::OnClanMemberListFailed);
}

void OBClan::ListMembershipRequests(Ptr<OBUser> member, const std::string& tag) {
    BaseRequest request(GET, "groups/clan/{}/membership/requests", {id}, tag);
    AddUser(request, *member)
        .Execute(
            [=, clan = Self()](const Json& reply) {
                Clan::OnClanMembershipRequestsRetrieved(
                    clan, ReadRecords<OBClanMembershipRequest>(reply, "membership_requests"), tag);
            },
            Clan::OnClanMembershipReqListingFailed);
}

void OBClan::UpdateMemberships(Ptr<OBUser> member, const std::string& acceptedRole, const Requests& accepted,
                               const Requests& rejected, const std::string& tag) {
    Json answers = Json::List();
    for (const Requests* some : {&accepted, &rejected}) {
        Json ids = Json::List();
        for (auto& request : *some) ids.Add(request.request_id);
        if (ids.Size()) answers.Add(Json::Object({{"accept", some == &accepted}, {"request_ids", ids}}));
    }
    BaseRequest request(POST, "groups/clan/{}/membership/requests", {id}, tag);
    AddUser(request, *member).AddField("requests", WireJson(answers));
    if (!acceptedRole.empty()) request.AddField("role", acceptedRole);
    request.Execute(
        [=, clan = Self()](const Json& reply) {
            Requests failed;
            for (const Json& entry : reply["failed_requests"].Items()) {
                std::string requestId = GuidDigits(entry["request_id"].Text());
                for (const Requests* some : {&accepted, &rejected})
                    for (auto& sent : *some)
                        if (sent.request_id == requestId) failed.push_back(sent), failed.back().failed = true;
            }
            Clan::OnClanMembershipsUpdated(member, clan, failed, tag);
        },
        Clan::OnClanMembershipUpdateFailed);
}

void OBClan::SendInvites(Ptr<OBUser> member, const Users& invited, const std::string& tag) {
    Json users = Json::List();
    for (auto& user : invited) users.Add(Json::Object({{"mode", user->mode}, {"id", user->id}}));
    BaseRequest request(POST, "groups/clan/{}/invites", {id}, tag);
    AddUser(request, *member)
        .AddField("users", WireJson(users))
        .Execute([=, clan = Self()](const Json&) { Clan::OnClanInvitesSent(member, clan, tag); },
                 Clan::OnClanInvitesFailed);
}

void OBClan::ForceResetMembership(Ptr<OBUser> user, const std::string& tag) {
    BaseRequest request(POST, "groups/clan/force_reset_membership", {}, tag);
    AddUser(request, *user)
        .AddField("clan", id)
        .Execute([=, clan = Self()](const Json&) { Clan::OnClanReset(user, clan, tag); }, Clan::OnClanResetFailed);
}

// ---- Administration ----

void OBClan::RemoveMember(Ptr<OBUser> member, const std::string& tag) {
    Ptr<OBUser> caller = OBManager::User;
    BaseRequest request(POST, "groups/clan/{}/user/{}/{}/remove", {id, caller->mode, caller->id}, tag);
    AddUser(request, *member, "user:")
        .Execute([=, clan = Self()](const Json&) { Clan::OnClanMemberRemoved(clan, caller, member, tag); },
                 Clan::OnClanMemberRemovalFailed);
}

void OBClan::PromoteMember(Ptr<OBUser> member, const std::string& newRole, const std::string& tag) {
    ChangeRole("groups/clan/{}/{}/{}/promote", Self(), member, newRole, tag, Clan::OnClanPromotionSucceeded,
               Clan::OnClanPromotionFailed);
}
void OBClan::DemoteMember(Ptr<OBUser> member, const std::string& newRole, const std::string& tag) {
    ChangeRole("groups/clan/{}/{}/{}/demote", Self(), member, newRole, tag, Clan::OnClanDemotionSucceeded,
               Clan::OnClanDemotionFailed);
}

void OBClan::TransferOwnership(Ptr<OBUser> newOwner, const std::string& oldOwnersRole, const std::string& tag) {
    Ptr<OBUser> caller = OBManager::User;
    BaseRequest request(POST, "groups/clan/{}/{}/{}/ownership/transfer", {id, caller->mode, caller->id}, tag);
    AddUser(request, *newOwner, "user:");
    if (!oldOwnersRole.empty()) request.AddField("new_role", oldOwnersRole);
    request.Execute(
        [=, clan = Self()](const Json& reply) {
            clan->Update(NeedObject(reply, "clan"));
            Clan::OnClanOwnershipTransferred(clan, caller, newOwner, tag);
        },
        Clan::OnClanOwnershipTransferFailed);
}

void OBClan::Delete(Ptr<OBUser> user, bool force, const std::string& tag) {
    BaseRequest request(POST, "groups/clan/{}/delete", {id}, tag);
    AddUser(request, *user);
    if (force) request.AddField("force", "1");
    request.Execute([=, clan = Self()](const Json&) { Clan::OnClanDeleted(user, clan, tag); },
                    Clan::OnClanDeletionFailed);
}

void OBClan::UpdateAttributes(Ptr<OBUser> user, const Json& changed, bool replaceAll, const std::string& tag) {
    BaseRequest request(POST, "groups/clan/{}", {id}, tag);
    AddMembers(AddUser(request, *user), changed);
    if (replaceAll) request.AddField("replace_attrs", "1");
    request.Execute(
        [=, clan = Self()](const Json& reply) {
            clan->Update(NeedObject(reply, "clan"));
            Clan::OnClanUpdated(user, clan, tag);
        },
        Clan::OnClanUpdateFailed);
}

void OBClan::DeleteAttrs(Ptr<OBUser> user, const std::vector<std::string>& names, const std::string& tag) {
    BaseRequest request(POST, "groups/clan/{}/attribs/delete", {id}, tag);
    AddUser(request, *user);
    for (const std::string& name : names) request.AddField("attrib", name);
    request.Execute(
        [=, clan = Self()](const Json&) {
            for (const std::string& name : names) clan->attributes.erase(name);
            Clan::OnClanAttrsDeleted(clan, tag);
        },
        Clan::OnClanAttrsDeletionFailed);
}

// ---- What happened in it ----

void OBClan::FetchActivities(std::int64_t since, int start, int limit, const std::string& tag) {
    BaseRequest request(GET, "groups/clan/{}/activities", {id}, tag);
    request.AddField("start", NumberText(start)).AddField("limit", NumberText(limit));
    if (since) request.AddField("since", NumberText(since));
    request.Execute(
        [=, clan = Self()](const Json& reply) {
            Clan::OnClanActivityFeedRetrieved(clan, ReadRecords<OBActivityRecord>(reply, "activities"), tag);
        },
        Clan::OnClanActivityFeedFailed);
}

void OBClan::PostActivity(Ptr<OBUser> user, const std::string& type, const Json& extraData, const std::string& tag) {
    BaseRequest request(POST, "groups/clan/{}/activities", {id}, tag);
    AddUser(request, *user).AddField("type", ToUpper(type));
    if (extraData) request.AddField("extra_data", WireJson(extraData));
    request.Execute([=, clan = Self()](const Json&) { Clan::OnClanActivityPosted(user, clan, tag); },
                    Clan::OnClanActivityPostFailed);
}

// ---- Items that members ask for and give ----

namespace {

Json GiftItem(const std::string& item, std::int64_t quantity, const OBGiftRequest& answered) {
    Json attributes = Json::Object({{"item", item}, {"quantity", quantity}, {"request_id", answered.request_id}});
    return Json::List({Json::Object({{"processed", false}, {"auto_process", true}, {"item", attributes}})});
}

}  // namespace

void OBGiftRequest::Ask(Ptr<OBUser> sender, const std::string& item, std::int64_t quantity, std::int64_t lifetime,
                        const std::string& tag) {
    BaseRequest(POST, "gifts/{}/{}/request/new", {sender->mode, sender->id}, tag)
        .AddField("expiry", NumberText(lifetime))
        .AddField("items", WireJson(GiftItem(item, quantity, {})))
        .AddField("request_from", "clan")
        .Execute(
            [=](const Json& reply) {
                Events::Gifts::OnNewGiftRequestSuccess({reply["request_id"].Text(), sender, item, quantity,
                                                        reply["request"]["expiry_time"]["timestamp"].Long()},
                                                       tag);
            },
            Events::Gifts::OnNewGiftRequestFailed);
}

void OBGiftRequest::Give(Ptr<OBUser> giver, std::int64_t given, const std::string& tag) const {
    BaseRequest request(POST, "gifts/{}/{}/request/reply", {giver->mode, giver->id}, tag);
    request.id = tag;
    request.AddField("request_id", request_id)
        .AddField("resp", "accept")
        .AddField("items", WireJson(GiftItem(item, given, *this)))
        .Execute([=, self = *this](const Json&) { Events::Gifts::OnGiftReplySuccess(self, given, tag); },
                 Events::Gifts::OnGiftReplyFailed);
}
