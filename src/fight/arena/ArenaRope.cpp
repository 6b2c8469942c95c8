#include "fight/arena/ArenaRope.h"

#include <cmath>
#include <glm/glm.hpp>
#include <numbers>

#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/scene/Time.h"

namespace {
constexpr int Pieces = 14, Tones = 7;
constexpr float MaxPush = 0.55f;  // metres; a robot that is further out has gone past the rope, and no longer pushes it
// `SwingsPerSecond` is for the lowest harmonic. `FadesBy` says how fast the swings fade.
constexpr float SwingsPerSecond = 2.6f, FadesBy = 1.5f;
constexpr float SwingSeconds = 3;  // after that, the swings are too small to see
}  // namespace

ArenaRope::ArenaRope(glm::vec3 from, glm::vec3 to, float thick, Ptr<engine::Material> paint)
    : from_(from),
      to_(to),
      piece_(Mesh::Cylinder(thick, 1, 0, 12)),
      paint_(std::move(paint)),
      sinceRelease_(SwingSeconds) {}

bool ArenaRope::IsStill() const { return sinceRelease_ >= SwingSeconds; }

void ArenaRope::Touch(glm::vec3 ball, float radius) {
    glm::vec3 line = to_ - from_, middle = (from_ + to_) / 2.0f;
    glm::vec3 out = glm::normalize(glm::vec3(middle.x, 0, middle.z));
    float where = glm::dot(ball - from_, line) / glm::dot(line, line);
    float above = ball.y - middle.y;
    if (where < 0.04f || where > 0.96f || std::abs(above) >= radius) return;
    float pushed = glm::dot(ball - middle, out) + std::sqrt(radius * radius - above * above);
    if (pushed <= 0 || pushed > MaxPush || (sinceRelease_ == 0 && pushed < glm::length(pulledBy_))) return;
    pulledBy_ = out * pushed, pulledAt_ = where, sinceRelease_ = 0;
}

void ArenaRope::Shake(float metres) {
    if (!IsStill() && glm::length(pulledBy_) * std::exp(-FadesBy * sinceRelease_) > metres) return;
    pulledBy_ = {0, -metres, 0}, pulledAt_ = 0.4f, sinceRelease_ = 0;
}

void ArenaRope::Update() {
    if (!IsStill()) sinceRelease_ += Time::Delta();
}

// The place of a point on the rope, from 0 at one end to 1 at the other. The rope swings like a plucked string: a sum
// of harmonics, of which the high ones fade first.
glm::vec3 ArenaRope::Place(float along) const {
    constexpr float pi = std::numbers::pi_v<float>;
    float swing = 0;
    for (int tone = 1; tone <= Tones; ++tone)
        swing += std::sin(tone * pi * pulledAt_) * std::sin(tone * pi * along) / float(tone * tone) *
                 std::cos(2 * pi * SwingsPerSecond * tone * sinceRelease_) * std::exp(-FadesBy * tone * sinceRelease_);
    return glm::mix(from_, to_, along) + pulledBy_ * swing * 2.0f / (pi * pi * pulledAt_ * (1 - pulledAt_));
}

void ArenaRope::AddTo(engine::DrawList& list) {
    int pieces = IsStill() ? 1 : Pieces;
    glm::vec3 begin = from_;
    for (int i = 1; i <= pieces; ++i) {
        glm::vec3 end = IsStill() ? to_ : Place(float(i) / float(pieces)), along = end - begin;
        glm::vec3 side = glm::normalize(glm::cross(along, {0, 1, 0})), up = glm::normalize(glm::cross(side, along));
        list.Add(*piece_, *paint_, {{side, 0}, {along, 0}, {up, 0}, {(begin + end) / 2.0f, 1}});
        begin = end;
    }
}
