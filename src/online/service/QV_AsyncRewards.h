#pragma once
#include <cstdint>
#include <set>
#include <string>
#include <utility>

#include "online/service/QV_AsyncTopic.h"

class QV_League;
struct QV_LeaderboardConfig;
struct QV_LeagueRewardData;

// Finds the player's ranks in leagues that are over, and keeps them until their rewards are granted.
class QV_AsyncRewards : public QV_AsyncTopic {
public:
    static inline Ref<QV_AsyncRewards> Instance;

    void ScheduleCheckForLeagueRewards();
    void CheckForLeagueRewards();
    void Hurry();  // makes the next `Update` do what was planned for later
    void AskForLeague(Text leagueId);
    // The player has ranks in finished leagues. Raised again after later checks until their rewards are marked as
    // granted.
    static inline Event<const List<QV_LeagueRewardData>&> OnCanProcessLeagueRewards;

    void RemoveRewardedLeagues();
    void CheckUnknownPastLeagues();

    void Created() override;
    void Update() override;

private:
    void SignedOut() override;
    void Check(Ptr<QV_League> league);
    void AskAgain();
    void AskForGroup(const QV_League& league);
    void LeaveGroups(const std::string& league);
    bool IsOpen(const std::string& league) const;
    void Settle(const std::string& league, const std::string& board);
    void AskForPlace(Ptr<QV_League> league, Ptr<QV_LeaderboardConfig> board);
    void AddPlace(Ptr<QV_League> league, Ptr<QV_LeaderboardConfig> board);
    void HandOverRewards();

    List<QV_LeagueRewardData> rewards_;
    std::set<std::pair<std::string, std::string>> open_;
    std::int64_t checkAt_ = 0, handOverAt_ = 0;  // in seconds since 1970; 0: nothing is due
};
