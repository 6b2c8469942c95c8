#pragma once
#include <string>

namespace engine {

// Returns a random id of 36 characters, such as "9f1c2a4e-...".
std::string NewGuid();

}  // namespace engine

using engine::NewGuid;
