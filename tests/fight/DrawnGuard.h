#pragma once
#include <algorithm>
#include <array>
#include <glm/glm.hpp>

#include "fight/body/RobotBody.h"
#include "fight/body/RobotSkeleton.h"

// Measures how far a robot is seen to have raised its arms for its guard. 0 is where they were when this object was
// created, and 1 is the finished guard.
class DrawnGuard {
public:
    explicit DrawnGuard(const RobotBody& body) : body_(&body), low_(Hands()) {}
    void IsUp() { crossed_ = Hands(); }  // call it while the robot guards and its arms are fully raised
    float Share() const {
        float least = 1;
        for (std::size_t hand = 0; hand < 2; ++hand)
            least = std::min(
                least, 1 - glm::distance(Hands()[hand], crossed_[hand]) / glm::distance(low_[hand], crossed_[hand]));
        return least;
    }

private:
    std::array<glm::vec3, 2> Hands() const {
        auto at = [&](int joint) { return body_->Joint(joint)->transform.Position(); };
        glm::vec3 chest = at(RobotSkeleton::Spine2);
        return {at(RobotSkeleton::LHand) - chest, at(RobotSkeleton::RHand) - chest};
    }

    const RobotBody* body_;
    std::array<glm::vec3, 2> low_, crossed_{};
};
