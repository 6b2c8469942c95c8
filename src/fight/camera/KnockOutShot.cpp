#include "fight/camera/KnockOutShot.h"

#include <cmath>
#include <glm/glm.hpp>

#include "engine/scene/Time.h"
#include "fight/body/RobotBody.h"
#include "fight/body/RobotLook.h"

namespace {

constexpr float Lowest = 0.3f;  // metres above the floor

// The direction from the robots to the camera. `around`: degrees around the robots (0: from the side); `up`: degrees
// upwards.
glm::vec3 Way(float around, float up) {
    float turn = glm::radians(around), rise = glm::radians(up);
    return {std::sin(turn) * std::cos(rise), std::sin(rise), -std::cos(turn) * std::cos(rise)};
}

// How good a view is. Logarithms make two things that are half visible worth more than one alone.
float Worth(const BodiesSeen::Shares& seen, BodiesSeen::Part fist, float filled) {
    auto of = [](float share, float weight) { return weight * std::log(0.05f + share); };
    return of(seen.free[0][fist], 1.2f) + of(seen.free[1][BodiesSeen::Head], 0.8f) + of(seen.face[1], 1) +
           of(seen.face[0], 1) + of(filled, 1.2f);
}

// If there is room, moves the camera sideways, so that the text hides less of the robots.
BodiesSeen::Lens BesideWords(BodiesSeen& robots, const BodiesSeen::Lens& middle) {
    constexpr glm::vec2 words(0.26f, 0.34f);
    BodiesSeen::Lens best = middle;
    float least = 1e6f;
    for (float aside : {0.0f, -0.5f, 0.5f, -1.0f, 1.0f}) {
        BodiesSeen::Lens lens = middle;
        lens.eye += middle.turn * glm::vec3(middle.free * aside, 0, 0);
        robots.From(lens);
        float cost = KnockOutShot::RoomFor(robots, words).cost + std::abs(aside) * 0.1f;
        if (cost < least) least = cost, best = lens;
    }
    return best;
}

BodiesSeen::Lens Find(BodiesSeen& robots, BodiesSeen::Part fist, float shape) {
    constexpr glm::vec2 edges(0.94f, 0.9f);
    constexpr float farthest = 7.5f;  // metres from the middle of the arena
    BodiesSeen::Lens best = robots.Around({0, 0.1f, -1}, 40, shape, edges);
    float most = -1e6f;
    for (float around = -45; around <= 45; around += 15)
        for (float up : {-5.0f, 3.0f, 12.0f})
            for (float view : {36.0f, 48.0f}) {
                BodiesSeen::Lens lens = robots.Around(Way(around, up), view, shape, edges);
                if (lens.eye.y < Lowest || std::abs(lens.eye.x) > farthest || -lens.eye.z > farthest) continue;
                BodiesSeen::Shares seen = robots.From(lens);
                float worth = Worth(seen, fist, robots.Filled()) - std::abs(around) * 0.004f - std::abs(up) * 0.01f;
                if (worth > most) most = worth, best = lens;
            }
    return BesideWords(robots, best);
}

}  // namespace

BodiesSeen::Lens KnockOutShot::Show(RobotBody& winner, RobotBody& beaten, std::string_view kind, float seconds,
                                    float shape) {
    double now = Time::Unscaled();
    beaten.Hold({false, kind, now, now + seconds, &winner});
    float width = winner.Look().Depth(RobotSkeleton::RHand);
    RobotBody::LastBlow blow{true, kind, now, now + seconds, &beaten, 0.15f * width};
    winner.Hold(blow);
    BodiesSeen robots(winner, &beaten, 0.12f);
    auto fist = winner.IsMirrored() ? BodiesSeen::RightHand : BodiesSeen::LeftHand;
    BodiesSeen::Lens lens = Find(robots, fist, shape);
    // A large fist can hide a small face, so three places for the fist are tried.
    float most = -1e6f, best = blow.behind;
    for (float behind : {0.15f * width, 0.5f * width, -0.05f * beaten.Look().height}) {
        blow.behind = behind;
        winner.Hold(blow), robots.Refresh();
        float worth = Worth(robots.From(lens), fist, 1) - std::abs(behind);
        if (worth > most) most = worth, best = behind;
    }
    blow.behind = best;
    winner.Hold(blow);
    return lens;
}

KnockOutShot::Room KnockOutShot::RoomFor(const BodiesSeen& robots, glm::vec2 size) {
    constexpr float step = 0.1f, edge = 0.95f;
    Room best;
    for (float scale : {1.6f, 1.3f, 1.0f, 0.8f, 0.6f, 0.45f}) {
        glm::vec2 half = size * scale / 2.0f, room = glm::vec2(edge) - half;
        for (float y = -room.y; y <= room.y; y += step)
            for (float x = -room.x; x <= room.x; x += step) {
                // Prefers a low place and large text.
                float covers = 1.2f * (y + room.y) + 0.1f * std::abs(x) + 2.5f * (1 - scale);
                for (float v = -1.2f; v <= 1.2f; v += 0.4f)
                    for (float u = -1.2f; u <= 1.2f; u += 0.4f) {
                        int there = robots.At(glm::vec2(x, y) + half * glm::vec2(u, v));
                        covers += there == 2 ? 2 : there == 1 ? 1 : 0;
                    }
                if (covers < best.cost) best = {{x, y}, scale, covers};
            }
    }
    return best;
}
