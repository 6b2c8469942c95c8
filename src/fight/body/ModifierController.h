#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Ptr.h"
#include "engine/scene/Component.h"
#include "fight/body/ModifierTypes.h"
#include "fight/vfx/VFXTypes.h"

class AnimationController;
enum class eAudioSource : int;
namespace engine {
class Material;
}

// An effect at the modifier's named points.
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

// What a modifier is to do, and what is heard and seen then.
struct ModifierState {
    eModifierState m_state = eModifierState::NONE;
    bool m_disableOnFinish = false;
    eAudioSource m_audioChannel = eAudioSource(-1);
    std::string m_audioKey, m_audioKey_OnCage;  // the second in a cage, when there is one
    eVFXName m_hitVfx = eVFXName::None;
    glm::vec3 m_hitEffectOffset{0, 0, 0};
    std::vector<ModifierVFXConfig> m_VFXConfigList;
};
struct ModifierObject {
    eModifierTypes m_type = eModifierTypes::NONE;
    std::vector<ModifierState> m_state;
    glm::vec3 m_position{0, 0, 0}, m_rotation{0, 0, 0};
};

// A torn part, a weapon or a prop that moves in step with the fighters. Torn parts take the victim's own solids; others
// come with their own material, and mirrored clips for the opponent.
class ModifierController : public Component {
public:
    eModifierTypes m_type = eModifierTypes::NONE;
    std::string m_animIdentifier;  // "Opp_" while it plays mirrored
    std::vector<ModifierTrnsConfig> m_ModifierTransList;
    Ptr<engine::Material> m_mat;
    bool m_firstTime = true;  // its material is not its own yet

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
    void SetMesh(AnimationController* controller);      // the victim's part moves over, from where it was
    void DisableMesh(AnimationController* controller);  // and its own is hidden

private:
    void BeginAt(SceneObject& torn);
    void Enter(const ModifierState& state, glm::vec3 position, glm::vec3 rotation, bool placesItself,
               AnimationController* controller, bool _instantiatematerial);
    std::optional<glm::vec3> tornAt_;  // on the floor below the victim's part
};
