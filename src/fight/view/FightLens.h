#pragma once
#include <array>
#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>

class RobotBody;

// Where two are watched from while they fight or wait: low, so near that they fill the picture whatever they do, and
// slowly round them. Nobody has to strike for it to be a picture.
class FightLens {
public:
    static constexpr float View = 44;  // degrees

    void Cut() { isThere_ = false; }  // to its place at once
    void Follow(const std::array<const RobotBody*, 2>& robots, float shape);

    glm::vec3 eye{0};
    glm::quat turn{1, 0, 0, 0};

private:
    glm::vec3 from_{0};  // the robots' middle: to the right, up and back
    float past_ = 0;     // 0: from the side; 1: past the player's own robot
    bool isThere_ = false;
};
