#pragma once
#include "engine/scene/Component.h"

namespace engine {

// On a panel: while it is wholly shown, nothing that lies below it is drawn but the scene. For a scene with a frame.
class UIAlone : public Component {
public:
    static const SceneObject* Panel() { return panel_.Get(); }  // the one that is alone, or null
    void Enabled() override { panel_ = &Object(); }
    void Disabled() override { panel_ = nullptr; }

private:
    static inline Ref<SceneObject> panel_;
};

}  // namespace engine
