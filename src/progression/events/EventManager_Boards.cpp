#include <algorithm>

#include "config/ClanRulesData.h"
#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/BoardCalls.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Player.h"
#include "online/service/AsyncErrorHandler.h"
#include "online/service/KeptCalls.h"
#include "online/service/QV_AsyncChat.h"
#include "player/items/Reward.h"
#include "progression/CoopProgressionData.h"
#include "progression/MapPosition.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/CooperativeTargets.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/EventScores.h"
#include "progression/events/ScoreSubmission.h"
#include "ui/events/PanelNotificationEvents.h"

using S = QV_SignedIn;

void EventManager::RegisterBoards() {
    CooperativeTargets::OnTargetDown.Add(this, [this](EventData& event) { GetLeaderboards(event); });
    CoopProgressionData::OnLostTogether.Add(this,
                                            [this] { SubmitFight(MapPosition::Current().m_PvEEvent, false, false); });
    QV_GameScores::OnLoadedEvent.Add(this, [this](Ptr<QV_GameScores> board) {
        if (auto event = GetEventWRTLeaderboardID(board->id)) event->UpdateScores(*board);
    });
    QV_AsyncChat::OnRefreshLeagueLeaderboard.Add(this, [this](Ptr<QV_League> league) {
        if (auto event = GetEventWRTLeagueID(league->id)) GetLeaderboards(*event);
    });
    KeptCalls::OnPointsArrivedEvent.Add(this, [this](const std::string& league) {
        if (auto event = GetEventWRTLeagueID(league)) OnScoreTaken(*event, 0), GetLeaderboards(*event);
    });
    // After a lost connection, fetches what other members have won for the alliance meanwhile.
    AsyncErrorHandler::OnAsyncNetworkErrorEvent.Add(this, [this](auto trouble, auto&&) {
        if (trouble != AsyncErrorHandler::AsyncErrorTypes::Online) return;
        for (eGameMode mode : {eGameMode::ALLIANCE_SEASONS, eGameMode::ALLIANCE_EVENT, eGameMode::ALLIANCE_RIVAL})
            for (auto& event : GetEvents(mode, QV_LeagueStatus::Started)) GetLeaderboards(*event);
    });
}

bool EventManager::GetLeaderboards(EventData& event, std::string_view lbID, BoardAnswered answered) {
    if (!event.league || event.LeagueID().empty() || event.league->IsInHouse()) return false;
    bool isAsked = false;
    for (auto& board : event.league->leaderboardConfigs)
        if (lbID.empty() || board->id == lbID) isAsked |= AskForBoard(event, *board, answered);
    return isAsked;
}

bool EventManager::AskForBoard(EventData& event, const QV_LeaderboardConfig& board, BoardAnswered answered) {
    if (!S::isPlayerValid() || (board.IsClanBased() && !S::Player()->HasJoinedClan())) return false;
    int top = GameSwitches::Now().m_BoardTopCount;
    int nearby = GameSwitches::Now().m_BoardNearbyCount;
    // The player may have joined an alliance since the end of the event. In a longer list, that alliance is more likely
    // to appear.
    if (board.IsClanBased() && event.Status() == QV_LeagueStatus::Completed) top = std::max(top, 50);
    if (board.IsClanUserBased()) top = std::max(ClanRulesData::Instance().createRules.clanMaxMembers, 10);
    TextMap part;
    if (board.IsUserGroupBased() || board.IsClanGroupBased()) {
        // The leaderboard is requested again when the group is known.
        if (!event.league->IsGroupInfoAvailable()) return false;
        // Asks for no more entries than the group has members.
        if (const auto& parts = event.league->groupConfigs; !parts.empty() && parts.front().groupSize > 0)
            top = std::min(top, parts.front().groupSize);
        part[board.extra_param] = event.league->groupInfo->id;
    }
    // The chosen show is sent each time, because the player's profile has the one that was chosen last, perhaps in
    // another event.
    if (board.IsBasedOn_event_group_id() && !event.selectedGroup.empty()) part[board.extra_param] = event.selectedGroup;
    Callback<bool> done = [answered, id = board.id](bool isThere) { answered(id, isThere); };
    if (board.IsClanBased()) AskService(GetBoard::Own(board.id, top, part), done);
    else AskService(GetBoardAround::Own(board.id, top, nearby, part), done);
    return true;
}

