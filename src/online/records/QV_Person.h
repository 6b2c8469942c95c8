#pragma once
#include <string>

#include "engine/base/Ptr.h"

struct QV_GameData;
struct QV_ProfileScores;

// A user as other players see them: in a list, on a leaderboard, or on one side of a fight.
struct QV_Person {
    std::string userName, firstName, lastName;
    std::string name;
    std::string email, country, clanId;
    std::string picUrl;              // of the user's social account; never fetched: docs/design.md says why
    std::string customData, extras;  // texts that other parts of the game pack and read
    bool bLocked = false, bIsBot = false;
    Ptr<QV_GameData> gameData;
    Ptr<QV_ProfileScores> profileScores;

    bool IsMatched(const std::string& userName) const;
};
