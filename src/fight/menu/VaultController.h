#pragma once
#include <array>
#include <string>

#include "engine/base/Color.h"
#include "engine/base/Enum.h"
#include "engine/scene/Component.h"

class Gacha;
class LootController;

ENUM(eVaultParticleType, CHARACTER, ITEMS, CASH)

// The vault on the menus' stage, where loot cases are opened.
class VaultController : public Component {
public:
    static VaultController* Instance();

    LootController* ShowLoot(const Gacha& gacha);  // shows a hovering case
    LootController* Loot() const { return lootCurrent.Get(); }
    void ShowOpen(const Gacha& gacha);
    void HideLoot();
    void PlayArmsAnim(const std::string& anim);  // Open, OpenFast, Close, CloseFast, CloseSparks
    void SetParticles(eVaultParticleType type);
    void PlaySetParticle();
    void Celebrate(const Color& color, float behind = 1.2f);
    glm::vec3 LootTarget() const { return {0, 0.14f, 0}; }
    glm::vec3 LootIdle() const { return {0, 0.62f, 0}; }

    void Created() override;
    void Update() override;

private:
    void OnCamera(bool shown);
    void ShowArms(bool shown);
    std::array<Ref<SceneObject>, 4> arms;
    Ref<LootController> lootCurrent;
    std::array<Ref<SceneObject>, 3> particles;
    Ref<SceneObject> sparks, glory;
    int m_SetParticle = -1;
    float angle = 0, angleTarget = 0, speed = 1;
};
