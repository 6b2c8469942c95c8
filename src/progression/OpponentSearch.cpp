#include "config/GameVariables.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Sort.h"
#include "progression/EpisodeTemplates.h"
#include "progression/StoryModeProgressionData.h"
#include "robots/CharMasterCollection.h"

namespace {

// The steps of the search for an opponent. If no robot fits, the next step drops more conditions.
enum Widening { AS_WANTED, ANY_ROBOT_AGAIN, ANY_RARITY, ANY_GENDER, ANYONE, WIDENINGS };

struct Search {
    const TemplateOpponent& wanted;
    eRarity baseRarity, maxRarity;
    const CharMasterCollection::Names& exclude;
    bool maleOnly;
    const StoryModeProgressionData* story;

    bool Fits(const CharacterDetails& robot, int widening) const {
        eRarity rarity = robot.m_characterRarity;
        if (robot.m_disableCharacter || robot.m_eNames == eCharacterNames::Platzhalter) return false;
        if (widening >= ANYONE) return true;
        // If the wanted robot is one of the season's rivals, another robot takes its place.
        const bool isNamed = wanted.m_opponentType == eOpponentType::SPECIFIC &&
                             wanted.m_opponentRarity == eRarity::NONE &&
                             !(story && story->GetIsRivalID(wanted.m_opponentName));
        bool isOther = wanted.m_opponentType == eOpponentType::CLASS_TYPE
                           ? robot.m_characterColors != wanted.m_opponentClass
                           : isNamed && robot.m_eNames != wanted.m_opponentName;
        if (isOther || rarity == eRarity::HERO || (story && story->GetIsRivalID(robot.m_eNames))) return false;
        return (widening >= ANY_ROBOT_AGAIN || std::ranges::count(exclude, robot.m_IsActualChar) == 0) &&
               (widening >= ANY_RARITY || (rarity >= baseRarity && rarity <= maxRarity)) &&
               (widening >= ANY_GENDER || !maleOnly || isNamed || robot.m_IsMale);
    }
};

Ptr<OpponentData> AtRating(SquadInfo robot, float rating) {
    auto opponent = Make<OpponentData>();
    opponent->m_eName = robot.ID;
    opponent->m_eRarityType = robot.Rarity;
    opponent->m_aiBehaviour = OpponentDataGenerator::GetBehaviour();
    opponent->MatchRating(rating);
    return opponent;
}

}  // namespace

Ptr<OpponentData> OpponentDataGenerator::ClosestTo(float rating, const TemplateOpponent& wanted, eRarity baseRarity,
                                                   eRarity maxRarity, bool isTitleFight,
                                                   const std::vector<eCharacterNames>& exclude, bool maleOnly) {
    const CharMasterCollection& catalogue = CharMasterCollection::Instance();
    const StoryModeProgressionData* story = StoryModeProgressionData::Of(-1);
    if (story && (isTitleFight || wanted.m_opponentType == eOpponentType::RIVAL)) {
        SquadInfo rival(story->m_currentRivalCharacter, story->m_currentRivalRarity);
        if (!rival.Valid()) rival = story->GetRivalChoice(0);
        if (catalogue.GetCharacterValid(rival.ID, rival.Rarity)) return AtRating(rival, rating);
    }
    if (wanted.m_opponentType == eOpponentType::SPECIFIC) {
        auto robot = catalogue.GetCharacter(wanted.m_opponentName, wanted.m_opponentRarity);
        bool taken = !robot || robot->m_disableCharacter || std::ranges::count(exclude, robot->m_IsActualChar) > 0 ||
                     (story && story->GetIsRivalID(robot->m_eNames));
        if (!taken) return AtRating(robot->Info(), rating);
    }
    std::vector<Ptr<OpponentData>> found;
    Search search{wanted, baseRarity, maxRarity, exclude, maleOnly, story};
    for (int widening = AS_WANTED; widening < WIDENINGS && found.empty(); ++widening)
        for (const auto& robot : catalogue.m_CharCollection)
            if (search.Fits(*robot, widening)) found.push_back(AtRating(robot->Info(), rating));
    if (found.empty()) return {};
    auto distance = [rating](const Ptr<OpponentData>& opponent) {
        return std::abs(opponent->m_characterDetails->m_CharRating - rating);
    };
    StableSort(found, {}, distance);
    float enough = GameVariables::Instance().StoryModeConfig.EpisodeConfig.MinDifference, nearest = distance(found[0]);
    if (nearest > enough) found.resize(std::min<std::size_t>(found.size(), 3)), enough += nearest;
    std::erase_if(found, [&](const auto& opponent) { return distance(opponent) > enough; });
    auto& chosen = Random::Game.Pick(found);
    Log::Debug("Story", "rating {}: {} at {}", rating, chosen->m_characterDetails->GetCharacterKey(),
               chosen->m_characterDetails->m_CharRating);
    return chosen;
}
