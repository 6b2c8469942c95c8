#pragma once
#include <cstdint>
#include <set>
#include <string>
#include <utility>

#include "online/service/QV_AsyncTopic.h"

class QV_League;
struct QV_LeaderboardConfig;
struct QV_LeagueRewardData;

// Finds the player's places in leagues that are over, and keeps them until their rewards are granted.
class QV_AsyncRewards : public QV_AsyncTopic {
public:
    static inline Ref<QV_AsyncRewards> Instance;

    void ScheduleCheckForLeagueRewards();
    void CheckForLeagueRewards();
    void Hurry();                      // a check or a granting of rewards that is planned for later happens at once
    void AskForLeague(Text leagueId);  // loads a league and, if it is over, the player's place in it
    // Raised again after later checks until the rewards are marked as granted.
    static inline Event<const List<QV_LeagueRewardData>&> OnCanProcessLeagueRewards;

    void RemoveRewardedLeagues();
    void CheckUnknownPastLeagues();

    void Created() override;
    void Update() override;

private:
    void SignedOut() override;
    void Check(Ptr<QV_League> league);
    void AskAgain();  // checks again in a minute, because an answer is missing
    void AskForGroup(const QV_League& league);
    void LeaveGroups(const std::string& league);  // the player was in no group
    bool IsOpen(const std::string& league) const;
    void Settle(const std::string& league, const std::string& board);  // the player has no place on this leaderboard
    void AskForPlace(Ptr<QV_League> league, Ptr<QV_LeaderboardConfig> board);
    void AddPlace(Ptr<QV_League> league, Ptr<QV_LeaderboardConfig> board);
    void HandOverRewards();

    List<QV_LeagueRewardData> rewards_;                   // rewards that were found, and aren't marked as rewarded yet
    std::set<std::pair<std::string, std::string>> open_;  // leagues and leaderboards whose answer is still to come
    std::int64_t checkAt_ = 0, handOverAt_ = 0;           // in seconds since 1970; 0: nothing is due
};
