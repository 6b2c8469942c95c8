#pragma once
#include <string>

#include "progression/PvEProgressionData.h"

struct CooperativeTarget;

// The player's progress on the map of a cooperative event. Some opponents are shared: all players of a group take them
// down together. When one falls, all players of the group may pass. Between them, the player fights alone.
class CoopProgressionData : public PvEProgressionData {
public:
    using PvEProgressionData::PvEProgressionData;

    void Load(std::string_view data) override;
    void EnterDifficulty(int difficulty) override;
    void FollowOthers() override;
    void UpdateSharedHealth() override;
    double PointsOfFight(bool isWon) override;
    bool FinishNode() override;
    void ResetWinStreak() override;

private:
    // The shared opponent at the player's node; null if the player fights alone there.
    const CooperativeTarget* SharedOpponentHere() const;
    double Damage(bool isWon);  // to that opponent, by the last fight
    void SetSharedHealth();
    // Returns the name of an opponent that others have beaten; empty if that isn't news.
    std::string PassBeatenOpponent();
    void TellOfBeatenOpponent(const std::string& name) const;
    void GoBackTo(int node);
};
