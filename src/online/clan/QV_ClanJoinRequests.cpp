#include "online/clan/QV_ClanJoinRequests.h"

#include <algorithm>

#include "online/backend/OBClan.h"
#include "online/records/QV_User.h"

std::string QV_ClanJoinRequest::userName() const { return user ? user->userName : ""; }

void QV_ClanJoinRequest::CopyFrom(const OBClanMembershipRequest& request) {
    id = request.request_id;
    expiresAt = request.expires_on;
    if (user) user->CopyFrom(request.user);
    else user = QV_User::Create(request.user);
}
OBClanMembershipRequest QV_ClanJoinRequest::ToBackend() const { return {id, user->GetOBUser(), expiresAt, bFailed}; }

Ptr<QV_ClanJoinRequest> QV_ClanJoinRequests::AddRequest(const OBClanMembershipRequest& request, bool& isNew) {
    auto known = std::find_if(requestList.begin(), requestList.end(),
                              [&](auto& entry) { return entry->id == request.request_id; });
    isNew = known == requestList.end();
    Ptr<QV_ClanJoinRequest> entry = isNew ? requestList.emplace_back(Make<QV_ClanJoinRequest>()) : *known;
    entry->CopyFrom(request);
    return entry;
}
int QV_ClanJoinRequests::PendingReplies() const {
    return int(std::count_if(requestList.begin(), requestList.end(), [](auto& entry) { return !entry->bReplied; }));
}
bool QV_ClanJoinRequests::IsJoiningRequestPresent(const std::string& userName) const {
    return std::any_of(requestList.begin(), requestList.end(),
                       [&](auto& entry) { return entry->user && entry->user->IsMatched(userName); });
}
void QV_ClanJoinRequests::RemoveRequests(const std::string& userName) {
    for (auto& entry : requestList)
        if (entry->user && entry->user->IsMatched(userName)) entry->bExpired = entry->bReplied = true;
}
