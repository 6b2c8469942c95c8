#pragma once
#include <array>
#include <glm/vec2.hpp>
#include <memory>

#include "fight/camera/BodiesSeen.h"

// How a beaten robot is torn apart: each shot of it stands where most of both faces is seen, and goes elsewhere as soon
// as one hides the other. Whatever they do, they are in the picture, and fill it.
class FinisherLens {
public:
    // Once in each frame. In the last shot there is nobody but the winner.
    BodiesSeen::Lens Follow(const RobotBody& winner, const RobotBody* beaten, bool isCut, float shape);

private:
    struct Side {
        glm::vec2 turn;   // degrees around, from the side of the fight, and up
        float worth = 0;  // when it was looked from last
    };
    void Look(Side& side, float shape);
    BodiesSeen::Lens From(glm::vec2 turn, float shape) const;

    std::unique_ptr<BodiesSeen> robots_;
    bool isAlone_ = false;
    float knees_ = 0;  // how high they are: what is lower may be cut off
    std::array<Side, 21> sides_;
    std::size_t next_ = 0, shown_ = 0;
    float shownFor_ = 0;  // seconds
    BodiesSeen::Lens lens_;
};
