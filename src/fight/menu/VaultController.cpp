#include "fight/menu/VaultController.h"

#include <glm/glm.hpp>

#include "engine/input/Feedback.h"
#include "engine/render/Particles.h"
#include "engine/scene/Time.h"
#include "fight/menu/LootController.h"
#include "fight/menu/MenuCharacterBase.h"
#include "fight/menu/MenuManagerEvents.h"
#include "fight/menu/StageModel.h"
#include "fight/vfx/EffectBook.h"
#include "player/items/Gacha.h"
#include "ui/events/FightSoundEvents.h"

namespace {

Ref<VaultController> vault;
constexpr float Folded = 74, Gripping = -6;  // angle in degrees of the vault's arms, which hold a loot case

void Rest(SceneObject* effect) {
    if (effect) effect->SetActive(false);
}
void Play(SceneObject* effect) {
    Rest(effect);
    if (effect) effect->SetActive(true);
}

void Sound(const char* key) { FightSoundEvents::OnPlayAudio(eAudioSource::UI_STATE, key, false, 0); }

bool IsLootView(eMenuView view) {
    using enum eMenuView;
    return view == LOOT || view == LOOT_OUTER || view == LOOT_SCREEN || view == LOOT_INNER;
}

}  // namespace

VaultController* VaultController::Instance() { return vault.Get(); }

void VaultController::Created() {
    vault = this;
    for (std::size_t i = 0; i < arms.size(); ++i) {
        SceneObject* place = SceneObject::New("Arm", &Object());
        place->transform.SetLocalAngles({0, 45 + 90 * float(i), 0});
        arms[i] = place->Add<StageModel>("VaultArm")->Part("Arm");
    }
    auto effect = [this](const char* name) {
        SceneObject* made = EffectBook::Get().Build(name, &Object());
        if (made) made->transform.SetLocalPosition({0, 0.7f, 0}), made->transform.SetLocalAngles({-90, 0, 0});
        return made;
    };
    particles = {effect("vault_robot"), effect("vault_items"), effect("vault_cash")};
    sparks = effect("vault_grip");
    glory = effect("vault_glory");
    angle = angleTarget = Gripping;
    MenuManagerEvents::OnCameraTransitionEvent.Add(this, [this](eMenuView view) {
        OnCamera(IsLootView(view));
        Rest(glory.Get());
    });
    OnCamera(false);
}

void VaultController::OnCamera(bool shown) {
    if (!shown) {
        HideLoot(), angle = angleTarget = Gripping;
        // Otherwise these effects would play again around the next loot case.
        for (auto& effect : particles) Rest(effect.Get());
        Rest(sparks.Get());
    }
    ShowArms(true);
    Object().SetActive(shown);
}

LootController* VaultController::ShowLoot(const Gacha& gacha) {
    constexpr glm::vec3 Turning{0, 28, 0};
    const bool isThere = lootCurrent && lootCurrent->Type() == gacha.m_eGachaCollectionType;
    if (isThere && lootCurrent->Follows()) return lootCurrent->ReturnLoot(LootIdle(), Turning), lootCurrent.Get();
    if (!isThere) {
        HideLoot();
        lootCurrent = LootController::Make(gacha, &Object());
    }
    lootCurrent->ResetLoot(LootIdle());
    lootCurrent->transform().SetLocalAngles({0, -24, 0});
    lootCurrent->RotateLoot(Turning);
    return lootCurrent.Get();
}

void VaultController::ShowOpen(const Gacha& gacha) {
    Object().SetActive(true);
    // Also inactive turntables, because their robot may still be loading.
    for (auto* table : FindAll<MenuCharacterBase>(true))
        if (table->State == eMenuView::PAGE) table->transform().SetLocalPosition({0, 0.16f, 0.9f});
    ShowLoot(gacha)->ResetLoot({0, 0.16f, 0.9f});
    lootCurrent->transform().SetLocalScale(glm::vec3(1.05f));
    lootCurrent->transform().SetLocalAngles({0, -8, 0});
    lootCurrent->AnimLoot("Open_Vault");
    Celebrate(Color{1, 0.62f, 0.2f}, 2);
}

void VaultController::ShowArms(bool shown) {
    for (auto& arm : arms)
        if (arm) arm->Parent()->SetActive(shown);
}

void VaultController::HideLoot() {
    if (lootCurrent) Destroy(&lootCurrent->Object());
    lootCurrent = nullptr;
}

void VaultController::PlayArmsAnim(const std::string& anim) {
    bool closes = anim.starts_with("Close"), bySparks = anim.ends_with("Sparks");
    bool fast = bySparks || anim.ends_with("Fast");
    angleTarget = closes ? Gripping : Folded;
    speed = fast ? 14.0f : 5.0f;
    Sound(!closes ? "Vault_Opens" : fast ? "Vault_Closed" : "Vault_Closed_Slow");
    CancelCall("Closed");
    if (!closes) return Feedback::Trigger(Feedback::Type::ImpactMedium);
    CallLater("Closed", fast ? 0.2f : 0.5f, [this, fast, bySparks] {
        // From another source, so that this sound doesn't cut off that of the arms.
        FightSoundEvents::OnPlayAudio(eAudioSource::UI, "Vault_Release", false, 0);
        if (!fast) Sound("Vault_Closed_Slow_Descend");
        Feedback::Trigger(Feedback::Type::ImpactHeavy);
        if (!bySparks) return;
        Play(sparks.Get());
        MenuManagerEvents::OnCameraShakeEvent(eCameraShake::MEDIUM);
    });
}

void VaultController::SetParticles(eVaultParticleType type) {
    if (IsDefined(type)) m_SetParticle = Number(type);
}
void VaultController::PlaySetParticle() {
    if (m_SetParticle >= 0) Play(particles[std::size_t(m_SetParticle)].Get());
}

void VaultController::Celebrate(const Color& color, float behind) {
    ShowArms(false);
    if (!glory) return;
    glory->transform.SetLocalPosition({0, 1.3f, behind});
    for (auto* cloud : glory->GetAll<engine::Particles>())
        for (Color* part : {&cloud->look.color, &cloud->look.midColor, &cloud->look.endColor})
            *part = color.WithAlpha(part->a);
    Play(glory.Get());
}

void VaultController::Update() {
    angle += (angleTarget - angle) * glm::clamp(Time::Delta() * speed, 0.0f, 1.0f);
    for (auto& arm : arms)
        if (arm) arm->transform.SetLocalAngles({0, 0, -angle});
}
