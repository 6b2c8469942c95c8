#pragma once
#include "online/records/SavedDataCalls.h"

// What a player's save holds, without the data itself.
struct ListSavedDataKeys {  // of the newest save, or of the one of a day
    static constexpr ServiceCall Way{.type = GET, .path = "storage/{mode}/{id}/{version}/keys", .isAside = true};
    static constexpr int Nothing = GetSavedData::Nothing;
    struct Reply {
        std::optional<std::string> version;
        std::optional<std::vector<std::string>> keys;  // none: he has saved nothing yet
        FIELDS(version, keys)
    };
    UserId user;
    std::string version = "latest";
    FIELDS(user, version)
};
