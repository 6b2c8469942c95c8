#pragma once
#include "engine/base/Event.h"

// Stops the start when the makers require a newer version, or asks when they only offer one.
class ForceUpdateManager : public engine::Tracked {
public:
    void InitForceUpdate();

    bool m_GameUpdateCheckCompleted = false;

private:
    void Ask();
};
