#pragma once
#include "engine/scene/Component.h"

namespace engine {

// Put this on a panel with a 3D scene and a frame. While the panel is fully visible, only the scene is drawn below it,
// no other widgets.
class UIAlone : public Component {
public:
    static const SceneObject* Panel() { return panel_.Get(); }  // null if there is none
    void Enabled() override { panel_ = &Object(); }
    void Disabled() override { panel_ = nullptr; }

private:
    static inline Ref<SceneObject> panel_;
};

}  // namespace engine
