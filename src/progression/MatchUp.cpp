#include "progression/MatchUp.h"

#include <algorithm>
#include <optional>
#include <set>

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/GameTypes.h"
#include "core/MatchTypes.h"
#include "engine/base/Sort.h"
#include "fight/match/FightForm.h"
#include "fight/match/FightNames.h"
#include "player/GiantMatch.h"
#include "player/PlayerData.h"
#include "progression/EntryEligibilty.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeNode.h"
#include "progression/FightBase.h"
#include "progression/MapPosition.h"
#include "progression/MapProgress.h"
#include "progression/NodeFight.h"
#include "progression/PlayedMap.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/events/EventData.h"
#include "robots/CharacterDetails.h"

namespace {

constexpr float METER_RATINGSCALAR = 1.25f, METER_HEALTHSCALAR = 1.1f;

// The player's share of the sum of both values, minus one half. Above 0 if the player's value is higher.
float Lead(float player, float opponent) { return player + opponent > 0 ? player / (player + opponent) - 0.5f : 0; }

}  // namespace

static Ptr<const EntryEligibilty> RulesHere() {
    const EntryEligibilty* rules = PlayedMap::EntryRules();
    return rules ? Make<const EntryEligibilty>(*rules) : Ptr<const EntryEligibilty>();
}

MatchUp::MatchUp(const EpisodeNode& node, int fightIndex)
    : node_(node),
      fight_(*node.m_nodeFightList.at(std::size_t(fightIndex))),
      rules_(RulesHere()),
      opponents_(fight_.m_fight->GetAllOpponents()),
      gender_(fight_.GetFightGender()) {
    if (fight_.m_fightType == eFightType::FIGHT_SURPRISE || AllowsBothGenders()) gender_ = eFightGender::MIX;
}

static bool IsOfGender(const CharacterDetails& robot, eFightGender gender) {
    return gender == eFightGender::MIX || robot.m_IsMale == (gender == eFightGender::MALE);
}
bool MatchUp::AllowsGender(const CharacterDetails& robot) const { return IsOfGender(robot, gender_); }

// Whether male robots only fight male ones, and female ones female. This begins after the first season. It doesn't
// apply in versus, against rivals, for alliances, and in events with shared opponents or in which players choose a
// show.
static bool DoGendersCount(eGameMode mode) {
    using enum eGameMode;
    constexpr eGameMode free[] = {PVP_EVENT, PVP_RIVAL, ALLIANCE_WAR, ALLIANCE_EVENT};
    const Ptr<EventData>& event = MapPosition::Current().m_PvEEvent;
    const bool isShared = mode == PVE_EVENT && event && (event->IsCoopEventInEvents() || !event->missionGroups.empty());
    const StoryModeProgressionData* story = StoryModeProgressionData::Of(-1);
    return !isShared && std::ranges::count(free, mode) == 0 && (!story || story->m_currentSeasonIndex > 0);
}

// How many fitting robots the player must have before a fight is limited to male or female robots: one more than take
// part in it.
static int NeededRobots(int players) { return players + 1; }

bool MatchUp::HasEnoughOfGender() const {
    if (!DoGendersCount(MapPosition::Mode())) return false;
    float rating = 0;
    for (auto& opponent : opponents_) rating = std::max(rating, opponent->m_CharRating);
    std::vector<Ptr<CharacterDetails>> fit = PlayerData::Instance->AllCharacters();
    std::erase_if(fit, [&](auto& robot) { return !GetEligible(robot) || robot->m_CharRating < rating; });
    auto isMale = [](auto& robot) { return robot->m_IsMale; };
    const bool hasBoth = std::ranges::any_of(fit, isMale) && !std::ranges::all_of(fit, isMale);
    return std::ssize(fit) >= NeededRobots(PlayerCount()) &&
           (hasBoth || !FightForm::GetFightTagMix(fight_.m_fightType));
}

// Whether both male and female robots may fight. Once they may, that stays so.
bool MatchUp::AllowsBothGenders() const {
    if (fight_.isForAll || HasEnoughOfGender()) return fight_.isForAll;
    fight_.isForAll = true;
    MapProgress* map = PlayedMap::Progress();
    if (map && !IsForAlliance(map->Mode()) && map->GetCurrentNode() == &node_) map->SaveProgress();
    return true;
}

bool MatchUp::GetEligible(const Ptr<CharacterDetails>& robot) const {
    // A surprise fight is fought with a lent robot, so the player may enter it with any robot.
    if (fight_.m_fightType == eFightType::FIGHT_SURPRISE) return bool(robot);
    return robot && AllowsGender(*robot) && node_.GetEligible(robot) && (!rules_ || rules_->GetEligible(robot));
}

