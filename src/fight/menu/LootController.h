#pragma once
#include <functional>
#include <glm/vec3.hpp>
#include <string>

#include "core/GachaTypes.h"
#include "engine/scene/Component.h"

class Gacha;

// A loot case on the menus' stage. Its positions are relative to the vault, so that a shake moves both.
class LootController : public Component {
public:
    static LootController* Make(const Gacha& gacha, SceneObject* parent);

    GachaType Type() const { return _type; }
    void MoveLoot(glm::vec3 posTarget, glm::vec3 rotRate, float scale, float time);  // `rotRate`: in degrees per second
    void RotateLoot(glm::vec3 rot);
    // Lets the case glide after `target`, with a trail behind it.
    void FollowLoot(std::function<glm::vec3()> target);
    bool Follows() const { return bool(follow); }
    void ReturnLoot(glm::vec3 place, glm::vec3 rot);  // glides back to `place`
    void AnimLoot(const std::string& anim);           // "Idle": it is closed; "Open_Vault": the lid springs open
    void JoltLoot(float angle);
    void ResetLoot(glm::vec3 position);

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
    float lid = 0, lidTarget = 0, jolt = 0, side = 1;  // degrees; `side` is the sign of the last jolt
};
