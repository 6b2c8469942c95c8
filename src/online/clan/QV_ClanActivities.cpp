/*
 * Keeps the alliance's feed and lets its entries correct the alliance's record. Follow passes
 * unknown entries from oldest to newest to Add, which sends item requests and gifts to AddGift,
 * and puts the rest into the feed and on to FollowMembers. On the way, news_ collects what is new
 * and what should be fetched again, and Follow hands it out once. For most changes of members, the
 * time of the last members' list decides whether an entry is applied to the record or only
 * compared with it.
 */
#include "online/clan/QV_ClanActivities.h"

#include <algorithm>
#include <array>
#include <ranges>

#include "engine/base/Sort.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanActivityItemRequested.h"
#include "online/clan/QV_ClanJoinRequests.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"

static bool IsFarewell(ActivityType type) {
    return type == ActivityType::CLAN_LEFT || type == ActivityType::CLAN_MEMBER_REMOVED;
}

QV_ClanActivities::News QV_ClanActivities::Follow(const List<QV_ClanActivity>& told) {
    news_ = {};
    // Oldest first, so the latest state wins: a promotion at 100 and a demotion at 200 leave the
    // demoted role. A gift merged into an earlier entry isn't stored under its own id, so it can
    // come through here again and AddGift has to recognise it.
    for (auto& activity : told | std::views::reverse)  // `told` begins with the newest
        if (!GetActivity(activity->id)) Add(activity);
    // Needed because AddGift sets an entry back to the time of its request.
    StableSort(activities_, {}, [](auto& activity) { return activity->creationTimeStamp; });
    return std::exchange(news_, {});
}

void QV_ClanActivities::Add(const Ptr<QV_ClanActivity>& told) {
    for (Ptr<QV_User>* user : {&told->user, &told->about, &told->by})
        if (auto member = *user ? clan_.GetMember((*user)->userName) : nullptr) *user = member;
    const QV_Player& player = *QV_SignedIn::Player();
    // Later than both: with a login at 500 and a join at 800, an entry of 700 is old and one of
    // 801 is new.
    told->bIsNew = told->creationTimeStamp > std::max(player.loggedInOn, player.recentClanJoinedTimestamp);
    told->IsMine = told->about && player.IsMatched(told->about->userName);
    // Has to happen before AddGift, which replaces the entry's time with that of the request.
    lastActivityTimeStamp = std::max(lastActivityTimeStamp, told->creationTimeStamp);
    if (told->request) return AddGift(told);
    activities_.push_back(told), news_.added.push_back(told);
    FollowMembers(*told);
}

// Adds a request for items to the feed, or a gift to the entry of its request. The entry keeps its time, so that its
// row doesn't move while somebody is using it.
void QV_ClanActivities::AddGift(const Ptr<QV_ClanActivity>& told) {
    told->creationTimeStamp = told->request->requestTimeStamp;
    std::vector<QV_ClanActivityItemRequested::Sender> given = told->request->senders;
    Ptr<QV_ClanActivity> activity = told;
    // A gift arrives as an entry of its own, so the request's id links the two, not the entry's.
    for (auto& known : activities_)
        if (known->request && known->request->id == told->request->id) activity = known;
    // Afterwards `given` holds only the gifts that AddSender has taken as new; for a request seen
    // for the first time it still holds all.
    if (activity != told)
        std::erase_if(given, [&](auto& gift) {
            return !activity->request->AddSender(gift.user, gift.quantity, gift.lastTimestamp, gift.idList[0]);
        });
    else if (HasPlace(*told)) activities_.push_back(told);
    else return;
    if (activity != told && given.empty()) return;  // the service has only repeated known gifts
    QV_ClanActivityItemRequested& request = *activity->request;
    request.Update();
    activity->refreshedTimeStamp = std::max(request.replyTimeStamp, request.requestTimeStamp);
    news_.added.push_back(activity);
    for (auto& gift : given)
        if (activity->IsMine && gift.lastTimestamp > QV_SignedIn::Player()->loggedInOn)
            news_.received.push_back({activity, gift.user, int(gift.quantity)});
}

// Whether this request is shown. Requests of members who have left since aren't. The members' list may be older than
// the request, so a member who has joined according to the feed counts, too.
bool QV_ClanActivities::HasPlace(const QV_ClanActivity& request) const {
    if (!request.about) return false;
    const std::string& asker = request.about->userName;
    bool isMember = clan_.MembersRefreshTimestamp == 0 || clan_.HasMember(asker);
    for (auto& other : activities_) {
        if (!other->IsActivityUser(asker)) continue;
        // Asked at 100 and left at 150: hidden. Left at 50, joined at 80, asked at 100: shown. A
        // farewell that arrives later removes the request through FollowMembers.
        if (IsFarewell(other->activityType) && other->creationTimeStamp > request.creationTimeStamp) return false;
        isMember |= other->activityType == ActivityType::CLAN_JOINED;
    }
    return isMember;
}

// Whether the members' list contradicts an entry that it should already reflect: it still holds
// somebody who has gone, or has another role for him. Somebody missing from the list is no
// contradiction.
static bool IsMissedBy(const QV_Clan& clan, const QV_ClanActivity& activity) {
    Ptr<QV_User> member = activity.about ? clan.GetMember(activity.about->userName) : nullptr;
    return member && (IsFarewell(activity.activityType) ||
                      (activity.role != ::ClanRole::none && activity.role != member->clanRole));
}

