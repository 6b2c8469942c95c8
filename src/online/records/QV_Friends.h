#pragma once
#include <cstdint>
#include <string>

#include "engine/base/Event.h"
#include "online/records/QV_Types.h"

namespace engine {
class JsonReader;
struct JsonNode;
}  // namespace engine
class QV_User;

// One whom the player has made his friend, or whom he only knows from outside the game.
class QV_Friend {
public:
    std::string id, userName, name;  // the last one is to show
    std::string source, picUrl;
    QV_Friend_Status status = QV_Friend_Status::None;
    Ptr<QV_User> user;      // none of who doesn't play
    int won = 0, lost = 0;  // by the player, against him

    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
};

// Somebody wants to be the player's friend.
class QV_FriendRequest {
public:
    std::string id, userName, name;
    Ptr<QV_User> user;
    std::int64_t expiresAt = 0;  // seconds since 1970; 0: never
    int won = 0, lost = 0;

    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
};

// The player's friends, read page by page: GetFriendList. Until the last page is there, the list stays as it was.
class QV_Friends {
public:
    static QV_Friends& Own();              // of who is signed in
    static inline Event<> OnChangedEvent;  // the friends, or what waits between them and the player
    std::string userName;                  // the player's
    List<QV_Friend> friendList;

    Ptr<QV_Friend> Find(const std::string& userName) const;
    bool IsFriend(const std::string& userName) const { return bool(Find(userName)); }
    void AddPage(std::size_t start, const List<QV_Friend>& page, bool isLast);

private:
    List<QV_Friend> coming_;
};

class QV_FriendRequests {
public:
    static QV_FriendRequests& Own();  // of who is signed in
    std::string userName;             // the player's
    List<QV_FriendRequest> requestList;
    std::vector<std::string> asked;  // whom the player has asked, and who has not answered

    int PendingReplies() const { return int(requestList.size()); }
    Ptr<QV_FriendRequest> Find(const std::string& userName) const;
    bool IsAsked(const std::string& userName) const;
    void Remove(const std::string& id);
};
