#pragma once
#include <string>

#include "engine/base/Event.h"
#include "progression/PvEProgressionData.h"

struct CooperativeTarget;

// The player's progress on the map of a cooperative event. All players of a group take some of the opponents down
// together. The player fights the others alone.
class CoopProgressionData : public PvEProgressionData {
public:
    using PvEProgressionData::PvEProgressionData;
    static inline Event<> OnLostTogether;  // the player has lost a fight against a shared opponent

    void Load(std::string_view data) override;
    void EnterDifficulty(int difficulty) override;
    void FollowOthers() override;
    void UpdateSharedHealth() override;
    double PointsOfFight(bool isWon) override;
    bool FinishNode() override;
    void ResetWinStreak() override;

private:
    // The shared opponent at the player's node; null if there is none.
    const CooperativeTarget* SharedOpponentHere() const;
    double Damage(bool isWon);  // points for the player's damage to the shared opponent in the latest fight
    void SetSharedHealth();
    // Moves the player past a shared opponent that has fallen, or back to one that still stands. Returns the name of a
    // fallen one if the player must be told.
    std::string PassBeatenOpponent();
    void TellOfBeatenOpponent(const std::string& name) const;
    void GoBackTo(int node);
};
