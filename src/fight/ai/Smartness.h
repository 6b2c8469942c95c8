#pragma once
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"

struct AIBalanceInfo;

struct SmartnessImpactingMove {
    float ImpactWhileDealingDamage = 0, ImpactWhileTakingDamage = 0;
};

// A level from 0 to 4 that rises while the AI lands attacks and falls while it is hit.
class Smartness {
public:
    // The range of levels that a fight allows. NONE if the fight sets no range.
    MEMBER_ENUM(Behavior, NONE, ALWAYS_0, SWITCH_0_2, SWITCH_0_4, SWITCH_2_4, ALWAYS_1, ALWAYS_2, ALWAYS_3, ALWAYS_4)
    MEMBER_ENUM(Move, LP, HP, SP)

    explicit Smartness(Behavior behavior);

    void SetBounds(const AIBalanceInfo& m_balanceInfo, float difficulty);  // difficulty from 0 to 1
    void Impacted(Move move, bool success);  // true: the AI has landed the attack; false: it was hit

    int Level() const { return level_; }
    int DecisionsRemembered() const { return decisionsToRemember_.at(std::size_t(level_)); }
    int MaxSuccessiveHits() const { return maxSuccessiveHits_.at(std::size_t(level_)); }

    Event<int /*previous*/, int /*new*/> OnSmartnessChangeEvent;

private:
    void SetSmartnessBound();
    void IncreaseSmartness();
    void DecreaseSmartness();
    void ChangeLevel(int step);

    Behavior behavior_;
    int min_ = 0, max_ = 0, level_ = 0;
    float impact_ = 0;
    float dealingDamageImpactBound_ = 0, takingDamageImpactBound_ = 0;
    std::vector<SmartnessImpactingMove> smartnessImpactingMoves_;  // by Move
    std::vector<int> decisionsToRemember_, maxSuccessiveHits_;     // by level
};
