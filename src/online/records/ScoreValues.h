#pragma once
#include <string>

#include "engine/base/JsonForward.h"
#include "engine/base/OrderedMap.h"

// Scores as the service sends them, by its names. A score that is null is left out, so a record keeps its old value.
struct ScoreValues : engine::OrderedMap<std::string, double> {
    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
};
