#pragma once
#include "engine/base/Event.h"

// If the developers require a newer version, stops the start of the game. If they only offer one, asks the player.
class ForceUpdateManager : public engine::Tracked {
public:
    void InitForceUpdate();

    void Decide(bool isWhole);  // `isWhole`: the popup's pictures and texts are loaded

    bool m_GameUpdateCheckCompleted = false;

private:
    bool isDecided_ = false;
    void Ask();
};
