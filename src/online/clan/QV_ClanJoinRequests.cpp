#include "online/clan/QV_ClanJoinRequests.h"

#include <algorithm>

#include "core/GameClock.h"
#include "engine/base/Json.h"
#include "online/backend/WireText.h"
#include "online/records/QV_User.h"

std::string QV_ClanJoinRequest::userName() const { return user ? user->userName : ""; }
bool QV_ClanJoinRequest::IsOpen() const {
    return !bReplied && !bExpired && user && (!expiresAt || GameClock::Seconds() < expiresAt);
}

void QV_ClanJoinRequest::ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader) {
    const Json told = node.Copy();
    id = GuidDigits(told["request_id"].Text());
    expiresAt = WireSeconds(told["expiry_time"]);
    user = engine::FromJson<Ptr<QV_User>>(told["user"]).Or(nullptr);
    if (id.empty() || !user) reader.Misfit(node, "a request to join");
}

List<QV_ClanJoinRequest> QV_ClanJoinRequests::Follow(const List<QV_ClanJoinRequest>& told) {
    for (auto& entry : requestList)  // a request that is missing in the answer isn't open any more
        entry->bExpired |= std::ranges::count(told, entry->id, [](auto& request) { return request->id; }) == 0;
    List<QV_ClanJoinRequest> added;
    for (auto& request : told) {
        auto known = std::ranges::find(requestList, request->id, [](auto& entry) { return entry->id; });
        if (known == requestList.end()) added.push_back(requestList.emplace_back(request));
        else if ((*known)->bFailed || ((*known)->bExpired && !(*known)->bReplied)) **known = *request;
        else (*known)->expiresAt = request->expiresAt, (*known)->user = request->user;
    }
    return added;
}
int QV_ClanJoinRequests::PendingReplies() const {
    return int(std::count_if(requestList.begin(), requestList.end(), [](auto& entry) { return entry->IsOpen(); }));
}
Ptr<QV_ClanJoinRequest> QV_ClanJoinRequests::OpenFrom(const std::string& userName) const {
    auto open = std::ranges::find_if(requestList,
                                     [&](auto& entry) { return entry->IsOpen() && entry->user->IsMatched(userName); });
    return open == requestList.end() ? nullptr : *open;
}
void QV_ClanJoinRequests::RemoveRequests(const std::string& userName) {
    for (auto& entry : requestList)
        if (entry->user && entry->user->IsMatched(userName)) entry->bExpired = entry->bReplied = true;
}
