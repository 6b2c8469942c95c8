#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "online/backend/ServiceCall.h"

// Accounts that a player has beside his profile, to find it again on another machine. The game's own service keeps
// them.

struct SocialAccount {
    std::string id, name, email, picture_url, token;
    std::int64_t expires = 0;  // the token's end: seconds since 1970
    FIELDS(id, name, email, picture_url, token, expires)
};
struct SignInSocial {  // refused with a wrong password
    static constexpr ServiceCall Way{POST, "social/accounts/login", "account"};
    using Reply = SocialAccount;
    std::string name, password;
    FIELDS(name, password)
};
struct CreateSocial {  // refused when the name is taken
    static constexpr ServiceCall Way{POST, "social/accounts/new", "account"};
    using Reply = SocialAccount;
    std::string name, password;
    FIELDS(name, password)
};
struct UpdateToken {  // a token that is used lasts longer
    static constexpr ServiceCall Way{.type = POST, .path = "social/graph/{mode}/{id}/token", .isAside = true};
    struct Reply {
        std::int64_t expires = 0;
        FIELDS(expires)
    };
    UserId user;
    std::string token;
    std::optional<std::int64_t> expires;  // as far as the machine knows
    FIELDS(user, token, expires)
};
struct LeaveSocial {  // the machine that asks can't speak for the account from now on
    static constexpr ServiceCall Way{.type = POST, .path = "social/graph/{mode}/{id}/leave"};
    using Reply = Done;
    UserId user;
    std::string token;
    bool alsoProfile = false;  // nor for the profile that is linked with it
    FIELDS(user, token, alsoProfile)
};
