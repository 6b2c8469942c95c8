#pragma once
#include <string>

#include "online/backend/ServiceCall.h"

// Pages of the service for the player's browser. Each address leads to one page of one player, and to nothing else.
struct OpenServicePage {
    static constexpr ServiceCall Way{POST, "pages/{page}", "address"};
    using Reply = std::string;
    std::string page;  // "rate", "follow"
    FIELDS(page)
};
struct IsFollowing {  // he has said so on that page
    static constexpr ServiceCall Way{GET, "follows", "follows"};
    using Reply = bool;
    FIELDS_SOME()
};