std::string MatchUp::GenderRule() const {
    return gender_ == eFightGender::MIX ? "" : FightNames::GetNodeRequirementGender(gender_);
}

static eFightGender GenderFor(const NodeFight& fight, const EpisodeNode& node, const EntryEligibilty* rules,
                              float grown) {
    float rating = 0;
    bool isMale = true;
    for (const auto& opponent : fight.m_opponentList) {
        auto robot = opponent->MakeDetails();
        rating = std::max(rating, robot->m_CharRating * grown), isMale &= robot->m_IsMale;
    }
    auto isMatch = [&](auto& robot) {
        return robot->m_IsMale == isMale && robot->m_CharRating >= rating && node.GetEligible(robot) &&
               (!rules || rules->GetEligible(robot));
    };
    bool isFree = fight.isForAll || fight.m_fightType == eFightType::FIGHT_SURPRISE ||
                  FightForm::GetFightTagMix(fight.m_fightType) ||
                  std::ranges::count_if(PlayerData::Instance->AllCharacters(), isMatch) <
                      NeededRobots(FightForm::GetFightPlayers(fight.m_fightType, int(fight.m_opponentList.size())));
    return isFree ? eFightGender::MIX : isMale ? eFightGender::MALE : eFightGender::FEMALE;
}

std::string MatchUp::GenderRuleOf(const EpisodeDifficulty& map, const EntryEligibilty* rules, eGameMode mode,
                                  float grown) {
    if (!DoGendersCount(mode)) return "";
    std::set<eFightGender> asked;
    for (const auto& node : map.Nodes)
        if (node->HasFight())
            for (const auto& fight : node->m_nodeFightList) asked.insert(GenderFor(*fight, *node, rules, grown));
    if (asked.empty() || asked == std::set{eFightGender::MIX}) return "";
    if (asked.contains(eFightGender::MIX)) return Localize("k_NODE_REQ_SOME_GENDER");
    return asked.size() > 1 ? Localize("k_NODE_REQ_SAME_GENDER") : FightNames::GetNodeRequirementGender(*asked.begin());
}

MatchUp::Robots MatchUp::WhoMayFight(Robots robots, const EpisodeDifficulty& map, const EntryEligibilty* rules,
                                     eGameMode mode, float grown) {
    const bool doGendersCount = DoGendersCount(mode);
    std::vector<std::pair<const EpisodeNode*, eFightGender>> fights;
    for (const auto& node : map.Nodes)
        if (node->HasFight())
            for (const auto& fight : node->m_nodeFightList)
                if (fight->m_fightType != eFightType::FIGHT_SURPRISE)
                    fights.emplace_back(node.Get(),
                                        doGendersCount ? GenderFor(*fight, *node, rules, grown) : eFightGender::MIX);
    std::erase_if(robots, [&](auto& robot) {
        auto admits = [&](auto& fight) { return fight.first->GetEligible(robot) && IsOfGender(*robot, fight.second); };
        return (rules && !rules->GetEligible(robot)) || std::ranges::none_of(fights, admits);
    });
    return robots;
}

bool MatchUp::NeedsGender(const EpisodeData& map, int difficulty, bool male) {
    MapProgress* progress = PlayedMap::Progress();
    const DifficultyProgressionData* record = progress ? progress->GetDifficultyData() : nullptr;
    int ahead = 0, asking = 0;
    const auto& nodes = map.GetDifficulty(difficulty).Nodes;
    for (std::size_t i = 0; i < nodes.size(); ++i) {
        if (!nodes[i]->HasFight() || nodes[i]->m_nodeFightList.empty()) continue;
        if (record && i < record->m_nodes.size() && record->m_nodes[i].m_status > eStatus::ACTIVE) continue;
        ++ahead;
        asking += MatchUp(*nodes[i], 0).Gender() == (male ? eFightGender::MALE : eFightGender::FEMALE);
    }
    // On a branching map, all fights ahead must ask for this gender, because the player can take another path.
    return asking > 0 && (asking == ahead || !map.m_IsBranchNode);
}

std::string MatchUp::WhyNot(const Ptr<CharacterDetails>& robot) const {
    std::string missing;
    if (!node_.GetEligible(robot))
        return node_.m_entryEligibility.GetEligibleForFight({robot}, gender_, missing), missing;
    if (!AllowsGender(*robot)) return GenderRule();
    if (rules_ && !rules_->GetEligibleForFight({robot}, eFightGender::MIX, missing)) return missing;
    return Localize("k_SQUAD_SELECT_INVALID");
}

