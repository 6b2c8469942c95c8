#include "online/service/QV_AsyncRewards.h"

#include <algorithm>

#include "core/GameClock.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/QV_Clan.h"
#include "online/records/BoardCalls.h"
#include "online/records/LeagueCalls.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Leagues.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_AsyncLeagues.h"
#include "platform/internet/Online.h"

static QV_AsyncLeagues& Leagues() { return *QV_AsyncLeagues::Instance; }
static std::string LeagueOf(const std::string& entry) { return entry.substr(0, entry.find("|||")); }

void QV_AsyncRewards::Created() {
    QV_AsyncLeagues::OnListEvent.Add(this, [this](QV_LeagueStatus list, bool isThere) {
        if (list == QV_LeagueStatus::Started) ScheduleCheckForLeagueRewards();
        if (list == QV_LeagueStatus::Completed && isThere) CheckUnknownPastLeagues();
    });
    QV_AsyncLeagues::OnExistingLeaguesEvent.Add(this, &QV_AsyncRewards::RemoveRewardedLeagues);
}
void QV_AsyncRewards::SignedOut() { rewards_.clear(), open_.clear(), checkAt_ = handOverAt_ = 0; }

void QV_AsyncRewards::ScheduleCheckForLeagueRewards() {
    if (checkAt_ == 0) checkAt_ = GameClock::Seconds() + 10;
}
void QV_AsyncRewards::AskAgain() {
    if (checkAt_ == 0) checkAt_ = GameClock::Seconds() + 60;
}
void QV_AsyncRewards::Hurry() {
    for (std::int64_t* at : {&checkAt_, &handOverAt_}) *at = std::min(*at, GameClock::Seconds() - 1);
}
void QV_AsyncRewards::Update() {
    auto due = [](std::int64_t& at) { return at > 0 && at < GameClock::Seconds() && Online() && (at = 0, true); };
    if (!isPlayerValid()) return;
    if (due(checkAt_)) CheckForLeagueRewards();
    if (due(handOverAt_)) HandOverRewards();
}

void QV_AsyncRewards::CheckForLeagueRewards() {
    if (!isPlayerValid()) return;
    checkAt_ = 0;
    RemoveRewardedLeagues();
    for (auto& league : List<QV_League>(Player()->leagues->leagueList)) Check(league);
    for (auto& [key, entry] : TextMap(Player()->existingLeagues))  // some leagues are only in the profile
        if (!Player()->leagues->GetLeague(LeagueOf(entry))) AskForLeague(LeagueOf(entry));
}

void QV_AsyncRewards::AskForLeague(Text id) {
    AskService(GetLeague{id}, {this, [this, id](auto& told) {
                                   if (told.IsLost()) return AskAgain();
                                   if (told.Error().err_code == GetLeague::Unknown) Leagues().SetLeaguesOver({id});
                                   Ptr<QV_League> league = told ? Leagues().FindLeague(id) : nullptr;
                                   if (!league) return;
                                   league->bIsEligible = true;
                                   if (league->type_id.empty())
                                       league->type_id = Leagues().GetExistingLeagueTypeID(*league);
                                   Check(league);
                               }});
}

// Finds the player's ranks in a league that is over. A second check before the service has answered sends the calls
// again. That does no harm, because no reward is given twice.
void QV_AsyncRewards::Check(Ptr<QV_League> league) {
    if (league->Status() != QV_LeagueStatus::Completed || !Leagues().IsLeagueInExisting(*league)) return;
    if (league->IsInHouse()) return Leagues().SetLeaguesOver({league->id});
    auto isKnown = [](auto& board) { return board->you && board->you->DidPlayed(); };
    for (auto& board : league->leaderboardConfigs)
        if (!isKnown(board)) open_.emplace(league->id, board->id);
    for (auto& board : league->leaderboardConfigs)
        if (isKnown(board)) AddPlace(league, board);
        else if (Online()) AskForPlace(league, board);
        else AskAgain();
}

// A league is closed only when all its leaderboards have answered, because a prize may wait on the last one.
bool QV_AsyncRewards::IsOpen(const std::string& league) const {
    return std::ranges::any_of(open_, [&](auto& one) { return one.first == league; });
}
void QV_AsyncRewards::Settle(const std::string& league, const std::string& board) {
    open_.erase({league, board});
    auto isPaid = [&](auto& place) { return place->league->id == league; };
    if (!IsOpen(league) && std::ranges::none_of(rewards_, isPaid)) Leagues().SetLeaguesOver({league});
}

void QV_AsyncRewards::AskForGroup(const QV_League& league) {
    auto answered = [this, id = league.id](auto& joined) {
        const int refusal = joined.Error().err_code;
        if (joined && joined->segment) Check(Leagues().FindLeague(id));
        else if (joined || refusal == JoinLeague::NoMember || refusal == GetLeague::Unknown) LeaveGroups(id);
        else AskAgain();
    };
    AskService(JoinLeague::Own(league), {this, answered});
}

