#include "fight/vfx/ZELTVFXManager.h"

#include "fight/vfx/EffectBook.h"

Ref<ZELTVFXManager> ZELTVFXManager::instance_;

std::vector<StructZELTVFXData> ZELTVFXManager::ShippedEffects() {
    using enum eVfxNames;
    return {{tiny_attack, "tiny_attack"},
            {small_attack, "small_attack"},
            {medium_attack, "medium_attack"},
            {heavy_attack, "heavy_attack"},
            {heavy_attack1, "heavy_attack"},
            {super_heavy_attack, "super_heavy_attack"},
            {extreme_attack, "super_heavy_attack"},
            {block_spark_2, "block_spark"},
            {block_spark_3, "block_spark"},
            {block_spark_2_flip, "block_spark"},
            {block_spark_3_flip, "block_spark"},
            {trail_effect1, "trail"},
            {trail_effect2, "trail"},
            {trail_effect3, "trail"},
            {trail_effect4, "trail"},
            {trail_effect4_miss, "trail_miss"},
            {ripoff_short_circuit, "short_circuit"},
            {fall_impact_dust, "fall_dust"},
            {fall_impact_dust_1, "fall_dust"},
            {fall_impact, "fall_impact"},
            {Small_Attack_1, "small_attack"},
            {Medium_Attack_1, "medium_attack"},
            {Super_Heavy_Attack_1, "super_heavy_attack"},
            {thruster, "thruster"}};
}

void ZELTVFXManager::Start() { instance_ = this; }

void ZELTVFXManager::Destroyed() {
    if (instance_.Get() == this || !instance_) instance_ = nullptr;
    m_VFXPool.clear();
}

ZELTVFXObject* ZELTVFXManager::Create(const StructZELTVFXData& data) {
    const EffectBook::Effect* effect = EffectBook::Get().Find(data.m_VFXPrefab);
    SceneObject* object = EffectBook::Get().Build(data.m_VFXPrefab, &Object());
    if (!object) return nullptr;
    auto* played = object->Add<ZELTVFXObject>();
    played->Behave(*effect);
    played->m_setLocalPositionToZero = effect->Is("centred");
    played->m_setYPositionToZero = effect->Is("grounded");
    return played;
}

void ZELTVFXManager::PlayVFX(eVfxNames a_vfxName, SceneObject* bodyPart, glm::vec3 position, glm::quat rotation,
                             bool isSticky, float _overriddenKillTime, bool destroyAfterPlay) {
    auto data = std::find_if(m_VFXList.begin(), m_VFXList.end(), [&](auto& d) { return d.m_strVFXName == a_vfxName; });
    if (data == m_VFXList.end()) return;
    ZELTVFXObject* object = IdleIn(m_VFXPool, data->m_VFXPrefab);
    if (!object) {
        object = Create(*data);
        if (!object) return;
        if (!destroyAfterPlay) m_VFXPool.push_back(object);
    }
    object->Init(&Object(), a_vfxName);
    object->Play(bodyPart, position, rotation, isSticky, _overriddenKillTime, destroyAfterPlay);
}

int ZELTVFXManager::GetAvailableVFXCountOfType(eVfxNames _VFXType) const {
    return int(std::count_if(m_VFXPool.begin(), m_VFXPool.end(), [&](auto& object) {
        return object && object->IsAvailable() && object->m_VFXName == _VFXType;
    }));
}

void ZELTVFXManager::RemoveObject(ZELTVFXObject* _object) {
    std::erase_if(m_VFXPool, [&](auto& object) { return object.Get() == _object; });
}

void ZELTVFXObject::Init(SceneObject* managerParent, eVfxNames a_vfxName) {
    Take(managerParent);
    m_VFXName = a_vfxName;
}

void ZELTVFXObject::Play(SceneObject* bodyPart, glm::vec3 position, glm::quat rotation, bool isSticky,
                         float _overriddenKillTime, bool destroyAfterPlay) {
    m_IsAvailable = false, isUnique_ = destroyAfterPlay;
    transform().SetPosition(position);
    transform().SetRotation(rotation);
    if ((m_isSticky || isSticky) && bodyPart) Object().SetParent(bodyPart);
    if (m_setLocalPositionToZero) transform().SetLocalPosition({0, 0, 0});
    else if (m_setYPositionToZero) transform().SetPosition({position.x, 0, position.z});
    Run(destroyAfterPlay || _overriddenKillTime == ZELTVFXManager::OwnKillTime ? m_KillTime : _overriddenKillTime);
}

void ZELTVFXObject::GoHome() { isUnique_ ? Destroy(&Object()) : PooledEffect::GoHome(); }

// The effect is destroyed if it was to play only once, or if there are enough idle ones of its kind.
void ZELTVFXObject::Expire() {
    auto* manager = ZELTVFXManager::Instance();
    bool tooMany = manager && manager->GetAvailableVFXCountOfType(m_VFXName) >= ZELTVFXManager::MostIdle;
    if (!tooMany && !isUnique_) return PooledEffect::Expire();
    if (manager) manager->RemoveObject(this);
    Destroy(&Object());
}
