#pragma once
#include <algorithm>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "fight/vfx/EffectBook.h"

// An effect that is reused. It plays for a while, and then waits in its manager's pool.
class PooledEffect : public Component {
public:
    float m_KillTime = 1;     // usual seconds until the effect returns to the pool
    bool m_isSticky = false;  // moves with the object at which it plays
    bool m_keepRotationFixed = false;
    bool m_keepWorldRotationFixed = false;

    void Behave(const EffectBook::Effect& effect);
    bool IsAvailable() const { return m_IsAvailable; }
    void StopVFX();  // returns the effect to the pool at once
    void SetConstantRotation();
    void SetConstantWorldRotation();

    void Start() override;
    void Update() override;

protected:
    void Take(SceneObject* home);
    void Run(float seconds);
    virtual void Expire();
    virtual void GoHome();

    bool m_IsAvailable = true;
    Ref<SceneObject> m_originalTransform;
    glm::quat m_localRot{1, 0, 0, 0}, m_WorldRot{1, 0, 0, 0};
};

// Null if the pool has no idle effect of this name.
template <class Effect>
Effect* IdleIn(std::vector<Ref<Effect>>& pool, std::string_view look) {
    std::erase_if(pool, [](auto& effect) { return !effect; });
    auto idle = std::ranges::find_if(
        pool, [&](auto& effect) { return effect->IsAvailable() && effect->Object().name == look; });
    return idle == pool.end() ? nullptr : idle->Get();
}
