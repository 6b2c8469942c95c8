#pragma once
#include <glm/vec2.hpp>
#include <vector>

#include "engine/render/Picture.h"

namespace engine {

// A closed shape, optionally with round corners. Lengths are in pixels, and y points up.
struct Shape {
    std::vector<glm::vec2> points;  // if empty, the shape is a circle
    glm::vec2 center{0, 0};
    float radius = 0;  // radius of the circle or of the corners
    float ring = 0;

    Color top = Color::White, bottom = Color::White;
    float line = 0;  // width of a line inside the edge
    Color lineTop = Color::White, lineBottom = Color::White;
    float glow = 0;  // width of a glow outside the edge
    Color glowColor = Color::Clear;
    glm::vec2 glowShift{0, 0};
    float stripes = 0;  // width of diagonal stripes; every other one is darker
    float hole = 0;     // width of the painted band along the edge, inside which the shape is empty; 0: no hole

    float Distance(glm::vec2 point) const;
};

void Paint(Picture& picture, const Shape& shape);

}  // namespace engine
