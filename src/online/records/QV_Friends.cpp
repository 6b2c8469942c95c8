/*
 * Reads friends, friend requests, challenges and gift requests from the service's JSON, and
 * searches the lists of them that hang on the signed-in player's record. An entry that lacks what
 * the game needs, such as an id or a user, is reported to the reader as a misfit. Searches by user
 * name go through the same matching as the sign-in. Views learn of removed entries, and of a
 * changed number of gift requests, through the one event of QV_Friends.
 */
#include "online/records/QV_Friends.h"

#include <algorithm>
#include <tuple>

#include "core/GameClock.h"
#include "online/backend/QV_SignedIn.h"
#include "online/backend/ReadTold.h"
#include "online/backend/WireText.h"
#include "online/records/QV_Player.h"

// The returned test keeps a reference to `userName`, so it must not outlive the name it was made
// from.
static auto Named(const std::string& userName) {
    return [&](auto& entry) { return QV_SignedIn::IsMatched(entry->userName, userName); };
}
template <class T>
static Ptr<T> FindIn(const List<T>& list, const std::string& userName) {
    auto found = std::ranges::find_if(list, Named(userName));
    return found == list.end() ? nullptr : *found;
}

template <class T>
static T& Made(Ptr<T>& record) {
    // A list is created on first use and then stays with the player's record. Callers reach the
    // record through Player(), so a player must exist before any Own() is called.
    if (!record) record = Make<T>(), record->userName = QV_SignedIn::userName;
    return *record;
}
QV_Friends& QV_Friends::Own() { return Made(QV_SignedIn::Player()->friends); }
QV_FriendRequests& QV_FriendRequests::Own() { return Made(QV_SignedIn::Player()->friendRequests); }
QV_GiftRequests& QV_GiftRequests::Own() { return Made(QV_SignedIn::Player()->giftRequests); }

void QV_Friend::ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader) {
    // A copy, because a missing mode is filled in below, and the user is then read from this
    // completed copy.
    Json told = node.Copy();
    // If the service doesn't say otherwise, the friend uses the same kind of account as the player.
    if (!told["mode"]) told.Set("mode", QV_SignedIn::Me().mode);
    ReadTold(told, "id", id, "src", source, "picture.data.url", picUrl, "won", won, "lost", lost);
    // Only "unregistered" marks somebody who doesn't play. A missing or unknown status counts as
    // playing.
    bool plays = !engine::EqualsIgnoreCase(told["status"].Text(), "unregistered");
    status = plays ? QV_Friend_Status::Playing : QV_Friend_Status::NonPlaying;
    if (told["attribs"]) user = engine::FromJson<Ptr<QV_User>>(told).Or(nullptr);
    if (user) userName = user->userName, name = user->name;
    else name = QV_SignedIn::GetName("", told["first_name"].Text(), told["last_name"].Text(), told["email"].Text());
    // Either an id or a name is enough, as people from outside the game may have no user record.
    if (id.empty() && name.empty()) reader.Misfit(node, "a friend");
}

// The id of a linked account or of the machine comes before the user name, because a user may have no name.
static UserId FirstIdOf(const Json& user) {
    // The first mode with a non-empty attribute wins: a user with both an email and a user name
    // gets {"email", ...}.
    for (const char* mode : {"fb", "google", "twitter", "email", "guest", "username"})
        if (std::string id = user["attribs"][IdAttribute(mode)].Text(); !id.empty()) return {mode, id};
    // Without any known attribute, the sender's own mode and id are used as they were sent.
    return {user["mode"].Text(), user["id"].Text()};
}

void QV_FriendRequest::ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader) {
    const Json told = node.Copy();
    ReadTold(told, "id", id, "won", won, "lost", lost);
    sender = FirstIdOf(told["sender"]);
    Json known = told["sender"];
    // The user is read from `known`, so an id that the service left out is added from the
    // attributes first.
    if (known.IsObject() && !known["id"]) known.Set("mode", sender.mode), known.Set("id", sender.id);
    user = engine::FromJson<Ptr<QV_User>>(known).Or(nullptr);
    if (id.empty() || !user) return reader.Misfit(node, "a friend's request");
    userName = user->userName, name = user->name;
    // A request without an expiry gets 0, which IsOpen takes as never ending.
    expiresAt = told["expiry"] ? WireSeconds(told["expiry"]) : 0;
    if (!IsWireDate(told["expiry"])) reader.Misfit(node, "the end of a friend's request");
}

bool QV_FriendRequest::IsOpen() const { return !expiresAt || expiresAt > GameClock::Seconds(); }

void QV_Challenge::ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader) {
    ReadTold(node.Copy(), *this);
    if (id.empty() || !user) return reader.Misfit(node, "a challenge");
    // The result is compared with lower-case words such as "declined", so "Declined" has to be
    // converted here.
    userName = user->userName, result = engine::ToLower(result);
}

