#pragma once
#include <string>

#include "engine/base/OrderedMap.h"

namespace engine {
class JsonReader;
struct JsonNode;
}  // namespace engine

// Scores as the service sends them, by its names. A score that is null is left out, so a record keeps its old value.
struct ScoreValues : engine::OrderedMap<std::string, double> {
    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
};
