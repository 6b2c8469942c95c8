#pragma once
#include <cstdint>
#include <string>
#include <vector>

// Entries of a user's stored data, as one reply brought them.
struct OBAppStateEntry {
    std::string key;
    std::string value;          // texts as they are, anything else as JSON; empty when there is none
    std::string last_modified;  // "yyyy-MM-dd HH:mm:ss zzz"
};
struct OBAppState {
    std::string version;
    std::vector<OBAppStateEntry> entries;
    std::int64_t revision = -1;  // counts the saves of all devices; -1: the service does not
    bool whole = false;          // all that is stored, not a selection
};
