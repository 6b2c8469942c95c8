#pragma once
#include <array>
#include <glm/vec2.hpp>
#include <memory>

#include "fight/camera/BodiesSeen.h"

// The camera while a beaten robot is torn apart. It looks for a side from which the robots' faces are visible.
class FinisherLens {
public:
    // Call this once in each frame. `beaten` may be null.
    BodiesSeen::Lens Follow(RobotBody& winner, RobotBody* beaten, bool isCut, float shape);

private:
    struct Side {
        glm::vec2 turn;   // degrees around the robots (0: from the side), and degrees upwards
        float worth = 0;  // how good the view was when it was last checked
        bool hidesWinner = false;
    };
    void Look(Side& side, float shape);
    void Plan(RobotBody& winner, RobotBody* beaten, float shape);
    BodiesSeen::Lens From(glm::vec2 turn, float shape) const;

    std::unique_ptr<BodiesSeen> robots_;
    bool isAlone_ = false;
    float knees_ = 0;  // height of the knees; lower parts may be cut off
    std::array<Side, 21> sides_;
    std::size_t next_ = 0, shown_ = 0;
    float shownFor_ = 0;
    BodiesSeen::Lens lens_;
};
