/*
 * Translates one activity record of the service into a QV_ClanActivity. Fill sets what all kinds
 * share, then hands gift requests to FillRequest and the rest to FillMembership. People are looked
 * up among the alliance's members first, and a separate record is made for those not found there.
 * A donation found on the way is kept in gift_, so Gift() tells something only after Fill has run.
 */
#include "online/clan/ActivityReader.h"

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "online/backend/OBClan.h"
#include "online/backend/OBUser.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanActivityItemRequested.h"
#include "online/records/QV_User.h"
#include "online/service/QV_SignedIn.h"

// Keeps references to the record, its extra_data and the alliance, so these must outlive the
// reader. extra_data must be set, because it is dereferenced here.
ActivityReader::ActivityReader(const OBActivityRecord& record, const QV_Clan& clan)
    : record_(record),
      extra_(*record.extra_data),
      clan_(clan),
      type_(engine::ParseEnum<ActivityType>(record.activity_type, ActivityType::NONE)) {}

std::string ActivityReader::RequestId() const { return extra_["request"]["id"].Text(); }

// Someone who is not in the members' list, such as one who has left, gets a new record that bears
// this alliance's id and name.
Ptr<QV_User> ActivityReader::Member(const std::string& userName) const {
    if (auto member = clan_.GetMember(userName)) return member;
    auto user = QV_User::Create(userName, QV_Login_Type::UserName);
    if (user) user->clanId = clan_.id, user->clanName = clan_.name;
    return user;
}
Ptr<QV_User> ActivityReader::Named(const char* key) const { return Member(extra_[key]["id"].Text()); }
// Unlike Member, builds the record from the full description and doesn't set the alliance. Without
// a user name the result is null.
Ptr<QV_User> ActivityReader::Described(const Json& user) const {
    std::string name = user["attribs"]["username"].Text();
    if (auto member = clan_.GetMember(name)) return member;
    return name.empty() ? nullptr : QV_User::Create(OBUser::Read(user));
}
::ClanRole ActivityReader::Role(const char* key) const {
    return engine::ParseEnum<::ClanRole>(extra_[key].Text(), ::ClanRole::none);
}

void ActivityReader::Fill(QV_ClanActivity& activity) {
    // An id that is already set stays, so a later record can fill the same activity again.
    if (activity.id.empty()) activity.id = record_.id;
    // A gift and the request it answers are shown as one kind of activity; type_ still tells them
    // apart.
    activity.activityType = type_ == ActivityType::GIFT_RECEIVED ? ActivityType::GIFT_REQUESTED : type_;
    activity.creationTimeStamp = record_.creation_ts;
    activity.user = clan_.GetMember(record_.creator->UserName());
    if (!activity.user) activity.user = QV_User::Create(record_.creator);
    activity.message = extra_["customData"].Text(), activity.tag = extra_["tag"].Text();
    activity.event_id = extra_["event_id"].Text(), activity.event_type = extra_["event_type"].Text();
    // The creator is the default; the cases that concern someone else replace it.
    activity.about = activity.user;
    if (activity.activityType == ActivityType::GIFT_REQUESTED) FillRequest(activity);
    else FillMembership(activity);
}

void ActivityReader::FillMembership(QV_ClanActivity& activity) const {
    switch (type_) {
        case ActivityType::CLAN_JOINED:
            activity.role = Role("role");
            activity.by = Named("initiator");
            break;
        case ActivityType::CLAN_LEFT:
        case ActivityType::CLAN_MEMBER_REMOVED:
            activity.role = Role("prev_role"), activity.reason = extra_["reason"].Text();
            activity.by = Named("initiator");
            break;
        case ActivityType::CLAN_MEMBER_PROMOTED:
        case ActivityType::CLAN_MEMBER_DEMOTED:
            // The service's "cur_role" is the role before the change, so it becomes prevRole.
            activity.prevRole = Role("cur_role"), activity.role = Role("new_role");
            activity.by = Named("actor"), activity.about = Named("target_member");
            break;
        case ActivityType::CLAN_OWNERSHIP_TRANSFER:
            activity.prevRole = Role("new_role"), activity.role = ::ClanRole::owner;
            activity.by = Named("cur_owner"), activity.about = Named("new_owner");
            break;
        default:
            break;
    }
}

void ActivityReader::FillRequest(QV_ClanActivity& activity) {
    if (!activity.request) activity.request = Make<QV_ClanActivityItemRequested>();
    QV_ClanActivityItemRequested& request = *activity.request;
    // Only the first record to fill the request sets its details. Later ones skip this block and
    // can only add a gift.
    if (const Json& asked = extra_["request"]; request.id.empty()) {
        request.id = asked["id"].Text();
        request.user = Described(asked["sender"]);
        request.requestTimeStamp = asked["req_time"]["timestamp"].Long();
        request.expiryTimeStamp = asked["expiry_time"]["timestamp"].Long();
        const Json& item = asked["extra"][0]["item"];
        request.itemId = item["item"].Text(), request.quantity = item["quantity"].Long();
    }
    activity.about = request.user;
    const Json &given = extra_["response"], &item = given["extra"][0]["item"];
    // A record without a response has no positive quantity, so it adds no donor.
    if (item["item"].Text() == request.itemId && item["quantity"].Long() > 0) {
        gift_ = {Described(given["respondent"]), item["quantity"].Long(), given["reply_time"]["timestamp"].Long()};
        // Stores whether AddSender counted the gift, so that a donation told of twice can be
        // recognised.
        gift_.counted = request.AddSender(gift_.donor, gift_.quantity, gift_.time, given["id"].Text());
    }
    // Comes last, so that it takes in the gift just added.
    request.Update();
}
