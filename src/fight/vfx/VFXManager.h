#pragma once
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "fight/vfx/PooledEffect.h"
#include "fight/vfx/VFXTypes.h"

class VFXObject : public PooledEffect {
public:
    void Init(SceneObject* managerParent, eVFXName a_vfxName);
    void Play(SceneObject* startPoint, int a_mirror, glm::vec3 a_positionOffset, bool isSticky,
              float _overriddenKillTime, int _orientAsParent);

    eVFXName m_VFXName = eVFXName::None;

private:
    void GoHome() override;
    void Expire() override { GoHome(); }
};

struct StructVFXData {
    eVFXName m_strVFXName{};
    std::string m_VFXPrefab;  // the effect's name in the EffectBook
};

// Plays the effects of arenas, weapons and props. ZELTVFXManager plays those of robots.
class VFXManager : public Component {
public:
    static VFXManager* Instance() { return instance_.Get(); }

    // `a_mirror`: 1 mirrors the offset and turns the effect round, -1 doesn't. `_overriddenKillTime`: seconds until the
    // effect ends; -1: its usual time.
    void PlayVFX(eVFXName a_vfxName, SceneObject* startPoint, int a_mirror = -1, glm::vec3 a_positionOffset = {0, 0, 0},
                 bool isSticky = false, float _overriddenKillTime = -1, int _orientAsParent = 0);
    void PlayVFX(eVFXName a_vfxName, const std::vector<Ref<SceneObject>>& startPointList, int a_mirror,
                 glm::vec3 a_positionOffset, bool isSticky, float _overriddenKillTime, int _orientAsParent);

    void Start() override;
    void Destroyed() override;

    std::vector<StructVFXData> m_VFXList = ShippedEffects();
    std::vector<Ref<VFXObject>> m_VFXPool;

private:
    static std::vector<StructVFXData> ShippedEffects();
    static Ref<VFXManager> instance_;
};
