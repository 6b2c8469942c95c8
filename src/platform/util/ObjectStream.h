#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <variant>

#include "engine/base/OrderedMap.h"
#include "engine/base/Result.h"

// The published binary form of object graphs, as far as the preference files need it: one dictionary from texts to
// plain values, each of which keeps its exact type.
namespace ObjectStream {

using Value = std::variant<std::monostate, bool, std::int32_t, std::int64_t, float, double, std::string>;
using Dictionary = OrderedMap<std::string, Value>;

std::string Write(const Dictionary& dictionary);
Result<Dictionary> Read(std::string_view bytes);  // what follows the stream's end record is ignored

}  // namespace ObjectStream
