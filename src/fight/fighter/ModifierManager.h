#pragma once
#include <vector>

#include "engine/scene/Component.h"

// The props and torn parts that moves bring into a fight.
class ModifierManager : public Component {
public:
    void DisableAllModifiers();

    std::vector<Ref<SceneObject>> m_modifiers;
};
