#pragma once
#include <cstdint>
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
struct UpdateToken {  // so that the service knows until when the player is signed in there
    static constexpr ServiceCall Way{POST, "social/graph/{mode}/{id}/token"};
    using Reply = Done;
    UserId user;
    std::string token;
    std::int64_t expires = 0;
    FIELDS(user, token, expires)
};
