#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "online/backend/ServiceCall.h"

// Social accounts, with which players find their profile again on another machine.

struct SocialAccount {
    std::string id, name, email, picture_url, token;
    std::int64_t expires = 0;  // when the token ends: seconds since 1970
    FIELDS(id, name, email, picture_url, token, expires)
};
// Neither this call nor CreateSocial lets this machine use the account or its profile: `UpdateToken` does.
struct SignInSocial {
    static constexpr ServiceCall Way{POST, "social/accounts/login", "account"};
    static constexpr int Locked = -190005;  // error code: too many wrong passwords, try again in ten minutes
    using Reply = SocialAccount;
    std::string name, password;
    FIELDS(name, password)
};
struct CreateSocial {
    static constexpr ServiceCall Way{POST, "social/accounts/new", "account"};
    using Reply = SocialAccount;
    std::string name, password;
    FIELDS(name, password)
};
struct UpdateToken {  // lets this machine use the account and its profile, and extends the token
    static constexpr ServiceCall Way{.type = POST, .path = "social/graph/{mode}/{id}/token", .inBackground = true};
    static constexpr bool IsPublic = true;  // the token proves who the player is
    struct Reply {
        std::int64_t expires = 0;
        FIELDS(expires)
    };
    UserId user;
    std::string token;
    std::optional<std::int64_t> expires;
    FIELDS(user, token, expires)
};
struct LeaveSocial {
    static constexpr ServiceCall Way{.type = POST, .path = "social/graph/{mode}/{id}/leave"};
    static constexpr bool IsPublic = true;  // the call only takes rights from its caller
    using Reply = Done;
    UserId user;
    std::string token;
    bool alsoProfile = false;  // this machine can't use the profile that is linked with the account any more, either
    FIELDS(user, token, alsoProfile)
};
