#include "online/clan/QV_ClanActivities.h"

#include <algorithm>

#include "online/backend/OBClan.h"
#include "online/backend/OBUser.h"
#include "online/clan/ActivityReader.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanActivityItemRequested.h"
#include "online/clan/QV_ClanJoinRequests.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "online/records/QV_UserInventory.h"
#include "online/service/QV_AsyncMultiplayer.h"

namespace {

bool IsGift(ActivityType type) { return type == ActivityType::GIFT_REQUESTED || type == ActivityType::GIFT_RECEIVED; }
bool IsFarewell(ActivityType type) {
    return type == ActivityType::CLAN_LEFT || type == ActivityType::CLAN_MEMBER_REMOVED;
}
bool IsPlayer(const Ptr<QV_User>& user) { return user && user->IsMatched(QV_AsyncMultiplayer::userName); }

// What came before is no news to the player.
std::int64_t NewsBegin() {
    auto* service = QV_AsyncMultiplayer::Instance.Get();
    if (!service || !service->player) return 0;
    return std::max(service->player->loggedInOn, service->player->recentClanJoinedTimestamp);
}

}  // namespace

bool QV_ClanActivity::IsCreatedByMe() const { return IsPlayer(user); }
bool QV_ClanActivity::IsActivityUser(const std::string& userName) const { return about && about->IsMatched(userName); }

// ---- What the service reports ----

Ptr<QV_ClanActivity> QV_ClanActivities::AddActivity(const OBActivityRecord& record) {
    ActivityReader reader(record, clan_);
    Ptr<QV_ClanActivity> activity = GetActivity(record.id);
    if (IsGift(reader.Type()))
        for (auto& asked : activities_)
            if (asked->request && asked->request->id == reader.RequestId()) activity = asked;
    bool isNew = !activity;
    if (isNew) activity = Make<QV_ClanActivity>();
    reader.Fill(*activity);
    activity->bIsNew = isNew && activity->creationTimeStamp > NewsBegin();
    activity->IsMine = IsPlayer(activity->about);
    if (isNew && activity->request && !HasPlace(*activity)) return nullptr;
    if (isNew) activities_.push_back(activity);
    Follow(activity);
    if (IsGift(reader.Type())) FollowGift(activity, reader);
    lastActivityTimeStamp = std::max(lastActivityTimeStamp, activity->creationTimeStamp);
    return activity;
}

// Whoever has left since gets nothing any more.
bool QV_ClanActivities::HasPlace(const QV_ClanActivity& request) const {
    if (!request.about || !clan_.HasMember(request.about->userName)) return false;
    return std::none_of(activities_.begin(), activities_.end(), [&](auto& other) {
        return IsFarewell(other->activityType) && other->IsActivityUser(request.about->userName) &&
               other->creationTimeStamp > request.creationTimeStamp;
    });
}

// Brings the alliance's record up to what happened, unless its members were listed since.
void QV_ClanActivities::Follow(const Ptr<QV_ClanActivity>& activity) {
    ActivityType type = activity->activityType;
    std::string name = activity->about ? activity->about->userName : "";
    if (IsFarewell(type)) RemoveGiftingActivities(name, activity->creationTimeStamp);
    if (type == ActivityType::CLAN_JOINED && activity->bIsNew && !activity->IsMine)
        clan_.requests->RemoveRequests(name);
    if (type == ActivityType::CLAN_INFO_UPDATED && activity->bIsNew) news_.detailsChanged = true;
    if (type == ActivityType::CLAN_OWNERSHIP_TRANSFER && activity->bIsNew) {
        if (activity->IsMine) news_.requestsChanged = true;
        else clan_.requests->Empty();
    }
    if (activity->creationTimeStamp <= clan_.MembersRefreshTimestamp || IsGift(type)) return;
    if (IsFarewell(type)) return clan_.RemoveMember(name);
    if (type == ActivityType::CLAN_JOINED && clan_.HasMember(name)) return;
    if (type == ActivityType::CLAN_OWNERSHIP_TRANSFER) TransferOwnership(*activity);
    else if (type != ActivityType::CLAN_JOINED) ChangeRole(activity->about, activity->role);
    news_.membersChanged = true;
    news_.tag = engine::NameOf(type);
}

