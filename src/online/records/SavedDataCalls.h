#pragma once
#include <cstdint>
#include <optional>
#include <vector>

#include "online/backend/OBAppState.h"
#include "online/backend/ServiceCall.h"
#include "online/records/QV_Types.h"

// What games save on the service. QV_AsyncSavedData does so for the player.

struct GetSavedData {
    static constexpr ServiceCall Way{GET, "storage/{mode}/{id}/latest"};
    static constexpr bool IsPublic = true;
    static constexpr int Nothing = -130001;  // he has saved nothing yet
    struct Reply {
        std::vector<OBAppStateEntry> states;
        std::optional<std::int64_t> revision;  // counts the saves of all devices; none: the service doesn't
        std::optional<std::string> version;    // "latest", or the day whose save it is
        FIELDS(states, revision, version)
        TextMap Texts() const;
    };
    UserId user;
    std::vector<std::string> keys;  // none: all
    FIELDS(user, keys)
};
struct GetEarlierSave {  // the player's progress at the end of a day, or of the last one before it on which he played
    static constexpr ServiceCall Way{GET, "storage/{mode}/{id}/{version}"};
    using Reply = GetSavedData::Reply;
    UserId user;
    std::string version;  // the day: "2026-12-24"
    FIELDS(user, version)
};
struct UpdateSavedData {
    static constexpr ServiceCall Way{POST, "storage/{mode}/{id}/latest"};
    static constexpr bool IsPublic = true;
    static constexpr int SavedByAnother = -130010;  // a device that this one has not heard of
    struct Reply {                                  // without the data: who has sent it has it
        std::string version;
        std::optional<std::int64_t> revision;
        FIELDS(version, revision)
    };
    UserId user;
    OBAppState data;
    std::optional<std::int64_t> revision;  // that this device knows: a newer one is not overwritten
    FIELDS(user, data, revision)
};
