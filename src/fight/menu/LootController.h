#pragma once
#include <functional>
#include <glm/vec3.hpp>
#include <string>

#include "core/GachaTypes.h"
#include "engine/scene/Component.h"

class Gacha;

// A loot case on the menus' stage: it hovers, follows the hand, flies into the vault and opens. Its places are the
// vault's own: a shake moves both.
class LootController : public Component {
public:
    static LootController* Make(const Gacha& gacha, SceneObject* parent);  // in its kind's colours

    GachaType Type() const { return _type; }
    void MoveLoot(glm::vec3 posTarget, glm::vec3 rotRate, float scale, float time);  // degrees a second
    void RotateLoot(glm::vec3 rot);
    void FollowLoot(std::function<glm::vec3()> target);  // leans into the way that it is pulled, and leaves a trail
    bool Follows() const { return bool(follow); }
    void ReturnLoot(glm::vec3 place, glm::vec3 rot);  // glides there from the hand, and turns again
    void AnimLoot(const std::string& anim);           // "Idle" closed, "Open_Vault" the lid springs open
    void JoltLoot(float angle);                       // something in it wants to get out
    void ResetLoot(glm::vec3 position);               // there, upright, and still

    void Update() override;

private:
    Routine DelayedMove(glm::vec3 posTarget, glm::vec3 rotRate, float scale, float time);
    Routine DelayedRotate(glm::vec3 rotRate);
    Routine DelayedDrag();
    Routine DelayedReturn(glm::vec3 place, glm::vec3 rotRate);
    void LetGo();
    GachaType _type = GachaType::MAX;
    std::function<glm::vec3()> follow;
    Ref<SceneObject> trail;
    float lid = 0, lidTarget = 0, jolt = 0, side = 1;  // degrees
};
