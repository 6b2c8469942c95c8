#include "fight/vfx/VFXManager.h"

#include "fight/vfx/EffectBook.h"

Ref<VFXManager> VFXManager::instance_;

std::vector<StructVFXData> VFXManager::ShippedEffects() {
    using enum eVFXName;
    return {{Weak, "small_attack"},
            {Medium, "medium_attack"},
            {Heavy, "heavy_attack"},
            {Block, "block_spark"},
            {Arena_Sparkles, "fountain"},
            {Arena_Smoke, "steam"},
            {Arena_Fire, "fire"},
            {Arena_Confetti, "confetti"},
            {Arena_Money, "money"},
            {FX_Ground_Impact_Normal, "fall_dust"},
            {FX_Ground_Impact_Heavy, "fall_impact"},
            {FX_Ground_Impact_Light, "fall_dust"}};
}

void VFXManager::Start() { instance_ = this; }
void VFXManager::Destroyed() {
    instance_ = nullptr;
    m_VFXPool.clear();
}

void VFXManager::PlayVFX(eVFXName a_vfxName, SceneObject* startPoint, int a_mirror, glm::vec3 a_positionOffset,
                         bool isSticky, float _overriddenKillTime, int _orientAsParent) {
    auto data = std::find_if(m_VFXList.begin(), m_VFXList.end(), [&](auto& d) { return d.m_strVFXName == a_vfxName; });
    if (data == m_VFXList.end() || !startPoint) return;
    VFXObject* object = IdleIn(m_VFXPool, data->m_VFXPrefab);
    if (!object) {
        SceneObject* made = EffectBook::Get().Build(data->m_VFXPrefab, &Object());
        if (!made) return;
        object = made->Add<VFXObject>();
        object->Behave(*EffectBook::Get().Find(data->m_VFXPrefab));
        m_VFXPool.push_back(object);
    }
    object->Init(&Object(), a_vfxName);
    object->Play(startPoint, a_mirror, a_positionOffset, isSticky, _overriddenKillTime, _orientAsParent);
}

void VFXManager::PlayVFX(eVFXName a_vfxName, const std::vector<Ref<SceneObject>>& startPointList, int a_mirror,
                         glm::vec3 a_positionOffset, bool isSticky, float _overriddenKillTime, int _orientAsParent) {
    for (auto& point : startPointList)
        PlayVFX(a_vfxName, point.Get(), a_mirror, a_positionOffset, isSticky, _overriddenKillTime, _orientAsParent);
}

void VFXObject::Init(SceneObject* managerParent, eVFXName a_vfxName) {
    Take(managerParent);
    m_VFXName = a_vfxName;
}

void VFXObject::Play(SceneObject* startPoint, int a_mirror, glm::vec3 a_positionOffset, bool isSticky,
                     float _overriddenKillTime, int _orientAsParent) {
    m_IsAvailable = false;
    glm::vec3 from = startPoint->transform.Position(), at = from + a_positionOffset * float(-a_mirror);
    if (a_mirror == 1) at = from + a_positionOffset * glm::vec3(-1, 1, 1);
    if (m_VFXName >= eVFXName::FX_Ground_Impact_Normal && m_VFXName <= eVFXName::FX_Ground_Impact_Light)
        at = {from.x, 0, from.z};
    transform().SetPosition(at);
    transform().SetAngles({0, a_mirror == 1 ? 180.0f : 0.0f, 0});
    if (m_isSticky || isSticky) Object().SetParent(startPoint);
    if (_orientAsParent) transform().SetLocalAngles({0, 0, 0});
    Run(_overriddenKillTime == -1 ? m_KillTime : _overriddenKillTime);
}

void VFXObject::GoHome() {
    PooledEffect::GoHome();
    m_VFXName = eVFXName::None;
}
