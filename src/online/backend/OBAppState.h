#pragma once
#include <string>

#include "engine/base/Fields.h"
#include "engine/base/JsonForward.h"
#include "engine/base/OrderedMap.h"

// An entry of the data that the service stores for a user or an alliance.
struct OBAppStateEntry {
    std::string key;
    std::string value;          // texts as they are, anything else as JSON; empty if there is no value
    std::string last_modified;  // "yyyy-MM-dd HH:mm:ss zzz"
    FIELDS(key, value, last_modified)
    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
};
// Several entries with a checksum, which shows whether all have arrived.
struct OBAppState {
    std::string version = "latest", checksum_method = "sha1", states, checksum;
    FIELDS(version, checksum_method, states, checksum)
    OBAppState() = default;
    OBAppState(const engine::OrderedMap<std::string, std::string>& entries);
    bool IsWhole() const;
};
