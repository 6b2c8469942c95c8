#pragma once
#include <string>

#include "progression/PartTaken.h"

// What the last fight of an alliance event has brought to the season, line by line.
struct AllianceProgressDisplay {
    int PointsBase = 0;          // for the win, with the alliance's multiplier
    int PointsHeadliner = 0;     // for the season's stars among the player's robots
    int PointsBonus = 0;         // for the maps that he has finished before
    int PointsComplete = 0;      // for the end of the map
    float PointsMultiplier = 1;  // of the alliance
    int DifficultyIndex = 0;     // of the map
    std::string MapName;         // as on its card
    bool IsForDamage = false;    // to an opponent of all members, whoever has won
    double SeasonScore = 0;      // the alliance's, before the fight

    // Who has worn the opponent down before has had his part for that. The end of a map belongs to the last blow.
    void TakePart(PartTaken part) { PointsBase = part.Of(PointsBase), PointsHeadliner = part.Of(PointsHeadliner); }
    int Total() const { return PointsBase + PointsHeadliner + PointsBonus + PointsComplete; }
};
