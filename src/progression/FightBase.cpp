#include "progression/FightBase.h"

#include "core/MatchTypes.h"
#include "fight/match/FightForm.h"
#include "fight/match/MatchKinds.h"
#include "progression/OpponentData.h"
#include "robots/CharacterDetails.h"

void FightBase::Initialize(const std::vector<Ptr<OpponentData>>& opponents, float growth, eMatchType matchType,
                           eFightType fightType) {
    m_fightType = fightType, m_matchType = matchType;
    m_oppList = opponents;
    m_oppList.resize(std::min(m_oppList.size(), std::size_t(FightForm::OpponentsIn(fightType))));
    for (const auto& opponent : m_oppList)
        opponent->m_scaledStatMultiplier = opponent->m_statMultiplier * FightForm::GrowthIn(fightType, growth);
}

void FightBase::InitAllOpponents() {
    for (const auto& opponent : m_oppList) opponent->InitDetails();
}

std::vector<Ptr<CharacterDetails>> FightBase::GetAllOpponents() const {
    std::vector<Ptr<CharacterDetails>> robots;
    for (const auto& opponent : m_oppList) {
        robots.push_back(opponent->m_characterDetails);
        if (!robots.back()) continue;
        robots.back()->m_aiDifficultyArc = int(opponent->m_aiDifficultyArc);
        if (opponent->m_aiBehaviour != eAiBalanceInfo::NONE) robots.back()->m_aiType = int(opponent->m_aiBehaviour);
    }
    return robots;
}
