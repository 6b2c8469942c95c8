#pragma once
#include <string>

#include "engine/base/OrderedMap.h"

namespace engine {
class JsonReader;
struct JsonNode;
}  // namespace engine

// Scores as the service tells them, by its names. One that is null isn't told: the record keeps what it has.
struct ScoreValues : engine::OrderedMap<std::string, double> {
    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
};
