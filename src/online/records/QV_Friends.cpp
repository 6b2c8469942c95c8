#include "online/records/QV_Friends.h"

#include <algorithm>

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "online/backend/WireText.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_SignedIn.h"

static auto Named(const std::string& userName) {
    return [&](auto& entry) { return QV_SignedIn::IsMatched(entry->userName, userName); };
}
template <class T>
static Ptr<T> FindIn(const List<T>& list, const std::string& userName) {
    auto found = std::ranges::find_if(list, Named(userName));
    return found == list.end() ? nullptr : *found;
}

// Made when the first of them is told.
template <class T>
static T& Made(Ptr<T>& record) {
    if (!record) record = Make<T>(), record->userName = QV_SignedIn::userName;
    return *record;
}
QV_Friends& QV_Friends::Own() { return Made(QV_SignedIn::Player()->friends); }
QV_FriendRequests& QV_FriendRequests::Own() { return Made(QV_SignedIn::Player()->friendRequests); }

void QV_Friend::ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader) {
    const Json told = node.Copy();
    id = told["id"].Text(), source = told["src"].Text(), picUrl = told["picture"]["data"]["url"].Text();
    bool plays = !engine::EqualsIgnoreCase(told["status"].Text(), "unregistered");
    status = plays ? QV_Friend_Status::Playing : QV_Friend_Status::NonPlaying;
    won = told["won"].Int(), lost = told["lost"].Int();
    if (told["attribs"]) user = engine::FromJson<Ptr<QV_User>>(told).Or(nullptr);
    if (user) userName = user->userName, name = user->name;
    else name = QV_SignedIn::GetName("", told["first_name"].Text(), told["last_name"].Text(), told["email"].Text());
    if (id.empty() && name.empty()) reader.Misfit(node, "a friend");
}

void QV_FriendRequest::ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader) {
    const Json told = node.Copy();
    id = told["id"].Text();
    user = engine::FromJson<Ptr<QV_User>>(told["sender"]).Or(nullptr);
    if (id.empty() || !user) return reader.Misfit(node, "a friend's request");
    userName = user->userName, name = user->name;
    expiresAt = told["expiry"] ? WireSeconds(told["expiry"]) : 0;
    won = told["won"].Int(), lost = told["lost"].Int();
}

// ---- The list ----

Ptr<QV_Friend> QV_Friends::Find(const std::string& other) const { return FindIn(friendList, other); }

// Of two readings at once, one goes on.
void QV_Friends::AddPage(std::size_t start, const List<QV_Friend>& page, bool isLast) {
    if (start == 0) coming_.clear();
    if (start != coming_.size()) return;
    coming_.insert(coming_.end(), page.begin(), page.end());
    if (!isLast) return;
    friendList = std::move(coming_);
    OnChangedEvent();
}

Ptr<QV_FriendRequest> QV_FriendRequests::Find(const std::string& other) const { return FindIn(requestList, other); }
bool QV_FriendRequests::IsAsked(const std::string& other) const {
    return std::ranges::any_of(asked, [&](auto& name) { return QV_SignedIn::IsMatched(name, other); });
}
void QV_FriendRequests::Remove(const std::string& id) {
    std::erase_if(requestList, [&](auto& request) { return request->id == id; });
    QV_Friends::OnChangedEvent();
}
