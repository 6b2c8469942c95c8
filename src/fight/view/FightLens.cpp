#include "fight/view/FightLens.h"

#include <cmath>
#include <glm/glm.hpp>

#include "engine/scene/Time.h"
#include "fight/body/RobotBody.h"
#include "fight/body/RobotLook.h"

namespace {

using S = RobotSkeleton;

// Shares of half the picture that the robots may fill, because there is text beside them and a bar above them.
constexpr float Beside = 0.78f, BelowBars = 0.64f;

glm::vec3 Nearest(const std::array<const RobotBody*, 2>& robots, glm::vec3 middle, const glm::mat3& turn, float shape,
                  float below) {
    FightLens::Edges edges(std::tan(glm::radians(FightLens::View / 2)), shape, {Beside, BelowBars, below});
    for (const RobotBody* robot : robots) {
        const float tall = robot->Look().height, hat = robot->Look().Top() - robot->Look().HeightOf(S::Head);
        auto seen = [&](int part, float above) {
            // Vector * matrix: the same as transpose(turn) * vector.
            return (robot->Joint(part)->transform.Position() + glm::vec3(0, above, 0) - middle) * turn;
        };
        edges.Raise(seen(S::Head, hat));
        // Raised fists may be a little higher than heads, but not behind the health bars.
        for (int hand : {S::LHand, S::RHand}) edges.Raise(seen(hand, 0.03f * tall));
        for (int part : {S::LCalf, S::RCalf, S::Pelvis}) edges.Lower(seen(part, -0.04f * tall));
        for (int part : {S::Head, S::LForearm, S::RForearm, S::LHand, S::RHand, S::LCalf, S::RCalf, S::LFoot, S::RFoot})
            edges.Widen(seen(part, 0), 0.06f * tall);
        edges.Widen(seen(S::Spine1, 0), robot->Look().BulkOf(S::Spine1).half.x);
    }
    return edges.Nearest();
}

// 0 if a robot stands, 1 if it kneels or lies.
float Sunk(const RobotBody& robot) {
    const float head = robot.Joint(S::Head)->transform.Position().y / robot.Look().HeightOf(S::Head);
    return 1 - glm::smoothstep(0.55f, 0.8f, head);
}

}  // namespace

FightLens::Edges::Edges(float view, float shape, Free free)
    : side_(view * shape * free.beside), top_(view * free.above), bottom_(view * free.below) {}

void FightLens::Edges::Widen(glm::vec3 place, float margin) {
    right_ = std::max(right_, place.x + margin - side_ * place.z);
    left_ = std::max(left_, margin - place.x - side_ * place.z);
}
void FightLens::Edges::Raise(glm::vec3 place) { high_ = std::max(high_, place.y - top_ * place.z); }
void FightLens::Edges::Lower(glm::vec3 place) { low_ = std::max(low_, -place.y - bottom_ * place.z); }

glm::vec3 FightLens::Edges::Nearest() const {
    float back = std::max((left_ + right_) / (2 * side_), (high_ + low_) / (top_ + bottom_));
    return {(right_ - left_) / 2, (high_ - top_ * back - low_ + bottom_ * back) / 2, back};
}

void FightLens::Follow(const std::array<const RobotBody*, 2>& robots, float shape, float below) {
    constexpr float swing = 14, over = 42, lowest = 0.25f;  // `lowest` is in metres, the others are in degrees
    auto share = [](float pace) { return 1 - std::exp(-Time::UnscaledDelta() * pace); };
    // From the side, robots that are far apart would be small. So the camera then looks past the player's robot at the
    // opponent, and also when the player's robot kneels or lies. In a hold, that would only show the robot's back.
    const float gap = glm::distance(robots[0]->transform().Position(), robots[1]->transform().Position());
    const float sunk = robots[0]->IsInHold() ? 0 : Sunk(*robots[0]);
    const float past = std::max(glm::smoothstep(1.4f, 3.2f, gap), sunk);
    past_ = isThere_ ? glm::mix(past_, past, share(2.5f)) : past;
    const float turned = swing * std::sin(float(std::fmod(Time::Now(), 10000)) * 0.3f);
    const float around = glm::radians(glm::mix(turned, over, past_));
    const glm::vec3 ahead = glm::normalize(glm::vec3(std::sin(around), 0.07f, std::cos(around)));
    const glm::vec3 right = glm::normalize(glm::cross(glm::vec3(0, 1, 0), ahead));
    const glm::mat3 axes(right, glm::cross(ahead, right), ahead);
    const glm::vec3 middle = (robots[0]->transform().Position() + robots[1]->transform().Position()) * 0.5f;

    const glm::vec3 wanted = Nearest(robots, middle, axes, shape, below);
    if (!std::exchange(isThere_, true)) from_ = wanted;
    // Moves back quickly if a robot would leave the picture, and comes closer again slowly.
    from_ = glm::mix(from_, wanted,
                     glm::vec3(share(8), share(wanted.y > from_.y ? 14 : 8), share(wanted.z > from_.z ? 10 : 2)));
    eye = middle + axes * (from_ * glm::vec3(1, 1, -1));
    eye.y = std::max(eye.y, lowest);
    turn = glm::quat_cast(axes);
}
