#pragma once
#include <glm/vec3.hpp>
#include <optional>
#include <string_view>

class RobotLook;
struct SolidPart;

// The outside of a robot's body at one joint, so that one outfit sits well on all of them. What can come off doesn't
// count.
class BodySurface {
public:
    BodySurface(const RobotLook& look, int bone, bool isLeft) : look_(look), bone_(bone), isLeft_(isLeft) {}

    // Moves a solid onto the "front", "back", "top", "out" or "in" side. False where there is no body.
    bool Lay(SolidPart& part, std::string_view side) const;
    // Makes a belt of it, drawn tight round the body at its height.
    bool Wrap(SolidPart& part) const;

private:
    // The outermost point from there in that way, in metres for a robot two metres tall.
    std::optional<float> Reach(glm::vec3 from, glm::vec3 way) const;
    glm::vec3 Slope(glm::vec3 from, glm::vec3 way, float far) const;

    const RobotLook& look_;
    int bone_;
    bool isLeft_;
};
