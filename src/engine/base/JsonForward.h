#pragma once

// For headers that only mention JSON. Json.h is slow to compile.
namespace engine {
class Json;
class JsonReader;
class JsonWriter;
struct JsonNode;
}  // namespace engine
