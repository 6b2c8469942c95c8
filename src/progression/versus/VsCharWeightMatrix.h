#pragma once
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"

class CharacterDetails;
class EventData;

// How strong a squad is for versus events. One too weak for its win streak meets a death squad in place of a player.
class VsCharWeightMatrix {
public:
    using Squad = std::vector<Ptr<CharacterDetails>>;

    void Initialize();  // without its table every weight is 0
    float GetMyCharVsTeamWeight(const CharacterDetails& character) const;
    float GetMyVSTeamWeight(const Squad& team) const;                       // the mean
    static const std::vector<int>& StreakSteps(const EventData& tagEvent);  // from which wins on opponents change
    static float GetTargetVersusTeamWeight(const EventData& tagEvent, int winStreak);
    bool ShouldDeathSquadTrigger(const EventData& tagEvent, int winStreak, const Squad& team) const;
    static bool ShouldDeathSquadTrigger(float a_target, float a_current) { return a_current < a_target; }

    // The list at the highest threshold that the streak reaches; 0 when it reaches none.
    static float TargetFor(int winStreak, const std::vector<int>& thresholds, const std::vector<float>& ratings);

private:
    OrderedMap<std::string, std::vector<float>> weights_;  // of each rarity, by rank
};
