#include <algorithm>
#include <cmath>

#include "config/GameVariables.h"
#include "core/MatchTypes.h"
#include "engine/base/Log.h"
#include "engine/base/Sort.h"
#include "player/PlayerData.h"
#include "progression/EpisodeData.h"
#include "progression/OpponentData.h"
#include "robots/CharacterDetails.h"
#include "robots/WholeRating.h"

std::vector<Ptr<CharacterDetails>> EpisodeDifficulty::GetAllOpponentsForRating() const {
    std::vector<Ptr<CharacterDetails>> robots;
    for (const auto& node : Nodes)
        for (const auto& fight : node->m_nodeFightList)
            for (const auto& opponent : fight->m_opponentList)
                // In a surprise fight, the player has a lent robot, so its opponents don't count.
                if (opponent && fight->m_fightType != eFightType::FIGHT_SURPRISE)
                    robots.push_back(opponent->m_characterDetails ? opponent->m_characterDetails
                                                                  : opponent->MakeDetails());
    return robots;
}

int EpisodeDifficulty::GetTargetRating(eDifficulty difficulty) const {
    auto robots = GetAllOpponentsForRating();
    if (robots.empty()) return NoRating;
    auto rating = [](const auto& team) { return std::nearbyint(CharacterDetails::GetTeamRatingOpponent(team)); };
    const TEAM_CONSTANTS& rules = GameVariables::Instance().TeamConstants;
    float total = rating(robots), top = 0;
    if (rules.useNewTargetRating) {
        StableSort(robots, [](auto& a, auto& b) { return a->m_CharRating > b->m_CharRating; });
        int count = int(robots.size());
        int strongest = count == rules.targetRatingNumTop ? count - 1 : std::min(count, rules.targetRatingNumTop);
        robots.resize(std::size_t(std::max(0, strongest)));
        top = rating(robots);
    }
    float factor = difficulty == eDifficulty::EASY                                        ? rules.targetRatingEasyFactor
                   : difficulty == eDifficulty::MEDIUM                                    ? rules.targetRatingMedFactor
                   : difficulty == eDifficulty::HARD || difficulty == eDifficulty::INSANE ? rules.targetRatingHardFactor
                                                                                          : 1;
    return int(std::nearbyint(top + (total - top) * factor));
}

float EpisodeDifficulty::GetWrittenRating() const {
    float strongest = 0;
    for (const auto& node : Nodes)
        for (const auto& fight : node->m_nodeFightList)
            for (const auto& opponent : fight->m_opponentList)
                if (fight->m_fightType != eFightType::FIGHT_SURPRISE)
                    strongest = std::max(strongest, opponent->MakeDetails()->m_CharRating);
    return strongest;
}

float EpisodeDifficulty::StepFrom(const EpisodeDifficulty& easier) const {
    auto ratingAt = [](const EpisodeDifficulty& way, std::size_t node) {
        float strongest = 0;
        for (const auto& opponent : way.Nodes[node]->GetAllOpponentsList())
            strongest = std::max(strongest, opponent->MakeDetails()->m_CharRating);
        return strongest;
    };
    float step = 0;
    for (std::size_t node = 0; node < std::min(Nodes.size(), easier.Nodes.size()); ++node)
        if (float own = ratingAt(*this, node); own > 0) step = std::max(step, ratingAt(easier, node) / own);
    return step;
}

// The factor with which the strongest opponent reaches a share of `rating`. The share depends on the difficulty.
// Opponents on a map with a lent robot don't grow.
float EpisodeDifficulty::GrowthAfter(float rating, eDifficulty difficulty) const {
    const std::vector<float>& shares = GameVariables::Instance().PvEModeConfig.LeastOpponentShares;
    auto isLent = [](const auto& node) {
        return node->HasFight() && !node->m_nodeFightList.empty() && node->m_nodeFightList[0]->MakeLentRobot();
    };
    if (std::size_t(Number(difficulty)) >= shares.size() || std::ranges::any_of(Nodes, isLent)) return 0;
    float written = GetWrittenRating();
    return written > 0 ? rating * shares[std::size_t(Number(difficulty))] / written : 0;
}

float EpisodeDifficulty::GrowthAfterPlayer(eDifficulty difficulty) const {
    if (!PlayerData::Instance) return 0;
    auto best = PlayerData::Instance->GetTopCharacters(3);
    return best.size() < 3 ? 0 : GrowthAfter(best.back()->m_CharRating, difficulty);
}

bool EpisodeDifficulty::HasOnlyGiants() const {
    return std::ranges::all_of(Nodes, [](const auto& node) {
        return std::ranges::all_of(node->GetAllOpponentsList(), [](const auto& opponent) {
            return opponent->m_overrideType > eOpponentOverride::NONE;
        });
    });
}

// On a map with giants only, each robot of the team should be as strong as the strongest giant would be with usual
// health.
int EpisodeData::GetIdealRating(int difficulty, float grown) const {
    const EpisodeDifficulty& map = GetDifficulty(difficulty);
    auto shown = [grown](float rating) { return WholeRating(rating * grown); };
    const int ideal = int(std::floor(float(std::max(0, map.m_targetRating)) * grown));
    if (ideal < 1) return 0;
    const int strongest = shown(map.GetWrittenRating());
    if (map.HasOnlyGiants())
        return std::max(ideal, GameVariables::Instance().TeamConstants.targetRatingNumTop * strongest);
    return map.GetAllOpponentsForRating().size() == 1 ? strongest : ideal;
}

void EpisodeData::ReplaceDisabledOpponents() {
    for (EpisodeDifficulty& difficulty : m_difficulty) difficulty.ReplaceDisabledOpponents(m_episodeName);
}

void EpisodeDifficulty::ReplaceDisabledOpponents(const std::string& episodeName) {
    std::vector<eCharacterNames> there;
    for (const auto& node : Nodes)
        for (const auto& fight : node->m_nodeFightList)
            for (const auto& opponent : fight->m_opponentList) there.push_back(opponent->m_eName);
    for (const auto& node : Nodes) {
        node->ReplaceDisabledOpponents(there);
        for (const auto& fight : node->m_nodeFightList)
            for (RewardItem& item : fight->m_reward.m_ItemList) {
                if (!item.IsRobot() || IsDefined(eCharacterNames(item.m_subType1))) continue;
                Log::Error("Story", "???????? Character Enum {} not found for Episode({}) Difficulty({})",
                           item.m_subType1, episodeName,
                           IsDefined(m_targetDifficulty) ? NameOf(m_targetDifficulty) : "MAX");
                item.m_subType1 = Number(eCharacterNames::Platzhalter);
            }
    }
}
