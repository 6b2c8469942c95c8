#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"

class BaseRequest;
namespace engine {
class Json;
class JsonReader;
struct JsonNode;
}  // namespace engine

// Entries of the data that the service stores for a user or an alliance, as one reply brought them.
struct OBAppStateEntry {
    std::string key;
    std::string value;          // texts as they are, anything else as JSON; empty when there is none
    std::string last_modified;  // "yyyy-MM-dd HH:mm:ss zzz"
    FIELDS(key, value, last_modified)
    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
};
struct OBAppState {
    std::string version;
    std::vector<OBAppStateEntry> entries;
    std::int64_t revision = -1;  // counts the saves of all devices; -1: the service does not
    bool whole = false;          // all that is stored, not a selection

    static OBAppState Read(const engine::Json& reply, const char* entries);
    static std::string KeyList(const std::vector<std::string>& keys);  // how a request names them
    static void AddStates(BaseRequest& request, const std::string& version,
                          const OrderedMap<std::string, std::string>& states);
};
