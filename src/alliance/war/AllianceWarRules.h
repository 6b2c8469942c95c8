#pragma once
#include <cstdint>
#include <vector>

#include "alliance/war/WarRecords.h"
#include "engine/base/Enum.h"
#include "player/items/Reward.h"

ENUM(eAllianceTier, NONE = -1, TIER_1, TIER_2, TIER_3, TIER_4, TIER_5, TIER_6, TIER_7, TIER_8, TIER_9, TIER_10, MAX)

struct AllianceTierInfo {
    eAllianceTier m_eAllianceTier = eAllianceTier::TIER_1;
    int MinRange = 0, MaxRange = 0;  // war ratings that belong to the tier
    int MuliplierVal = 100;          // percent of the rewards
    FIELDS(m_eAllianceTier, MinRange, MaxRange, MuliplierVal)
};

class AllianceWarScoreInfo {
public:
    static const AllianceWarScoreInfo& Instance();

    std::vector<AllianceTierInfo> AllianceTierInfoList;
    int NodeTransitionValue = 100;  // points for taking a place
    // Additional points for taking the place at the first attempt; each further attempt halves them.
    int AttackBonusValue = 30;
    int DefenderDiversityValue = 5;  // points for each kind of robot among the defenders
    FIELDS(AllianceTierInfoList, NodeTransitionValue, AttackBonusValue, DefenderDiversityValue)

    const AllianceTierInfo& TierOf(double warRating) const;
    int PointsFor(int attempts) const;  // points for a place that was taken at this attempt, counted from 1

    using Members = std::vector<ActiveMemberInfo>;
    using Places = std::vector<WarPlace>;
    std::vector<WarMemberScore> ScoresOf(const Members& members, const Places& places) const;
    int PointsOfKinds(const Members& members) const;  // points for different kinds of robots among the defenders
    int PointsOf(const Members& members, const Places& places) const;
    void Count(WarPersistentData& wars, const RivalInfo& rival, const Members& members, const Places& places,
               std::int64_t endedAt) const;
};

struct TierAllianceWarReward {
    eAllianceTier m_eAllianceTier = eAllianceTier::TIER_1;
    RewardList m_VictoryRewardList, m_DefeatRewardList, m_ParticipationRewardList;
    // How much of each reward list a member gets, in percent.
    int VictoryFullRwdExporationPercentage = 100, DefeatFullRwdExporationPercentage = 100,
        ParticipationFullRwdExporationPercentage = 100;
    FIELDS(m_eAllianceTier, m_VictoryRewardList, m_DefeatRewardList, m_ParticipationRewardList,
           VictoryFullRwdExporationPercentage, DefeatFullRwdExporationPercentage,
           ParticipationFullRwdExporationPercentage)
};

class AllianceWarRewards {
public:
    static const AllianceWarRewards& Instance();

    // Rewards by tier, from the lowest one. An entry also counts for the tiers between it and the next entry.
    std::vector<TierAllianceWarReward> m_AllianceWarRewardsList;
    FIELDS(m_AllianceWarRewardsList)

    std::vector<RewardItem> Of(const AllianceTierInfo& tier, bool isWon, bool hasFought) const;
};

// An alliance's rating before a war, and how the war can change it.
struct WarScores {
    double WarRating = 0;
    double ExpectedOutcome = 0.5;  // chance to win, 0 to 1
    double WinDeltaRating = 0, LoseDeltaRating = 0;

    static WarScores Of(double warRating, double rivalsRating);
    double DeltaRating(eWarResult result) const;  // for a draw, halfway between the changes for a victory and a defeat
};
