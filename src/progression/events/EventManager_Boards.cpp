// The boards of the events: which part of them to ask for, and who gets the answer.
#include <algorithm>

#include "core/GameClock.h"
#include "online/clan/QV_Clan.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_AsyncBoards.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_SignedIn.h"
#include "plugins/manager/PluginsManager.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/EventScores.h"
#include "progression/events/ScoreSubmission.h"

using S = QV_SignedIn;

void EventManager::RegisterBoards() {
    for (auto* answer :
         {&QV_AsyncBoards::OnGetGlobalGameScoresSuccessEvent, &QV_AsyncBoards::OnGetGameScoresSuccessEvent,
          &QV_AsyncBoards::OnGetNearByGameScoresSuccessEvent})
        answer->Add(this, &EventManager::OnGameScores);
    QV_AsyncBoards::OnGetMyGameScoreSuccessEvent.Add(this, [this](Ptr<QV_GameScore> row, const std::string&) {
        if (auto event = row ? GetEventWRTLeaderboardID(row->id) : nullptr) event->UpdateMyScores(*row);
    });
    QV_AsyncChat::OnRefreshLeagueLeaderboard.Add(this, [this](Ptr<QV_League> league, const std::string&) {
        if (auto event = GetEventWRTLeagueID(league->id)) GetLeaderboards(*event);
    });
}

void EventManager::OnGameScores(Ptr<QV_GameScores> scores, const std::string& tag) {
    if (!scores || tag.starts_with(QV_LeaderboardConfig::DONT_OVERWRITE_TAG)) return;
    if (auto event = GetEventWRTLeaderboardID(scores->id)) event->UpdateScores(scores, tag);
}

// ---- Asking ----

void EventManager::GetLeaderboards(EventData& event, std::string_view lbID, const std::string& extra_param,
                                   const std::string& tag) {
    if (!event.league || event.LeagueID().empty() || event.league->IsInHouse()) return;
    for (auto& board : event.league->leaderboardConfigs)
        if (lbID.empty() || board->id == lbID) AskForBoard(event, *board, extra_param, tag);
}

void EventManager::AskForBoard(EventData& event, const QV_LeaderboardConfig& board, const std::string& extra_param,
                               const std::string& tag) {
    if (!S::isPlayerValid() || (board.IsClanBased() && !S::Player()->HasJoinedClan() && extra_param.empty())) return;
    int top = int(PluginsManager::GetVariableNumber("LB_TOP_COUNT", 10));
    int nearby = int(PluginsManager::GetVariableNumber("LB_NEAR_BY_COUNT", 5));
    TextMap part;
    if (board.IsUserGroupBased() || board.IsClanGroupBased()) {
        if (event.GroupID.empty()) return;  // the answer about the group asks once more
        if (event.GroupCount > 0) top = event.GroupCount;
        part[board.extra_param] = event.GroupID;
    } else if (board.IsExtraParamBased() && !extra_param.empty()) {
        part[board.extra_param] = extra_param;
    }
    std::string named = tag.empty() ? "|~||~|" + event.LeagueID() + "|~|" + board.id : tag;
    if (board.IsClanBased()) QV_AsyncBoards::Instance->GetGameScores(board.id, top, part, named);
    else QV_AsyncBoards::Instance->GetNearByGameScores(board.id, top, nearby, nearby, part, named);
}

// ---- Sending ----

ScoreSubmission* EventManager::SubmitFight(Ptr<EventData> event, bool always) {
    if (!event || !event->league || !S::isPlayerValid()) return nullptr;
    bool hasBoard = std::ranges::any_of(event->league->leaderboardConfigs,
                                        [](auto& board) { return board->bIsSessionBased && !board->IsClanBased(); });
    if (!hasBoard && !always) return nullptr;
    int difficulty = event->m_PvEMode ? std::max(0, event->m_PvEMode->m_currentDifficultyIndex) : 0;
    submission = std::make_unique<ScoreSubmission>(event, hasBoard ? 100 * (difficulty + 1) : 0);
    return submission.get();
}

void EventManager::SendScore(Ptr<EventData> event, const QV_LeaderboardConfig& board, double amount,
                             Callback<bool> done) {
    auto answered = [=, this, isFight = board.bIsSessionBased](bool isTaken) {
        if (isTaken) OnScoreTaken(*event, isFight ? amount : 0);
        done(isTaken);
    };
    PostBoardScore(event->league, board, amount, {this, answered});
}

// The others of his alliance see its points grow.
static void TellAlliance(const EventData& season) {
    auto board = season.GetLeaderboardWith_lb_tag("alliance");
    QV_ChatHandler* chat = QV_AsyncChat::Instance ? QV_AsyncChat::Instance->ChatHandler() : nullptr;
    if (board && chat)
        chat->SendLeaderboardRefresh(season.LeagueID(), GameClock::Seconds(), board->id, season.LeagueID());
}

void EventManager::OnScoreTaken(EventData& event, double fought) {
    event.bIsPlayed = true;
    auto board = event.GetLeaderboard(event.Role(EventBoard::Progress).lb_id);
    if (fought != 0 && event.IsProgressBased() && board && board->bIsSessionBased) {
        double before = std::max(0.0, event.Score());
        event.UpdateProgress(-1, board->scoreSaveType == QV_Score_Save_Type::Add ? before + fought : fought);
    }
    if (event.mode == eGameMode::ALLIANCE_SEASONS) TellAlliance(event);
    GetLeaderboards(event);
}
