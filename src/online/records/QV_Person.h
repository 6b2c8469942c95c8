#pragma once
#include <string>

#include "engine/base/Ptr.h"

struct QV_GameData;
struct QV_ProfileScores;

// Somebody as others see him, wherever his name stands: in a list, on a board, on one side of a fight.
struct QV_Person {
    std::string userName, firstName, lastName;
    std::string name;  // to show
    std::string email, country, clanId;
    std::string picUrl;              // of his account beside the game. Told on, never fetched: docs/design.md says why
    std::string customData, extras;  // packed by the save system
    bool bLocked = false, bIsBot = false;
    Ptr<QV_GameData> gameData;
    Ptr<QV_ProfileScores> profileScores;

    bool IsMatched(const std::string& userName) const;
};
