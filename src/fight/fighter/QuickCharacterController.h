#pragma once
#include "engine/scene/Component.h"

// The drawn model of a robot, as far as the rules turn it on and off.
class QuickCharacterController : public Component {
public:
    void EnableDisableMeshRender(bool enable);
    bool IsMeshVisible() const { return isMeshVisible_; }

    bool m_isPlayer = false;

private:
    bool isMeshVisible_ = true;
};
