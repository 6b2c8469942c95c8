/*
 * Takes in the service's answers about friends, friend requests and invitations. An answer counts
 * only if its user is still the one signed in, since the player may have changed while the call
 * was under way. Calls that may change who is a friend lead to RefreshAll, which fetches both
 * lists again, and the other player is rung.
 */
#include "online/records/FriendCalls.h"

#include "engine/base/Log.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_AsyncChat.h"

void GetFriendList::RefreshAll() {
    AskService(GetFriendList{QV_SignedIn::Me()});
    AskService(GetPendingFriendRequests{QV_SignedIn::Me()});
}
void GetFriendList::Keep(const Reply& now) const {
    if (!SameFields(user, QV_SignedIn::Me())) return;
    const int count = now.friends.told;
    if (QV_Friends::Own().friendList.AddPage(start, now.friends, count, count < limit)) QV_Friends::OnChangedEvent();
    // A full page may have a successor, so the next call starts behind it. With a limit of 10 and
    // 20 friends, the calls start at 0, 10 and 20, and the empty third page ends the chain.
    if (count >= limit) AskService(GetFriendList{user, show, start + count, limit});
}

SendFriendRequests SendFriendRequests::To(const std::string& userName) {
    return {QV_SignedIn::Me(), {{"username", userName}}};
}
void SendFriendRequests::Keep(const Reply&) const {
    if (!SameFields(user, QV_SignedIn::Me())) return;
    for (const UserId& other : friends) QV_AsyncChat::Ring(other.id);
    GetFriendList::RefreshAll();
}

void GetPendingFriendRequests::Keep(const Reply& now) const {
    // A count of 3 without requests contradicts itself, so the old list stays. A count of 0 is a
    // valid answer and empties the list.
    const bool isWhole = now.count < 1 || !now.requests.empty();
    if (!isWhole || !SameFields(user, QV_SignedIn::Me())) return;
    QV_FriendRequests& own = QV_FriendRequests::Own();
    for (auto& request : now.requests)
        Log::Debug("Online", "{} wants to be a friend ({}, until {})", request->userName, request->id,
                   request->expiresAt);
    own.requestList = now.count > 0 ? List<QV_FriendRequest>(now.requests) : List<QV_FriendRequest>(),
    own.asked = now.asked;
    std::erase_if(own.requestList,
                  [](auto& request) { return QV_SignedIn::IsMatched(request->userName, QV_SignedIn::userName); });
    QV_Friends::OnChangedEvent();
}

ReplyFriendRequest ReplyFriendRequest::Own(const QV_FriendRequest& request, bool accept) {
    return {QV_SignedIn::Me(), request.id, {request.sender}, accept ? "accept" : "deny"};
}
void ReplyFriendRequest::Keep(const Reply&) const {
    if (!SameFields(user, QV_SignedIn::Me())) return;
    // Must run before Remove, since the sender's name is looked up in the list by the request's
    // id.
    for (auto& request : QV_FriendRequests::Own().requestList)
        if (request->id == req_id && reply == "accept") QV_AsyncChat::Ring(request->userName);
    QV_FriendRequests::Own().Remove(req_id);
    if (reply == "accept") GetFriendList::RefreshAll();
}
// The player has answered the request on another device, or too late. Fetches the friends and the requests again.
void ReplyFriendRequest::KeepRefusal(const OBException&) const {
    if (SameFields(user, QV_SignedIn::Me())) GetFriendList::RefreshAll();
}

Unfriend Unfriend::From(const std::string& userName) { return {QV_SignedIn::Me(), true, {{"username", userName}}}; }
void Unfriend::Keep(const Reply&) const {
    if (SameFields(user, QV_SignedIn::Me())) GetFriendList::RefreshAll(), QV_AsyncChat::Ring(sender.id);
}

void TrackInvite::Keep(const Reply& now) const {
    if (!SameFields(user, QV_SignedIn::Me())) return;
    GetFriendList::RefreshAll();
    // Without a name in the answer nobody is rung, but the lists are fetched anyway.
    if (now.username) QV_AsyncChat::Ring(*now.username);
}
