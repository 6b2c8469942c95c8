#pragma once
#include <string>

#include "engine/base/Tracked.h"
#include "online/records/QV_Types.h"

class QV_League;
struct QV_LeaderboardConfig;

class QV_Leagues {
public:
    std::string userName;
    List<QV_League> leagueList;

    // Updates the listed league that has the same id, or adds `told` if it is meant for this player or this kind of
    // device. Otherwise, or if `told` has no start, returns null.
    Ptr<QV_League> AddLeague(Ptr<QV_League> told, QV_LeagueStatus status = QV_LeagueStatus::None);
    Ptr<QV_League> GetLeague(const std::string& leagueId) const;
    Ptr<QV_LeaderboardConfig> GetLeaderboardConfig(const std::string& lbId) const;
    TextMap GetLeagueHashCode() const;
    // With `QV_ServerLayer::IsUsingRunningLeagues_QV` and the like, only the leagues for which the player qualifies.
    List<QV_League> RunningLeagues() const { return OfStatus(QV_LeagueStatus::Started); }
    List<QV_League> UpcomingLeagues() const { return OfStatus(QV_LeagueStatus::UpComing); }
    List<QV_League> CompletedgLeagues() const { return OfStatus(QV_LeagueStatus::Completed); }
    void Update(double seconds);
    void Clear() { *this = {}; }

private:
    List<QV_League> OfStatus(QV_LeagueStatus status) const;
};