// The leaderboard for the fights of single players.
static Ptr<QV_LeaderboardConfig> BoardOfFights(const EventData& event) {
    auto& boards = event.league->leaderboardConfigs;
    auto found =
        std::ranges::find_if(boards, [](auto& board) { return board->bIsSessionBased && !board->bIsClanBased; });
    return found == boards.end() ? nullptr : *found;
}

Ptr<ScoreSubmission> EventManager::SubmitFight(Ptr<EventData> event, bool always, bool isWon) {
    if (!event || !event->league || !S::isPlayerValid()) return nullptr;
    if (event->Status() == QV_LeagueStatus::Completed) return nullptr;
    auto board = BoardOfFights(*event);
    double points = event->m_PvEMode ? event->m_PvEMode->PointsOfFight(isWon) : 100;
    if (always) return SubmitPoints(event, board ? points : 0, board);
    if (board) SendPoints(event, *board, points);
    return nullptr;
}

// Earlier submissions stay while they are running, or while the player may still try them again.
Ptr<ScoreSubmission> EventManager::SubmitPoints(Ptr<EventData> event, double points, Ptr<QV_LeaderboardConfig> board) {
    std::erase_if(submissions, [](const Ptr<ScoreSubmission>& before) {
        return before->Response() != ScoreSubmission::eScoreResponse::None && before.Owner().use_count() == 1;
    });
    return submissions.emplace_back(Make<ScoreSubmission>(event, points, board));
}
Ptr<ScoreSubmission> EventManager::LastSubmission() const { return submissions.empty() ? nullptr : submissions.back(); }

// Tells the player that points weren't sent, if the developers' switch says so. Not in alliances' events and wars.
void EventManager::TellNotSent(eGameMode mode) {
    const bool isAlliance = mode == eGameMode::ALLIANCE_EVENT || mode == eGameMode::ALLIANCE_WAR;
    if (!GameSwitches::Now().WaitForScoreResponse || isAlliance) return;
    PanelNotificationTextEvents::AttemptShowText(Localize("k_SCORE_NOT_SENT"), Color(1, 1, 0), 5);
}

Callback<bool> EventManager::Follow(Ptr<EventData> event, double fought) {
    return {this, [=, this](bool isTaken) {
                if (!isTaken) return fought != 0 ? TellNotSent(event->mode) : void();
                OnScoreTaken(*event, fought);
                GetLeaderboards(*event);
            }};
}

void EventManager::SendPoints(Ptr<EventData> event, const QV_LeaderboardConfig& board, double points) {
    PostBoardScore(event->league, board, points, Follow(event, board.bIsSessionBased ? points : 0), true);
}

// If alliances compete in the event, the other members' games load the leaderboard again.
static void TellAlliance(const EventData& event) {
    const auto& boards = event.league->leaderboardConfigs;
    auto board = std::ranges::find_if(boards, [](auto& one) { return one->IsClanBased(); });
    QV_ChatHandler* chat = QV_AsyncChat::Instance ? QV_AsyncChat::Instance->ChatHandler() : nullptr;
    if (board != boards.end() && chat)
        chat->SendLeaderboardRefresh(event.LeagueID(), GameClock::Seconds(), (*board)->id);
}

void EventManager::OnScoreTaken(EventData& event, double fought) {
    event.bIsPlayed = true;
    event.scoresData->OnTaken();
    auto board = event.GetLeaderboard(event.Role(EventBoard::Progress).lb_id);
    if (fought != 0 && event.IsProgressBased() && board && board->bIsSessionBased)
        event.UpdateProgress(-1, board->scoreSaveType == QV_Score_Save_Type::Add ? event.ScoreAfter(fought) : fought);
    TellAlliance(event);
}
