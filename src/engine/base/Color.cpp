#include "engine/base/Color.h"

#include <fmt/format.h>

#include <charconv>
#include <cmath>

namespace engine {

bool Color::Parse(std::string_view hex, Color& color) {
    if (!hex.empty() && hex.front() == '#') hex.remove_prefix(1);
    if (hex.size() != 6 && hex.size() != 8) return false;
    unsigned value = 0;
    auto [end, error] = std::from_chars(hex.data(), hex.data() + hex.size(), value, 16);
    if (error != std::errc() || end != hex.data() + hex.size()) return false;
    if (hex.size() == 6) value = value << 8 | 0xff;
    auto part = [value](int shift) { return float(value >> shift & 0xff) / 255.0f; };
    color = {part(24), part(16), part(8), part(0)};
    return true;
}

std::string Color::Hex() const {
    auto byte = [](float part) { return int(std::lround(std::fmin(std::fmax(part, 0.0f), 1.0f) * 255)); };
    std::string text = fmt::format("{:02X}{:02X}{:02X}", byte(r), byte(g), byte(b));
    return byte(a) == 255 ? text : text + fmt::format("{:02X}", byte(a));
}

}  // namespace engine
