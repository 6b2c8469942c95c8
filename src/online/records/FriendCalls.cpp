#include "online/records/FriendCalls.h"

#include "online/records/QV_Player.h"
#include "online/service/Ask.h"
#include "online/service/QV_SignedIn.h"

using S = QV_SignedIn;

void GetFriendList::RefreshAll() { AskService(GetFriendList{S::Me()}); }
void GetFriendList::Keep(const Reply& now) const {
    if (!SameFields(user, S::Me())) return;
    int count = int(now.friends.size());
    QV_Friends::Own().AddPage(std::size_t(start), now.friends, count < limit);
    if (count >= limit) AskService(GetFriendList{user, show, start + count, limit});
}

SendFriendRequests SendFriendRequests::To(const std::string& userName) { return {S::Me(), {{"username", userName}}}; }
void SendFriendRequests::Keep(const Reply&) const {  // two who ask each other are friends at once
    if (!SameFields(user, S::Me())) return;
    for (const UserId& other : friends) QV_FriendRequests::Own().asked.push_back(other.id);
    GetFriendList::RefreshAll();
}

void GetPendingFriendRequests::Keep(const Reply& now) const {
    if (!SameFields(user, S::Me())) return;
    QV_FriendRequests::Own().requestList = now.requests, QV_FriendRequests::Own().asked = now.asked;
    QV_Friends::OnChangedEvent();
}

ReplyFriendRequest ReplyFriendRequest::Own(const QV_FriendRequest& request, bool accept) {
    return {S::Me(), request.id, {{"username", request.userName}}, accept ? "accept" : "deny"};
}
void ReplyFriendRequest::Keep(const Reply&) const {
    if (!SameFields(user, S::Me())) return;
    QV_FriendRequests::Own().Remove(req_id);
    if (reply == "accept") GetFriendList::RefreshAll();
}

Unfriend Unfriend::From(const std::string& userName) { return {S::Me(), true, {{"username", userName}}}; }
void Unfriend::Keep(const Reply&) const {
    if (SameFields(user, S::Me())) GetFriendList::RefreshAll();
}

void TrackInvite::Keep(const Reply&) const {
    if (SameFields(user, S::Me())) GetFriendList::RefreshAll();
}
