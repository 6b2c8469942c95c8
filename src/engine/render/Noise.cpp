#include "engine/render/Noise.h"

#include <glm/common.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

namespace engine {
namespace {

float Hash(std::uint32_t x, std::uint32_t y, std::uint32_t z, std::uint32_t seed) {
    std::uint32_t h = x * 374761393u + y * 668265263u + z * 2147483647u + seed * 974634777u;
    h = (h ^ (h >> 13)) * 1274126177u;
    return float((h ^ (h >> 16)) & 0xFFFF) / 65535;
}

float Smooth(glm::vec3 at, int cells, std::uint32_t seed) {
    glm::vec3 scaled = at * float(cells), cell = glm::floor(scaled), t = scaled - cell;
    t = t * t * (3.0f - 2.0f * t);
    float sum = 0;
    for (int i = 0; i < (at.z > 0 ? 8 : 4); ++i) {
        glm::ivec3 corner(i & 1, i >> 1 & 1, i >> 2), p = (glm::ivec3(cell) + corner) % cells;
        glm::vec3 w = glm::mix(1.0f - t, t, glm::vec3(corner));
        sum += Hash(p.x, p.y, p.z, seed) * w.x * w.y * w.z;
    }
    return sum;
}

std::uint8_t Spread(float value) { return std::uint8_t(glm::clamp((value - 0.5f) * 1.7f + 0.5f, 0.0f, 1.0f) * 255); }

}  // namespace

std::vector<std::uint8_t> NoiseCube(int side) {
    std::vector<std::uint8_t> noise;
    for (int z = 0; z < side; ++z)
        for (int y = 0; y < side; ++y)
            for (int x = 0; x < side; ++x) {
                glm::vec3 at = glm::vec3(x, y, z) / float(side);
                noise.push_back(Spread(Smooth(at, 4, 1) * 0.5f + Smooth(at, 8, 2) * 0.3f + Smooth(at, 16, 3) * 0.2f));
                noise.push_back(Spread(Smooth(at, 8, 4) * 0.3f + Smooth(at, 16, 5) * 0.7f));
            }
    return noise;
}

std::vector<std::uint8_t> Wear(int side) {
    std::vector<std::uint8_t> wear;
    auto add = [&](float from, float to, float value) {
        wear.push_back(std::uint8_t(glm::smoothstep(from, to, value) * 255));
    };
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x) {
            glm::vec3 at = glm::vec3(x, y, 0) / float(side);
            float wide = Smooth(at, 5, 6) * 0.6f + Smooth(at, 11, 7) * 0.4f;
            float fine = Smooth(at, 29, 8) * 0.5f + Smooth(at, 61, 9) * 0.3f + Smooth(at, 120, 10) * 0.2f;
            add(0.35f, 0.8f, fine * 0.7f + (wide - 0.5f) * 1.6f + 0.2f);
            float chip = Smooth(at, 61, 9) * 0.5f + Smooth(at, 120, 10) * 0.5f;
            add(0.78f, 0.86f, chip * 0.8f + wide * 0.3f);
        }
    return wear;
}

}  // namespace engine
