#pragma once
#include <vector>

#include "engine/base/Enum.h"
#include "player/items/Reward.h"
#include "progression/alliance/war/WarRecords.h"

// How good an alliance is at war.
ENUM(eAllianceTier, NONE = -1, TIER_1, TIER_2, TIER_3, TIER_4, TIER_5, TIER_6, TIER_7, TIER_8, TIER_9, TIER_10, MAX)

struct AllianceTierInfo {
    eAllianceTier m_eAllianceTier = eAllianceTier::TIER_1;
    int MinRange = 0, MaxRange = 0;  // of the war rating
    int MuliplierVal = 100;          // percent of the rewards
    FIELDS(m_eAllianceTier, MinRange, MaxRange, MuliplierVal)
};

// What counts in a war.
class AllianceWarScoreInfo {
public:
    static const AllianceWarScoreInfo& Instance();

    std::vector<AllianceTierInfo> AllianceTierInfoList;
    int NodeTransitionValue = 100;   // points for a place that was taken
    int AttackBonusValue = 30;       // more for the first attempt; each further one halves it
    int DefenderDiversityValue = 5;  // for each kind of robot among the defenders
    FIELDS(AllianceTierInfoList, NodeTransitionValue, AttackBonusValue, DefenderDiversityValue)

    const AllianceTierInfo& TierOf(double warRating) const;
    int PointsFor(int attempts) const;  // of a place that fell to this attempt, from 1
};

struct TierAllianceWarReward {
    eAllianceTier m_eAllianceTier = eAllianceTier::TIER_1;
    RewardList m_VictoryRewardList, m_DefeatRewardList, m_ParticipationRewardList;
    // How much of the lists a member gets, in percent. A row that doesn't say gives all of them, one that says 0 none.
    int VictoryFullRwdExporationPercentage = 100, DefeatFullRwdExporationPercentage = 100,
        ParticipationFullRwdExporationPercentage = 100;
    FIELDS(m_eAllianceTier, m_VictoryRewardList, m_DefeatRewardList, m_ParticipationRewardList,
           VictoryFullRwdExporationPercentage, DefeatFullRwdExporationPercentage,
           ParticipationFullRwdExporationPercentage)
};

// What a war gives to each member who took part.
class AllianceWarRewards {
public:
    static const AllianceWarRewards& Instance();

    std::vector<TierAllianceWarReward> m_AllianceWarRewardsList;  // from the lowest tier; one counts up to the next
    FIELDS(m_AllianceWarRewardsList)

    std::vector<RewardItem> Of(const AllianceTierInfo& tier, bool isWon, bool hasFought) const;
};

// Where an alliance stands before a war, and what the war can change.
struct WarScores {
    double WarRating = 0;
    double ExpectedOutcome = 0.5;  // its chance to win
    double WinDeltaRating = 0, LoseDeltaRating = 0;

    static WarScores Of(double warRating, double rivalsRating);
    double DeltaRating(eWarResult result) const;  // a draw lies halfway
};
