#pragma once
#include <string>

#include "online/backend/ServiceCall.h"

// Asks for the address of a page of the service, which the player's browser then shows.
struct OpenServicePage {
    static constexpr ServiceCall Way{POST, "pages/{page}", "address"};
    using Reply = std::string;
    std::string page;  // "rate", "follow"
    FIELDS(page)
};
struct IsFollowing {  // asks whether the player has confirmed on the page "follow" to follow the game
    static constexpr ServiceCall Way{GET, "follows", "follows"};
    using Reply = bool;
    FIELDS_SOME()
};
