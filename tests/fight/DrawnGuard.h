#pragma once
#include <algorithm>
#include <array>
#include <glm/glm.hpp>

#include "fight/body/RobotBody.h"
#include "fight/body/RobotSkeleton.h"

// How far the arms of a robot are seen to be in its guard: from 0 (where they were at the beginning) to 1 (crossed).
class DrawnGuard {
public:
    explicit DrawnGuard(const RobotBody& body) : body_(&body), low_(Hands()) {}
    void IsUp() { crossed_ = Hands(); }  // call it once the robot has guarded for a while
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
