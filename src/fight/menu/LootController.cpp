#include "fight/menu/LootController.h"

#include <glm/glm.hpp>

#include "engine/render/Particles.h"
#include "engine/scene/Time.h"
#include "fight/menu/StageModel.h"
#include "fight/vfx/EffectBook.h"
#include "player/items/Gacha.h"

namespace {

constexpr float LidOpen = 112, DragLerp = 10, RotLerp = 5, RotMod = 100;

glm::vec4 ColorOf(const Color& color) { return {color.r, color.g, color.b, 1}; }

}  // namespace

LootController* LootController::Make(const Gacha& gacha, SceneObject* parent) {
    SceneObject* object = SceneObject::New("Gacha_" + std::string(NameOf(gacha.m_eGachaCollectionType)), parent);
    auto* model = object->Add<StageModel>(gacha.m_Path3D.empty() ? "LootCase" : gacha.m_Path3D);
    bool plain = gacha.m_Color3DOverlay == Color::White;
    if (auto paint = model->Paint("case")) paint->Set("_Color", ColorOf(gacha.m_Color3D));
    if (auto paint = model->Paint("band"); paint && !plain) paint->Set("_Color", ColorOf(gacha.m_Color3DOverlay));
    auto* loot = object->Add<LootController>();
    loot->_type = gacha.m_eGachaCollectionType;
    return loot;
}

void LootController::MoveLoot(glm::vec3 posTarget, glm::vec3 rotRate, float scale, float time) {
    StopAllRoutines();
    LetGo();
    if (time > 0) StartRoutine("DelayedMove", DelayedMove(posTarget, rotRate, scale, time));
    else ResetLoot(posTarget);
}

Routine LootController::DelayedMove(glm::vec3 posTarget, glm::vec3 rotRate, float scale, float time) {
    glm::vec3 start = transform().LocalPosition(), angles(0);
    float startScale = transform().LocalScale().x;
    // The last pass always reaches the target, even after a slow frame.
    for (float past = 0, progress = 0; progress < 1; past += Time::UnscaledDelta()) {
        progress = glm::smoothstep(0.0f, 1.0f, past / time);
        angles += rotRate * Time::UnscaledDelta();
        transform().SetLocalAngles(angles);
        transform().SetLocalPosition(glm::mix(start, posTarget, progress));
        transform().SetLocalScale(glm::vec3(glm::mix(startScale, scale, progress)));
        co_await NextFrame();
    }
}

void LootController::RotateLoot(glm::vec3 rot) {
    StopAllRoutines();
    StartRoutine("DelayedRotate", DelayedRotate(rot));
}

Routine LootController::DelayedRotate(glm::vec3 rotRate) {
    for (glm::vec3 angles = transform().LocalAngles();;) {
        angles += rotRate * Time::Delta();
        transform().SetLocalAngles(angles);
        co_await NextFrame();
    }
}

void LootController::FollowLoot(std::function<glm::vec3()> target) {
    StopAllRoutines();
    follow = std::move(target);
    if (!trail) trail = EffectBook::Get().Build("vault_trail", &Object());
    if (trail) trail->SetActive(false), trail->SetActive(true);
    StartRoutine("DelayedDrag", DelayedDrag());
}

void LootController::LetGo() {
    follow = nullptr;
    if (!trail) return;
    for (auto* cloud : trail->GetAll<engine::Particles>()) cloud->Stop();
}

void LootController::ReturnLoot(glm::vec3 place, glm::vec3 rot) {
    StopAllRoutines();
    LetGo();
    StartRoutine("DelayedReturn", DelayedReturn(place, rot));
}

Routine LootController::DelayedReturn(glm::vec3 place, glm::vec3 rotRate) {
    constexpr float Near = 0.02f;
    glm::vec3 angles = transform().LocalAngles();
    while (glm::distance(transform().LocalPosition(), place) > Near) {
        const float step = glm::clamp(Time::Delta() * DragLerp, 0.0f, 1.0f);
        transform().SetLocalPosition(glm::mix(transform().LocalPosition(), place, step));
        transform().SetLocalAngles(angles *= 1 - step);
        co_await NextFrame();
    }
    co_await DelayedRotate(rotRate);
}

Routine LootController::DelayedDrag() {
    glm::vec3 angles(0);
    while (follow) {
        glm::vec3 way = follow() - transform().Position();
        float step = Time::Delta();
        transform().SetPosition(transform().Position() + way * glm::clamp(step * DragLerp, 0.0f, 1.0f));
        glm::vec3 lean(way.y * RotMod, way.x * -RotMod, 0);
        angles += (lean - angles) * glm::clamp(step * RotLerp, 0.0f, 1.0f);
        transform().SetLocalAngles(angles);
        co_await NextFrame();
    }
}

void LootController::AnimLoot(const std::string& anim) { lidTarget = anim == "Open_Vault" ? LidOpen : 0; }

void LootController::JoltLoot(float angle) { jolt = angle * (side = -side); }

void LootController::ResetLoot(glm::vec3 position) {
    StopAllRoutines();
    LetGo();
    jolt = lid = lidTarget = 0;
    Object().SetActive(true);
    transform().SetLocalPosition(position);
    transform().SetLocalAngles({0, 0, 0});
    transform().SetLocalScale(glm::vec3(1));
}

void LootController::Update() {
    SceneObject* part = Get<StageModel>()->Part("Lid");
    SceneObject* glow = Get<StageModel>()->Part("Glow");
    lid += (lidTarget - lid) * glm::clamp(Time::Delta() * 9, 0.0f, 1.0f);
    if (part) part->transform.SetLocalAngles({lid, 0, 0});
    if (glow) glow->SetActive(lid > 4);
    if (jolt == 0) return;
    jolt = std::abs(jolt) < 0.05f ? 0 : jolt * (1 - glm::clamp(Time::Delta() * 9, 0.0f, 1.0f));
    transform().SetLocalAngles({0, 0, jolt});
}
