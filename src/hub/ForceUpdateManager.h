#pragma once
#include "engine/base/Event.h"

// Stops the start when the makers require a newer version, or asks when they only offer one.
class ForceUpdateManager : public engine::Tracked {
public:
    void InitForceUpdate();

    void Decide(bool isWhole);  // whether its pictures and texts are there

    bool m_GameUpdateCheckCompleted = false;

private:
    bool isDecided_ = false;
    void Ask();
};
