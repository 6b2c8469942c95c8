#pragma once
#include <string>

#include "progression/PvEProgressionData.h"

struct CooperativeTarget;

// The player's way through the map of a co-operative event. Between fights of his own stand the opponents whom his
// group takes down together; his place follows the group: past those who have fallen.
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
    const CooperativeTarget* SharedOpponentHere()
        const;                  // the common opponent at the player's place; null where he fights alone
    double Damage(bool isWon);  // that the last fight has done to him
    void SetSharedHealth();
    std::string PassBeatenOpponent();  // answers who fell without him, unless he knows
    void TellOfBeatenOpponent(const std::string& name) const;
    void GoBackTo(int node);
};
