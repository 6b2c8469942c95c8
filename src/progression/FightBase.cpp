#include "progression/FightBase.h"

#include "fight/match/MatchKinds.h"
#include "progression/EpisodeData.h"
#include "progression/PlayedMap.h"
#include "robots/CharacterDetails.h"
#include "types/MatchTypes.h"

bool FightBase::GetFightSingle(eFightType type) {
    switch (type) {
        case eFightType::FIGHT_1v1:
        case eFightType::FIGHT_1v1_TITLE:
        case eFightType::FIGHT_1v1_MODIFIED:
        case eFightType::FIGHT_TITLE_MODIFIED:
        case eFightType::FIGHT_SURPRISE:
            return true;
        default:
            return false;
    }
}

bool FightBase::GetFightTag(eFightType type) {
    switch (type) {
        case eFightType::FIGHT_TAG:
        case eFightType::FIGHT_TAG_TITLE:
        case eFightType::FIGHT_HANDICAP:
        case eFightType::FIGHT_2v2_MIX_TAG:
            return true;
        default:
            return false;
    }
}

bool FightBase::GetFightTag3v3(eFightType type) {
    return type >= eFightType::FIGHT_3v3_TAG && type <= eFightType::FIGHT_2v3_HANDICAP;
}

int FightBase::OpponentsIn(eFightType type) { return GetFightTag3v3(type) ? 3 : GetFightTag(type) ? 2 : 1; }

float FightBase::GrowthIn(eFightType type, float growth) { return type == eFightType::FIGHT_SURPRISE ? 1 : growth; }

bool FightBase::GetFightTagMix(eFightType type) { return type == eFightType::FIGHT_2v2_MIX_TAG; }
bool FightBase::GetFightTitle(eFightType type) {
    switch (type) {
        case eFightType::FIGHT_1v1_TITLE:
        case eFightType::FIGHT_TAG_TITLE:
        case eFightType::FIGHT_TITLE_MODIFIED:
        case eFightType::FIGHT_3v3_TAG_TITLE:
            return true;
        default:
            return false;
    }
}

int FightBase::GetFightPlayers(eFightType type, int opponentCount) {
    if (type == eFightType::FIGHT_HANDICAP || type == eFightType::FIGHT_1v3_HANDICAP) return 1;
    return type == eFightType::FIGHT_2v3_HANDICAP ? 2 : opponentCount;
}

void FightBase::Initialize(int nodeIndex, int fightIndex, eMatchType matchType, eFightType fightType) {
    m_fightType = fightType, m_matchType = matchType;
    m_oppList.clear();

    const EpisodeNode* node = PlayedMap::NodeAt(nodeIndex);
    int opponents = OpponentsIn(fightType);
    float growth = GrowthIn(fightType, PlayedMap::OpponentMultiplier());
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
        // Without a set temper it has its robot's own, so that opponents can be told apart.
        if (opponent->m_aiBehaviour != eAiBalanceInfo::NONE) robots.back()->m_aiType = int(opponent->m_aiBehaviour);
    }
    return robots;
}
