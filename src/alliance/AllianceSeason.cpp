#include "alliance/AllianceSeason.h"

#include <algorithm>
#include <cmath>

#include "alliance/economy/AllianceBoostManager.h"
#include "config/GameVariables.h"
#include "core/SaveChanges.h"
#include "engine/scene/Loop.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/QV_League.h"
#include "progression/EpisodeData.h"
#include "progression/MapEvents.h"
#include "progression/MapPosition.h"
#include "progression/OpponentGrowth.h"
#include "progression/PlayerProfileData.h"
#include "progression/PlayerProgressionData.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/AllianceRivalData.h"
#include "progression/events/AllianceSeasonRecord.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/EventScores.h"
#include "progression/events/FeaturedCharacters.h"
#include "progression/events/Seasons.h"
#include "robots/CharacterDetails.h"

static AllianceSeasonRecord& Record() { return *PlayerProgressionData::Instance->m_AllianceSeasonData; }
static std::unique_ptr<AllianceProgressDisplay> lastFight;
[[maybe_unused]] static const bool forgetsLastFight = (engine::OnReset([] { lastFight.reset(); }), true);

Ptr<EventData> AllianceSeason::Active() { return Seasons::Active(eGameMode::ALLIANCE_SEASONS); }
Ptr<EventData> AllianceSeason::Previous() { return Seasons::Previous(eGameMode::ALLIANCE_SEASONS); }
Ptr<EventData> AllianceSeason::Shown() { return Active() ? Active() : Previous(); }
void AllianceSeason::Join() {
    if (!QV_SignedIn::HasClan()) return;
    for (eGameMode mode : {eGameMode::ALLIANCE_SEASONS, eGameMode::ALLIANCE_RIVAL}) Seasons::Join(mode);
}
Ptr<EventData> AllianceSeason::Duel() {
    Ptr<EventData> duel = QV_SignedIn::HasClan() ? Seasons::Active(eGameMode::ALLIANCE_RIVAL) : nullptr;
    return duel && duel->allianceRivalData ? duel : nullptr;
}

static const AllianceEvtScoreConfig& ScoreRules() { return GameVariables::Instance().m_AllianceEvtScoreConfig; }

// Whether the map counts as finished. On a branching map, all nodes must be captured for this, except in sets.
static bool IsWholeMapTaken(const EventData& event) {
    const DifficultyProgressionData* map =
        event.m_PvEMode->GetDifficultyData(event.m_PvEMode->m_currentDifficultyIndex);
    return event.IsAllianceEventSet() || !event.m_episodeData->m_IsBranchNode || (map && map->IsAllNodesCaptured());
}

AllianceProgressDisplay AllianceSeason::PointsOf(const EventData& event, bool completes) {
    AllianceProgressDisplay won;
    if (!event.m_PvEMode || !event.m_episodeData) return won;
    won.DifficultyIndex = std::max(0, event.m_PvEMode->m_currentDifficultyIndex);
    won.PointsMultiplier = float(AllianceBoostManager::AllianceMultiplier());
    const EpisodeDifficulty& map = event.m_episodeData->GetDifficulty(won.DifficultyIndex);
    const ScorePointData& pays = map.m_ScorePointData;
    won.MapName = map.Name(won.DifficultyIndex);
    // Calculated in hundredths, so that 1.3 times 90 points is 117.
    auto multiplied = [&won](int points) { return int(std::lround(won.PointsMultiplier * 100) * points / 100); };
    won.PointsBase = multiplied(pays.MatchPoints);
    won.PointsBonus = event.IsAllianceEventSet() ? 0 : CalculatePlayerBonusPoints();
    won.PointsComplete = completes && IsWholeMapTaken(event) ? pays.CompletionPoints : 0;
    if (Ptr<EventData> season = Active(); season && season->featuredCharacter)
        won.PointsHeadliner = multiplied(season->featuredCharacter->BonusOf(MapPosition::Current().fighters));
    return won;
}

static void OnMapFightWon(bool goesOn) {
    const Ptr<EventData>& event = MapPosition::Current().m_AllianceEvent;
    if (MapPosition::Mode() == eGameMode::ALLIANCE_EVENT && event) AllianceSeason::AddFight(event, !goesOn);
}
[[maybe_unused]] static const bool countsFights = (MapEvents::OnFightWon.Add(&OnMapFightWon), true);

const AllianceProgressDisplay* AllianceSeason::LastFight() { return lastFight.get(); }
void AllianceSeason::ForgetLastFight() { lastFight.reset(); }

static void CountIn(Ptr<EventData> event, int points) {
    Record().CountInEvent(event->LeagueID(), points);
    auto board = event->GetLeaderboardWith_lb_tag(event->Role(EventBoard::Alliance).lb_tag);
    if (!board) board = event->GetLeaderboardWith_lb_tag(event->Role(EventBoard::Ranked).lb_tag);
    if (board) EventManager::Instance->SendPoints(event, *board, points);
}

