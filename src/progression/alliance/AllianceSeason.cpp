#include "progression/alliance/AllianceSeason.h"

#include <algorithm>
#include <cmath>

#include "config/GameVariables.h"
#include "core/SaveChanges.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClansLeft.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_SignedIn.h"
#include "progression/EpisodeData.h"
#include "progression/MapPosition.h"
#include "progression/OpponentGrowth.h"
#include "progression/PlayerProfileData.h"
#include "progression/PlayerProgressionData.h"
#include "progression/PvEProgressionData.h"
#include "progression/alliance/AllianceManager.h"
#include "progression/alliance/economy/AllianceBoostManager.h"
#include "progression/events/AllianceRivalData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/EventScores.h"
#include "progression/events/FeaturedCharacters.h"
#include "progression/events/Seasons.h"
#include "robots/CharacterDetails.h"

constexpr std::size_t SeasonsKept = 6;  // rewards for the last seasons may not have arrived yet

Ptr<EventData> AllianceSeason::Active() { return Seasons::Active(eGameMode::ALLIANCE_SEASONS); }
Ptr<EventData> AllianceSeason::Previous() { return Seasons::Previous(eGameMode::ALLIANCE_SEASONS); }
Ptr<EventData> AllianceSeason::Shown() { return Active() ? Active() : Previous(); }
void AllianceSeason::Join() {
    if (!AllianceManager::IsInAlliance()) return;
    for (eGameMode mode : {eGameMode::ALLIANCE_SEASONS, eGameMode::ALLIANCE_RIVAL}) Seasons::Join(mode);
}
Ptr<EventData> AllianceSeason::Duel() {
    Ptr<EventData> duel = AllianceManager::IsInAlliance() ? Seasons::Active(eGameMode::ALLIANCE_RIVAL) : nullptr;
    return duel && duel->allianceRivalData ? duel : nullptr;
}

const AllianceEvtScoreConfig& AllianceSeason::Rules() { return GameVariables::Instance().m_AllianceEvtScoreConfig; }

// ---- A won fight ----

// On a branching map, the end of one path isn't the end of the map. For maps of sets, the caller knows it.
static bool IsWholeMapTaken(const EventData& event) {
    const DifficultyProgressionData* map =
        event.m_PvEMode->GetDifficultyData(event.m_PvEMode->m_currentDifficultyIndex);
    return event.IsAllianceEventSet() || !event.m_episodeData->m_IsBranchNode || (map && map->IsAllNodesCaptured());
}

