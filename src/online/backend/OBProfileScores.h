#pragma once
#include <string>

#include "engine/base/OrderedMap.h"

namespace engine {
class Json;
class JsonReader;
struct JsonNode;
}  // namespace engine

// The named numbers that the service keeps for a user: level, wins, x1 to x20 and whatever else was sent.
struct OBProfileScores {
    OrderedMap<std::string, double> scores;

    void Set(const engine::Json& data);  // replaces them all; throws, and changes nothing, when a value is no number
    void ReadFrom(const engine::JsonNode& data, engine::JsonReader& reader);
};
