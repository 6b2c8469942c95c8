#pragma once
#include <string>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/scene/Component.h"
#include "fight/vfx/VFXTypes.h"

class RobotPiece;

ENUM(eWeaponHelpers, None, Wea_00, Wea_01, Wea_02, Wea_03, Wea_04, Wea_05, Wea_06, Wea_07, Wea_08, Wea_09, Wea_10)
ENUM(eRipOff, Head, LeftHand, RightHand, LeftLeg, RightLeg)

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

// A weapon or a torn part that hangs on a robot's joint for a while.
class WeaponScript : public Component {
public:
    std::string m_boneName, m_oppBone;  // the joint on the player's robot, and on the opponent's
    bool m_allowMirror = true;
    bool isPlayingOnReactTant = false;  // mirrors the weapon; on the opponent, this undoes `m_allowMirror`
    bool m_isPlayer = false, m_isPlaying = false;
    float m_AnimTime = 0;
    std::string m_strAnimName;
    std::vector<Ref<RobotPiece>> m_meshes;
    std::vector<WeaponTrnsConfig> m_WeaponTransList;

    void SetParent(SceneObject* bone, bool isPlayer);  // without a joint, it only hides the weapon
    void MeshVisible(bool visible);
    const std::string& GetWeaponBoneName(bool isPlayer) const { return isPlayer ? m_boneName : m_oppBone; }
    void SetMesh(SceneObject* bone, bool isPlayer, eRipOff part);
    void PlayAnim(bool showMeshes);
    void StopAnim();
    SceneObject* GetWpnVFXTransform(eWeaponHelpers helper);
    void FindMeshes();
    std::string TranslateToAnimNames() const { return "default"; }

    void FixedUpdate() override;

private:
    Routine Reveal();
};

// Copies the solids of a robot's joints to the joints of a torn part.
namespace TornPart {

void Copy(SceneObject& from, SceneObject* to);
void CopyArm(SceneObject& arm, SceneObject& into, bool right);
void CopyHead(SceneObject& neck, SceneObject& into);

}  // namespace TornPart
