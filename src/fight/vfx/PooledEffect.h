#pragma once
#include <algorithm>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "fight/vfx/EffectBook.h"

// An effect that is reused. It plays for a while, and then waits in its manager's pool.
class PooledEffect : public Component {
public:
    float m_KillTime = 1;                   // seconds until it returns to the pool
    bool m_isSticky = false;                // moves with the part of the body where it plays
    bool m_keepRotationFixed = false;       // keeps the local rotation that it had when it left the pool
    bool m_keepWorldRotationFixed = false;  // keeps its rotation in the world

    void Behave(const EffectBook::Effect& effect);  // sets these values as the effect's description says
    bool IsAvailable() const { return m_IsAvailable; }
    void StopVFX();  // returns it to the pool at once
    void SetConstantRotation();
    void SetConstantWorldRotation();

    void Start() override;
    void Update() override;

protected:
    void Take(SceneObject* home);  // remembers the object to which it returns
    void Run(float seconds);       // shows it for so many seconds
    virtual void Expire();         // called when its time is over
    virtual void GoHome();

    bool m_IsAvailable = true;
    Ref<SceneObject> m_originalTransform;
    glm::quat m_localRot{1, 0, 0, 0}, m_WorldRot{1, 0, 0, 0};
};

// An idle effect of this name from the pool. Null if there is none.
template <class Effect>
Effect* IdleIn(std::vector<Ref<Effect>>& pool, std::string_view look) {
    std::erase_if(pool, [](auto& effect) { return !effect; });
    auto idle = std::ranges::find_if(
        pool, [&](auto& effect) { return effect->IsAvailable() && effect->Object().name == look; });
    return idle == pool.end() ? nullptr : idle->Get();
}
