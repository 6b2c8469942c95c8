#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <variant>

#include "engine/base/OrderedMap.h"
#include "engine/base/Result.h"

// A published binary format for objects. Only supports a dictionary with texts as keys and simple values.
namespace ObjectStream {

using Value = std::variant<std::monostate, bool, std::int32_t, std::int64_t, float, double, std::string>;
using Dictionary = OrderedMap<std::string, Value>;

std::string Write(const Dictionary& dictionary);
Result<Dictionary> Read(std::string_view bytes);  // ignores anything after the end of the stream

}  // namespace ObjectStream