Ptr<QV_Friend> QV_Friends::Find(const std::string& other) const { return FindIn(friendList, other); }

bool QV_Challenge::IsOver() const { return result.empty() && endsAt > 0 && endsAt <= GameClock::Seconds(); }
// There may be several challenges with one opponent. Those that ended without a fight come first, because they are
// quick to read.
Ptr<QV_Challenge> QV_Friends::ChallengeWith(const std::string& other) const {
    Ptr<QV_Challenge> first;
    // The greatest tuple wins: first unfought, then waiting for the player, then the latest end. A
    // declined challenge that ended at 100 gives (true, true, 100) and beats an open one of the
    // player's with (false, false, 900). On a tie the earlier entry stays.
    auto order = [](auto& one) { return std::tuple(one->IsUnfought(), one->Waits(), one->endsAt); };
    for (auto& one : challenges)
        if (Named(other)(one) && (!first || order(one) > order(first))) first = one;
    return first;
}
Ptr<QV_Challenge> QV_Friends::OpenWith(const std::string& other) const {
    Ptr<QV_Challenge> open;
    for (auto& one : challenges)
        if (Named(other)(one) && one->result.empty() && (!open || open->isMine)) open = one;
    return open;
}
Ptr<QV_Challenge> QV_Friends::StandingWith(const std::string& other) const {
    auto found = std::ranges::find_if(
        challenges, [&](auto& one) { return one->isMine && one->result.empty() && Named(other)(one); });
    return found == challenges.end() ? nullptr : *found;
}
Ptr<QV_Challenge> QV_Friends::FindChallenge(const std::string& id) const {
    auto found = std::ranges::find(challenges, id, [](auto& one) { return one->id; });
    return found == challenges.end() ? nullptr : *found;
}

Ptr<QV_FriendRequest> QV_FriendRequests::Find(const std::string& other) const { return FindIn(requestList, other); }
int QV_FriendRequests::PendingReplies() const {
    // Expired requests stay in the list, and Find still returns them, but they aren't counted.
    return int(std::ranges::count_if(requestList, [](auto& request) { return request->IsOpen(); }));
}
bool QV_FriendRequests::IsAsked(const std::string& other) const { return bool(FindIn(asked, other)); }
void QV_FriendRequests::Remove(const std::string& id) {
    std::erase_if(requestList, [&](auto& request) { return request->id == id; });
    // The event is sent even if no request had this id.
    QV_Friends::OnChangedEvent();
}

void QV_GiftRequest::ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader) {
    // The details of the item stand either in an object "item" inside the first extra or directly
    // in that extra.
    const Json told = node.Copy(), &first = told["extra"][0],
               &wanted = first["item"].IsObject() ? first["item"] : first, &end = told["expiry_time"]["timestamp"];
    ReadTold(told, "id", id, "user", user);
    // Long returns its argument if there is no number, so a missing time gives 1 and 0, which
    // differ. A real time such as 500 gives 500 twice.
    const bool isDated = end.Long(1) == end.Long(0);
    if (id.empty() || !user || !isDated || !told["extra"]) return reader.Misfit(node, "a friend's wish");
    ReadTold(wanted, "item", itemId, "quantity", quantity, "recv_qty", itemsReceived);
    expiryTimeStamp = end.Long();
    Update();
}

// The list may still have a request of a user who is no friend any more.
static bool IsFriendsWish(const Ptr<QV_GiftRequest>& request) {
    return request->IsValid() && QV_Friends::Own().IsFriend(request->user->userName);
}
int QV_GiftRequests::PendingReplies() const { return int(std::ranges::count_if(requestList, IsFriendsWish)); }
Ptr<QV_GiftRequest> QV_GiftRequests::GetGiftRequest(const std::string& other) const {
    for (auto& request : requestList)
        if (request->user->IsMatched(other) && IsFriendsWish(request)) return request;
    return nullptr;
}

void QV_GiftRequests::Update() {
    // The number is taken before and after, so listeners hear of it only if a request has begun or
    // ceased to count. If one begins as another ceases, the number is equal and no event is sent.
    const int before = PendingReplies();
    for (auto& request : requestList) request->Update();
    if (PendingReplies() != before) QV_Friends::OnChangedEvent();
}
static void FollowPlayer(QV_Player& player) {
    // Own() would create an empty list here, so the field is tested directly.
    if (player.giftRequests) player.giftRequests->Update();
}
// The comma expression registers the handler while the program's static variables are initialised;
// the value itself only gives the initialiser something to store.
static const bool follows = (QV_Player::OnUpdated.Add(&FollowPlayer), true);
void QV_GiftRequests::Remove(const std::string& id) {
    std::erase_if(requestList, [&](auto& request) { return request->id == id; });
    QV_Friends::OnChangedEvent();
}
