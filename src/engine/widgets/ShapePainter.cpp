/*
 * Paints a shape by measuring how far each pixel's center is from the shape's edge.
 * Shape::Distance gives that distance, negative inside, and Cover turns it into the part of the
 * pixel that is painted. Paint blends the glow first and then the fill with its stripes, line and
 * hole over it.
 */
#include "engine/widgets/ShapePainter.h"

#include <cmath>
#include <glm/geometric.hpp>

namespace engine {
namespace {

// The distance of `p` from the polygon's edge, negative inside the polygon.
float PolygonDistance(const std::vector<glm::vec2>& points, glm::vec2 p) {
    float nearest = 1e12f, sign = 1;
    // `j` trails `i` and starts at the last point, so the closing edge is included.
    for (std::size_t i = 0, j = points.size() - 1; i < points.size(); j = i++) {
        glm::vec2 edge = points[j] - points[i], way = p - points[i];
        glm::vec2 away =
            way - edge * std::clamp(glm::dot(way, edge) / std::max(glm::dot(edge, edge), 1e-9f), 0.0f, 1.0f);
        nearest = std::min(nearest, glm::dot(away, away));
        bool above = p.y >= points[i].y, below = p.y<points[j].y, left = edge.x * way.y> edge.y * way.x;
        // Each edge that a ray from the point crosses flips the sign, so an odd number of
        // crossings means inside.
        if ((above && below && left) || (!above && !below && !left)) sign = -sign;
    }
    return sign * std::sqrt(nearest);
}

// Smooths the edge over one pixel: a distance of -0.5 gives 1, 0 gives 0.5 and 0.5 gives 0.
float Cover(float distance) { return std::clamp(0.5f - distance, 0.0f, 1.0f); }

}  // namespace

float Shape::Distance(glm::vec2 point) const {
    // Subtracting the radius moves a polygon's edge outwards by that much and rounds its corners.
    float distance = points.empty() ? glm::length(point - center) - radius : PolygonDistance(points, point) - radius;
    // Leaves a band of width `ring` inside the edge. With a ring of 3, a point 10 inside gets 10 -
    // 3 = 7 and so counts as outside.
    return ring > 0 ? std::max(distance, -distance - ring) : distance;
}

void Paint(Picture& picture, const Shape& shape) {
    float height = float(picture.Height());
    float low = 1e9f, high = -1e9f;
    for (glm::vec2 p : shape.points) low = std::min(low, p.y), high = std::max(high, p.y);
    if (shape.points.empty()) low = shape.center.y, high = shape.center.y;
    low -= shape.radius, high += shape.radius;
    for (int y = 0; y < picture.Height(); ++y) {
        // Rows count from the top but y points up, hence the subtraction from the height.
        float along = std::clamp((high - (height - float(y) - 0.5f)) / std::max(high - low, 1.0f), 0.0f, 1.0f);
        Color fill = Lerp(shape.top, shape.bottom, along), line = Lerp(shape.lineTop, shape.lineBottom, along);
        for (int x = 0; x < picture.Width(); ++x) {
            glm::vec2 p(float(x) + 0.5f, height - float(y) - 0.5f);
            float distance = shape.Distance(p);
            if (shape.glow > 0) {
                float away = shape.glowShift == glm::vec2(0) ? distance : shape.Distance(p - shape.glowShift);
                float light = std::clamp(1 - away / shape.glow, 0.0f, 1.0f);
                Color glow = shape.glowColor;
                glow.a *= light * light * (1 - Cover(distance));
                if (glow.a > 0.002f) picture.Blend(x, y, glow);
            }
            float cover = Cover(distance);
            if (cover <= 0) continue;
            if (shape.hole > 0) cover *= 1 - Cover(distance + shape.hole);
            Color color = fill;
            if (shape.stripes > 0 && std::fmod(p.x + p.y, shape.stripes * 2) < shape.stripes)
                color = {fill.r * 0.82f, fill.g * 0.82f, fill.b * 0.82f, fill.a};
            if (shape.line > 0) color = Lerp(line, color, Cover(distance + shape.line));
            color.a *= cover;
            if (color.a > 0.002f) picture.Blend(x, y, color);
        }
    }
}

}  // namespace engine
