#pragma once
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"

class CharacterDetails;
class EventData;

// How much a squad weighs in versus events. If it is too light for the player's winning streak, the next opponent is a
// "death squad" of far stronger robots.
class VsCharWeightMatrix {
public:
    using Squad = std::vector<Ptr<CharacterDetails>>;

    void Initialize();  // without its table every weight is 0
    float GetMyCharVsTeamWeight(const CharacterDetails& character) const;
    float GetMyVSTeamWeight(const Squad& team) const;
    // The winning streaks at which opponents change.
    static const std::vector<int>& StreakSteps(const EventData& tagEvent);
    static float GetTargetVersusTeamWeight(const EventData& tagEvent, int winStreak);

    // The rating for the highest threshold that the streak reaches; 0 if it reaches none.
    static float TargetFor(int winStreak, const std::vector<int>& thresholds, const std::vector<float>& ratings);

private:
    OrderedMap<std::string, std::vector<float>> weights_;  // a robot's weight for each rarity, by rank
};
