#pragma once
#include <algorithm>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "fight/vfx/EffectBook.h"

// An effect object that is used again and again: it plays for a while, then waits in its manager's pool.
class PooledEffect : public Component {
public:
    float m_KillTime = 1;                   // seconds until it goes back
    bool m_isSticky = false;                // always follows the part where it plays
    bool m_keepRotationFixed = false;       // holds the local rotation that it had when it was taken
    bool m_keepWorldRotationFixed = false;  // holds that in the world

    void Behave(const EffectBook::Effect& effect);  // as the book says
    bool IsAvailable() const { return m_IsAvailable; }
    void StopVFX();  // back to the pool at once
    void SetConstantRotation();
    void SetConstantWorldRotation();

    void Start() override;
    void Update() override;

protected:
    void Take(SceneObject* home);  // remembers where it goes back to
    void Run(float seconds);       // shows it for that long
    virtual void Expire();         // its time is over
    virtual void GoHome();

    bool m_IsAvailable = true;
    Ref<SceneObject> m_originalTransform;
    glm::quat m_localRot{1, 0, 0, 0}, m_WorldRot{1, 0, 0, 0};
};

// One that waits in the pool and looks like that; null: none.
template <class Effect>
Effect* IdleIn(std::vector<Ref<Effect>>& pool, std::string_view look) {
    std::erase_if(pool, [](auto& effect) { return !effect; });
    auto idle = std::ranges::find_if(
        pool, [&](auto& effect) { return effect->IsAvailable() && effect->Object().name == look; });
    return idle == pool.end() ? nullptr : idle->Get();
}
