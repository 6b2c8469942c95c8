#include "progression/events/EventData.h"

#include <algorithm>

#include "config/GameSwitches.h"
#include "config/GameVariables.h"
#include "core/MatchTypes.h"
#include "engine/base/Json.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/GroupConfig.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Player.h"
#include "player/AccountLevel.h"
#include "player/items/SeasonPass.h"
#include "progression/EpisodeData.h"
#include "progression/GoalEvents.h"
#include "progression/events/ConditionalConfigs.h"
#include "progression/events/EventRewards.h"
#include "progression/events/EventScores.h"
#include "progression/events/ModeData.h"

Event<EventData&, const List<RwdData>&, int, int> EventData::OnProgressLimitCrossed;
Event<EventData&, const QV_GameScores&> EventData::OnScoreUpdatedEvent;

EventData::EventData(Ptr<QV_League> plan)
    : extra(std::make_shared<const Json>(Json::Object())),
      CurrentRewards(Make<EventRewards>()),
      scoresData(Make<Scores>()),
      cachedScores(Make<ScoresCached>()) {
    if (plan) CopyFrom(std::move(plan));
}
EventData::~EventData() = default;

// The player's scores on the service; null while nobody is signed in.
const QV_ProfileScores* EventData::PlayerScores() {
    return QV_SignedIn::isPlayerValid() ? QV_SignedIn::Player()->profileScores.Get() : nullptr;
}

const std::string& EventData::LeagueID() const {
    static const std::string none;
    return league ? league->id : none;
}
QV_LeagueStatus EventData::Status() const { return league ? league->Status() : QV_LeagueStatus::None; }
bool EventData::IsLeagueEligible() const { return league && league->IsEligible(); }
bool EventData::IsCoopEventInEvents() const {
    return mode == eGameMode::PVE_EVENT && pveModeObjective == ePvEEventMode::COOP;
}
bool EventData::IsAllianceEventSet() const {
    return mode == eGameMode::ALLIANCE_EVENT && pveModeObjective == ePvEEventMode::EVENT_SET;
}
bool EventData::IsProgressBased() const {
    return !progressRewards().empty() && !Role(EventBoard::Progress).lb_id.empty();
}

bool EventData::IsPlayerLevelEligible() const { return !modeData || AccountLevel::OfPlayer() >= modeData->unlockLevel; }
bool EventData::LetsIn() const {
    return IsPlayerLevelEligible() && !LacksPass() && (!modeData || modeData->GetUnmetRule().empty());
}

bool EventData::IsScoresOf(EventBoard board, const QV_GameScores& scores) const {
    return !Role(board).lb_id.empty() && scores.id == Role(board).lb_id;
}
bool EventData::HasLBRewards() const {
    return std::ranges::any_of(boards, [](auto& role) { return !role.lb_id.empty() && !role.rewards.empty(); });
}
bool EventData::IsPlaced() const { return Score() > 0 || cachedScores->DidPlayed(Role(EventBoard::Ranked).lb_id); }

template <class Test>
static Ptr<QV_LeaderboardConfig> FindBoard(const Ptr<QV_League>& league, Test test) {
    if (league)
        for (auto& board : league->leaderboardConfigs)
            if (test(*board)) return board;
    return {};
}
Ptr<QV_LeaderboardConfig> EventData::GetLeaderboard(std::string_view lbID) const {
    return FindBoard(league, [&](auto& board) { return !lbID.empty() && board.id == lbID; });
}
Ptr<QV_LeaderboardConfig> EventData::GetLeaderboardWith_lb_tag(std::string_view lb_tag) const {
    return FindBoard(league, [&](auto& board) { return !lb_tag.empty() && board.description == lb_tag; });
}
std::string EventData::GetSessionBased_lb_id() const {
    auto board = FindBoard(league, [](auto& board) { return board.bIsSessionBased; });
    return board ? board->id : "";
}

double EventData::GetConfigMinScoreLB() const {
    const MinScoresConfig* config = ConfigFor(minScoreConfigs, PlayerScores());
    return config ? config->minScoreForLB : minScoreForLB;
}
bool EventData::IsScoreLessMinScoreForLB(double value) const { return MinScoreForLB() > 0 && value < MinScoreForLB(); }

double EventData::Score() const { return localScore > 0 && IsScoreLessMinScoreForLB(localScore) ? localScore : score; }

// Until the player reaches the leaderboard's lowest score, no points are sent. Then all of them are sent at once, so
// `sent` is the whole score.
double EventData::ScoreAfter(double sent) const {
    const double before = std::max(0.0, Score());
    return IsScoreLessMinScoreForLB(before) && !IsScoreLessMinScoreForLB(sent) ? sent : before + sent;
}

void EventData::UpdateMinScoreLBFromMinScoreConfig(double value, bool save) {
    if (minScoreConfigs.empty()) return;
    minScoreForLB = value;
    if (save) SaveProgress();
}
void EventData::SetLocalScoreCompletedEvent(double value) {
    localScore = value > 0 && IsScoreLessMinScoreForLB(value) ? value : -1;
}
void EventData::UpdateLocalAndMinScoreFromCacheData(double keptMinScore, double keptScore) {
    if (!minScoreConfigs.empty()) minScoreForLB = keptMinScore;
    SetLocalScoreCompletedEvent(keptScore);
}

bool EventData::LacksPass() const { return modeData && modeData->season_pass && !SeasonPass::IsOwned(); }
bool EventData::IsHiddenWithoutPass() const {
    return LacksPass() && !GameVariables::Instance().m_SeasonPassVariable.m_AlwaysShowEvent;
}
double EventData::ValidateDeltaScore(double delta) const {
    const bool isOfAlliances = mode == eGameMode::ALLIANCE_SEASONS || mode == eGameMode::ALLIANCE_WAR;
    const bool isLimited = isOfAlliances || GameSwitches::Now().m_LimitsDeltaScore;
    if (!isLimited || maxDeltaScore <= 0 || delta <= maxDeltaScore) return delta;
    if (isOfAlliances) GoalEvents::OnScoreRefused(*this, delta);
    return 0;
}
