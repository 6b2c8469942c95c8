#pragma once
#include <cstdint>
#include <string>

#include "engine/base/JsonForward.h"
#include "online/records/QV_Types.h"

// Some units of an item from the service's catalogue.
class QV_Item {
public:
    std::string id, name;
    std::int64_t quantity = 0;
    TextMap attributes;
    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
};
