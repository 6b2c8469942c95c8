#pragma once
#include <string>

namespace engine {

// A new random identifier: "9f1c2a4e-....", 36 signs, the same twice never.
std::string NewGuid();

}  // namespace engine

using engine::NewGuid;