bool MatchUp::CanFight(const Ptr<CharacterDetails>& robot) const {
    return GetEligible(robot) && robot->CurrentHealth() > 0;
}

std::optional<MatchUp> MatchUp::Next() {
    const MapPosition& place = MapPosition::Current();
    const EpisodeNode* node = PlayedMap::NodeAt(PlayedMap::NodeIndex());
    const int fight = node && node == place.m_episodeNode ? place.m_currentFightIndex : 0;
    const bool isKnown = node && node->HasFight() && fight < std::ssize(node->m_nodeFightList) &&
                         node->m_nodeFightList[std::size_t(fight)]->m_fight;
    return isKnown ? std::optional<MatchUp>(std::in_place, *node, fight) : std::nullopt;
}

// If the next node has no fight, the rules of the whole map count.
MatchUp::Robots MatchUp::WhoMayEnterNext() {
    const EntryEligibilty* rules = PlayedMap::EntryRules();
    const auto match = Next();
    Robots robots = PlayerData::Instance->AllCharacters();
    std::erase_if(
        robots, [&](auto& robot) { return match ? !match->GetEligible(robot) : rules && !rules->GetEligible(robot); });
    return robots;
}

Ptr<CharacterDetails> MatchUp::WhoDoesBestNext() {
    Robots robots = WhoMayEnterNext();
    std::erase_if(robots, [](auto& robot) { return !robot->IsFit(); });
    if (robots.empty()) return {};
    const auto match = Next();
    const int best = match ? match->DefaultSelection(robots).front() : 0;
    return best < 0 ? nullptr : robots[std::size_t(best)];
}

int MatchUp::PlayerCount() const { return FightForm::GetFightPlayers(fight_.m_fightType, int(opponents_.size())); }

float MatchUp::GetMeterValue_1v1(const Ptr<CharacterDetails>& player, const Ptr<CharacterDetails>& opponent) const {
    if (!GetEligible(player)) return -999;
    if (player->CurrentHealth() <= 0) return -99;
    const TEAM_CONSTANTS& meter = GameVariables::Instance().TeamConstants;
    const GiantMatch match(*opponent, PlayedMap::StatsOfOther(*opponent, player.Get()).rating,
                           opponent->CurrentHealth());
    return Lead(player->CurrentHealth(), match.health) * meter.meterHealthConstant +
           Lead(PlayedMap::StatsOfOwn(*player, opponent.Get()).rating, match.rating) * meter.meterRatingConstant;
}

float MatchUp::GetMeterValue_Tag(const Robots& players, const Robots& opponents) {
    auto sum = [](const Robots& side, auto value) {
        float all = 0;
        for (auto& robot : side) all += value(*robot);
        return all;
    };
    auto match = [](const CharacterDetails& robot) {
        return GiantMatch(robot, robot.m_CharRating, robot.CurrentHealth());
    };
    auto rating = [&](const CharacterDetails& robot) { return match(robot).rating; };
    auto health = [&](const CharacterDetails& robot) { return match(robot).health; };
    return Lead(sum(players, rating), sum(opponents, rating)) * METER_RATINGSCALAR +
           Lead(sum(players, health), sum(opponents, health)) * METER_HEALTHSCALAR;
}

int MatchUp::DefaultSelection_1v1(const Robots& team) const {
    int best = -1;
    float most = -100;
    for (std::size_t i = 0; i < team.size(); ++i) {
        if (!GetEligible(team[i])) continue;
        if (float value = GetMeterValue_1v1(team[i], opponents_[0]); value > most) best = int(i), most = value;
    }
    return best;
}

std::vector<int> MatchUp::DefaultSelection(const Robots& team) const {
    if (FightForm::GetFightSingle(fight_.m_fightType)) return {DefaultSelection_1v1(team)};
    std::vector<int> candidates, places;
    for (std::size_t i = 0; i < team.size(); ++i)
        if (CanFight(team[i])) candidates.push_back(int(i));
    StableSort(candidates, std::greater(),
               [&](int i) { return GetMeterValue_1v1(team[std::size_t(i)], opponents_[0]); });
    bool isMixed = FightForm::GetFightTagMix(fight_.m_fightType);
    for (int place = 0; place < PlayerCount(); ++place) {
        auto fits = std::ranges::find_if(candidates, [&](int i) {
            return !isMixed || team[std::size_t(i)]->m_IsMale == opponents_[std::size_t(place)]->m_IsMale;
        });
        places.push_back(fits == candidates.end() ? -1 : *fits);
        if (fits != candidates.end()) candidates.erase(fits);
    }
    return places;
}
