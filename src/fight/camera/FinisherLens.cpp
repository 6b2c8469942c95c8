#include "fight/camera/FinisherLens.h"

#include <algorithm>
#include <cmath>
#include <glm/glm.hpp>

#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/body/RobotBody.h"
#include "fight/body/RobotLook.h"

namespace {

constexpr float View = 40, Drift = 5;  // degrees; degrees per second

glm::vec3 Way(glm::vec2 degrees) {
    glm::vec2 turn = glm::radians(degrees);
    return {std::sin(turn.x) * std::cos(turn.y), std::sin(turn.y), -std::cos(turn.x) * std::cos(turn.y)};
}

// The height of the robot's knees. For a robot on the floor, this is the floor itself, so that nothing of the robot is
// cut off.
float KneesOf(const RobotBody& robot) {
    const float floor = robot.transform().Position().y, tall = robot.Look().height;
    const float chest = robot.Joint(RobotSkeleton::Spine1)->transform.Position().y - floor;
    return floor + 0.24f * tall * glm::smoothstep(0.2f, 0.4f, chest / tall);
}

}  // namespace

// Finds the camera position for this direction. Leaves room for the black bars above and below the picture.
BodiesSeen::Lens FinisherLens::From(glm::vec2 turn, float shape) const {
    constexpr glm::vec2 edges(0.92f, 0.8f);
    constexpr float lowest = 0.3f;  // metres above the floor
    BodiesSeen::Lens lens = robots_->Around(Way(turn), View, shape, edges, knees_);
    lens.eye.y = std::max(lens.eye.y, lowest);
    return lens;
}

void FinisherLens::Look(Side& side, float shape) {
    constexpr float betweenRopes = RingHalfLength + 0.4f, farthest = 7.5f;
    BodiesSeen::Lens lens = From(side.turn, shape);
    BodiesSeen::Shares seen = robots_->From(lens);
    side.hidesWinner = seen.free[0][BodiesSeen::Head] < 0.15f;
    auto of = [](float share) { return std::log(0.05f + share); };
    side.worth = 1.3f * of(seen.face[0]) + of(robots_->Filled()) - std::abs(side.turn.x) * 0.004f;
    if (!isAlone_)
        side.worth +=
            of(seen.face[1]) + of(std::min(seen.face[0], seen.face[1])) + 0.5f * of(seen.free[1][BodiesSeen::Trunk]);
    if (std::abs(lens.eye.x) > betweenRopes || -lens.eye.z > farthest) side.worth -= 5;
    if (side.hidesWinner) side.worth -= 2;
}

void FinisherLens::Plan(RobotBody& winner, RobotBody* beaten, float shape) {
    std::vector<float> worths(sides_.size());
    for (float ahead : {0.7f, 0.4f, 0.1f, 0.0f}) {
        if (beaten) beaten->ShowAhead(ahead);
        winner.ShowAhead(ahead), robots_->Refresh();
        if (ahead <= 0) break;
        for (std::size_t i = 0; i < sides_.size(); ++i) Look(sides_[i], shape), worths[i] += sides_[i].worth / 3;
    }
    for (std::size_t i = 0; i < sides_.size(); ++i) sides_[i].worth = worths[i];
}

BodiesSeen::Lens FinisherLens::Follow(RobotBody& winner, RobotBody* beaten, bool isCut, float shape) {
    // Seconds for which a view is shown at least, also if it hides the winner; how much better another view must be.
    constexpr float shortest = 0.7f, shortestHidden = 0.2f, muchBetter = 0.8f;
    knees_ = std::min(KneesOf(winner), beaten ? KneesOf(*beaten) : 1e6f);
    if (isCut) {
        robots_ = std::make_unique<BodiesSeen>(winner, beaten, 0.12f);
        isAlone_ = !beaten;
        std::size_t i = 0;
        for (float around = -72; around <= 72; around += 24)
            for (float up : {-4.0f, 5.0f, 16.0f}) sides_[i++].turn = {around, up};
        Plan(winner, beaten, shape);
    } else {
        robots_->Refresh();
        Look(sides_[next_++ % sides_.size()], shape);
        Look(sides_[shown_], shape);
    }
    auto best = std::size_t(std::ranges::max_element(sides_, {}, &Side::worth) - sides_.begin());
    shownFor_ += Time::Delta();
    const float least = sides_[shown_].hidesWinner ? shortestHidden : shortest;
    bool isElsewhere = isCut || (shownFor_ > least && sides_[best].worth > sides_[shown_].worth + muchBetter);
    if (isElsewhere) shown_ = best, shownFor_ = 0;
    glm::vec2 turn = sides_[shown_].turn;
    turn.x -= std::copysign(Drift * shownFor_, turn.x);
    BodiesSeen::Lens wanted = From(turn, shape);
    const bool isTooNear = glm::dot(lens_.eye - wanted.eye, wanted.turn * glm::vec3(0, 0, 1)) > 0;
    const float share = isElsewhere || isTooNear ? 1 : 1 - std::exp(-Time::UnscaledDelta() * 12);
    lens_.eye = glm::mix(lens_.eye, wanted.eye, share), lens_.turn = wanted.turn, lens_.view = wanted.view;
    return lens_;
}
