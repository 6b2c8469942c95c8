#include "config/GameVariables.h"
#include "core/CharacterTypes.h"
#include "core/GameTypes.h"
#include "robots/CharacterDetails.h"
#include "robots/WholeRating.h"

namespace {

float TeamWeight(eRarity rarity) {
    const TEAM_CONSTANTS& team = GameVariables::Instance().TeamConstants;
    switch (rarity) {
        case eRarity::STAR_1:
            return team.m_Wt_TeamRating_Star1;
        case eRarity::STAR_2:
            return team.m_Wt_TeamRating_Star2;
        case eRarity::STAR_3:
            return team.m_Wt_TeamRating_Star3;
        case eRarity::STAR_4:
            return team.m_Wt_TeamRating_Star4;
        case eRarity::STAR_5:
            return team.m_Wt_TeamRating_Star5;
        case eRarity::STAR_6:
            return team.m_Wt_TeamRating_Star6;
        case eRarity::HERO:
            return team.m_Wt_TeamRating_Hero;
        case eRarity::RISING_STAR:
            return team.m_Wt_TeamRating_Rising;
        default:
            return 0;
    }
}

float OpponentTeamWeight(eRarity rarity) {
    const TEAM_CONSTANTS& team = GameVariables::Instance().TeamConstants;
    switch (rarity) {
        case eRarity::STAR_1:
            return team.m_Wt_TeamRating_Star1_opp;
        case eRarity::STAR_2:
            return team.m_Wt_TeamRating_Star2_opp;
        case eRarity::STAR_3:
            return team.m_Wt_TeamRating_Star3_opp;
        case eRarity::STAR_4:
            return team.m_Wt_TeamRating_Star4_opp;
        case eRarity::STAR_5:
            return team.m_Wt_TeamRating_Star5_opp;
        case eRarity::STAR_6:
            return team.m_Wt_TeamRating_Star6_opp;
        case eRarity::HERO:
            return team.m_Wt_TeamRating_Hero_opp;
        case eRarity::RISING_STAR:
            return team.m_Wt_TeamRating_Rising_opp;
        default:
            return 0;
    }
}

}  // namespace

int CharacterDetails::checkClassBonus(eCharacterColors player, eCharacterColors opponent) {
    auto isClass = [](eCharacterColors color) {
        return color >= eCharacterColors::ZADUZOD && color <= eCharacterColors::UNDERGROUND;
    };
    if (!isClass(player) || !isClass(opponent)) return 0;
    int ahead = (Number(opponent) - Number(player) + 6) % 6;
    return ahead == 1 ? 1 : ahead == 5 ? -1 : 0;
}

float CharacterDetails::GetTeamRating(const Team& robots, const Team& mates, eGameMode mode) {
    float sum = 0;
    for (const auto& robot : robots)
        if (robot)
            sum += float(WholeRating(TeamWeight(robot->m_characterRarity) * StatsOf(*robot, mates, mode).rating));
    return sum;
}

float CharacterDetails::GetTeamRatingOpponent(const Team& team) {
    float sum = 0;
    for (const auto& robot : team)
        if (robot) sum += OpponentTeamWeight(robot->m_characterRarity) * robot->m_CharRating;
    return sum;
}

float CharacterDetails::getRarityLerpSynergyValue(eRarity rarity) {
    constexpr float values[] = {0, 0, 0.5f, 0.7f, 0.3f, 1, 1, 0.4f};
    int index = Number(rarity);
    return index >= 0 && index < int(std::size(values)) ? values[index] : 1;
}

bool CharacterDefinition::GetCharacterGender(eMoveGender gender) const {
    return m_IsMale == (gender != eMoveGender::FEMALE_ONLY);
}
