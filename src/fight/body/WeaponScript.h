#pragma once
#include <string>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/scene/Component.h"
#include "fight/vfx/VFXTypes.h"

class RobotPiece;

ENUM(eWeaponHelpers, None, Wea_00, Wea_01, Wea_02, Wea_03, Wea_04, Wea_05, Wea_06, Wea_07, Wea_08, Wea_09, Wea_10)
ENUM(eRipOff, Head, LeftHand, RightHand, LeftLeg, RightLeg)  // the part that is torn off

// A named point of a weapon, and an effect that plays there.
struct WeaponTrnsConfig {
    eWeaponHelpers m_Helper{};
    Ref<SceneObject> m_WeaponTransform;
};
struct WeaponVFXConfig {
    eVFXName m_VFX{};
    eWeaponHelpers m_Helper{};
    glm::vec3 m_Offset{0, 0, 0};
    bool m_isSticky = false;
};

// A weapon or a torn part that hangs on a robot's joint for a while, and plays a clip of its own in the fixed steps.
class WeaponScript : public Component {
public:
    std::string m_boneName, m_oppBone;  // the joint on the player's robot, and on the opponent's
    bool m_allowMirror = true;
    bool isPlayingOnReactTant = false;  // the weapon is turned over once more, for both robots
    bool m_isPlayer = false, m_isPlaying = false;
    float m_AnimTime = 0;
    std::string m_strAnimName;  // the clip that is shown; empty: none
    std::vector<Ref<RobotPiece>> m_meshes;
    std::vector<WeaponTrnsConfig> m_WeaponTransList;

    void SetParent(SceneObject* bone, bool isPlayer);  // hangs it on this joint; does nothing without one
    void MeshVisible(bool visible);
    const std::string& GetWeaponBoneName(bool isPlayer) const { return isPlayer ? m_boneName : m_oppBone; }
    void SetMesh(SceneObject* bone, bool isPlayer, eRipOff part);  // copies the robot's own part at this joint
    void PlayAnim(bool showMeshes);
    void StopAnim();
    SceneObject* GetWpnVFXTransform(eWeaponHelpers helper);
    void FindMeshes();
    std::string TranslateToAnimNames() const { return "default"; }

    void FixedUpdate() override;

private:
    Routine Reveal();
};

// Copies the solids of one joint, and of the joints below it, to other joints, which are found by their names.
namespace TornPart {

void Copy(SceneObject& from, SceneObject* to);
void CopyArm(SceneObject& arm, SceneObject& into, bool right);
void CopyHead(SceneObject& neck, SceneObject& into);

}  // namespace TornPart
