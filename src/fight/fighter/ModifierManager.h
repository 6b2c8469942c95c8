#pragma once
#include <vector>

#include "engine/scene/Component.h"

class AnimationController;
class ModifierController;
enum class eModifierTypes : int;
struct ModifierObject;
struct ModifierState;

// Props and torn parts that appear during moves. If the file of one is missing, nothing appears.
class ModifierManager : public Component {
public:
    static ModifierManager* Instance() { return instance_.Get(); }  // null outside a fight

    // The first overload sets the object's position, the second one leaves that to its clip. `_instantiatematerial`:
    // false if the object shows a torn part.
    void SetModifier(const ModifierObject& object, const ModifierState& state, AnimationController* controller,
                     bool _instantiatematerial);
    void SetModifier(eModifierTypes type, const ModifierState& state, AnimationController* controller,
                     bool _instantiatematerial);
    SceneObject* GetModifier(eModifierTypes type) const;  // null if it wasn't loaded yet
    SceneObject* LoadModifier(eModifierTypes type, AnimationController* controller, bool _instantiatematerial);
    void DisableAllModifiers();

    void Created() override;
    void Destroyed() override { m_modifiers.clear(); }

    std::vector<Ref<SceneObject>> m_modifiers;

private:
    static inline Ref<ModifierManager> instance_;
    ModifierController* Ready(eModifierTypes type, AnimationController* controller, bool _instantiatematerial);
};
