#include "progression/FightBase.h"

#include "core/MatchTypes.h"
#include "fight/match/FightForm.h"
#include "fight/match/MatchKinds.h"
#include "progression/EpisodeData.h"
#include "progression/PlayedMap.h"
#include "robots/CharacterDetails.h"

void FightBase::Initialize(int nodeIndex, int fightIndex, eMatchType matchType, eFightType fightType) {
    m_fightType = fightType, m_matchType = matchType;
    m_oppList.clear();

    const EpisodeNode* node = PlayedMap::NodeAt(nodeIndex);
    int opponents = FightForm::OpponentsIn(fightType);
    float growth = FightForm::GrowthIn(fightType, PlayedMap::OpponentMultiplier());
    for (int slot = 0; node && slot < opponents; ++slot) {
        Ptr<OpponentData> opponent = node->GetOpponent(fightIndex, slot);
        if (!opponent) break;
        opponent->m_scaledStatMultiplier = opponent->m_statMultiplier * growth;
        m_oppList.push_back(opponent);
    }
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
        // Without a behaviour set by the map, the robot's own one is used, so that opponents differ.
        if (opponent->m_aiBehaviour != eAiBalanceInfo::NONE) robots.back()->m_aiType = int(opponent->m_aiBehaviour);
    }
    return robots;
}
