#include "fight/body/BodySurface.h"

#include <algorithm>
#include <glm/glm.hpp>

#include "engine/render/Mesh.h"
#include "fight/body/SolidPart.h"

namespace {

constexpr struct {
    std::string_view name;
    glm::vec3 way;
    float turn;  // degrees by which a solid is turned to face this side
} Sides[] = {{"front", {0, 0, 1}, 0},
             {"back", {0, 0, -1}, 180},
             {"top", {0, 1, 0}, 0},
             {"out", {1, 0, 0}, 90},
             {"in", {-1, 0, 0}, -90}};

// The distance from `from` to the triangle in the direction `way`. Negative if the line misses it.
float Meet(glm::vec3 from, glm::vec3 way, glm::vec3 a, glm::vec3 b, glm::vec3 c) {
    glm::vec3 ab = b - a, ac = c - a, across = glm::cross(way, ac);
    float size = glm::dot(ab, across);
    if (std::abs(size) < 1e-12f) return -1;
    glm::vec3 to = from - a, other = glm::cross(to, ab);
    float u = glm::dot(to, across) / size, v = glm::dot(way, other) / size;
    return u < 0 || v < 0 || u + v > 1 ? -1 : glm::dot(ac, other) / size;
}

// The convex hull of the points, anticlockwise.
std::vector<glm::vec2> Around(std::vector<glm::vec2> points) {
    std::ranges::sort(points, {}, [](glm::vec2 p) { return std::pair(p.x, p.y); });
    std::vector<glm::vec2> tight;
    for (int half : {0, 1}) {
        std::size_t first = tight.size();
        for (glm::vec2 point : points) {
            auto turnsRight = [&](glm::vec2 a, glm::vec2 b) {
                return (b.x - a.x) * (point.y - a.y) - (b.y - a.y) * (point.x - a.x) <= 1e-7f;
            };
            while (tight.size() >= first + 2 && turnsRight(tight[tight.size() - 2], tight.back())) tight.pop_back();
            tight.push_back(point);
        }
        if (!tight.empty()) tight.pop_back();
        if (half == 0) std::ranges::reverse(points);
    }
    return tight;
}

}  // namespace

std::optional<float> BodySurface::Reach(glm::vec3 from, glm::vec3 way) const {
    float most = 0;
    if (isLeft_) from.x = -from.x, way.x = -way.x;
    for (const Ptr<Mesh>& solid : solids_) {
        auto& points = solid->Vertices();
        auto& corners = solid->Indices();
        for (std::size_t i = 0; i + 2 < corners.size(); i += 3)
            most = std::max(most, Meet(from * unit_, way, points[corners[i]].place, points[corners[i + 1]].place,
                                       points[corners[i + 2]].place));
    }
    return most > 0 ? std::optional(most / unit_) : std::nullopt;
}

bool BodySurface::Lay(SolidPart& part, std::string_view side) const {
    for (auto& [name, way, turn] : Sides) {
        if (name != side) continue;
        glm::vec3 along = glm::abs(way), aside = part.at * (1.0f - along);
        float out = glm::dot(part.at, along);
        for (float share = 1; share > 0; share -= 0.1f)  // on a narrow body, tries places nearer to its middle
            if (auto far = Reach(aside * share + 0.001f * (1.0f - along) - way, way)) {
                if (way.y == 0) part.turn += Slope(aside * share - way, way, *far);
                part.at = aside * share + way * (*far - 1 + out);
                part.turn.y += turn;
                return true;
            }
    }
    return false;
}

glm::vec3 BodySurface::Slope(glm::vec3 from, glm::vec3 way, float far) const {
    constexpr float Near = 0.04f, Most = 35;
    auto angle = [&](glm::vec3 aside) {
        float one = Reach(from - aside, way).value_or(far), other = Reach(from + aside, way).value_or(far);
        return std::clamp(glm::degrees(std::atan((other - one) / (2 * Near))), -Most, Most);
    };
    return {angle({0, Near, 0}), -angle(glm::cross(glm::vec3(0, Near, 0), way)), 0};
}

bool BodySurface::Wrap(SolidPart& part) const {
    std::vector<glm::vec2> points;
    float tilt = glm::radians(part.turn.z);
    for (int i = 0; i < 32; ++i) {
        float angle = glm::radians(360.0f * float(i) / 32);
        glm::vec2 way(std::cos(angle), std::sin(angle));
        if (auto far = Reach(part.at + glm::vec3(0.001f), {way.x * std::cos(tilt), way.x * std::sin(tilt), way.y}))
            points.push_back(way * (*far + part.thick));
    }
    part.outline = Around(std::move(points));
    part.shape = "plate", part.size = {0, 0, part.size.y}, part.turn = {90 - part.turn.z, 90, 90};
    return part.outline.size() > 2;
}
