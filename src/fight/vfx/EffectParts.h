#pragma once
#include <string>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"

namespace engine {
class Particles;
}

// Small parts that effects in scenes carry. They run by themselves.

// A timed effect that gives its object back to the shared pool, or destroys it, when it is over.
class TimedEffect : public Component {
public:
    bool poolAfterComplete = true;
    float effectLength = 1;

    virtual void Initiate();
    virtual void Reset();
    virtual Routine WaitForCompletion();

protected:
    virtual void Begin() = 0;
    virtual void End() = 0;
};

class VisualEffect : public TimedEffect {
public:
    bool includeChildren = false;
    std::vector<Ref<engine::Particles>> particles;

protected:
    void Begin() override;
    void End() override;
};

class Effect : public TimedEffect {
public:
    Event<> OnInitiate, OnReset;

protected:
    void Begin() override { OnInitiate(); }
    void End() override { OnReset(); }
};

// Pops from one size to another.
class ImpactEffectZELT : public Component {
public:
    float Duration = 0.25f;
    glm::vec3 StartScale{3, 3, 1}, EndScale{1, 1, 1};
    bool isEnable = true;
    float ElapsedTime = 0;
    float ScaleIncrementFactorInX = 0, ScaleIncrementFactorInY = 0;

    void SetEnable(bool enable);

    void Created() override;
    void Start() override { SetEnable(true); }
    void Update() override;
};

// Takes particles away once they have played.
class ParticleDestroyOnPlay : public Component {
public:
    Ref<engine::Particles> _Particles;
    bool m_Playing = false;

    void Update() override;

private:
    void DestroyParticle();
};

// Particles for moments of the menus, by what happens.
class ParticleController : public Component {
public:
    MEMBER_ENUM(eParticleTriggerState, NONE, LEVEL_UP, VAULT_CLOSE, MAX)
    struct eParticleData {
        eParticleTriggerState _TriggerState{};
        std::vector<Ref<engine::Particles>> _ParticleState;
        std::vector<std::string> _ResourcePath;
        bool _ShouldSpawn = false;
    };
    std::vector<Ref<engine::Particles>> _Particles;
};
