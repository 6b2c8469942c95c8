#pragma once
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "fight/FightTypes.h"
#include "fight/vfx/PooledEffect.h"

class ZELTVFXObject : public PooledEffect {
public:
    void Init(SceneObject* managerParent, eVfxNames a_vfxName);
    void Play(SceneObject* bodyPart, glm::vec3 position, glm::quat rotation, bool isSticky, float _overriddenKillTime,
              bool destroyAfterPlay);

    eVfxNames m_VFXName = eVfxNames::none;
    bool m_setLocalPositionToZero = false;  // plays exactly at the part of the body
    bool m_setYPositionToZero = false;      // plays on the ground

private:
    void Expire() override;
    void GoHome() override;
    bool isUnique_ = false;
};

struct StructZELTVFXData {
    eVfxNames m_strVFXName{};
    std::string m_VFXPrefab;
};

class ZELTVFXManager : public Component {
public:
    static ZELTVFXManager* Instance() { return instance_.Get(); }
    static constexpr float OwnKillTime = -1;
    static constexpr int MostIdle = 3;  // idle effects of one kind that are kept

    // A sticky effect moves with the part of the body.
    void PlayVFX(eVfxNames a_vfxName, SceneObject* bodyPart, glm::vec3 position, glm::quat rotation,
                 bool isSticky = false, float _overriddenKillTime = OwnKillTime, bool destroyAfterPlay = false);
    int GetAvailableVFXCountOfType(eVfxNames _VFXType) const;
    void RemoveObject(ZELTVFXObject* _object);

    void Start() override;
    void Destroyed() override;

    std::vector<StructZELTVFXData> m_VFXList = ShippedEffects();
    std::vector<Ref<ZELTVFXObject>> m_VFXPool;

private:
    static std::vector<StructZELTVFXData> ShippedEffects();
    ZELTVFXObject* Create(const StructZELTVFXData& data);
    static Ref<ZELTVFXManager> instance_;
};
