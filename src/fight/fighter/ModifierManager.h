#pragma once
#include <vector>

#include "engine/scene/Component.h"

class AnimationController;
class ModifierController;
enum class eModifierTypes : int;
struct ModifierObject;
struct ModifierState;

// The props and torn parts that moves bring into a fight. Each is made when it is first asked for, and hidden between
// its uses; one without a file does nothing.
class ModifierManager : public Component {
public:
    static ModifierManager* Instance() { return instance_.Get(); }  // null outside a fight

    // With a place of its own, or where its clips put it. `_instantiatematerial` tells weapons from torn parts.
    void SetModifier(const ModifierObject& object, const ModifierState& state, AnimationController* controller,
                     bool _instantiatematerial);
    void SetModifier(eModifierTypes type, const ModifierState& state, AnimationController* controller,
                     bool _instantiatematerial);
    SceneObject* GetModifier(eModifierTypes type) const;  // null when it was not used yet
    SceneObject* LoadModifier(eModifierTypes type, AnimationController* controller, bool _instantiatematerial);
    void DisableAllModifiers();

    void Created() override { instance_ = this; }
    void Destroyed() override { m_modifiers.clear(); }

    std::vector<Ref<SceneObject>> m_modifiers;

private:
    static inline Ref<ModifierManager> instance_;
    ModifierController* Ready(eModifierTypes type, AnimationController* controller, bool _instantiatematerial);
};
