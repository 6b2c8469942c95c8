#pragma once
#include <cstdint>
#include <string>

#include "online/records/QV_Types.h"

namespace engine {
class JsonReader;
struct JsonNode;
}  // namespace engine

// Some units of an item from the service's catalogue. The catalogue also has prices, places and timers, but they are
// meant for shops on the service, and this game has its own.
class QV_Item {
public:
    std::string id, name;
    std::int64_t quantity = 0;
    TextMap attributes;
    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
};
