#include "fight/body/PartTemplate.h"
#include "fight/body/RobotPiece.h"
#include "fight/body/WeaponScript.h"
#include "fight/fighter/QuickCharacterController.h"
#include "fight/vfx/VFXManager.h"

SceneObject* QuickCharacterController::GetNodeForWeapon(std::string_view boneName) const {
    for (auto& node : m_weaponNodes)
        if (node && node->name == boneName) return node.Get();
    return nullptr;
}

SceneObject* QuickCharacterController::JointOf(const WeaponScript& weapon) const {
    return GetNodeForWeapon(weapon.GetWeaponBoneName(m_isPlayer));
}

SceneObject* QuickCharacterController::FindWeapon(std::string_view name) const {
    for (auto& weapon : m_weaponsList)
        if (weapon && weapon->name == name) return weapon.Get();
    return nullptr;
}

SceneObject* QuickCharacterController::LoadWeapon(const std::string& name) {
    SceneObject* weapon = name.empty() ? nullptr : PartTemplate::Build("06_RobotAssets/Animations/Weapons/" + name);
    if (weapon) weapon->GetOrAdd<WeaponScript>()->FindMeshes();
    return weapon;
}

// Loads a weapon if necessary. Null if there is none of that name.
WeaponScript* QuickCharacterController::ReadyWeapon(const std::string& name) {
    SceneObject* weapon = FindWeapon(name);
    if (!weapon) {
        weapon = LoadWeapon(name);
        if (!weapon) return nullptr;
        m_weaponsList.push_back(weapon);
    }
    return weapon->Get<WeaponScript>();
}

void QuickCharacterController::EnableWeapon(const std::string& name, bool mirror,
                                            const std::vector<WeaponVFXConfig>& effects) {
    WeaponScript* weapon = ReadyWeapon(name);
    if (!weapon) return;
    weapon->Object().SetActive(true);
    if (auto* manager = VFXManager::Instance())
        for (const WeaponVFXConfig& effect : effects)
            manager->PlayVFX(effect.m_VFX, weapon->GetWpnVFXTransform(effect.m_Helper), mirror ? 1 : -1,
                             effect.m_Offset, effect.m_isSticky);
    weapon->MeshVisible(false);
    weapon->SetParent(JointOf(*weapon), m_isPlayer);
    weapon->PlayAnim(true);
}

void QuickCharacterController::DisableWeapon(const std::string& name) {
    SceneObject* weapon = FindWeapon(name);
    if (!weapon) return;
    weapon->Get<WeaponScript>()->StopAnim();
    weapon->SetActive(false);
    Destroy(weapon->FindChild("FX_Ripoff_BodyPart"));
}

void QuickCharacterController::StartRipOffAnimation(const std::string& name, eRipOff part) {
    bool isNew = !FindWeapon(name);
    WeaponScript* torn = ReadyWeapon(name);
    if (!torn) return;
    if (isNew) torn->SetMesh(JointOf(*torn), m_isPlayer, part);
    torn->Object().SetActive(true);
    torn->FindMeshes();
    torn->MeshVisible(false);
    torn->SetParent(JointOf(*torn), m_isPlayer);
    torn->PlayAnim(false);
}

void QuickCharacterController::EnableRipOffBodyPart(const std::string& name) {
    SceneObject* torn = FindWeapon(name);
    if (!torn) return;
    auto* script = torn->Get<WeaponScript>();
    if (SceneObject* bone = JointOf(*script))
        for (RobotPiece* piece : bone->GetAllInChildren<RobotPiece>(true))
            if (!piece->Object().IsBelow(torn)) piece->isLost = true;
    script->MeshVisible(true);
}

void QuickCharacterController::TakeBackTornParts() {
    for (auto& weapon : m_weaponsList)
        if (weapon) DisableWeapon(weapon->name);
    for (RobotPiece* piece : Object().GetAllInChildren<RobotPiece>(true))
        if (!piece->loose) piece->isLost = false;
}