void QV_AsyncRewards::LeaveGroups(const std::string& league) {
    Ptr<QV_League> known = Leagues().FindLeague(league);
    if (!known) return Leagues().SetLeaguesOver({league});
    for (auto& board : known->leaderboardConfigs)
        if (board->IsUserGroupBased() || board->IsClanGroupBased()) Settle(league, board->id);
}

// The part of the leaderboard in which the player competed.
static TextMap PartOf(const QV_League& league, const QV_LeaderboardConfig& board) {
    bool ofGroup = board.IsUserGroupBased() || board.IsClanGroupBased();
    if (ofGroup && league.groupInfo && league.groupInfo->Count() > 0)
        return {{board.extra_param, league.groupInfo->id}};
    if (!board.IsBasedOn_event_group_id()) return {};
    std::string id;
    TextMap groups;
    for (auto& [key, entry] : QV_SignedIn::Player()->existingLeagues)
        if (LeagueOf(entry) == league.id) QV_Player::GetLeagueDecoded(entry, id, groups);
    const std::string* group = groups.Find(board.id);
    return group && !group->empty() ? TextMap{{board.extra_param, *group}} : TextMap();
}

void QV_AsyncRewards::AskForPlace(Ptr<QV_League> league, Ptr<QV_LeaderboardConfig> board) {
    bool ofGroup = board->IsUserGroupBased() || board->IsClanGroupBased();
    if (ofGroup && !league->groupInfo) return AskForGroup(*league);
    // Asks for more than the player's own row, because the screens use this answer, too.
    int rows = ofGroup ? std::max(league->groupInfo->Count(), 10) : 10;
    auto answered = [this, league, board](auto& found) {
        bool isOver = found ? !(*found)->you->DidPlayed() : found.Error().err_code == BoardCall::NoBoard;
        if (isOver) return Settle(league->id, board->id);
        // If the service refuses, the rewards for the player's ranks on other leaderboards don't wait for this one.
        if (found.IsRefused()) open_.erase({league->id, board->id});
        if (!found) return AskAgain();
        open_.erase({league->id, board->id});
        board->Follow(*found), AddPlace(league, board);
    };
    if (board->IsClanBased()) AskService(GetBoard::Own(board->id, rows, PartOf(*league, *board)), {this, answered});
    else AskService(GetBoardAround::Own(board->id, rows, 5, PartOf(*league, *board)), {this, answered});
}

void QV_AsyncRewards::AddPlace(Ptr<QV_League> league, Ptr<QV_LeaderboardConfig> board) {
    if (handOverAt_ == 0) handOverAt_ = GameClock::Seconds() + 20;
    auto place = Make<QV_LeagueRewardData>(league, board);
    if (std::ranges::none_of(rewards_, [&](auto& known) { return known->ID == place->ID; })) rewards_.push_back(place);
}
void QV_AsyncRewards::RemoveRewardedLeagues() {
    std::erase_if(rewards_, [](auto& reward) { return reward->bIsRewarded; });
}

// A league in which the player has a rank ends for the player once the reward was granted.
void QV_AsyncRewards::HandOverRewards() {
    List<QV_LeagueRewardData> places;
    for (auto& reward : rewards_)
        if (!IsOpen(reward->league->id)) places.push_back(reward);
    if (places.size() < rewards_.size()) handOverAt_ = GameClock::Seconds() + 20;
    if (places.empty()) return;
    OnCanProcessLeagueRewards(places);
    std::vector<std::string> over;
    for (auto& reward : places)
        if (reward->bIsRewarded) over.push_back(reward->league->id);
    RemoveRewardedLeagues();
    Leagues().SetLeaguesOver(over);
}

void QV_AsyncRewards::CheckUnknownPastLeagues() {
    std::vector<std::string> forgotten;
    for (auto at = Player()->pastLeagues.begin(); at != Player()->pastLeagues.end();) {
        std::string id = LeagueOf(at->second);
        if (Player()->leagues->GetLeague(id)) ++at;
        else forgotten.push_back(id), at = Player()->pastLeagues.erase(at);
    }
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    for (const TextMap& kept : {Player()->existingEventsData, clan ? clan->existingEventsData : TextMap()})
        for (auto& [id, data] : kept)
            if (!Player()->leagues->GetLeague(id)) forgotten.push_back(id);
    std::erase_if(forgotten, [](auto& id) {
        return std::ranges::any_of(Player()->existingLeagues,
                                   [&](auto& entry) { return LeagueOf(entry.second) == id; });
    });
    if (!forgotten.empty()) Player()->RemoveExistingEventsData(forgotten);
}
