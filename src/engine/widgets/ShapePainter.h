#pragma once
#include <glm/vec2.hpp>
#include <vector>

#include "engine/render/Picture.h"

namespace engine {

// A closed outline with an optional rounding, and how it is filled. Lengths are in pixels of the picture, y up.
struct Shape {
    std::vector<glm::vec2> points;  // empty: a circle
    glm::vec2 center{0, 0};
    float radius = 0;  // of the circle, or of the corners
    float ring = 0;    // only a band of this width along the edge

    Color top = Color::White, bottom = Color::White;  // fill
    float line = 0;                                   // inside the edge
    Color lineTop = Color::White, lineBottom = Color::White;
    float glow = 0;  // outside the edge
    Color glowColor = Color::Clear;
    glm::vec2 glowShift{0, 0};  // a shadow is a dark glow, moved
    float stripes = 0;          // width of diagonal stripes, every other one darker
    float hole = 0;             // nothing inside this distance from the edge

    float Distance(glm::vec2 point) const;  // to the edge, negative inside
};

void Paint(Picture& picture, const Shape& shape);

}  // namespace engine
