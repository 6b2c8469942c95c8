#pragma once
#include <string>

#include "engine/base/Color.h"
#include "engine/base/Ptr.h"
#include "engine/scene/SceneObject.h"
#include "fight/FightTypes.h"
#include "fight/moves/ZELTDeck.h"

class CharacterDetails;
class QuickCharacterController;

// One robot as it is built for a fight. Parts that the body lacks are null. A robot that isn't drawn has only a torso.
class RobotConfig {
public:
    explicit RobotConfig(const Ptr<CharacterDetails>& RobInfo);
    virtual ~RobotConfig() = default;

    const Ptr<CharacterDetails>& RobotInformation() const { return m_objRobotInfo; }

    std::string Robot_Name;
    Ptr<CharacterDetails> m_objRobotInfo;
    eRobotType m_ePlayerType = eRobotType::NONE;
    ZELTDeckObjectCollection m_CurrentDeck;
    DeckFeel m_feel;                                 // how the moves that all robots share differ for this robot
    Ref<QuickCharacterController> m_charController;  // empty if the robot isn't drawn

    Ref<SceneObject> Torso;
    Ref<SceneObject> Pelvis, Neck, L_Arm, R_Arm, L_Leg, R_Leg, Head, Chest, L_UpperArm, R_UpperArm, L_Forearm,
        R_Forearm, RO_Neck, RO_UpperArm;
    Ref<SceneObject> R_Hand_Weapon, L_Hand_Weapon, R_Clavicle_Weapon, L_Clavicle_Weapon, UpperSpine_Weapon,
        L_Forearm_Weapon, Spine2_Weapon, Weapon1, Weapon2;
};
