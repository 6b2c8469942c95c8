#pragma once
#include <cstdint>
#include <set>
#include <string>
#include <utility>

#include "online/service/QV_AsyncTopic.h"

class QV_League;
struct QV_LeaderboardConfig;
struct QV_LeagueRewardData;

// What the player has reached in leagues that are over, until the rewards for it are granted.
class QV_AsyncRewards : public QV_AsyncTopic {
public:
    static inline Ref<QV_AsyncRewards> Instance;

    void ScheduleCheckForLeagueRewards();
    void CheckForLeagueRewards();
    void Hurry();                      // the player looks for them
    void AskForLeague(Text leagueId);  // and for his place there, if it is over
    // Again and again until they are marked as rewarded.
    static inline Event<const List<QV_LeagueRewardData>&> OnCanProcessLeagueRewards;

    void RemoveRewardedLeagues();
    void CheckUnknownPastLeagues();

    void Update() override;

private:
    void SignedOut() override;
    void Check(Ptr<QV_League> league);
    void AskAgain();  // an answer was lost
    void AskForGroup(const QV_League& league);
    void LeaveGroups(const std::string& league);  // he was in none
    bool IsOpen(const std::string& league) const;
    void Settle(const std::string& league, const std::string& board);  // he has no place there
    void AskForPlace(Ptr<QV_League> league, Ptr<QV_LeaderboardConfig> board);
    void AddPlace(Ptr<QV_League> league, Ptr<QV_LeaderboardConfig> board);
    void HandOverRewards();

    List<QV_LeagueRewardData> rewards_;                   // found, and not yet marked as rewarded
    std::set<std::pair<std::string, std::string>> open_;  // leagues and boards whose answer is still to come
    std::int64_t checkAt_ = 0, handOverAt_ = 0;           // server time; 0: nothing is due
};
