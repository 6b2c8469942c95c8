#pragma once
#include "fight/FightTypes.h"
#include "fight/vfx/PooledEffect.h"

// An effect of the robot fight, as its manager keeps it.
class ZELTVFXObject : public PooledEffect {
public:
    void Init(SceneObject* managerParent, eVfxNames a_vfxName);
    void Play(SceneObject* bodyPart, glm::vec3 position, glm::quat rotation, int a_mirror, bool isSticky,
              float _overriddenKillTime, bool destroyAfterPlay);

    eVfxNames m_VFXName = eVfxNames::none;
    bool m_setLocalPositionToZero = false;  // exactly on the part
    bool m_setYPositionToZero = false;      // on the ground

private:
    void Expire() override;
    bool isUnique_ = false;
};
