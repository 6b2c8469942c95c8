#include "fight/body/RobotDebris.h"

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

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
    debris->size_ = std::min({high.x - low.x, high.y - low.y, high.z - low.z}) / 2;
    object->transform.SetPosition(part.transform().Position());
    object->transform.SetRotation(part.transform().Rotation());
    auto any = [](float most) { return Random::Show.Range(-most, most); };
    debris->speed_ = push + glm::vec3(any(1.2f), Random::Show.Range(2.0f, 4.5f), any(1.2f));
    debris->spin_ = {any(500), any(500), any(500)};
    return debris;
}

void RobotDebris::Update() {
    constexpr float life = 6, fade = 0.8f;
    float step = Time::Delta();
    age_ += step;
    tint.a = glm::clamp((life - age_) / fade, 0.0f, 1.0f);
    if (age_ >= life) return Destroy(&Object());
    speed_.y -= 9.8f * step;
    engine::Transform& at = transform();
    glm::vec3 middle = at.ToWorld(center_) + speed_ * step;
    if (middle.y < size_ && speed_.y < 0) {
        middle.y = size_;
        bool rests = speed_.y > -0.8f;
        speed_ *= rests ? glm::vec3(0) : glm::vec3(0.6f, -0.35f, 0.6f);
        spin_ *= rests ? 0.0f : 0.5f;
    }
    glm::vec3 turn = glm::radians(spin_ * step);
    at.SetRotation(glm::normalize(glm::quat(turn) * at.Rotation()));
    at.SetPosition(at.Position() + middle - at.ToWorld(center_));
}
