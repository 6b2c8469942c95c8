#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "online/backend/ServiceCall.h"
#include "online/records/QV_Friends.h"
#include "online/records/SoundList.h"

struct OBException;

// What can be asked about friends. The player's record of them follows: QV_Friends, QV_FriendRequests.

struct GetFriendList {
    static constexpr ServiceCall Way{.type = GET, .path = "social/graph/{mode}/{id}", .isAside = true};
    struct Reply {
        SoundList<QV_Friend> friends;
        FIELDS(friends)
    };
    UserId user;
    std::string show = "all";  // "registered": who plays; "unregistered": who is only known from outside
    int start = 0, limit = 10;
    FIELDS(user, show, start, limit)
    static void RefreshAll();           // the player's friends, page by page, and who is to become one
    void Keep(const Reply& now) const;  // asks for the next one
};
struct SendFriendRequests {
    static constexpr ServiceCall Way{POST, "social/graph/{mode}/{id}/friend_requests"};
    struct Reply {
        int found = 0;   // how many can hear of it: not those who were asked already
        int agreed = 0;  // of them had asked him, too: they are friends now
        FIELDS(found, agreed)
    };
    UserId user;
    std::vector<UserId> friends;
    FIELDS(user, friends)
    static SendFriendRequests To(const std::string& userName);
    void Keep(const Reply& now) const;
};
struct GetPendingFriendRequests {
    static constexpr ServiceCall Way{.type = GET, .path = "social/graph/{mode}/{id}/friend_requests", .isAside = true};
    struct Reply {
        int count = 0;
        SoundList<QV_FriendRequest> requests;
        SoundList<QV_User> asked;  // whose answers the player awaits himself
        FIELDS(count, requests, asked)
    };
    UserId user;
    FIELDS(user)
    void Keep(const Reply& now) const;
};
struct OtherFriend : UserId {
    static constexpr std::string_view Prefix = "friend:";
};
struct ReplyFriendRequest {
    static constexpr ServiceCall Way{POST, "social/graph/{mode}/{id}/friend_requests/reply"};
    using Reply = Done;
    UserId user;
    std::string req_id;
    OtherFriend sender;
    std::string reply;  // "accept" or "deny"
    FIELDS(user, req_id, sender, reply)
    static ReplyFriendRequest Own(const QV_FriendRequest& request, bool accept);
    void Keep(const Reply&) const;
    void KeepRefusal(const OBException&) const;
};
struct Unfriend {
    static constexpr ServiceCall Way{POST, "social/graph/{mode}/{id}/friend_requests/unfriend"};
    using Reply = Done;
    UserId user;
    bool confirm = true;
    OtherFriend sender;
    FIELDS(user, confirm, sender)
    static Unfriend From(const std::string& userName);
    void Keep(const Reply&) const;
};

// Invitations to the game itself. Each player has a code: who types it in is his friend at once.
struct InviteUsers {
    static constexpr ServiceCall Way{POST, "invites/{mode}/{id}/send"};
    struct Reply {
        using People = std::optional<std::vector<UserId>>;
        std::optional<std::string> code;  // the player's own, where the service gives such codes
        People new_invites, already_invited, existing_users;
        FIELDS(code, new_invites, already_invited, existing_users)
    };
    UserId user;
    std::vector<UserId> to;  // nobody: only the code is asked for
    FIELDS(user, to)
};
struct TrackInvite {
    static constexpr ServiceCall Way{GET, "invites/trackback/{tracking_code}"};
    struct Reply {
        std::optional<std::string> username;  // whose code it is
        FIELDS_SOME(username)
    };
    std::string tracking_code;
    UserId user;
    FIELDS(tracking_code, user)
    static bool IsCode(const std::string& text) { return text.starts_with("F-"); }
    void Keep(const Reply&) const;
};
