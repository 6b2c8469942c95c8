#pragma once
#include <cstdint>
#include <optional>
#include <vector>

#include "online/backend/OBAppState.h"
#include "online/backend/ServiceCall.h"
#include "online/records/QV_Types.h"

struct GetSavedData {
    static constexpr ServiceCall Way{GET, "storage/{mode}/{id}/latest"};
    static constexpr bool IsPublic = true;
    static constexpr int Nothing = -130001;  // error code: no data were saved yet
    struct Reply {
        std::vector<OBAppStateEntry> states;
        std::optional<std::int64_t> revision;  // counts the saves of all devices; null if the service doesn't count
        std::optional<std::string> version;    // "latest", or the day of the save
        FIELDS(states, revision, version)
        TextMap Texts() const;
    };
    UserId user;
    std::vector<std::string> keys;  // empty: all
    FIELDS(user, keys)
};
struct GetEarlierSave {  // the player's save at the end of a day, or else of the last day before it
    static constexpr ServiceCall Way{GET, "storage/{mode}/{id}/{version}"};
    using Reply = GetSavedData::Reply;
    UserId user;
    std::string version;  // the day: "2026-12-24"
    FIELDS(user, version)
};
struct UpdateSavedData {
    static constexpr ServiceCall Way{POST, "storage/{mode}/{id}/latest"};
    static constexpr bool IsPublic = true;
    static constexpr int SavedByAnother = -130010;  // error code: another device has saved since
    struct Reply {
        std::string version;
        std::optional<std::int64_t> revision;
        FIELDS(version, revision)
    };
    UserId user;
    OBAppState data;
    // The newest revision that this device knows. The service refuses to overwrite a newer save.
    std::optional<std::int64_t> revision;
    FIELDS(user, data, revision)
};
