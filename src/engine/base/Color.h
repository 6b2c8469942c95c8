#pragma once
#include <string>
#include <string_view>

#include "engine/base/Fields.h"

namespace engine {

// Red, green, blue and opacity, each from 0 to 1. The colours aren't multiplied by the opacity.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;
    FIELDS(r, g, b, a)

    bool operator==(const Color&) const = default;
    Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    Color operator*(const Color& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }

    static const Color White, Black, Clear;
    static bool Parse(std::string_view hex, Color& color);  // RRGGBB or RRGGBBAA, with or without a # before it
    std::string Hex() const;                                // RRGGBB, or RRGGBBAA if not opaque
};
inline const Color Color::White{1, 1, 1, 1}, Color::Black{0, 0, 0, 1}, Color::Clear{0, 0, 0, 0};

inline Color Lerp(const Color& from, const Color& to, float t) {
    auto mix = [t](float a, float b) { return a + (b - a) * t; };
    return {mix(from.r, to.r), mix(from.g, to.g), mix(from.b, to.b), mix(from.a, to.a)};
}

}  // namespace engine

using engine::Color;
