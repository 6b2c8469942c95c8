#include <algorithm>
#include <cmath>

#include "core/Arenas.h"
#include "core/ItemCategory.h"
#include "core/MatchTypes.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Time.h"
#include "fight/fighter/Contender.h"
#include "fight/match/Fight.h"
#include "fight/match/FightInfo.h"
#include "fight/match/FightSetup.h"
#include "fight/match/MatchKinds.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagTeam.h"
#include "month/Player.h"
#include "online/records/QV_League.h"
#include "online/records/QV_User.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerModeEnergy.h"
#include "player/QuestCallbackManager.h"
#include "player/TeamSystem.h"
#include "player/items/HealReviveKits.h"
#include "progression/EpisodeData.h"
#include "progression/FightBase.h"
#include "progression/MapPosition.h"
#include "progression/MatchUp.h"
#include "progression/OpponentData.h"
#include "progression/PlayedMap.h"
#include "progression/PvEProgressionData.h"
#include "progression/RepairKits.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/versus/VersusBout.h"
#include "progression/versus/VersusSearch.h"
#include "screens/story/NextStoryFight.h"

namespace {

float Power(const ZELTTagTeam& team, bool isVersus) {
    float health = 0, damage = 0;
    for (const auto& one : team.InFight()) {
        health += one->health * (isVersus ? 1 : one->robot->HealthFactor());
        damage += one->damage / float(team.PlayerCount());
    }
    return std::sqrt(std::max(health * damage, 1.0f));
}

bool IsRing(eMatchType match) { return match >= eMatchType::MELEE && match <= eMatchType::SPECIAL_9; }

void TellQuests(const CharacterDetails& robot, float damage, int specials) {
    eGameMode mode = MapPosition::Mode();
    for (int i = 0; i < specials; ++i)
        QuestCallbackManager::Instance().m_OnSpecialDone(eCardTier(0), true, mode, robot.m_eNames,
                                                         robot.m_characterRarity);
    QuestCallbackManager::Instance().m_OnDamageDone(damage, mode, robot.m_eNames, robot.m_characterRarity);
}

}  // namespace

void Player::Note(const MapFight::Robots& theirs, float strength) {
    const FightSetup& fight = ::Fight::Current().setup;
    std::string who, where = fmt::format("{} {}", NameOf(fight.matchType), NameOf(fight.arena));
    bool isNew = diary_.IsFirst(fmt::format("{}", NameOf(fight.fightType)));
    for (const auto& robot : theirs) {
        std::string name = fmt::format("{} {}", NameOf(robot->m_eNames), NameOf(robot->m_characterRarity));
        isNew |= diary_.IsFirst(name);
        who += name;
    }
    if (diary_.IsFirst(fmt::format("match {}", NameOf(fight.matchType))))
        isNew = true, diary_.News("match", std::string(NameOf(fight.matchType)));
    if (diary_.IsFirst(fmt::format("arena {}", NameOf(fight.arena))))
        isNew = true, diary_.News("arena", std::string(NameOf(fight.arena)));
    diary_.Today().metBefore += !isNew;
    Diary::Mode& mode = diary_.In(mode_);
    ++mode.fights, mode.strength += strength, mode.known += !diary_.IsFirst(who + where);
}

// Draws the result of a fight instead of playing it, like the game for robots that fight by themselves. But here the
// result depends on the player's skill.
bool Player::Fight(const MapFight::Robots& team) {
    MapFight::SetFighters(team);
    ::Fight& fight = ::Fight::Current();
    fight.isByItself = true;
    auto theirs = MapPosition::Current().m_currentFight->GetAllOpponents();
    bool isVersus = fight.setup.mode == eGameMode::PVP_EVENT;
    float strength = Power(*fight.teams.PlayerTagTeam(), isVersus) / Power(*fight.teams.OpponentTagTeam(), isVersus);
    Odds::Result result = odds_.Draw({.skill = habits_.skill,
                                      .isRing = IsRing(fight.setup.matchType),
                                      .difficulty = float(fight.setup.ComputeAIDifficulty(0)),
                                      .strength = strength},
                                     chance_);
    Note(theirs, strength);
    std::string against = fmt::format("{}, {} {}, {:.2f} as strong as {}",
                                      isVersus ? "" : PlayedMap::Progress()->Title(), NameOf(fight.setup.fightType),
                                      NameOf(fight.setup.matchType), strength, theirs[0]->GetNameDisplay());
    if (!isVersus && !fight.rounds.info.IsBestOfNRoundMatch()) {
        for (const auto& robot : team) robot->SetCurrentHealth(result.won ? robot->CurrentHealth() * result.left : 0);
        for (const auto& robot : theirs) robot->SetCurrentHealth(result.won ? 0 : robot->CurrentHealth() * result.left);
    }
    TellQuests(*team[0], theirs[0]->m_Health, int(result.seconds / 15));
    std::vector<RewardItem> again = SecondHelping();
    fight.End(result.won);
    if (result.won) TakeSecondHelping(again);
    diary_.Fought(mode_, result.won, against);
    Wait(result.seconds + 35);
    engine::RunFrames(20);
    Dismiss();
    UseAll();
    return result.won;
}

