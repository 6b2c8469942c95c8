#pragma once
#include <glm/vec3.hpp>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/base/Ptr.h"

namespace engine {
class Mesh;
}
struct SolidPart;

// The surface of a robot's body at one joint.
class BodySurface {
public:
    // `solids`: those that are fixed to the joint. `unit`: the factor on all measures of this robot.
    BodySurface(std::vector<Ptr<engine::Mesh>> solids, float unit, bool isLeft)
        : solids_(std::move(solids)), unit_(unit), isLeft_(isLeft) {}

    // Moves a solid onto the "front", "back", "top", "out" or "in" side of the body. False if no body is there.
    bool Lay(SolidPart& part, std::string_view side) const;
    // Turns the solid into a tight belt around the body at its height, or into a sash if it is tilted.
    bool Wrap(SolidPart& part) const;
    // The distance to the outermost surface in this direction, in metres for a robot that is two metres tall.
    std::optional<float> Reach(glm::vec3 from, glm::vec3 way) const;

private:
    glm::vec3 Slope(glm::vec3 from, glm::vec3 way, float far) const;

    std::vector<Ptr<engine::Mesh>> solids_;
    float unit_;
    bool isLeft_;
};
