#pragma once
#include <cstdint>
#include <vector>

namespace engine {

// Smooth 3D noise that repeats, with `side` points along each axis. Each point has two bytes.
std::vector<std::uint8_t> NoiseCube(int side);
// A repeating texture of a worn surface. Each point has two bytes: how dirty it is, and how much paint is missing.
std::vector<std::uint8_t> Wear(int side);

}  // namespace engine