void QV_ClanActivities::ChangeRole(const Ptr<QV_User>& user, ::ClanRole role) {
    auto member = user && role != ::ClanRole::none ? clan_.GetMember(user->userName) : nullptr;
    if (!member) return;
    member->clanRole = role, member->bIsClanOwner = role == ::ClanRole::owner;
    if (auto* service = QV_AsyncMultiplayer::Instance.Get(); member == clan_.you && service && service->player)
        service->player->UpdateClanRole();
}
void QV_ClanActivities::TransferOwnership(const QV_ClanActivity& activity) {
    if (auto owner = activity.about ? clan_.GetMember(activity.about->userName) : nullptr) clan_.owner = owner;
    ChangeRole(activity.by, activity.prevRole);
    ChangeRole(activity.about, ::ClanRole::owner);
    news_.detailsChanged = true;
}

void QV_ClanActivities::FollowGift(const Ptr<QV_ClanActivity>& activity, ActivityReader& reader) {
    auto* service = QV_AsyncMultiplayer::Instance.Get();
    if (!service || !service->player) return;
    QV_ClanActivityItemRequested& request = *activity->request;
    activity->refreshedTimeStamp = std::max(request.replyTimeStamp, request.requestTimeStamp);
    news_.itemsChanged = true;
    std::int64_t login = service->player->loggedInOn;
    if (reader.Type() == ActivityType::GIFT_REQUESTED && !request.IsMine() && request.requestTimeStamp > login)
        news_.requested.push_back({activity, request.user, int(request.quantity)});
    if (auto& gift = reader.Gift(); gift.counted && request.IsMine() && gift.time > login)
        news_.received.push_back({activity, gift.donor, int(gift.quantity)});
}

void QV_ClanActivities::Tidy() {
    std::erase_if(activities_, [](auto& activity) { return !activity->IsEnabled; });
    std::stable_sort(activities_.begin(), activities_.end(),
                     [](auto& a, auto& b) { return a->creationTimeStamp < b->creationTimeStamp; });
}
QV_ClanActivities::News QV_ClanActivities::TakeNews() { return std::exchange(news_, {}); }

// ---- Looking up, taking away ----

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
Ptr<QV_ClanActivityItemRequested> QV_ClanActivities::GetItemRequestActivity(const std::string& requestId) const {
    for (auto& activity : activities_)
        if (activity->request && activity->request->id == requestId) return activity->request;
    return nullptr;
}
List<QV_ClanActivity> QV_ClanActivities::GetUserMissedGiftingActivities(std::int64_t since) const {
    List<QV_ClanActivity> found;
    for (auto& activity : GetActivities(ActivityType::GIFT_REQUESTED))
        if (activity->IsMine && activity->refreshedTimeStamp > since) found.push_back(activity);
    return found;
}
void QV_ClanActivities::RemoveActivity(const std::string& id) {
    std::erase_if(activities_, [&](auto& activity) { return activity->id == id; });
}
void QV_ClanActivities::RemoveActivities(ActivityType type, const std::string& userName) {
    for (auto& activity : GetActivities(type, userName)) std::erase(activities_, activity);
}
void QV_ClanActivities::RemoveGiftingActivities(const std::string& userName, std::int64_t until) {
    for (auto& activity : GetActivities(ActivityType::GIFT_REQUESTED, userName))
        if (activity->request->requestTimeStamp <= until) std::erase(activities_, activity);
}
void QV_ClanActivities::Update() {
    for (auto& activity : activities_)
        if (activity->request) activity->request->Update();
}
void QV_ClanActivities::Clear() {
    activities_.clear();
    lastActivityTimeStamp = 0;
    news_ = {};
}