void QV_ClanActivities::FollowMembers(const QV_ClanActivity& activity) {
    ActivityType type = activity.activityType;
    static constexpr std::array aside{ActivityType::CLAN_MATCH_SUMMARY, ActivityType::CLAN_REWARD_SUMMARY,
                                      ActivityType::CLAN_USER_MSG, ActivityType::NONE};
    if (std::ranges::count(aside, type)) return;
    std::string name = activity.about ? activity.about->userName : "";
    if (IsFarewell(type)) RemoveGiftingActivities(name, activity.creationTimeStamp);
    if (type == ActivityType::CLAN_JOINED && activity.bIsNew && !activity.IsMine) clan_.requests->RemoveRequests(name);
    if (type == ActivityType::CLAN_INFO_UPDATED && activity.bIsNew) news_.detailsChanged = true;
    if (type == ActivityType::CLAN_OWNERSHIP_TRANSFER && activity.bIsNew) {
        // TransferOwnership runs only further down, so the player's record still has his old role
        // here. If he gave the ownership away, his role is now prevRole: as co_leader he has the
        // join requests fetched again, as a plain member they are emptied.
        bool isGiver = activity.by && activity.by->IsMatched(QV_SignedIn::userName);
        ::ClanRole own = isGiver ? activity.prevRole : QV_SignedIn::Player()->clanRole;
        // A player who leads the alliance now may answer join requests.
        if (activity.IsMine || own == ::ClanRole::co_leader) news_.requestsChanged = true;
        else clan_.requests->Empty();
    }
    // A new member or owner counts even if the members' list was fetched in the same second.
    if (type == ActivityType::CLAN_OWNERSHIP_TRANSFER && activity.bIsNew) return TransferOwnership(activity);
    if (type == ActivityType::CLAN_JOINED) return void(news_.membersChanged |= !clan_.HasMember(name));
    // A list fetched at 300 already contains a change of 250, so that one is only checked; a
    // change of 301 is applied.
    if (activity.creationTimeStamp <= clan_.MembersRefreshTimestamp)
        return void(news_.membersChanged |= IsMissedBy(clan_, activity));
    if (IsFarewell(type)) {
        // The removal below is enough for others; a farewell asks for a new list only if it is the
        // player's own.
        news_.membersChanged |= activity.IsMine;
        return clan_.RemoveMember(name);
    }
    if (type == ActivityType::CLAN_OWNERSHIP_TRANSFER) TransferOwnership(activity);
    else ChangeRole(activity.about, activity.role);
    news_.membersChanged = true;
}

void QV_ClanActivities::ChangeRole(const Ptr<QV_User>& user, ::ClanRole role) {
    auto member = user && role != ::ClanRole::none ? clan_.GetMember(user->userName) : nullptr;
    if (!member) return;
    member->clanRole = role, member->bIsClanOwner = role == ::ClanRole::owner;
    if (member == clan_.you) QV_SignedIn::Player()->UpdateClanRole();
}
void QV_ClanActivities::TransferOwnership(const QV_ClanActivity& activity) {
    if (auto owner = activity.about ? clan_.GetMember(activity.about->userName) : nullptr) clan_.owner = owner;
    ChangeRole(activity.by, activity.prevRole);
    ChangeRole(activity.about, ::ClanRole::owner);
    news_.detailsChanged = news_.membersChanged = true;
}

Ptr<QV_ClanActivity> QV_ClanActivities::GetActivity(const std::string& id) const {
    for (auto& activity : activities_)
        if (activity->id == id) return activity;
    return nullptr;
}
List<QV_ClanActivity> QV_ClanActivities::GetActivities(ActivityType type, const std::string& userName) const {
    List<QV_ClanActivity> found;
    for (auto& activity : activities_)
        if (activity->activityType == type && (userName.empty() || activity->IsActivityUser(userName)))
            found.push_back(activity);
    return found;
}
void QV_ClanActivities::RemoveGiftingActivities(const std::string& userName, std::int64_t until) {
    // GetActivities returns a list of its own, so erasing from activities_ doesn't disturb the
    // loop. After a farewell at 200, a request of 150 goes and one of 250 stays.
    for (auto& activity : GetActivities(ActivityType::GIFT_REQUESTED, userName))
        if (activity->request->requestTimeStamp <= until) std::erase(activities_, activity);
}
void QV_ClanActivities::FollowNewName(const std::string& before, const std::string& now) {
    auto follow = [&](const Ptr<QV_User>& user) {
        if (user && user->IsMatched(before)) user->userName = user->name = now;
    };
    for (auto& activity : activities_) {
        follow(activity->user), follow(activity->about), follow(activity->by);
        if (!activity->request) continue;
        follow(activity->request->user);
        for (auto& gift : activity->request->senders) follow(gift.user);
    }
}
void QV_ClanActivities::Update() {
    for (auto& activity : activities_)
        if (activity->request) activity->request->Update();
}
void QV_ClanActivities::Clear() {
    activities_.clear();
    // Add only raises this value, so without the reset the entries of the next alliance could stay
    // below the old one.
    lastActivityTimeStamp = 0;
    news_ = {};
}
