#pragma once
#include <optional>
#include <string>
#include <vector>

#include "online/backend/ServiceCall.h"
#include "online/records/QV_Friends.h"
#include "online/records/SoundList.h"

struct OBException;

struct GetFriendList {
    static constexpr ServiceCall Way{.type = GET, .path = "social/graph/{mode}/{id}", .inBackground = true};
    struct Reply {
        SoundList<QV_Friend> friends;
        FIELDS(friends)
    };
    UserId user;
    std::string show = "all";  // "registered": friends who play; "unregistered": friends from outside the game
    int start = 0, limit = 10;
    FIELDS(user, show, start, limit)
    static void RefreshAll();           // fetches the player's friends, page by page, and the open friend requests
    void Keep(const Reply& now) const;  // fetches the next page, too
};
struct SendFriendRequests {
    static constexpr ServiceCall Way{POST, "social/graph/{mode}/{id}/friend_requests"};
    struct Reply {
        int found = 0;   // users who got the request; those who already had one don't count
        int agreed = 0;  // how many of them had asked the player, too, and so are friends now
        FIELDS(found, agreed)
    };
    UserId user;
    std::vector<UserId> friends;
    FIELDS(user, friends)
    static SendFriendRequests To(const std::string& userName);
    void Keep(const Reply& now) const;
};
struct GetPendingFriendRequests {
    static constexpr ServiceCall Way{
        .type = GET, .path = "social/graph/{mode}/{id}/friend_requests", .inBackground = true};
    struct Reply {
        int count = 0;
        SoundList<QV_FriendRequest> requests;
        SoundList<QV_User> asked;  // users whom the player has asked and who haven't answered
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

// Invitations to the game. Each player has a code. Another player who types it in becomes a friend without a friend
// request.
struct InviteUsers {
    static constexpr ServiceCall Way{POST, "invites/{mode}/{id}/send"};
    struct Reply {
        using People = std::optional<std::vector<UserId>>;
        std::optional<std::string> code;  // the player's own code, if the service has such codes
        People new_invites, already_invited, existing_users;
        FIELDS(code, new_invites, already_invited, existing_users)
    };
    UserId user;
    std::vector<UserId> to;  // empty: only fetches the code
    FIELDS(user, to)
};
struct TrackInvite {
    static constexpr ServiceCall Way{GET, "invites/trackback/{tracking_code}"};
    struct Reply {
        std::optional<std::string> username;
        FIELDS_SOME(username)
    };
    std::string tracking_code;
    UserId user;
    FIELDS(tracking_code, user)
    static bool IsCode(const std::string& text) { return text.starts_with("F-"); }
    void Keep(const Reply&) const;
};
