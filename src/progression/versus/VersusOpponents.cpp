#include "progression/versus/VersusOpponents.h"

#include <algorithm>
#include <tuple>

#include "core/MatchTypes.h"
#include "engine/base/Sort.h"
#include "progression/EntryEligibilty.h"
#include "progression/OpponentData.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDataSummary.h"
#include "robots/Outfits.h"

namespace {

const CharMasterCollection& Catalogue() { return CharMasterCollection::Instance(); }

constexpr float DressedShare = 0.3f;  // chance that a generated robot wears an outfit
// Share by which the strength of a robot that the player has already seen may exceed the usual limit.
constexpr float RoomForLeader = 0.3f;

bool MayCome(const CharacterDetails& robot) {
    return !robot.m_disableCharacter && robot.m_eNames != eCharacterNames::Platzhalter;
}

float RatingOf(const Ptr<OpponentData>& opponent) { return opponent->m_characterDetails->m_CharRating; }

// Raises rank and level until the robot reaches the rating, and then weakens it to exactly that rating.
void BuildUp(OpponentData& opponent, float rating) {
    const CharacterDetails& robot = *opponent.m_characterDetails;
    float reached = 0;
    for (int rank = 0; rank <= robot.MaxRank() && reached < rating; ++rank)
        for (int level = 0; level <= robot.RankAt(rank)->MaxLevel() && reached < rating; ++level) {
            reached = robot.RatingAt(rank, level);
            opponent.m_rank = rank, opponent.m_level = level;
        }
    opponent.m_statMultiplier = opponent.m_scaledStatMultiplier = reached > rating ? rating / reached : 1;
    opponent.InitDetails();
}

void SetAI(OpponentData& opponent, const OpponentRules& rules) {
    opponent.m_aiBehaviour = rules.behaviour == eAiBalanceInfo::NONE
                                 ? eAiBalanceInfo(opponent.m_characterDetails->m_aiType)
                                 : rules.behaviour;
    opponent.m_aiDifficulty = rules.difficulty;
}

void SortByRating(VersusOpponents::Team& team) { StableSort(team, std::greater(), RatingOf); }

}  // namespace

eRarity VersusOpponents::RarityFor(const CharacterDetails& own, const OpponentRules& rules) {
    using enum eRarity;
    if (rules.rarity != NONE) return rules.rarity;
    if (!rules.rarityByRating) return own.m_characterRarity;
    struct Row {
        float upTo;
        eRarity either, other;
        bool isBelow = false;  // true: a rating of exactly `upTo` belongs to the next row
    };
    static constexpr Row rows[] = {{125, STAR_1, STAR_1},
                                   {225, STAR_1, STAR_2},
                                   {500, STAR_2, STAR_3},
                                   {1500, STAR_3, STAR_4, true},
                                   {3000, STAR_4, STAR_4, true}};
    for (const Row& row : rows)
        if (own.m_CharRating < row.upTo || (own.m_CharRating == row.upTo && !row.isBelow))
            return chance_.Chance(0.5f) ? row.either : row.other;
    eRarity highest = Catalogue().GetMaxRarityForWhichCharEnabled(own.m_IsMale);
    bool sixth = highest == STAR_6 && own.m_characterRarity == STAR_6 && (own.m_IsMale || chance_.Chance(0.5f));
    return highest < STAR_5 ? STAR_4 : sixth ? STAR_6 : STAR_5;
}

// The outfit on the opponent's profile, or else a random one or none.
eCharOutFitIDs VersusOpponents::Dress(const CharacterDetails& robot, const Robots& shown) {
    if (auto known = std::ranges::find(shown, robot.m_eNames, &CharacterDetails::m_eNames); known != shown.end())
        return (*known)->m_eAppliedOutFit;
    auto outfits = Outfits::Of(robot.m_prefabName);
    return !outfits.empty() && chance_.Chance(DressedShare) ? chance_.Pick(outfits) : robot.m_eAppliedOutFit;
}

