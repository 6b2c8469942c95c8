#pragma once
#include "online/backend/ServiceCall.h"
#include "online/records/QV_Types.h"
#include "online/records/SoundList.h"

class QV_User;

// Finds accounts of this game that meet all conditions, at most 20.
struct SearchProfiles {
    static constexpr ServiceCall Way{POST, "profile/search"};
    struct Reply {
        int count = 0;
        SoundList<QV_User> profiles;
        FIELDS(count, profiles)
    };
    std::string start = "0", limit = "20", extra_fields;
    Repeated query;
    FIELDS(start, limit, query, extra_fields)
    bool IsAnsweredBy(const Reply& now) const { return now.count == 0 || !now.profiles.empty(); }
    // Conditions on attributes or scores. A value may begin with > < >= <= = or ~= (contains).
    static SearchProfiles Where(const TextMap& conditions);
};