void Player::Repair() {
    std::string mode = std::exchange(mode_, "things");
    for (const auto& robot : PlayerData::Instance->GetTopCharacters(3)) {
        auto isHurt = [&] { return robot->HealthFactor() < 0.5f; };
        auto useKits = [&] {
            for (const ItemInfo& kit : RepairKits::For(robot))
                if (kit.Quantity > 0 && isHurt()) RepairKits::Use(kit, robot);
        };
        useKits();
        for (int i = 0; i < 2 && isHurt(); ++i, useKits())
            hands_->Buy(hands_->store->GetStoreDataItem(
                ItemInfo(eItemCategory::HEAL_REVIVE_KIT, robot->CurrentHealth() > 0 ? 1 : 5, 0)));
    }
    mode_ = mode;
}

MapFight::Robots Player::ChooseTeam() const {
    const MapPosition& place = MapPosition::Current();
    if (auto lent = PlayedMap::NodesFight()->MakeLentRobot()) return {lent};
    MatchUp match(*place.m_episodeNode, place.m_currentFightIndex);
    MapFight::Robots team = PlayerData::Instance->CurrentTeam()->GetCharacters();
    auto theirs = place.m_currentFight->GetAllOpponents();
    auto value = [&](const Ptr<CharacterDetails>& robot) {
        int better = theirs.size() == 1
                         ? CharacterDetails::checkClassBonus(robot->m_characterColors, theirs[0]->m_characterColors)
                         : 0;
        return robot->m_CharRating * std::sqrt(robot->HealthFactor()) * (1 + 0.25f * float(better));
    };
    std::erase_if(team, [&](const auto& robot) { return !robot || !match.CanFight(robot); });
    std::ranges::stable_sort(team, std::greater(), value);
    team.resize(std::min(team.size(), std::size_t(match.PlayerCount())));
    return team;
}

Player::Step Player::FightOnMap() {
    MapProgress* map = PlayedMap::Progress();
    if (!map || !map->GetCurrentNode()) return Step::Nothing;
    MapFight fight(map);
    auto* energy = PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(map->Mode());
    energy->Refill();
    Charge(*energy, fight.EnergyCost());
    UseRefills(*energy, fight.EnergyCost());
    if (fight.EnergyCost() > energy->m_EnergyLevel) return Step::Nothing;
    Repair();
    MapFight::Outcome outcome = fight.Prepare();
    if (outcome == MapFight::Outcome::NoFight) return Look(), Step::Won;
    if (outcome != MapFight::Outcome::Ready) return Step::Nothing;
    MapFight::Robots team = ChooseTeam();
    if (team.empty()) return Step::Nothing;
    return Fight(team) ? Step::Won : Step::Lost;
}

static StoryModeProgressionData* Begin(int story) {
    MapPosition::Current().m_gameMode = eGameMode::STORY_MODE;
    StoryModeManager::Instance().m_storyIndex = story;
    return StoryModeProgressionData::Current();
}

Player::Step Player::PlayStory() {
    mode_ = "story";
    StoryModeProgressionData* story = Begin(-1);
    if (!story) return Step::Nothing;
    NextStoryFight next;
    for (int i = 0; i < 3 && next.CanChangeDifficulty() && story->m_currentDifficultyIndex != form_ / 4; ++i)
        next.ChangeDifficulty();
    auto episode = story->GetCurrentEpisode();
    if (episode && diary_.IsFirst("episode " + episode->m_episodeName)) diary_.News("episode", next.Title());
    Step step = FightOnMap();
    if (step != Step::Nothing) form_ = std::clamp(form_ + (step == Step::Won ? 1 : -3), 0, 15);
    return step;
}

// True if the player has never won at this place of a map, or at one to which it leads.
static bool LeadsToNew(const EpisodeDifficulty& map, const std::vector<int>& won, int node) {
    return !std::ranges::count(won, node) || std::ranges::any_of(map.Nodes[std::size_t(node)]->m_childrenID,
                                                                 [&](int next) { return LeadsToNew(map, won, next); });
}

