#pragma once
#include "engine/base/Event.h"
#include "engine/scene/Component.h"

namespace engine {
class UIScrollView;
}

// Lets a clipped panel's content run upwards, as the credits do. It ends 200 units above its target, and stands on the
// target then.
class LerpPanel : public Component {
public:
    using OnFinished = Callback<>;

    static LerpPanel* Begin(SceneObject* go, glm::vec3 pos, float strength);
    static LerpPanel* current;  // whose callback runs

    glm::vec3 target{0, 0, 0}, offsetDistance{0, 0, 0};
    float speed = 10;
    OnFinished onFinished;

    void Update() override { AdvanceTowardsPosition(); }

protected:
    virtual void AdvanceTowardsPosition();
};
