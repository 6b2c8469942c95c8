#pragma once
#include <cstdint>
#include <vector>

namespace engine {

// Soft noise that repeats, `side` points each way: two bytes each, the second one finer.
std::vector<std::uint8_t> NoiseCube(int side);
// Of a surface, two bytes each point: how dirty it is, and where its paint is gone. It repeats, too.
std::vector<std::uint8_t> Wear(int side);

}  // namespace engine
