#pragma once
#include <cstdint>
#include <vector>

namespace engine {

// Soft noise that repeats, `side` points each way: two bytes each, the second one finer.
std::vector<std::uint8_t> NoiseCube(int side);
// How dirty a surface is, a byte each point. It repeats, too: a floor has one of them each 12 metres.
std::vector<std::uint8_t> Grime(int side);

}  // namespace engine
