#pragma once
#include <cstdint>
#include <string>

#include "online/records/QV_Types.h"

namespace engine {
class JsonReader;
struct JsonNode;
}  // namespace engine

// Some units of an item of the service's catalogue. What that tells of one besides, such as prices, places and timers,
// belongs to shops of the service's own: this game has its own.
class QV_Item {
public:
    std::string id, name;
    std::int64_t quantity = 0;
    TextMap attributes;  // whoever may only read them gets the item const: no view of the map has to refuse changes
    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);  // as the service tells it
};