// Where the way forks, takes one that leads to a place at which the player has never won.
static void TakeNewWay(StoryModeProgressionData& story) {
    const Ptr<EpisodeData> episode = story.GetCurrentEpisode();
    const DifficultyProgressionData* record = story.GetDifficultyData();
    if (!episode || !record || !episode->GetBranching()) return;
    const EpisodeDifficulty& map = episode->GetDifficulty(story.m_currentDifficultyIndex);
    for (int node = 0; node < int(map.Nodes.size()); ++node) {
        std::string rule;
        if (story.GetNodePlayable(node) && LeadsToNew(map, record->m_CapturedNodes, node) &&
            map.Nodes[std::size_t(node)]->Admits(PlayerData::Instance->AllCharacters(), rule))
            return void(story.m_currentNodeIndex = node);
    }
}

// Chooses an unfinished map of the lowest difficulty, from the newest tour that has one. If all maps are finished,
// chooses the first with places at which the player has never won, and then any. Maps with four defeats today are
// skipped.
bool Player::ChooseTourMap() {
    struct Place {
        int tour, season, episode, difficulty;
        auto operator<=>(const Place&) const = default;
    };
    std::vector<Place> fresh, partly, known;
    StoryModeManager& stories = StoryModeManager::Instance();
    for (int difficulty = 0; difficulty < 4; ++difficulty)
        for (int tour = int(stories.m_extendedStoryList.size()) - 1; tour >= 0; --tour) {
            StoryModeProgressionData& story = *StoryModeProgressionData::Of(tour);
            bool isOpen = story.m_status != eStatus::LOCKED;
            for (int s = 0; isOpen && s < stories.GetStory(tour)->Count(); ++s)
                for (int e = 0; e < int(stories.GetStory(tour)->GetSeason(s)->m_episodeData.size()); ++e) {
                    auto* record = story.GetDifficultyData(s, e, difficulty);
                    bool isLocked =
                        story.GetSeasonStatus(s) == eStatus::LOCKED || story.GetEpisodeStatus(s, e) == eStatus::LOCKED;
                    if (!record || isLocked || lost_[fmt::format("{} {} {} {}", tour, s, e, difficulty)] >= 4) continue;
                    (!record->WasFinished()          ? fresh
                     : !record->IsAllNodesCaptured() ? partly
                                                     : known)
                        .push_back({tour, s, e, difficulty});
                }
        }
    if (fresh.empty() && partly.empty() && known.empty()) return false;
    auto [tour, season, episode, difficulty] = !fresh.empty()    ? fresh.front()
                                               : !partly.empty() ? std::ranges::min(partly)
                                                                 : chance_.Pick(known);
    Begin(tour)->EnterEpisode(season, episode);
    NextStoryFight().SetDifficulty(difficulty);
    return true;
}

Player::Step Player::PlayTour() {
    mode_ = "tour";
    StoryModeProgressionData* story = Begin(tour_);
    auto name = [&] {
        return fmt::format("{} {} {} {}", tour_, story->m_currentSeasonIndex, story->m_currentEpisodeIndex,
                           story->m_currentDifficultyIndex);
    };
    if (story && lost_[name()] >= 4) story->ResetProgression();
    if (!story || story->m_currentNodeIndex == 0) {
        if (!ChooseTourMap()) return Step::Nothing;
        tour_ = StoryModeManager::Instance().m_storyIndex;
        story = StoryModeProgressionData::Current();
    }
    std::string map = name(), title = NextStoryFight().Title() + " " + NextStoryFight().Difficulty();
    if (diary_.IsFirst("tour " + story->GetCurrentEpisode()->m_episodeName)) diary_.News("tour", title);
    TakeNewWay(*story);
    Step step = FightOnMap();
    lost_[map] += step == Step::Lost;
    if (step == Step::Won && story->m_currentNodeIndex == 0 && diary_.IsFirst("tour won " + map))
        diary_.News("won tour", title);
    return step;
}

// The hardest unfinished difficulty that the player's level unlocks and whose opponents aren't too strong. If all are
// too strong, the easiest unfinished one; -1 if there is none.
int Player::ChooseDifficulty(const EventData& event) const {
    const auto& rules = GameVariables::Instance().PvEModeConfig;
    const int levels[]{0, rules.MediumLevelRequirement, rules.HardLevelRequirement, rules.InsaneLevelRequirement};
    float best = PlayerData::Instance->GetTopCharacters(1).at(0)->m_CharRating;
    int chosen = -1;
    for (int i = 0; i < 4 && event.m_episodeData->IsDifficultyValid(i) && levels[i] <= Level(); ++i) {
        if (event.m_PvEMode->GetDifficultyStatus(i) == eStatus::COMPLETED || event.m_PvEMode->GetCompletions(i) > 0)
            continue;
        float sum = 0;
        const auto& nodes = event.m_episodeData->GetDifficulty(i).Nodes;
        for (const auto& node : nodes)
            if (auto opponent = node->GetOpponent(0, 0))
                opponent->InitDetails(), sum += opponent->m_characterDetails->m_CharRating;
        if (chosen < 0 || sum / float(nodes.size()) < best * habits_.skill / 0.6f) chosen = i;
    }
    return chosen;
}

