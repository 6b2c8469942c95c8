#include "online/service/QV_AsyncBoards.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "online/backend/OBException.h"
#include "online/backend/OBLeaderboard.h"
#include "online/backend/OBUser.h"
#include "online/clan/QV_Clan.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Leagues.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_AsyncRewards.h"

using S = QV_AsyncMultiplayer;

// ---- Asking ----

void QV_AsyncBoards::GetGlobalGameScores(Text boardId, int limit, const TextMap& params, Tag tag) {
    if (isPlayerValid() && Player()->HasJoinedClan() && InitialCheck(tag))
        OBLeaderboard::Fetch(boardId, limit, params, tag);
}
void QV_AsyncBoards::GetGameScores(Text boardId, int limit, const TextMap& params, Tag tag) {
    if (isPlayerValid()) GetGameScores(Player()->userName, boardId, limit, params, tag);
}
void QV_AsyncBoards::GetGameScores(Text user, Text boardId, int limit, const TextMap& params, Tag tag) {
    if (isPlayerValid() && !user.empty() && InitialCheck(tag))
        OBLeaderboard::FetchWithOwn(UserNamed(user), boardId, limit, params, tag);
}
void QV_AsyncBoards::GetMyGameScores(Text boardId, const TextMap& params, Tag tag) {
    if (isPlayerValid() && InitialCheck(tag)) OBLeaderboard::FetchOwn(PlayerUser(), boardId, params, tag);
}
void QV_AsyncBoards::GetNearByGameScores(Text boardId, int top, int higher, int lower, const TextMap& params, Tag tag) {
    if (!isPlayerValid() || !InitialCheck(tag)) return;
    OBLeaderboard::Window window;
    if (int around = std::max(higher, 0) + std::max(lower, 0); around > 0) window = {top, around + 1, higher, lower};
    else if (top != 0) window = {top, 0};
    OBLeaderboard::FetchNearby(PlayerUser(), boardId, window, params, tag);
}
void QV_AsyncBoards::ResetGameScores(Text boardId, std::optional<double> resetTo, const TextMap& params, Tag tag) {
    if (isPlayerValid() && !boardId.empty() && InitialCheck(tag)) OBLeaderboard::Clear(boardId, resetTo, params, tag);
}

// ---- Answers ----

// The league's own copy follows, unless the caller asked on the side.
static Ptr<QV_LeaderboardConfig> ConfigOf(const Ptr<QV_Player>& player, const std::string& boardId, S::Tag tag) {
    bool aside = tag.starts_with(QV_LeaderboardConfig::DONT_OVERWRITE_TAG);
    return player && !aside ? player->leagues->GetLeaderboardConfig(boardId) : nullptr;
}

Ptr<QV_GameScores> QV_AsyncBoards::StoreBoard(const OBLeaderboard& board, const LBEntry* own, Tag tag) {
    auto scores = gameScores_ = Make<QV_GameScores>();
    scores->id = board.lb_id;
    scores->totalEntries = board.total_entries, scores->totalScore = board.total_score;
    if (own) scores->PopulateYou(*own, board.total_entries, board.total_score);
    scores->Populate(scores->global, board);
    if (!own && isPlayerValid() && Player()->HasJoinedClan())
        for (auto& row : scores->global)
            if (!scores->you && row->IsClanBased && row->clanId == Player()->clan->id) scores->you = row;
    if (Ptr<QV_LeaderboardConfig> config = ConfigOf(Player(), board.lb_id, tag)) {
        config->gameScores = scores, config->you = scores->you;
        config->totalEntries = board.total_entries, config->totalScore = board.total_score;
    }
    return scores;
}

// Last, for it compares with what the league knew.
void QV_AsyncBoards::OnOwnRow(const LBEntry& own, const OBLeaderboard& board, Tag tag) {
    Ptr<QV_GameScore> row = gameScore_ = QV_GameScore::Create(own, board.total_entries, board.total_score);
    row->id = board.lb_id;
    OnSuccess(tag);
    if (isPlayerValid()) OnGetMyGameScoreSuccessEvent(row, tag);
    QV_AsyncRewards::Instance->OnPlace(row, tag);
    Ptr<QV_LeaderboardConfig> config = ConfigOf(Player(), board.lb_id, tag);
    if (!config) return;
    config->totalEntries = board.total_entries, config->totalScore = board.total_score;
    if (row->IsMatched(S::userName)) config->you = row;
}

void QV_AsyncBoards::Created() {
    using Events::Leaderboards;
    Leaderboards::OnGlobalLBRetrieved.Add(this, [this](const OBLeaderboard& board, Tag tag) {
        Ptr<QV_GameScores> scores = StoreBoard(board, nullptr, tag);
        OnSuccess(tag);
        if (isPlayerValid()) OnGetGlobalGameScoresSuccessEvent(scores, tag);
        QV_AsyncRewards::Instance->OnPlace(scores->you, tag);
    });
    Leaderboards::OnUserLBRetrieved.Add(
        this, [this](const LBEntry& own, const OBLeaderboard& all, const OBLeaderboard& friends, Tag tag) {
            Ptr<QV_GameScores> scores = StoreBoard(all, &own, tag);
            scores->Populate(scores->friends, friends);
            OnSuccess(tag);
            if (isPlayerValid()) OnGetGameScoresSuccessEvent(scores, tag);
            QV_AsyncRewards::Instance->OnPlace(scores->you, tag);
        });
    Forward(Leaderboards::OnUserLBNearbyEntriesRetrieved, OnGetNearByGameScoresSuccessEvent,
            [this](const LBEntry& own, const OBLeaderboard& near, const OBLeaderboard& top, Tag tag) {
                Ptr<QV_GameScores> scores = StoreBoard(top, &own, tag);
                scores->Populate(scores->nearBy, near);
                return scores;
            });
    Leaderboards::OnUserLBEntryRetrieved.Add(
        this, [this](const LBEntry& own, const OBLeaderboard& board, Tag tag) { OnOwnRow(own, board, tag); });
    Leaderboards::OnClearLBSuccess.Add(this, [this](Text boardId, Tag tag) {
        OnSuccess(tag);
        if (!isPlayerValid()) return;
        Ptr<QV_LeaderboardConfig> config = Player()->leagues->GetLeaderboardConfig(boardId);
        if (config) config->gameScores = nullptr, config->you = nullptr;
        OnResetGameScoresSuccessEvent(boardId, config ? Player()->leagues->GetLeague(config->league_id) : nullptr, tag);
    });
    Forward(Leaderboards::OnClearLBFailed, OnResetGameScoresFailureEvent);
    std::pair<Failed*, FailureEvent*> failures[] = {
        {&Leaderboards::OnGlobalLBFailed, &OnGetGlobalGameScoresFailureEvent},
        {&Leaderboards::OnUserLBFailed, &OnGetGameScoresFailureEvent},
        {&Leaderboards::OnUserLBEntryFailed, &OnGetMyGameScoreFailureEvent},
        {&Leaderboards::OnUserLBNearbyEntriesFailed, &OnGetNearByGameScoresFailureEvent}};
    for (auto& [failed, announced] : failures) {
        Forward(*failed, *announced);
        failed->Add(
            this, [](const OBException& error, Tag tag) { QV_AsyncRewards::Instance->OnFailure(error.err_code, tag); });
    }
}
