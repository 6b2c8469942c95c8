#pragma once
#include "engine/scene/Component.h"

namespace engine {

// While a panel with this component is fully visible, no widgets are drawn below it.
class UIAlone : public Component {
public:
    static const SceneObject* Panel() { return panel_.Get(); }  // null if there is none
    void Enabled() override { panel_ = &Object(); }
    void Disabled() override { panel_ = nullptr; }

private:
    static inline Ref<SceneObject> panel_;
};

}  // namespace engine
