#pragma once
#include "engine/base/Tracked.h"

// Boosts that an alliance shares. They come with the alliances.
class AllianceBoostManager : public engine::Tracked {
public:
    void Update() {}
};
