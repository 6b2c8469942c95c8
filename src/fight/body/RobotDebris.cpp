#include "fight/body/RobotDebris.h"

#include <algorithm>
#include <cmath>
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/gtx/quaternion.hpp>

#include "engine/base/Random.h"
#include "engine/render/Mesh.h"
#include "engine/scene/Time.h"

RobotDebris* RobotDebris::Throw(const RobotPiece& part, glm::vec3 push) {
    SceneObject* object = SceneObject::New("Debris");
    auto* debris = object->Add<RobotDebris>();
    debris->solids = part.solids;
    glm::vec3 low(1e9f), high(-1e9f);
    for (const Solid& solid : part.solids)
        low = glm::min(low, solid.mesh->Low()), high = glm::max(high, solid.mesh->High());
    debris->center_ = (low + high) * 0.5f;
    debris->half_ = (high - low) * 0.5f;
    object->transform.SetPosition(part.transform().Position());
    object->transform.SetRotation(part.transform().Rotation());
    auto any = [](float most) { return Random::Show.Range(-most, most); };
    // A large part that flew high, such as the ring of a skirt, would hide the fighters.
    constexpr float large = 0.35f;  // metres
    const float heavy = std::min(std::max({debris->half_.x, debris->half_.y, debris->half_.z}) / large, 1.0f);
    const float up = Random::Show.Range(1.2f, 3.0f) * (1 - 0.8f * heavy);
    debris->speed_ = push + glm::vec3(any(1.2f), up, any(1.2f));
    debris->spin_ = {any(500), any(500), any(500)};
    return debris;
}

float RobotDebris::Reach() const {
    const glm::mat3 axes = glm::mat3_cast(transform().Rotation());
    return glm::dot(glm::abs(glm::vec3(axes[0].y, axes[1].y, axes[2].y)), half_);
}

// Tips a part that has come to rest over on its widest side.
void RobotDebris::LieFlat(float seconds) {
    const int thinnest = half_.x <= half_.y && half_.x <= half_.z ? 0 : half_.y <= half_.z ? 1 : 2;
    glm::vec3 side = glm::mat3_cast(transform().Rotation())[thinnest];
    if (side.y < 0) side = -side;
    const glm::quat flat = glm::rotation(side, glm::vec3(0, 1, 0));
    const glm::quat turn = glm::slerp(glm::quat(1, 0, 0, 0), flat, 1 - std::exp(-seconds * 9));
    transform().SetRotation(glm::normalize(turn * transform().Rotation()));
}

void RobotDebris::Update() {
    constexpr float life = 6, fade = 0.8f;
    // In slow motion, parts would seem to hang in the air. So they fall almost as fast as without it.
    constexpr float slowest = 0.8f;
    const float step = Time::Scale() > 0 ? std::max(Time::Delta(), slowest * Time::UnscaledDelta()) : 0;
    age_ += step;
    tint.a = glm::clamp((life - age_) / fade, 0.0f, 1.0f);
    if (age_ >= life) return Destroy(&Object());
    engine::Transform& at = transform();
    glm::vec3 middle = at.ToWorld(center_);
    if (isLying_) LieFlat(step);
    else {
        speed_.y -= 9.8f * step, middle += speed_ * step;
        at.SetRotation(glm::normalize(glm::quat(glm::radians(spin_ * step)) * at.Rotation()));
    }
    const float lowest = Reach();
    if (isLying_ || middle.y < lowest) middle.y = lowest;
    if (!isLying_ && middle.y <= lowest && speed_.y < 0) {
        isLying_ = speed_.y > -0.8f;
        speed_ *= glm::vec3(0.6f, -0.35f, 0.6f), spin_ *= 0.5f;
    }
    at.SetPosition(at.Position() + middle - at.ToWorld(center_));
}
