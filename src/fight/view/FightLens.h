#pragma once
#include <array>
#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>

class RobotBody;

// The camera's position while the robots fight or wait.
class FightLens {
public:
    static constexpr float View = 44;  // degrees

    // Finds out how near a camera can be. All points are relative to its direction: to the right, up and ahead.
    class Edges {
    public:
        struct Free {
            float beside, above, below;  // shares of half the picture that the points may fill
        };
        // `view`: slope of the picture's upper edge.
        Edges(float view, float shape, Free free);
        void Widen(glm::vec3 place, float margin);
        void Raise(glm::vec3 place);
        void Lower(glm::vec3 place);
        glm::vec3 Nearest() const;  // the nearest place from which all points are visible; z is the way back

    private:
        float side_, top_, bottom_;  // the edges of the free part of the picture, as slopes from the camera
        float left_ = -1e6f, right_ = -1e6f, high_ = -1e6f, low_ = -1e6f;
    };

    void Cut() { isThere_ = false; }  // makes the next call of Follow jump to the best position
    // `below`: share of the lower half of the picture that the robots may fill.
    void Follow(const std::array<const RobotBody*, 2>& robots, float shape, float below = 1);

    glm::vec3 eye{0};
    glm::quat turn{1, 0, 0, 0};

private:
    glm::vec3 from_{0};  // the camera's position, relative to the middle between the robots: to the right, up and back
    float past_ = 0;     // 0: looks from the side; 1: looks past the player's own robot
    bool isThere_ = false;
};
