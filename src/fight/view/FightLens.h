#pragma once
#include <array>
#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>

class RobotBody;

// The camera's position while the robots fight or wait.
class FightLens {
public:
    static constexpr float View = 44;  // degrees

    void Cut() { isThere_ = false; }  // makes the next call of Follow jump to the best position
    void Follow(const std::array<const RobotBody*, 2>& robots, float shape);

    glm::vec3 eye{0};
    glm::quat turn{1, 0, 0, 0};

private:
    glm::vec3 from_{0};  // the camera's position, relative to the middle between the robots: to the right, up and back
    float past_ = 0;     // 0: looks from the side; 1: looks past the player's own robot
    bool isThere_ = false;
};
