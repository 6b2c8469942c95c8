#include "online/service/QV_AsyncRewards.h"

#include <algorithm>

#include "core/GameClock.h"
#include "engine/base/Text.h"
#include "online/backend/OBException.h"
#include "online/backend/OBLeaderboard.h"
#include "online/records/LeagueCalls.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Leagues.h"
#include "online/records/QV_Player.h"
#include "online/service/Ask.h"
#include "online/service/QV_AsyncBoards.h"
#include "online/service/QV_AsyncLeagues.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_Route.h"
#include "plugins/internet/Online.h"

using S = QV_AsyncMultiplayer;

namespace {

QV_AsyncLeagues& Leagues() { return *QV_AsyncLeagues::Instance; }

// The check's requests name what they are about, so that their answers need no caller.
struct RewardTag {
    static constexpr const char* Mark = "processRewards";
    std::string league, board;

    std::string Text() const { return std::string(Mark) + ";" + league + ";" + board; }
    static bool Is(const std::string& tag) { return tag.find(Mark) != tag.npos; }
    static RewardTag Read(const std::string& tag) {
        std::vector<std::string> parts = Split(tag, ';');
        parts.resize(3);
        return {parts[1], parts[2]};
    }
};

template <class T>
bool AddOnce(std::vector<T>& list, const T& entry) {
    if (std::find(list.begin(), list.end(), entry) != list.end()) return false;
    list.push_back(entry);
    return true;
}

}  // namespace

void QV_AsyncRewards::SignedOut() {
    unknownLeagues_.clear(), checkingBoards_.clear(), rewards_.clear();
    checkAt_ = handOverAt_ = 0;
}
void QV_AsyncRewards::BrokenOff(const OBException& error, const QV_Route& route) {
    OnFailure(error.err_code, route.tag);
}

// ---- When ----

void QV_AsyncRewards::ScheduleCheckForLeagueRewards() {
    if (checkAt_ == 0) checkAt_ = GameClock::Seconds() + 10;
}
static void ScheduleHandOver(std::int64_t& at) {
    if (at == 0) at = GameClock::Seconds() + 20;
}
void QV_AsyncRewards::Update() {
    auto due = [](std::int64_t& at) { return at > 0 && at < GameClock::Seconds() && Online() && (at = 0, true); };
    if (!isPlayerValid()) return;
    if (due(checkAt_)) CheckForLeagueRewards();
    if (due(handOverAt_)) HandOverRewards();
}

// ---- The check ----

void QV_AsyncRewards::CheckForLeagueRewards() {
    if (!isPlayerValid()) return;
    checkAt_ = 0;
    CheckRewards(Player()->leagues->leagueList);
    CheckUnknownLeagues();
}

void QV_AsyncRewards::CheckRewards(const List<QV_League>& leagues) {
    RemoveRewardedLeagues();
    std::vector<std::string> unrewarded;
    for (auto& league : List<QV_League>(leagues)) {
        if (league->Status() != QV_LeagueStatus::Completed || !Leagues().IsLeagueInExisting(*league)) continue;
        if (league->IsInHouse() || league->leaderboardConfigs.empty()) unrewarded.push_back(league->id);
        else
            for (auto& board : league->leaderboardConfigs) {
                if (board->you && board->you->DidPlayed()) AddRewardedLeague(league, board->you);
                else AskForPlace(*league, *board);
            }
    }
    Leagues().SetLeaguesOver(unrewarded);
    ScheduleHandOver(handOverAt_);
}

void QV_AsyncRewards::AskForPlace(const QV_League& league, const QV_LeaderboardConfig& board) {
    std::string tag = RewardTag{league.id, board.id}.Text();
    bool ofGroup = board.IsUserGroupBased() || board.IsClanGroupBased();
    if (ofGroup && !league.groupInfo)
        return AskService(JoinLeague::Own(league), {this, [this, id = league.id](auto& joined) {
                                                        if (joined && joined->segment)
                                                            OnLeague(Leagues().FindLeague(id));
                                                        else if (!joined.IsLost()) Leagues().SetLeaguesOver({id});
                                                    }});
    if (board.IsClanBased() && !Player()->HasJoinedClan()) return Leagues().SetLeaguesOver({league.id});
    if (!Online() || !AddOnce(checkingBoards_, board.id)) return;
    QV_AsyncBoards& boards = *QV_AsyncBoards::Instance;
    TextMap params;
    if (ofGroup && league.groupInfo->Count() > 0) params[board.extra_param] = league.groupInfo->id;
    if (ofGroup && board.IsClanBased())
        return boards.GetGlobalGameScores(board.id, std::max(league.groupInfo->Count(), 1), params, tag);
    if (board.IsClanBased()) return boards.GetGameScores(board.id, 1, {}, tag);
    if (board.IsBasedOn_event_group_id()) {  // the part of the board in which the player stood then
        std::string id;
        TextMap groups;
        for (auto& [key, entry] : Player()->existingLeagues)
            if (entry.starts_with(league.id + "|||")) QV_Player::GetLeagueDecoded(entry, id, groups);
        if (const std::string* group = groups.Find(board.id); group && !group->empty())
            params[board.extra_param] = *group;
    }
    boards.GetMyGameScores(board.id, params, tag);
}