// Generates an opponent for one of the player's robots. It should have the wanted rarity and the same gender, be able
// to reach the rating, and not be in the team yet. If no robot is all of this, the next best is taken.
Ptr<OpponentData> VersusOpponents::MakeOne(const CharacterDetails& own, const OpponentRules& rules, const Team& taken) {
    float rating = own.m_CharRating * (1 + chance_.Range(rules.least, rules.most));
    int wanted = Number(RarityFor(own, rules));
    bool hasLeader = std::ranges::count(taken, rules.leader, &OpponentData::m_eName);
    const eCharacterNames leader = hasLeader ? eCharacterNames::None : rules.leader;
    auto known = [&](const CharacterDetails& robot) {
        auto shown = std::ranges::find(rules.shown, robot.Info(), &CharacterDetails::Info);
        return shown == rules.shown.end() ? Ptr<CharacterDetails>() : *shown;
    };
    auto onPage = [&](const CharacterDetails& robot) -> const CharacterDetails* {
        bool isWanted = rules.rarityByRating || Number(robot.m_characterRarity) == wanted;
        auto shown = known(robot);
        return isWanted && shown && (!rules.entry || rules.entry->GetEligible(shown)) ? shown.Get() : nullptr;
    };
    auto isReady = [&](const CharacterDetails* shown) {
        if (!shown) return false;
        float most = rules.most + (shown->m_eNames == leader ? RoomForLeader : 0);
        return shown->m_CharRating >= own.m_CharRating * (1 + rules.least) &&
               shown->m_CharRating <= own.m_CharRating * (1 + most);
    };
    auto isShown = [&](const CharacterDetails& robot) { return onPage(robot) && robot.RatingAt(0, 0) <= rating; };
    auto fault = [&](const CharacterDetails& robot) {
        bool isAwaited = leader == eCharacterNames::None || robot.m_eNames == leader;
        bool isTaken = std::ranges::count(taken, robot.m_eNames, &OpponentData::m_eName) ||
                       std::ranges::count(rules.winners, robot.m_eNames, &CharacterDetails::m_eNames);
        int distance = std::abs(Number(robot.m_characterRarity) - wanted);
        bool beatsHis =
            rules.sparesClass && CharacterDetails::checkClassBonus(own.m_characterColors, robot.m_characterColors) < 0;
        bool isTooWeak = robot.m_MaxCharRating < rating;
        bool isRarer = Number(robot.m_characterRarity) > wanted;
        bool isWeakened = known(robot) && !isReady(onPage(robot)) && known(robot)->m_CharRating > rating;
        // Of equally fitting robots, one on the opponent's profile is preferred, even if it has another rarity there.
        bool isNew = !std::ranges::count(rules.shown, robot.m_eNames, &CharacterDetails::m_eNames);
        return std::tuple(isTaken, robot.m_IsMale != own.m_IsMale, !isAwaited, beatsHis, !isReady(onPage(robot)),
                          isWeakened, isTooWeak, !isShown(robot), distance, isRarer, isNew,
                          robot.m_eNames == own.m_eNames);
    };
    Robots best;
    for (const auto& robot : Catalogue().m_CharCollection) {
        if (!MayCome(*robot)) continue;
        if (!best.empty() && fault(*robot) < fault(*best[0])) best.clear();
        if (best.empty() || fault(*robot) == fault(*best[0])) best.push_back(robot);
    }
    const CharacterDetails& chosen = *chance_.Pick(best);
    if (const CharacterDetails* shown = onPage(chosen); isReady(shown))
        return Known({CharacterDataSummary(*shown)}, rules).at(0);
    auto opponent = ::Make<OpponentData>();
    opponent->m_eName = chosen.m_eNames, opponent->m_eRarityType = chosen.m_characterRarity;
    opponent->m_characterDetails = chosen.Copy();
    BuildUp(*opponent, rating);
    if (chosen.m_eNames != leader) opponent->m_characterDetails->m_eAppliedOutFit = Dress(chosen, rules.shown);
    SetAI(*opponent, rules);
    return opponent;
}

VersusOpponents::Team VersusOpponents::Winners(Robots& own, const OpponentRules& rules) {
    Team team;
    for (const auto& winner : rules.winners) {
        auto distance = [&](auto& robot) {
            bool isTooWeak = robot->m_CharRating * (1 + rules.most + RoomForLeader) < winner->m_CharRating;
            return std::pair(isTooWeak, std::abs(robot->m_CharRating - winner->m_CharRating));
        };
        auto nearest = std::ranges::min_element(own, {}, distance);
        Team known = Known({CharacterDataSummary(*winner)}, rules);
        if (nearest == own.end() || distance(*nearest).first || known.empty()) continue;
        team.push_back(known[0]);
        own.erase(nearest);
    }
    return team;
}

VersusOpponents::Team VersusOpponents::Make(const Robots& own, const OpponentRules& rules) {
    // Sorted below, so that the robot which the player has seen meets the player's strongest one.
    Robots strongestFirst = own;
    Team team = Winners(strongestFirst, rules);
    StableSort(strongestFirst, std::greater(), &CharacterDetails::m_CharRating);
    for (const auto& robot : strongestFirst) team.push_back(MakeOne(*robot, rules, team));
    SortByRating(team);
    return team;
}

