#pragma once
#include <vector>

#include "fight/vfx/PooledEffect.h"
#include "fight/vfx/VFXTypes.h"

namespace engine {
class Particles;
}

// Clouds that are started together.
struct StructEmissiondata {
    std::vector<Ref<engine::Particles>> m_ParicalObjectList;
};

// An effect of the older engine, as its manager keeps it.
class VFXObject : public PooledEffect {
public:
    void Init(SceneObject* managerParent, eVFXName a_vfxName);
    void Play(SceneObject* startPoint, int a_mirror, glm::vec3 a_positionOffset, bool isSticky,
              float _overriddenKillTime, int _orientAsParent);

    eVFXName m_VFXName = eVFXName::None;
    eVFXType m_type = eVFXType::None;
    std::vector<StructEmissiondata> m_EmissionList;

private:
    void GoHome() override;
    void Expire() override { GoHome(); }
};
