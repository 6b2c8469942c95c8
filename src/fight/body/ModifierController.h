#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/Ptr.h"
#include "engine/scene/Component.h"
#include "fight/vfx/VFXTypes.h"

namespace engine {
class Material;
}

class AnimationController;
enum class eAudioSource : int;

// Props and torn parts. "_player" is the form for the player's robot.
ENUM(eModifierTypes, NONE, Scrapyard_Ripoff_3_LHand_mod, Scrapyard_Ripoff_3_RHand_mod,
     Scrapyard_Ripoff_3_LHand_mod_player, Scrapyard_Ripoff_3_RHand_mod_player, Scrapyard_Ripoff_3_Head_mod,
     Scrapyard_Ripoff_3_Head_mod_player, Scrapyard_Ripoff_2_LHand_mod, Scrapyard_Ripoff_2_RHand_mod,
     Scrapyard_Ripoff_2_LHand_mod_player, Scrapyard_Ripoff_2_RHand_mod_player, Underground_RipOff_1_RHand_mod,
     Underground_RipOff_1_RHand_mod_player, TitleVictory_1_mod, Hitech_RipOff_3_Head_mod,
     Hitech_RipOff_3_Head_mod_player, Underground_RipOff_1_Head_mod, Underground_RipOff_1_Head_mod_player,
     Underground_RipOff_3_Head_mod, Underground_RipOff_3_Head_mod_player, Combat_RipOff_1_Head_mod,
     Combat_RipOff_1_Head_mod_player, Zaduzod_RipOff_3_Head_mod, Zaduzod_RipOff_3_Head_mod_player,
     Precision_RipOff_2_Head_mod, Precision_RipOff_2_Head_mod_player, Scrapyard_RipOff_3_Head_mod,
     Scrapyard_RipOff_3_Head_mod_player, Precision_RipOff_3_Head_mod, Precision_RipOff_3_Head_mod_player,
     Hitech_RipOff_2_Head_mod, Hitech_RipOff_2_Head_mod_player, Underground_RipOff_2_Head_mod,
     Underground_RipOff_2_Head_mod_player, Zaduzod_RipOff_2_Head_mod, Zaduzod_RipOff_2_Head_mod_player,
     Scrapyard_RipOff_1_Head_mod, Scrapyard_RipOff_1_Head_mod_player, Precision_RipOff_1_Head_mod,
     Precision_RipOff_1_Head_mod_player, Combat_RipOff_2_Head_mod, Combat_RipOff_2_Head_mod_player,
     Combat_RipOff_3_Head_mod, Combat_RipOff_3_Head_mod_player, Hitech_RipOff_1_Head_mod,
     Hitech_RipOff_1_Head_mod_player, Gravecaller_Zaduzod_SpecialMoves_6_Weapon_mod,
     Gravecaller_Zaduzod_SpecialMoves_6_Weapon_mod_player, Hitech_RipOff_4_Head_mod, Hitech_RipOff_4_Head_mod_player,
     Precision_RipOff_5_Head_mod, Precision_RipOff_5_Head_mod_player, Scrapyard_RipOff_4_Head_mod,
     Scrapyard_RipOff_4_Head_mod_player, Underground_RipOff_4_Head_mod, Underground_RipOff_4_Head_mod_player,
     Underground_RipOff_5_Head_mod, Underground_RipOff_5_Head_mod_player, Underground_RipOff_6_Head_mod,
     Underground_RipOff_6_Head_mod_player, Hitech_RipOff_5_Head_mod, Hitech_RipOff_5_Head_mod_player,
     Scrapyard_Ripoff_5_RHand_mod, Scrapyard_Ripoff_5_RHand_mod_player, Zaduzod_RipOff_5_Head_mod,
     Zaduzod_RipOff_5_Head_mod_player, Zaduzod_RipOff_5_LHand_mod, Zaduzod_RipOff_5_RHand_mod,
     Zaduzod_RipOff_5_LHand_mod_player, Zaduzod_RipOff_5_RHand_mod_player, Unique_Wolmar_RipOff_Head_mod,
     Unique_Wolmar_RipOff_Head_mod_player, ScoopPowerslam_Table, DivingElbowDrop_Chair = 74, Ladder_Break = 103,
     MAX = 162)
ENUM(eModifierState, NONE, ENABLE, DISABLE, Clip_1, Clip_2, Clip_3, Clip_4, EFFECT_ONLY, Clip_5, Clip_6, MAX)
ENUM(eModifierHelpers, None, Mod_00, Mod_01, Mod_02, Mod_03, Mod_04, Mod_05, Mod_06, Mod_07, Mod_08, Mod_09, Mod_10,
     Mod_11, Mod_12, Mod_13, Mod_14, Mod_15)

struct ModifierVFXConfig {
    eVFXName m_VFX{};
    eModifierHelpers m_Helper{};
    glm::vec3 m_Offset{0, 0, 0};
    bool m_OrientAsParent = false, m_isSticky = false;
};
struct ModifierTrnsConfig {
    eModifierHelpers m_Helper{};
    Ref<SceneObject> m_ModifierTransform;
};

struct ModifierState {
    eModifierState m_state = eModifierState::NONE;
    bool m_disableOnFinish = false;
    eAudioSource m_audioChannel = eAudioSource(-1);
    std::string m_audioKey, m_audioKey_OnCage;  // the second is for fights in a cage, and may be empty
    eVFXName m_hitVfx = eVFXName::None;
    glm::vec3 m_hitEffectOffset{0, 0, 0};
    std::vector<ModifierVFXConfig> m_VFXConfigList;
};
struct ModifierObject {
    eModifierTypes m_type = eModifierTypes::NONE;
    std::vector<ModifierState> m_state;
    glm::vec3 m_position{0, 0, 0}, m_rotation{0, 0, 0};
};

// A torn part, a weapon or a prop that moves together with the robots.
class ModifierController : public Component {
public:
    eModifierTypes m_type = eModifierTypes::NONE;
    std::string m_animIdentifier;  // put before the names of clips: "Opp_" for mirrored ones, otherwise empty
    std::vector<ModifierTrnsConfig> m_ModifierTransList;
    Ptr<engine::Material> m_mat;
    bool m_firstTime = true;  // the material is still shared with other objects

    void SetState(const ModifierObject& object, const ModifierState& state, AnimationController* controller,
                  bool _instantiatematerial);
    void SetState(eModifierTypes type, const ModifierState& state, AnimationController* controller,
                  bool _instantiatematerial);
    void EnableModifier(glm::vec3 position, glm::vec3 rotation, AnimationController* controller,
                        bool _instantiatematerial);
    void PlayAnim(const ModifierState& state);
    void PlayEffects(const ModifierState& state);
    void DisableModifier();
    std::vector<Ref<SceneObject>> GetModiferHelperTrns(eModifierHelpers helper) const;
    void SetMesh(AnimationController* controller);
    void DisableMesh(AnimationController* controller);

private:
    void BeginAt(SceneObject& torn);
    void Enter(const ModifierState& state, glm::vec3 position, glm::vec3 rotation, bool placesItself,
               AnimationController* controller, bool _instantiatematerial);
    std::optional<glm::vec3> tornAt_;  // where the victim's part was torn off, on the floor
};
