#pragma once
#include <string>

#include "progression/PartTaken.h"

// The points that the last fight of an alliance event has given to the season, line by line.
struct AllianceProgressDisplay {
    int PointsBase = 0;       // for the win or the damage, with the alliance's multiplier
    int PointsHeadliner = 0;  // for the season's featured robots in the player's team
    int PointsBonus = 0;      // for maps that the player has finished before
    int PointsComplete = 0;   // for finishing the map
    float PointsMultiplier = 1;
    int DifficultyIndex = 0;
    std::string MapName;       // name of the map's difficulty, as players see it
    bool IsForDamage = false;  // points for damage to a shared opponent, and not for a win
    double SeasonScore = 0;    // points of the alliance in the season, before the fight

    // Reduces the points to this fight's part of the opponent's health. Points for the end of the map aren't divided.
    void TakePart(PartTaken part) { PointsBase = part.Of(PointsBase), PointsHeadliner = part.Of(PointsHeadliner); }
    int Total() const { return PointsBase + PointsHeadliner + PointsBonus + PointsComplete; }
};