VersusOpponents::Team VersusOpponents::Mirror(const Robots& own, const OpponentRules& rules) {
    Team team;
    std::vector<eCharacterNames> taken;
    for (const auto& robot : own) taken.push_back(robot->m_eNames);
    for (const auto& robot : own) {
        Robots alike;
        for (const auto& other : Catalogue().m_CharCollection)
            if (MayCome(*other) && other->m_characterRarity == robot->m_characterRarity &&
                other->m_IsMale == robot->m_IsMale && !std::ranges::count(taken, other->m_eNames))
                alike.push_back(other);
        if (alike.empty()) return Make(own, rules);
        const float rating = robot->m_CharRating * (1 + rules.most);
        auto isKnownStronger = [&](auto& other) {
            return std::ranges::any_of(rules.shown, [&](auto& shown) {
                return shown->Info() == other->Info() && shown->m_CharRating > rating;
            });
        };
        if (!std::ranges::all_of(alike, isKnownStronger)) std::erase_if(alike, isKnownStronger);
        const CharacterDetails& chosen = *chance_.Pick(alike);
        taken.push_back(chosen.m_eNames);
        auto opponent = ::Make<OpponentData>();
        opponent->m_eName = chosen.m_eNames, opponent->m_eRarityType = chosen.m_characterRarity;
        opponent->m_characterDetails = chosen.Copy();
        opponent->m_rank = robot->m_currentRank, opponent->m_level = robot->m_currentLevel;
        opponent->m_OverDrivelevel = robot->m_OverDriveLevel;
        opponent->InitDetails();
        opponent->m_statMultiplier = rating / RatingOf(opponent);
        opponent->m_scaledStatMultiplier = opponent->m_statMultiplier;
        opponent->InitDetails();
        SetAI(*opponent, rules);
        team.push_back(opponent);
    }
    SortByRating(team);
    return team;
}

VersusOpponents::Team VersusOpponents::Known(const std::vector<CharacterDataSummary>& roster,
                                             const OpponentRules& rules) {
    Team team;
    for (const CharacterDataSummary& robot : roster) {
        auto known = Catalogue().GetCharacter(robot.m_eName, robot.m_eRarityType);
        if (!known || !MayCome(*known)) continue;
        auto opponent = ::Make<OpponentData>(robot, false, rules.behaviour, rules.difficulty);
        if (rules.entry && !rules.entry->GetEligible(opponent->m_characterDetails)) continue;
        SetAI(*opponent, rules);
        if (RatingOf(opponent) > 0) team.push_back(opponent);
    }
    return team;
}

VersusOpponents::Team VersusOpponents::OfTheirGender(const std::vector<CharacterDataSummary>& roster, const Robots& own,
                                                     const OpponentRules& rules) {
    Team all = Known(roster, rules);
    if (std::ranges::all_of(own, [&](auto& robot) { return robot->m_IsMale == own[0]->m_IsMale; }))
        std::erase_if(all, [&](auto& robot) { return robot->m_characterDetails->m_IsMale != own[0]->m_IsMale; });
    return all;
}

VersusOpponents::Team VersusOpponents::Nearest(const std::vector<CharacterDataSummary>& roster, const Robots& own,
                                               const OpponentRules& rules) {
    Team team = OfTheirGender(roster, own, rules);
    if (own.empty() || team.size() < own.size()) return {};
    float usual = 0;
    for (const auto& robot : own) usual += robot->m_CharRating / float(own.size());
    StableSort(team, {}, [=](auto& robot) { return std::abs(RatingOf(robot) - usual); });
    team.resize(own.size());
    SortByRating(team);
    return team;
}

VersusOpponents::Team VersusOpponents::Choose(const std::vector<CharacterDataSummary>& roster, const Robots& own,
                                              const OpponentRules& rules) {
    Team all = OfTheirGender(roster, own, rules);
    chance_.Shuffle(all);  // otherwise an opponent would send the same robots each time
    float strength = 0;
    for (const auto& robot : own) strength += robot->m_CharRating;
    float least = strength * (1 + rules.least), most = strength * (1 + rules.most);

    Team team;
    auto complete = [&](auto& self, std::size_t from, float sum) -> bool {
        if (team.size() == own.size()) return sum >= least && sum <= most;
        for (std::size_t i = from; i < all.size(); ++i) {
            if (sum + RatingOf(all[i]) > most) continue;
            team.push_back(all[i]);
            if (self(self, i + 1, sum + RatingOf(all[i]))) return true;
            team.pop_back();
        }
        return false;
    };
    const float More = own.size() > 1 ? 50 : 0;
    if (!complete(complete, 0, 0)) least -= More, most += More;
    if (team.empty() && !complete(complete, 0, 0)) return {};
    SortByRating(team);
    return team;
}
