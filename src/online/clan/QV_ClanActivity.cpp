/*
 * Reads one entry of the alliance's feed from the service's JSON. ReadFrom takes what the kinds of
 * entries share and refuses an entry without an id, a creator or a valid date; then ReadRequest
 * handles item requests and gifts, and ReadMembership the people and roles. `about` starts as the
 * creator and is replaced where the entry concerns somebody else.
 */
#include "online/clan/QV_ClanActivity.h"

#include "online/backend/QV_SignedIn.h"
#include "online/backend/ReadTold.h"
#include "online/backend/WireText.h"
#include "online/clan/QV_ClanActivityItemRequested.h"
#include "online/records/QV_User.h"

static Ptr<QV_User> UserOf(const Json& told) { return engine::FromJson<Ptr<QV_User>>(told).Or(nullptr); }

void QV_ClanActivity::ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader) {
    const Json told = node.Copy(), &extra = told["extra_data"];
    ReadTold(told, "activity_id", id, "creator", user, "activity_type", activityType, "extra_data.customData", message,
             "extra_data.tag", tag);
    about = user;
    if (id.empty() || !user) return reader.Misfit(node, "an activity");
    creationTimeStamp = WireSeconds(told["creation_time"]);
    if (!IsWireDate(told["creation_time"])) return reader.Misfit(node, "the time of an activity");
    bool isGift = activityType == ActivityType::GIFT_REQUESTED || activityType == ActivityType::GIFT_RECEIVED;
    isGift ? ReadRequest(extra) : ReadMembership(extra);
}

void QV_ClanActivity::ReadMembership(const Json& told) {
    auto named = [&](const char* key) { return QV_User::Create(told[key]["id"].Text(), QV_Login_Type::UserName); };
    auto roleOf = [&](const char* key) { return engine::ParseEnum<::ClanRole>(told[key].Text(), ::ClanRole::none); };
    switch (activityType) {
        case ActivityType::CLAN_JOINED:
            role = roleOf("role"), by = named("initiator");
            break;
        case ActivityType::CLAN_LEFT:
        case ActivityType::CLAN_MEMBER_REMOVED:
            role = roleOf("prev_role"), by = named("initiator");
            break;
        case ActivityType::CLAN_MEMBER_PROMOTED:
        case ActivityType::CLAN_MEMBER_DEMOTED:
            // Here cur_role is the role before the change.
            prevRole = roleOf("cur_role"), role = roleOf("new_role");
            by = named("actor"), about = named("target_member");
            break;
        case ActivityType::CLAN_OWNERSHIP_TRANSFER:
            // new_role belongs to the previous owner: if A hands the alliance to B and stays as
            // co_leader, `by` is A, `about` is B, prevRole is co_leader and `role` is owner.
            prevRole = roleOf("new_role"), role = ::ClanRole::owner;
            by = named("cur_owner"), about = named("new_owner");
            break;
        default:
            break;
    }
}

// The entry of a gift also contains the request that it answers.
void QV_ClanActivity::ReadRequest(const Json& told) {
    // Gifts are stored as requests too, so that the feed finds both under one type and can merge
    // them by the request's id.
    activityType = ActivityType::GIFT_REQUESTED;
    const Json &asked = told["request"], &given = told["response"];
    request = Make<QV_ClanActivityItemRequested>();
    ReadTold(asked, "id", request->id, "sender", request->user, "req_time.timestamp", request->requestTimeStamp,
             "expiry_time.timestamp", request->expiryTimeStamp);
    // The asker, even when the giver caused the entry, so IsActivityUser finds a gift under the
    // asker's name.
    about = request->user;
    const Json& units = given["extra"][0]["item"];
    ReadTold(asked["extra"][0]["item"], "item", request->itemId, "quantity", request->quantity);
    // Needs the itemId read just before. A gift counts only if it is of the requested item;
    // otherwise the request gets no sender from this entry.
    if (units["item"].Text() == request->itemId)
        request->AddSender(UserOf(given["respondent"]), units["quantity"].Long(),
                           given["reply_time"]["timestamp"].Long(), given["id"].Text());
}

static bool IsPlayer(const Ptr<QV_User>& user) { return user && user->IsMatched(QV_SignedIn::userName); }
bool QV_ClanActivity::IsCreatedByMe() const { return IsPlayer(user); }
bool QV_ClanActivity::IsActivityUser(const std::string& userName) const { return about && about->IsMatched(userName); }
