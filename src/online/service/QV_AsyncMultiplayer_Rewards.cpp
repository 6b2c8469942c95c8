// What the player has reached in leagues that are over, until the rewards for it are granted.
#include <algorithm>

#include "online/backend/OBLeaderboard.h"
#include "online/backend/OBLeague.h"
#include "online/records/QV_Leagues.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_Competition.h"

using S = QV_AsyncMultiplayer;

// Finds completed leagues that the profile still holds, collects the player's rows on their boards
// and offers them for rewarding. A timer starts CheckForLeagueRewards; CheckRewards uses the rows
// at hand and asks the service for the others through AskForPlace. The answers return to
// OnRewardAnswer or OnRewardFailure by their RewardTag, and a second timer leads to
// HandOverRewards. The pending times, boards, leagues and rewards live in competition_, where
// AddOnce keeps the lists free of duplicates. Leagues that the profile names but the list lacks
// are looked up first and then join the same path.
template <class T>
static bool AddOnce(std::vector<T>& list, const T& entry) {
    if (std::find(list.begin(), list.end(), entry) != list.end()) return false;
    list.push_back(entry);
    return true;
}

// ---- When ----

void S::ScheduleCheckForLeagueRewards() {
    // 0 means that no check is planned. A time already set is not pushed back, so repeated calls
    // cannot delay the check for ever.
    if (competition_->checkAt == 0) competition_->checkAt = TimeInSeconds() + 10;
}
// Waits 20 seconds from the first call, so that answers arriving close together are handed over in
// one go.
static void ScheduleHandOver(std::int64_t& at) {
    if (at == 0) at = S::TimeInSeconds() + 20;
}
void S::RunLeagueTimers() {
    // Clears the time before the work starts, so that the work can plan the next run. The
    // comparison is strict: a time of 100 is due at 101.
    auto due = [](std::int64_t& at) { return at > 0 && at < TimeInSeconds() && (at = 0, true); };
    // Has to come before due, which uses up the time. While offline, a planned run stays planned
    // and follows when the network is back.
    if (!isPlayerValid() || !IsNetworkAvailable()) return;
    if (due(competition_->checkAt)) CheckForLeagueRewards();
    if (due(competition_->handOverAt)) HandOverRewards();
}

// ---- The check ----

void S::CheckForLeagueRewards() {
    if (!isPlayerValid()) return;
    // Also cleared here, as a direct call makes a planned check needless.
    competition_->checkAt = 0;
    CheckRewards(player->leagues->leagueList);
    CheckUnknownLeagues();
}

void S::CheckRewards(const List<QV_League>& leagues) {
    RemoveRewardedLeagues();
    std::vector<std::string> unrewarded;
    // Goes over a copy, so that calls inside the loop may change the list.
    for (auto& league : List<QV_League>(leagues)) {
        if (league->Status() != QV_LeagueStatus::Completed || !IsLeagueInExisting(*league)) continue;
        // No reward is collected for in-house leagues or those without boards, so they are closed
        // together after the loop.
        if (league->IsInHouse() || league->leaderboardConfigs.empty()) unrewarded.push_back(league->id);
        else
            for (auto& board : league->leaderboardConfigs) {
                if (board->you && board->you->DidPlayed()) AddRewardedLeague(league, board->you);
                else AskForPlace(*league, *board);
            }
    }
    SetLeaguesOver(unrewarded);
    ScheduleHandOver(competition_->handOverAt);
}

void S::AskForPlace(const QV_League& league, const QV_LeaderboardConfig& board) {
    std::string tag = RewardTag{league.id, board.id}.Text();
    bool ofGroup = board.IsUserGroupBased() || board.IsClanGroupBased();
    // The group decides which part of the board counts, so it is fetched first, under the same
    // tag.
    if (ofGroup && !league.groupInfo)
        return GetLeagueGroup(Ptr<QV_League>(std::const_pointer_cast<QV_League>(league.shared_from_this())), tag);
    if (board.IsClanBased() && !player->HasJoinedClan()) return SetLeagueOver(league.id);
    // The network is tested first. The other way round, a board would be marked as being asked for
    // without a request whose answer removes the mark.
    if (!IsNetworkAvailable() || !AddOnce(competition_->checkingBoards, board.id)) return;
    TextMap params;
    if (ofGroup && league.groupInfo->Count() > 0) params[board.extra_param] = league.groupInfo->id;
    // Asks for as many rows as the group has members, and at least one: a count of 0 still asks
    // for 1.
    if (ofGroup && board.IsClanBased())
        return GetGlobalGameScores(board.id, std::max(league.groupInfo->Count(), 1), params, tag);
    if (board.IsClanBased()) return GetGameScores(board.id, 1, {}, tag);
    if (board.IsBasedOn_event_group_id()) {  // the part of the board in which the player stood then
        std::string id;
        TextMap groups;
        // The profile's entry begins with the league's id and "|||", and its decoded part gives
        // the group for each board id.
        for (auto& [key, entry] : player->existingLeagues)
            if (entry.starts_with(league.id + "|||")) QV_Player::GetLeagueDecoded(entry, id, groups);
        if (const std::string* group = groups.Find(board.id); group && !group->empty())
            params[board.extra_param] = *group;
    }
    GetMyGameScores(board.id, params, tag);
}

