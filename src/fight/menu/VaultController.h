#pragma once
#include <array>
#include <string>

#include "engine/base/Color.h"
#include "engine/base/Enum.h"
#include "engine/scene/Component.h"

class Gacha;
class LootController;

ENUM(eVaultParticleType, CHARACTER, ITEMS, CASH)

// Where loot cases are opened on the menus' stage: the place for one, the arms that grip it, and what bursts out. There
// is none without a stage.
class VaultController : public Component {
public:
    static VaultController* Instance();

    LootController* ShowLoot(const Gacha& gacha);  // hovering; the one before it goes
    LootController* Loot() const { return lootCurrent.Get(); }
    void ShowOpen(const Gacha& gacha);  // on the floor, round the robot that was in it
    void HideLoot();
    void PlayArmsAnim(const std::string& anim);  // Open, OpenFast, Close, CloseFast, CloseSparks
    void SetParticles(eVaultParticleType type);
    void PlaySetParticle();
    // Rays behind who has come out, so many metres, as long as he is shown. There is no sheen over him: he is seen in
    // his own colours from the first moment.
    void Celebrate(const Color& color, float behind = 1.2f);
    glm::vec3 LootTarget() const { return {0, 0.14f, 0}; }  // in the arms' grip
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
