#pragma once
#include "online/records/SavedDataCalls.h"

// Fetches the keys of a player's saved data, without the data.
struct ListSavedDataKeys {
    static constexpr ServiceCall Way{.type = GET, .path = "storage/{mode}/{id}/{version}/keys", .inBackground = true};
    static constexpr int Nothing = GetSavedData::Nothing;
    struct Reply {
        std::optional<std::string> version;
        std::optional<std::vector<std::string>> keys;  // null: nothing was saved yet
        FIELDS(version, keys)
    };
    UserId user;
    std::string version = "latest";
    FIELDS(user, version)
};
