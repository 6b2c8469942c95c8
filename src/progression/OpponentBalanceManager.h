#pragma once
#include <string>
#include <vector>

#include "engine/base/Fields.h"
#include "progression/MatchTypes.h"

// The weight tables of the decision-table AI. Both kinds have the same members.
ENUM(eAICounterMatrix, Normal_Easy, Normal_Hard, Aggro_Easy, Aggro_Hard, Defensive_Easy, Defensive_Hard, Wild_Easy,
     Wild_Hard, Perfect_Easy, Perfect_Hard, Test, AI_FTUE_Easy, AI_FTUE_Hard, AI_FTUE_2_Easy, AI_FTUE_2_Hard,
     AI_Class_Zaduzod, AI_Class_Scrapyard, AI_Class_Precision, AI_Class_Combat, AI_Class_Hitech, AI_Class_Underground,
     MAX)
ENUM(eAIDecisionMatrix, Normal_Easy, Normal_Hard, Aggro_Easy, Aggro_Hard, Defensive_Easy, Defensive_Hard, Wild_Easy,
     Wild_Hard, Perfect_Easy, Perfect_Hard, Test, AI_FTUE_Easy, AI_FTUE_Hard, AI_FTUE_2_Easy, AI_FTUE_2_Hard,
     AI_Class_Zaduzod, AI_Class_Scrapyard, AI_Class_Precision, AI_Class_Combat, AI_Class_Hitech, AI_Class_Underground,
     MAX)

// How an opponent of one behaviour fights, at difficulty 0 (...Easy) and at 100 (...Hard). Times are in seconds,
// chances in percent.
class OpponentBalanceInfo {
public:
    eAiBalanceInfo m_key = eAiBalanceInfo::NONE;
    bool m_DEBUG_displayDecisionInfo = false, m_DEBUG_disableAllDecisions = false;
    bool m_DEBUG_disableMakeDecisions = false, m_DEBUG_disableCounterDecisions = false;
    bool m_DEBUG_disableReactionDecisions = false;
    int m_difficultyPercentage = 0;
    eAICounterMatrix m_matrixCounterEasy = eAICounterMatrix::Normal_Easy;
    eAICounterMatrix m_matrixCounterHard = eAICounterMatrix::Normal_Hard;
    eAIDecisionMatrix m_matrixDecisionEasy = eAIDecisionMatrix::Normal_Easy;
    eAIDecisionMatrix m_matrixDecisionHard = eAIDecisionMatrix::Normal_Hard;
    float m_decisionFrequencyEasy = 0, m_decisionFrequencyHard = 0;
    float m_decisionFrequencyVarianceEasy = 0, m_decisionFrequencyVarianceHard = 0;
    float m_counterDelayVarianceEasy = 0, m_counterDelayVarianceHard = 0;
    float m_spAttemptProbabilityEasy = 0, m_spAttemptProbabilityHard = 0;
    float m_spReversalProbabilityEasy = 0, m_spReversalProbabilityHard = 0;
    float m_idleAfterSpecialEasy = 0, m_idleAfterSpecialHard = 0;
    float m_idleAfterStartEasy = 0, m_idleAfterStartHard = 0;
    float m_chargeHoldTimeEasy = 0, m_chargeHoldTimeHard = 0;
    float m_blockHoldTimeEasy = 0, m_blockHoldTimeHard = 0;
    float m_avoidReversalPercentEasy = 0, m_avoidReversalPercentHard = 0;
    float m_spReversalPercentFullEasy = 0, m_spReversalPercentFullHard = 0;
    float m_abilityDecisionPercent = 0, m_abilityOpportunityPercent = 0;
    float m_parryAttemptPercentEasy = 0, m_parryAttemptPercentHard = 0;
    float m_percentSpamExploitCounterEasy = 0, m_percentSpamExploitCounterHard = 0;
    float m_comboSpecialMoveEasy = 0, m_comboSpecialMoveHard = 0;
    FIELDS(m_key, m_DEBUG_displayDecisionInfo, m_DEBUG_disableAllDecisions, m_DEBUG_disableMakeDecisions,
           m_DEBUG_disableCounterDecisions, m_DEBUG_disableReactionDecisions, m_difficultyPercentage,
           m_matrixCounterEasy, m_matrixCounterHard, m_matrixDecisionEasy, m_matrixDecisionHard,
           m_decisionFrequencyEasy, m_decisionFrequencyHard, m_decisionFrequencyVarianceEasy,
           m_decisionFrequencyVarianceHard, m_counterDelayVarianceEasy, m_counterDelayVarianceHard,
           m_spAttemptProbabilityEasy, m_spAttemptProbabilityHard, m_spReversalProbabilityEasy,
           m_spReversalProbabilityHard, m_idleAfterSpecialEasy, m_idleAfterSpecialHard, m_idleAfterStartEasy,
           m_idleAfterStartHard, m_chargeHoldTimeEasy, m_chargeHoldTimeHard, m_blockHoldTimeEasy, m_blockHoldTimeHard,
           m_avoidReversalPercentEasy, m_avoidReversalPercentHard, m_spReversalPercentFullEasy,
           m_spReversalPercentFullHard, m_abilityDecisionPercent, m_abilityOpportunityPercent,
           m_parryAttemptPercentEasy, m_parryAttemptPercentHard, m_percentSpamExploitCounterEasy,
           m_percentSpamExploitCounterHard, m_comboSpecialMoveEasy, m_comboSpecialMoveHard)

    // The names of the tables' files.
    static std::string getMatrixName(eAICounterMatrix matrix);
    static std::string getMatrixName(eAIDecisionMatrix matrix);
};

class OpponentBalanceManager {
public:
    std::vector<OpponentBalanceInfo> m_OppBalInfoList;
    FIELDS(m_OppBalInfoList)

    void Initialize();
    const OpponentBalanceInfo* GetBalanceInfo(eAiBalanceInfo key) const;  // null when there is none
};
