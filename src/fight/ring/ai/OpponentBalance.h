#pragma once
#include <string>
#include <vector>

#include "core/MatchTypes.h"
#include "engine/base/Fields.h"

// Each behaviour names one table for easy and one for hard opponents. Each class of robots has one table for all
// difficulties.
ENUM(eAICounterMatrix, Normal_Easy, Normal_Hard, Aggro_Easy, Aggro_Hard, Defensive_Easy, Defensive_Hard, Wild_Easy,
     Wild_Hard, Perfect_Easy, Perfect_Hard, Test, AI_FTUE_Easy, AI_FTUE_Hard, AI_FTUE_2_Easy, AI_FTUE_2_Hard,
     AI_Class_Zaduzod, AI_Class_Scrapyard, AI_Class_Precision, AI_Class_Combat, AI_Class_Hitech, AI_Class_Underground,
     MAX)
using eAIDecisionMatrix = eAICounterMatrix;

// What attacks cost, as a share of the full health. The AI estimates with these values.
struct DamageDefinitions {
    float veryWeak = 0.05f;    // if the player has this health or less, the AI feints more often
    float weak = 0.1f;         // cost of a throw
    float medium = 0.15f;      // at this health or less, the AI never plays perfectly
    float strong = 0.2f;       // cost of a card
    float veryStrong = 0.25f;  // cost of a hold that may end the fight
    FIELDS(veryWeak, weak, medium, strong, veryStrong)
};

// How one kind of AI fights, at difficulty 0 (...Easy) and 100 (...Hard). Times in seconds, chances from 0 to 1.
struct OpponentBalanceInfo {
    eAiBalanceInfo m_key = eAiBalanceInfo::B1_Normal;
    bool m_DEBUG_disableAllDecisions = false, m_DEBUG_disableMakeDecisions = false,
         m_DEBUG_disableCounterDecisions = false, m_DEBUG_disableReactionDecisions = false;
    eAICounterMatrix m_matrixCounterEasy = eAICounterMatrix::Normal_Easy,
                     m_matrixCounterHard = eAICounterMatrix::Normal_Hard;
    eAIDecisionMatrix m_matrixDecisionEasy = eAIDecisionMatrix::Normal_Easy,
                      m_matrixDecisionHard = eAIDecisionMatrix::Normal_Hard;
    float m_decisionFrequencyEasy = 1.3f, m_decisionFrequencyHard = 0.3f;  // time between two decisions
    // Random time added between two decisions, at most.
    float m_decisionFrequencyVarianceEasy = 0.8f, m_decisionFrequencyVarianceHard = 0.3f;
    float m_counterDelayVarianceEasy = 0.35f, m_counterDelayVarianceHard = 0.15f;  // longest delay of a reaction
    float m_spAttemptProbabilityEasy = 0.25f, m_spAttemptProbabilityHard = 0.8f;  // chance to play a card that is ready
    float m_spReversalProbabilityEasy = 0.04f, m_spReversalProbabilityHard = 0.8f;  // chance to answer a hold
    // Chance to answer a hold with full energy.
    float m_spReversalPercentFullEasy = 0.1f, m_spReversalPercentFullHard = 0.9f;
    // Chance to avoid a hold that the player could answer.
    float m_avoidReversalPercentEasy = 0.1f, m_avoidReversalPercentHard = 0.9f;
    float m_idleAfterSpecialEasy = 0.8f, m_idleAfterSpecialHard = 0.1f;
    float m_idleAfterStartEasy = 1.2f, m_idleAfterStartHard = 0.4f;
    float m_blockHoldTimeEasy = 1.8f, m_blockHoldTimeHard = 1.6f;
    float m_parryAttemptPercentEasy = 0, m_parryAttemptPercentHard = 0.4f;
    // Chance that the AI counts an attack that it has guarded. After a few counted ones, it parries the next.
    float m_percentSpamExploitCounterEasy = 0.3f, m_percentSpamExploitCounterHard = 1;
    float m_comboSpecialMoveEasy = 0.1f, m_comboSpecialMoveHard = 0.5f;  // chance of a light attack before a card
    // Chances that an ability influences the choice of a move.
    float m_abilityDecisionPercent = 0.2f, m_abilityOpportunityPercent = 0.5f;
    DamageDefinitions damage;

    FIELDS(m_key, m_DEBUG_disableAllDecisions, m_DEBUG_disableMakeDecisions, m_DEBUG_disableCounterDecisions,
           m_DEBUG_disableReactionDecisions, m_matrixCounterEasy, m_matrixCounterHard, m_matrixDecisionEasy,
           m_matrixDecisionHard, m_decisionFrequencyEasy, m_decisionFrequencyHard, m_decisionFrequencyVarianceEasy,
           m_decisionFrequencyVarianceHard, m_counterDelayVarianceEasy, m_counterDelayVarianceHard,
           m_spAttemptProbabilityEasy, m_spAttemptProbabilityHard, m_spReversalProbabilityEasy,
           m_spReversalProbabilityHard, m_spReversalPercentFullEasy, m_spReversalPercentFullHard,
           m_avoidReversalPercentEasy, m_avoidReversalPercentHard, m_idleAfterSpecialEasy, m_idleAfterSpecialHard,
           m_idleAfterStartEasy, m_idleAfterStartHard, m_blockHoldTimeEasy, m_blockHoldTimeHard,
           m_parryAttemptPercentEasy, m_parryAttemptPercentHard, m_percentSpamExploitCounterEasy,
           m_percentSpamExploitCounterHard, m_comboSpecialMoveEasy, m_comboSpecialMoveHard, m_abilityDecisionPercent,
           m_abilityOpportunityPercent, damage)

    static std::string getMatrixName(eAICounterMatrix matrix, const char* kind);
};

// The list that the service has sent, else the one in the game's files.
struct OpponentBalanceManager {
    std::vector<OpponentBalanceInfo> m_OppBalInfoList;
    FIELDS(m_OppBalInfoList)
    bool IsUsable() const { return !m_OppBalInfoList.empty(); }

    // If the file has no entry for `key`: the normal behaviour.
    static OpponentBalanceInfo GetBalanceInfo(eAiBalanceInfo key);
};