AllianceProgressDisplay AllianceSeason::PointsOf(const EventData& event, bool completes) const {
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

void AllianceSeason::OnMapFightWon(bool goesOn) {
    const Ptr<EventData>& event = MapPosition::Current().m_AllianceEvent;
    if (MapPosition::Mode() == eGameMode::ALLIANCE_EVENT && event)
        PlayerProgressionData::Instance->m_AllianceSeasonData->AddFight(event, !goesOn);
}

static std::string KeyOf(const std::string& league) { return league + "/" + QV_SignedIn::ClanId(); }

static void Count(OrderedMap<std::string, std::int64_t>& points, const std::string& league, std::int64_t won) {
    points[KeyOf(league)] += won;
    while (points.size() > SeasonsKept) points.erase(points.begin());
}

// Counts points in an event that ranks alliances.
void AllianceSeason::CountIn(Ptr<EventData> event, int points) {
    Count(record_.eventPoints, event->LeagueID(), points);
    auto board = event->GetLeaderboardWith_lb_tag(event->Role(EventBoard::Alliance).lb_tag);
    if (!board) board = event->GetLeaderboardWith_lb_tag(event->Role(EventBoard::Ranked).lb_tag);
    if (board) EventManager::Instance->SendPoints(event, *board, points);
}

void AllianceSeason::AddFight(Ptr<EventData> event, bool completes) {
    if (!Active() || !AllianceManager::IsInAlliance()) return;
    AllianceProgressDisplay won = PointsOf(*event, completes);
    if (event->m_PvEMode) won.TakePart(event->m_PvEMode->PaidPart());
    if (completes && !event->IsAllianceEventSet()) FinishMap(won.DifficultyIndex);
    Add(event, won);
}

// A player who beats the opponent alone gets as much as for five won fights.
void AllianceSeason::AddDamage(Ptr<EventData> event, double share) {
    if (!Active() || !AllianceManager::IsInAlliance()) return;
    AllianceProgressDisplay won = PointsOf(*event, false);
    won.PointsBase = int(std::ceil(5 * share * won.PointsBase));
    won.PointsBonus = won.PointsHeadliner = 0;
    won.IsForDamage = true;
    Add(event, won);
}

void AllianceSeason::AddPart(Ptr<EventData> event, PartTaken part) {
    if (!Active() || !AllianceManager::IsInAlliance() || part.after <= part.before) return;
    AllianceProgressDisplay won = PointsOf(*event, false);
    won.TakePart(part);
    won.IsForDamage = true;
    Add(event, won);
}

void AllianceSeason::Add(const Ptr<EventData>& event, AllianceProgressDisplay won) {
    Ptr<EventData> season = Active();
    if (season->ValidateDeltaScore(won.Total()) < 1) return;
    PlayerProfileData::Mine->EarnAllianceLoyalty(won.Total());  // now, because the points will arrive in any case
    won.SeasonScore = std::max(0.0, season->Score());
    lastFight_ = std::make_unique<AllianceProgressDisplay>(won);
    Count(record_.points, season->LeagueID(), won.Total());
    if (event->IsAllianceEventSet()) CountIn(event, won.Total());
    Seasons::Add(eGameMode::ALLIANCE_SEASONS, won.Total());
    if (Ptr<EventData> duel = Duel(); duel && duel->EntryPrice(0) < 1) {
        CountIn(duel, won.Total() * duel->allianceRivalData->FightBonus());
        duel->allianceRivalData->OnFightWon();
        duel->SaveProgress();
    }
    SaveChanges::Changed(SaveChanges::PROGRESSION);
}

std::int64_t AllianceSeason::PointsIn(const std::string& leagueID) const {
    for (const std::string& key : {KeyOf(leagueID), leagueID})  // older saves don't name the alliance
        for (auto* points : {&record_.points, &record_.eventPoints})
            if (const std::int64_t* won = points->Find(key)) return *won;
    return 0;
}

void AllianceSeason::TakePart(const EventData& event) { Count(record_.eventPoints, event.LeagueID(), 0); }

bool AllianceSeason::HasHelped(const EventData& event) const {
    Ptr<QV_ClansLeft> left = QV_SignedIn::isPlayerValid() ? QV_SignedIn::Player()->clansLeftData : nullptr;
    const std::string won = event.LeagueID() + "/", now = KeyOf(event.LeagueID());
    auto wasThereAtEnd = [&](const std::string& clan) {
        const std::int64_t when = left ? left->ClanLeftTimestamp(clan) : 0;
        // A player who was removed may have closed the game before that was saved. Then only the service knows when it
        // was.
        return when > event.league->endTimeStamp || (when == 0 && !AllianceManager::IsInAlliance());
    };
    auto isHis = [&](auto& entry) {  // older saves don't name the alliance
        return entry.first == now || entry.first == event.LeagueID() ||
               (entry.first.starts_with(won) && wasThereAtEnd(entry.first.substr(won.size())));
    };
    return std::ranges::any_of(record_.points, isHis) || std::ranges::any_of(record_.eventPoints, isHis);
}

bool AllianceSeason::HasFoughtIn(const EventData& event) const {
    auto isOfEvent = [&](auto& entry) { return entry.first.starts_with(event.LeagueID() + "/"); };
    return std::ranges::any_of(record_.points, isOfEvent) || std::ranges::any_of(record_.eventPoints, isOfEvent);
}

// In sets, only members who were there nearly from the beginning get a reward. That is the beginning of the event, or
// of a younger alliance.
std::int64_t AllianceSeason::LastArrival(const EventData& event) {
    const std::int64_t start = event.league->startTimeStamp, end = event.league->endTimeStamp;
    if (!event.IsAllianceEventSet() || !event.m_episodeData) return end;
    const Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    return std::max(start, clan ? clan->creationTime.UnixSeconds() : 0) +
           (end - start) * event.m_episodeData->m_restrictionPercentage / 100;
}

// Sending 0 points tells the service about the new member. Wars list members without points, too. Milestones that the
// player was rewarded for don't pay again. The player's finished maps stay, or they would pay again. The current run
// begins anew (PanelMenuAllianceEvents).
void AllianceSeason::BeginAnew() {
    if (!EventManager::Instance) return;
    for (eGameMode mode : {eGameMode::ALLIANCE_SEASONS, eGameMode::ALLIANCE_RIVAL, eGameMode::ALLIANCE_EVENT})
        for (auto& event : EventManager::Instance->GetEvents(mode, QV_LeagueStatus::Started)) {
            Seasons::Forget(*event);
            *event->scoresData = {}, *event->cachedScores = {};
            // In a season, this tells for which alliance the milestones were reached.
            if (mode != eGameMode::ALLIANCE_SEASONS) event->clanId.clear();
            if (event->allianceRivalData) event->allianceRivalData->BeginAnew(), event->SaveProgress();
            if (auto own = mode == eGameMode::ALLIANCE_SEASONS ? Seasons::OwnBoard(*event) : nullptr)
                PostBoardScore(event->league, *own, 0, EventManager::Instance->Follow(event, 0));
        }
}

// ---- Finished maps ----

// A player who returns to an event that was entered before loses nothing.
void AllianceSeason::BeginEvent(const EventData& event) {
    if (event.IsAllianceEventSet() || event.IsPaidOnce || record_.eventID == event.LeagueID()) return;
    record_ = {.points = std::move(record_.points),
               .eventID = event.LeagueID(),
               .eventPoints = std::move(record_.eventPoints)};
    SaveChanges::Changed(SaveChanges::PROGRESSION);
}

static constexpr int AllianceSeasonRecord::*completions[] = {
    &AllianceSeasonRecord::m_EasyDifficultyCompletions, &AllianceSeasonRecord::m_MediumDifficultyCompletions,
    &AllianceSeasonRecord::m_HardDifficultyCompletions, &AllianceSeasonRecord::m_InsaneDifficultyCompletions};

void AllianceSeason::FinishMap(int difficulty) {
    if (!Active()) return;
    ++record_.m_PlayerCompletions;
    if (difficulty >= 0 && difficulty < int(std::size(completions))) ++(record_.*completions[difficulty]);
    CountMapOnPage();
    SaveChanges::Changed(SaveChanges::PROGRESSION);
}

void AllianceSeason::CountMapOnPage() {
    PlayerProfileData& profile = *PlayerProfileData::Mine;
    profile.SetAllianceNormalEventsComplete(profile.allianceNormalEventsComplete + 1);
}

int AllianceSeason::GetCompletions(int difficulty) const {
    return record_.*completions[std::min(std::size_t(difficulty), std::size(completions) - 1)];
}

int AllianceSeason::CalculatePlayerBonusPoints() const {
    return int(std::floor(Rules().PlayerBonusStart + Rules().PlayerBonusIncrease * float(PlayerCompletions())));
}

float AllianceSeason::CalculateOpponentMultiplier(int difficulty) const {
    return OpponentGrowth(Rules(), difficulty, GetCompletions(difficulty));
}

int AllianceSeason::CalculateDifficultyDisplay(int difficulty) const {
    return DisplayedGrowth(Rules(), GetCompletions(difficulty));
}

// ---- The save ----

std::string AllianceSeason::Pack() const { return PrintJson(record_); }
void AllianceSeason::Load(std::string_view saved) {
    if (saved.empty()) return;
    record_ = {};
    if (auto read = ReadJson(saved, record_); !read)  // the part that can be read is used
        Log::Warn("Alliance", "the seasons' record: {}", read.Error());
}