// A row carries its board's id, so one league can hold a reward for each of its boards, but not
// two for the same one.
void S::AddRewardedLeague(Ptr<QV_League> league, Ptr<QV_GameScore> row) {
    if (league->IsInHouse() || !row->DidPlayed()) return;
    for (auto& known : competition_->rewards)
        if (known->league->id == league->id && known->you->id == row->id) return;
    competition_->rewards.push_back(Make<QV_LeagueRewardData>(league, row));
}
void S::RemoveRewardedLeagues() {
    std::erase_if(competition_->rewards, [](auto& reward) { return reward->bIsRewarded; });
}

// The answer to AskForPlace; no row when the player is not on the board.
void S::OnRewardAnswer(Ptr<QV_GameScore> row, Tag tag) {
    if (!RewardTag::Is(tag) || !isPlayerValid()) return;
    RewardTag about = RewardTag::Read(tag);
    // Frees the board whatever the answer says, so that a later check can ask again.
    std::erase(competition_->checkingBoards, about.board);
    Ptr<QV_League> league = player->leagues->GetLeague(about.league);
    for (auto& known : competition_->leaguesInfo)
        if (!league && known->id == about.league) league = known;
    if (league && league->Status() == QV_LeagueStatus::Completed) {
        if (!row || !row->DidPlayed()) {
            SetLeagueOver(league->id);
        } else {
            // Compared before the row is added. A rank that went from 4 to 3 counts as changed, as
            // does a board without a row so far.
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
    ScheduleHandOver(competition_->handOverAt);
}
void S::OnRewardFailure(int code, Tag tag) {
    if (!RewardTag::Is(tag)) return;
    RewardTag about = RewardTag::Read(tag);
    std::erase(competition_->checkingBoards, about.board);
    std::erase(competition_->unknownLeagues, about.league);
    // These codes are taken as final and close the league. After another error it stays open for a
    // later check.
    if (code == OBLeague::NoData || code == OBLeague::NoSegment || code == OBLeaderboard::NoBoard)
        SetLeagueOver(about.league);
}

// A league is over for the player once its reward was granted, not before.
void S::HandOverRewards() {
    if (competition_->rewards.empty()) return;
    // Listeners get a copy of the list but the same records, so a bIsRewarded they set is seen
    // below. Rewards left unmarked stay for the next time.
    OnCanProcessLeagueRewards(List<QV_LeagueRewardData>(competition_->rewards));
    std::vector<std::string> over;
    // The ids must be gathered before RemoveRewardedLeagues drops the records.
    for (auto& reward : competition_->rewards)
        if (reward->bIsRewarded) AddOnce(over, reward->league->id);
    RemoveRewardedLeagues();
    SetLeaguesOver(over);
}

// ---- Leagues that only the profile remembers ----

static std::string LeagueOf(const std::string& entry) { return entry.substr(0, entry.find("|||")); }

void S::CheckUnknownLeagues() {
    for (auto& [key, entry] : player->existingLeagues)
        if (!player->leagues->GetLeague(LeagueOf(entry))) AddOnce(competition_->unknownLeagues, LeagueOf(entry));
    // Works on a copy, because the handlers of the answers erase ids from this list.
    for (const std::string& id : std::vector<std::string>(competition_->unknownLeagues))
        GetLeagueInfo(id, RewardTag{id, ""}.Text());
}
void S::CheckLeagueInfoRewards(Ptr<QV_League> league, Tag tag) {
    if (!RewardTag::Is(tag)) return;
    // True just for a league that CheckUnknownLeagues was waiting for. Its missing type is filled
    // in from the profile.
    if (std::erase(competition_->unknownLeagues, league->id)) {
        league->bIsEligible = true;
        if (league->type_id.empty()) league->type_id = GetExistingLeagueTypeID(*league);
    }
    if (league->Status() == QV_LeagueStatus::Completed) CheckRewards({league});
}

// Progress in a league that the player still takes part in stays, even while no list names the league.
void S::CheckUnknownPastLeagues() {
    std::vector<std::string> forgotten;
    for (auto at = player->pastLeagues.begin(); at != player->pastLeagues.end();) {
        std::string id = LeagueOf(at->second);
        if (player->leagues->GetLeague(id)) ++at;
        else AddOnce(forgotten, id), at = player->pastLeagues.erase(at);
    }
    auto taken = [&](const std::string& id) {
        return std::any_of(player->existingLeagues.begin(), player->existingLeagues.end(),
                           [&](auto& entry) { return LeagueOf(entry.second) == id; });
    };
    for (auto& [id, data] : player->existingEventsData)
        if (!player->leagues->GetLeague(id) && !taken(id)) AddOnce(forgotten, id);
    // An id can come from pastLeagues and still be in existingLeagues. Its past entry is gone, but
    // its progress must stay.
    std::erase_if(forgotten, taken);
    if (!forgotten.empty()) player->RemoveExistingEventsData(forgotten);
}