void QV_AsyncRewards::AddRewardedLeague(Ptr<QV_League> league, Ptr<QV_GameScore> row) {
    if (league->IsInHouse() || !row->DidPlayed()) return;
    for (auto& known : rewards_)
        if (known->league->id == league->id && known->you->id == row->id) return;
    rewards_.push_back(Make<QV_LeagueRewardData>(league, row));
}
void QV_AsyncRewards::RemoveRewardedLeagues() {
    std::erase_if(rewards_, [](auto& reward) { return reward->bIsRewarded; });
}

void QV_AsyncRewards::OnPlace(Ptr<QV_GameScore> row, Tag tag) {
    if (!RewardTag::Is(tag) || !isPlayerValid()) return;
    RewardTag about = RewardTag::Read(tag);
    std::erase(checkingBoards_, about.board);
    Ptr<QV_League> league = Leagues().FindLeague(about.league);
    if (league && league->Status() == QV_LeagueStatus::Completed) {
        if (!row || !row->DidPlayed()) {
            Leagues().SetLeaguesOver({league->id});
        } else {
            bool changed =
                std::any_of(league->leaderboardConfigs.begin(), league->leaderboardConfigs.end(), [&](auto& board) {
                    return board->id == row->id &&
                           (!board->you || board->totalEntries == -1 || board->you->rank != row->rank ||
                            board->you->score != row->score || board->you->delta != row->delta);
                });
            AddRewardedLeague(league, row);
            if (changed) OnLeagueScoreUpdatedEvent(league, tag);
        }
    }
    ScheduleHandOver(handOverAt_);
}
void QV_AsyncRewards::OnFailure(int code, Tag tag) {
    if (!RewardTag::Is(tag)) return;
    RewardTag about = RewardTag::Read(tag);
    std::erase(checkingBoards_, about.board);
    std::erase(unknownLeagues_, about.league);
    if (code == OBLeaderboard::NoBoard) Leagues().SetLeaguesOver({about.league});
}

// A league is over for the player once its reward was granted, not before.
void QV_AsyncRewards::HandOverRewards() {
    if (rewards_.empty()) return;
    OnCanProcessLeagueRewards(List<QV_LeagueRewardData>(rewards_));
    std::vector<std::string> over;
    for (auto& reward : rewards_)
        if (reward->bIsRewarded) AddOnce(over, reward->league->id);
    RemoveRewardedLeagues();
    Leagues().SetLeaguesOver(over);
}

// ---- Leagues that only the profile remembers ----

static std::string LeagueOf(const std::string& entry) { return entry.substr(0, entry.find("|||")); }

void QV_AsyncRewards::CheckUnknownLeagues() {
    for (auto& [key, entry] : Player()->existingLeagues)
        if (!Player()->leagues->GetLeague(LeagueOf(entry))) AddOnce(unknownLeagues_, LeagueOf(entry));
    for (const std::string& id : std::vector<std::string>(unknownLeagues_)) AskForLeague(id);
}
void QV_AsyncRewards::AskForLeague(Text id) {
    AskService(GetLeague{id}, {this, [this, id](auto& told) {
                                   if (told) return OnLeague(Leagues().FindLeague(id));
                                   std::erase(unknownLeagues_, id);
                                   if (told.Error().err_code == GetLeague::Unknown) Leagues().SetLeaguesOver({id});
                               }});
}
void QV_AsyncRewards::OnLeague(Ptr<QV_League> league) {
    if (!league) return;
    if (std::erase(unknownLeagues_, league->id)) {
        league->bIsEligible = true;
        if (league->type_id.empty()) league->type_id = Leagues().GetExistingLeagueTypeID(*league);
    }
    if (league->Status() == QV_LeagueStatus::Completed) CheckRewards({league});
}

// Progress in a league that the player still takes part in stays, even while no list names the league.
void QV_AsyncRewards::CheckUnknownPastLeagues() {
    std::vector<std::string> forgotten;
    for (auto at = Player()->pastLeagues.begin(); at != Player()->pastLeagues.end();) {
        std::string id = LeagueOf(at->second);
        if (Player()->leagues->GetLeague(id)) ++at;
        else AddOnce(forgotten, id), at = Player()->pastLeagues.erase(at);
    }
    auto taken = [&](const std::string& id) {
        return std::any_of(Player()->existingLeagues.begin(), Player()->existingLeagues.end(),
                           [&](auto& entry) { return LeagueOf(entry.second) == id; });
    };
    for (auto& [id, data] : Player()->existingEventsData)
        if (!Player()->leagues->GetLeague(id) && !taken(id)) AddOnce(forgotten, id);
    std::erase_if(forgotten, taken);
    if (!forgotten.empty()) Player()->RemoveExistingEventsData(forgotten);
}
