#pragma once
#include <algorithm>
#include <cstdint>

namespace engine {

inline std::uint8_t ToByte(float value) { return std::uint8_t(std::clamp(value, 0.0f, 1.0f) * 255 + 0.5f); }

}  // namespace engine