static void Add(const Ptr<EventData>& event, AllianceProgressDisplay won) {
    Ptr<EventData> season = AllianceSeason::Active();
    if (season->ValidateDeltaScore(won.Total()) < 1) return;
    PlayerProfileData::Mine->EarnAllianceLoyalty(won.Total());
    won.SeasonScore = std::max(0.0, season->Score());
    lastFight = std::make_unique<AllianceProgressDisplay>(won);
    Record().CountInSeason(season->LeagueID(), won.Total());
    if (event->IsAllianceEventSet()) CountIn(event, won.Total());
    Seasons::Add(eGameMode::ALLIANCE_SEASONS, won.Total());
    if (Ptr<EventData> duel = AllianceSeason::Duel(); duel && duel->EntryPrice(0) < 1) {
        CountIn(duel, won.Total() * duel->allianceRivalData->FightBonus());
        duel->allianceRivalData->OnFightWon();
        duel->SaveProgress();
    }
    SaveChanges::Changed(SaveChanges::PROGRESSION);
}

void AllianceSeason::AddFight(Ptr<EventData> event, bool completes) {
    if (!Active() || !QV_SignedIn::HasClan()) return;
    AllianceProgressDisplay won = PointsOf(*event, completes);
    if (event->m_PvEMode) won.TakePart(event->m_PvEMode->TakenPart());
    if (completes && !event->IsAllianceEventSet()) FinishMap(won.DifficultyIndex);
    Add(event, won);
}

// Damage that adds up to the opponent's whole health gives five times the points of a won fight, without bonuses.
void AllianceSeason::AddDamage(Ptr<EventData> event, double share) {
    if (!Active() || !QV_SignedIn::HasClan()) return;
    AllianceProgressDisplay won = PointsOf(*event, false);
    won.PointsBase = int(std::ceil(5 * share * won.PointsBase));
    won.PointsBonus = won.PointsHeadliner = 0;
    won.IsForDamage = true;
    Add(event, won);
}

void AllianceSeason::AddPart(Ptr<EventData> event, PartTaken part) {
    if (!Active() || !QV_SignedIn::HasClan() || part.after <= part.before) return;
    AllianceProgressDisplay won = PointsOf(*event, false);
    won.TakePart(part);
    won.IsForDamage = true;
    Add(event, won);
}

void AllianceSeason::TakePart(const EventData& event) { Record().CountInEvent(event.LeagueID(), 0); }

// Forgets what the player has won for the former alliance. For a season, 0 points are sent, which tell the service
// about the new member.
void AllianceSeason::BeginAnew() {
    if (!EventManager::Instance) return;
    for (eGameMode mode : {eGameMode::ALLIANCE_SEASONS, eGameMode::ALLIANCE_RIVAL, eGameMode::ALLIANCE_EVENT})
        for (auto& event : EventManager::Instance->GetEvents(mode, QV_LeagueStatus::Started)) {
            Seasons::Forget(*event);
            *event->scoresData = {}, *event->cachedScores = {};
            // In a season, `clanId` stays: it tells for which alliance the milestones were reached.
            if (mode != eGameMode::ALLIANCE_SEASONS) event->clanId.clear();
            if (event->allianceRivalData) event->allianceRivalData->BeginAnew(), event->SaveProgress();
            if (auto own = mode == eGameMode::ALLIANCE_SEASONS ? Seasons::OwnBoard(*event) : nullptr)
                PostBoardScore(event->league, *own, 0, EventManager::Instance->Follow(event, 0));
        }
}

// If the event is new for the player and isn't played in sets, forgets which maps the player has finished in the
// previous event.
void AllianceSeason::BeginEvent(const EventData& event) {
    AllianceSeasonRecord& record = Record();
    if (event.IsAllianceEventSet() || event.IsPaidOnce || record.eventID == event.LeagueID()) return;
    record = {
        .points = std::move(record.points), .eventID = event.LeagueID(), .eventPoints = std::move(record.eventPoints)};
    SaveChanges::Changed(SaveChanges::PROGRESSION);
}

static constexpr int AllianceSeasonRecord::*completions[] = {
    &AllianceSeasonRecord::m_EasyDifficultyCompletions, &AllianceSeasonRecord::m_MediumDifficultyCompletions,
    &AllianceSeasonRecord::m_HardDifficultyCompletions, &AllianceSeasonRecord::m_InsaneDifficultyCompletions};

void AllianceSeason::FinishMap(int difficulty) {
    if (!Active()) return;
    ++Record().m_PlayerCompletions;
    if (difficulty >= 0 && difficulty < int(std::size(completions))) ++(Record().*completions[difficulty]);
    CountMapOnPage();
    SaveChanges::Changed(SaveChanges::PROGRESSION);
}

void AllianceSeason::CountMapOnPage() {
    PlayerProfileData& profile = *PlayerProfileData::Mine;
    profile.SetAllianceNormalEventsComplete(profile.allianceNormalEventsComplete + 1);
}

int AllianceSeason::PlayerCompletions() { return Record().m_PlayerCompletions; }
int AllianceSeason::GetCompletions(int difficulty) {
    return Record().*completions[std::min(std::size_t(difficulty), std::size(completions) - 1)];
}

int AllianceSeason::CalculatePlayerBonusPoints() {
    return int(
        std::floor(ScoreRules().PlayerBonusStart + ScoreRules().PlayerBonusIncrease * float(PlayerCompletions())));
}

float AllianceSeason::CalculateOpponentMultiplier(int difficulty) {
    return OpponentGrowth(ScoreRules(), difficulty, GetCompletions(difficulty));
}

int AllianceSeason::CalculateDifficultyDisplay(int difficulty) {
    return DisplayedGrowth(ScoreRules(), GetCompletions(difficulty));
}
