#include "engine/base/Random.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sys/random.h>

#include <array>

#include "engine/base/Guid.h"

namespace engine {

Random Random::Game(std::random_device{}()), Random::Show(std::random_device{}());

// Doesn't use the standard library's distributions, because they differ between implementations, and a seed must give
// the same fight everywhere.
int Random::Range(int min, int maxExclusive) {
    if (maxExclusive <= min) return min;
    std::uint64_t span = std::uint64_t(std::int64_t(maxExclusive) - min);
    return int(min + std::int64_t(std::uint64_t(engine_()) * span >> 32));
}

float Random::Range(float min, float max) { return min + (max - min) * (float(engine_() >> 8) / 16777215.0f); }

std::string NewGuid() {
    std::array<unsigned char, 16> b;
    if (getrandom(b.data(), b.size(), 0) != ssize_t(b.size())) {
        std::random_device device;
        for (auto& byte : b) byte = static_cast<unsigned char>(device());
    }
    b[6] = static_cast<unsigned char>((b[6] & 0x0F) | 0x40);  // marks the id as version 4, a random one
    b[8] = static_cast<unsigned char>((b[8] & 0x3F) | 0x80);
    std::string text;
    for (std::size_t i = 0; i < b.size(); ++i) {
        if (i == 4 || i == 6 || i == 8 || i == 10) text += '-';
        text += fmt::format("{:02x}", b[i]);
    }
    return text;
}

}  // namespace engine