bool Player::EnterMap(EventData& event) {
    PvEProgressionData& place = *event.m_PvEMode;
    if (place.IsUnderWay()) return true;
    int difficulty = ChooseDifficulty(event);
    auto* energy = PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(event.mode);
    energy->Refill();
    if (difficulty < 0 || !energy->AttemptConsumeEnergy(event.m_episodeData->GetEnergyInit(difficulty))) return false;
    PlayerData::Instance->m_teamSystem->GetTeam(event.mode)->m_id = event.LeagueID();
    place.EnterDifficulty(difficulty);
    place.GetDifficultyData()->m_status = eStatus::ACTIVE;
    return true;
}

Player::Step Player::PlayEvent(eGameMode mode) {
    mode_ = mode == eGameMode::PVE_EVENT ? "event" : "alliance";
    EventManager& events = *EventManager::Instance;
    auto running = events.GetEvents(mode, QV_LeagueStatus::Started);
    auto isKnown = [&](const Ptr<EventData>& event) { return diary_.Knows("event " + event->league->name); };
    std::ranges::stable_sort(running, {}, isKnown);
    for (const auto& event : running) {
        int& lost = lost_[event->LeagueID()];
        if (event->IsAllianceEventSet() || !event->IsPlayerLevelEligible() || lost >= 4) continue;
        if (!events.SelectEvent(event) || !event->m_PvEMode || event->m_PvEMode->IsCompleted()) continue;
        MapPosition& position = MapPosition::Current();
        position.m_gameMode = mode;
        (mode == eGameMode::PVE_EVENT ? position.m_PvEEvent : position.m_AllianceEvent) = event;
        if (!EnterMap(*event)) continue;
        int ends = event->m_PvEMode->GetTotalCompletions(), difficulty = event->m_PvEMode->m_currentDifficultyIndex;
        Step step = FightOnMap();
        lost += step == Step::Lost ? 1 : step == Step::Nothing ? 4 : 0;
        if (diary_.IsFirst("event " + event->league->name)) diary_.News("event", event->league->name);
        std::string what = fmt::format("{} {}", event->league->name, NameOf(eDifficulty(difficulty)));
        if (event->m_PvEMode->GetTotalCompletions() > ends && diary_.IsFirst(what)) diary_.News("won event", what);
        if (step != Step::Nothing) return step;
    }
    return Step::Nothing;
}

Player::Step Player::PlayVersus() {
    if (Level() < GameVariables::Instance().VersusUnlockLevel) return Step::Nothing;
    EventManager& events = *EventManager::Instance;
    Ptr<EventData> league;
    for (const auto& event : events.GetEvents(eGameMode::PVP_EVENT, QV_LeagueStatus::Started))
        if (event->IsPlayerLevelEligible() && chance_.Chance(0.5f) && events.SelectEvent(event)) league = event;
    mode_ = league ? "league" : "versus";
    MapPosition::Current().m_gameMode = eGameMode::PVP_EVENT;
    PlayerData::Instance->UpdatePvPCooldowns();
    VersusBout& bout = VersusBout::Current();
    bout.Choose(league ? eVersusMode::TAG : eVersusMode::SINGLE, league);
    bout.FillTeam();
    auto squad = bout.Squad();
    auto isFit = [](const auto& robot) { return robot->CurrentHealth() > 0; };
    if (std::ranges::count_if(squad, isFit) < bout.Places()) return Step::Nothing;
    VersusSearch search;
    search.Begin(bout, bout.DecideDeathSquad());
    for (int i = 0; i < 1200 && search.Now() == VersusSearch::State::Running; ++i) engine::Frame();
    Currency cost = bout.SearchCost(false);
    if (search.Now() != VersusSearch::State::Found) return Step::Nothing;
    if (cost.Valid() && !hands_->Purse().AttemptDebit(cost.Type, int(cost.Amount), "VersusSearch"))
        return Step::Nothing;
    bout.Meet(*search.User(), search.Summary());
    search.Cancel();
    bout.EnterRing();
    return Fight(squad) ? Step::Won : Step::Lost;
}
