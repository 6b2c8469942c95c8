#pragma once
#include <vector>

#include "engine/base/Fields.h"

// How strong the AI is at difficulty 0 (...Easy) and at 100 (...Hard): points of its smartness, and seconds.
struct AIBalanceInfo {
    float OnAttackLPHitPointsEasy = 0, OnAttackLPHitPointsHard = 0;  // gained when it lands a light attack
    float OnAttackHPHitPointsEasy = 0, OnAttackHPHitPointsHard = 0;
    float OnAttackSPHitPointsEasy = 0, OnAttackSPHitPointsHard = 0;
    float OnDamageByLPHitPointsEasy = 0, OnDamageByLPHitPointsHard = 0;  // lost when it takes one
    float OnDamageByHPHitPointsEasy = 0, OnDamageByHPHitPointsHard = 0;
    float OnDamageBySPHitPointsEasy = 0, OnDamageBySPHitPointsHard = 0;
    float OnAttackHitPointBoundEasy = 0, OnAttackHitPointBoundHard = 0;  // the score at which the level rises
    float OnDamageHitPointBoundEasy = 0, OnDamageHitPointBoundHard = 0;  // and falls
    float AIUpdateIntervelEasy = 0, AIUpdateIntervelHard = 0;            // between decisions
    float BlockHoldTimeEasy = 0, BlockHoldTimeHard = 0;
    float IdelHoldTimeEasy = 0, IdelHoldTimeHard = 0;
    float ReactionDelayEasy = 0, ReactionDelayHard = 0;
    float DelayAfterSuccessiveHitsEasy = 0, DelayAfterSuccessiveHitsHard = 0;
    std::vector<int> DecisionsToRemember;  // by smartness level: how many choices may wait
    std::vector<int> MaxSuccessiveHits;    // by smartness level: hits in a run before it pauses

    FIELDS(OnAttackLPHitPointsEasy, OnAttackLPHitPointsHard, OnAttackHPHitPointsEasy, OnAttackHPHitPointsHard,
           OnAttackSPHitPointsEasy, OnAttackSPHitPointsHard, OnDamageByLPHitPointsEasy, OnDamageByLPHitPointsHard,
           OnDamageByHPHitPointsEasy, OnDamageByHPHitPointsHard, OnDamageBySPHitPointsEasy, OnDamageBySPHitPointsHard,
           OnAttackHitPointBoundEasy, OnAttackHitPointBoundHard, OnDamageHitPointBoundEasy, OnDamageHitPointBoundHard,
           AIUpdateIntervelEasy, AIUpdateIntervelHard, BlockHoldTimeEasy, BlockHoldTimeHard, IdelHoldTimeEasy,
           IdelHoldTimeHard, ReactionDelayEasy, ReactionDelayHard, DelayAfterSuccessiveHitsEasy,
           DelayAfterSuccessiveHitsHard, DecisionsToRemember, MaxSuccessiveHits)
};

// The balance rows, an asset of the content; the robot AI uses the first.
class AIBalanceManager {
public:
    void Init() { m_AIBalInfoList.clear(); }
    AIBalanceInfo GetAIBalanceInfo(int index) const { return m_AIBalInfoList.at(std::size_t(index)); }

    std::vector<AIBalanceInfo> m_AIBalInfoList;
    FIELDS(m_AIBalInfoList)
};
