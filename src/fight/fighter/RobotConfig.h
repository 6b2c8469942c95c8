#pragma once
#include <string>

#include "engine/base/Color.h"
#include "engine/base/Ptr.h"
#include "engine/scene/SceneObject.h"
#include "fight/FightTypes.h"
#include "fight/moves/ZELTDeck.h"

class CharacterDetails;
class QuickCharacterController;
namespace engine {
class Texture;
}

// One robot as it is built for a fight: its definition, its moves and the parts of its body. Parts that the body lacks
// are empty; a robot that nobody draws has only its torso.
class RobotConfig {
public:
    explicit RobotConfig(const Ptr<CharacterDetails>& RobInfo);
    virtual ~RobotConfig() = default;

    const Ptr<CharacterDetails>& RobotInformation() const { return m_objRobotInfo; }

    // --- how the drawn body looks. A robot that nobody draws has nothing to change.
    void SetBuffAllBodyColor(const Color& color);  // an ability shows on it; each takes the one before away
    void SetBuffTorsoColor(const Color& color);
    void SetBuffHandColor(const Color& color);
    void ResetBuffAllBodyDefaultColor();
    void AttachCubMapto3DRobot(const Ptr<const engine::Texture>& reflection);
    void SetRobotLightProbes(SceneObject* root);  // the layer of robots
    // On the materials of that part, by their names: a picture of the skin or of the damage, and the lamps' colour.
    void ApplyTextureToTorso(const Ptr<const engine::Texture>& t, const Color& c, eRobotMaterialType type) {
        Apply(Torso, "_torso", t, c, type);
    }
    void ApplyTextureToHead(const Ptr<const engine::Texture>& t, const Color& c, eRobotMaterialType type) {
        Apply(Neck, "_head", t, c, type);
    }
    void ApplyTextureToLeftArm(const Ptr<const engine::Texture>& t, const Color& c, eRobotMaterialType type) {
        Apply(L_Arm, "_hands", t, c, type);
    }
    void ApplyTextureToRightArm(const Ptr<const engine::Texture>& t, const Color& c, eRobotMaterialType type) {
        Apply(R_Arm, "_hands", t, c, type);
    }
    void ApplyTextureToLeftLeg(const Ptr<const engine::Texture>& t, const Color& c, eRobotMaterialType type) {
        Apply(L_Leg, "_legs", t, c, type);
    }
    void ApplyTextureToRightLeg(const Ptr<const engine::Texture>& t, const Color& c, eRobotMaterialType type) {
        Apply(R_Leg, "_legs", t, c, type);
    }

    std::string Robot_Name;
    Ptr<CharacterDetails> m_objRobotInfo;
    eRobotType m_ePlayerType = eRobotType::NONE;
    ZELTDeckObjectCollection m_CurrentDeck;
    Ref<QuickCharacterController> m_charController;

    Ref<SceneObject> Torso;  // the root, on which the fighter stands
    Ref<SceneObject> Pelvis, Neck, L_Arm, R_Arm, L_Leg, R_Leg, Head, Chest, L_UpperArm, R_UpperArm, L_Forearm,
        R_Forearm, RO_Neck, RO_UpperArm;
    Ref<SceneObject> R_Hand_Weapon, L_Hand_Weapon, R_Clavicle_Weapon, L_Clavicle_Weapon, UpperSpine_Weapon,
        L_Forearm_Weapon, Spine2_Weapon, Weapon1, Weapon2;

private:
    static void Apply(const Ref<SceneObject>& branch, std::string_view marker,
                      const Ptr<const engine::Texture>& texture, const Color& color, eRobotMaterialType type);
};
