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

// The outside of a robot's body at one joint, so that one outfit sits well on all of them.
class BodySurface {
public:
    // The solids that are fixed to the joint, and what the robot's measures are multiplied by.
    BodySurface(std::vector<Ptr<engine::Mesh>> solids, float unit, bool isLeft)
        : solids_(std::move(solids)), unit_(unit), isLeft_(isLeft) {}

    // Moves a solid onto the "front", "back", "top", "out" or "in" side. False where there is no body.
    bool Lay(SolidPart& part, std::string_view side) const;
    // Makes a belt of it, drawn tight round the body at its height, or a sash where it is turned.
    bool Wrap(SolidPart& part) const;
    // How far the outermost point is from there in that way, in metres for a robot two metres tall.
    std::optional<float> Reach(glm::vec3 from, glm::vec3 way) const;

private:
    glm::vec3 Slope(glm::vec3 from, glm::vec3 way, float far) const;

    std::vector<Ptr<engine::Mesh>> solids_;
    float unit_;
    bool isLeft_;
};
