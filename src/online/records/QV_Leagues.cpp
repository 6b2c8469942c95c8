#include "online/records/QV_Leagues.h"

#include "online/backend/QV_ServerLayer.h"
#include "online/records/QV_League.h"

Ptr<QV_League> QV_Leagues::AddLeague(Ptr<QV_League> told, QV_LeagueStatus status) {
    if (told->startTimeStamp < 0) return nullptr;
    if (status == QV_LeagueStatus::None) status = told->GetStatus();
    Ptr<QV_League> entry = GetLeague(told->id);
    if (!entry && !told->IsEligible() && !told->IsValidLeague()) return nullptr;
    if (!entry) leagueList.push_back(entry = told);
    else if (entry != told) entry->CopyFrom(*told);
    entry->SetStatus(status);
    entry->RefreshTimeRemaining();
    for (auto& board : entry->leaderboardConfigs)
        if (board->you && board->totalEntries > 0) entry->bIsEligible = true;
    return entry;
}

Ptr<QV_League> QV_Leagues::GetLeague(const std::string& leagueId) const {
    for (auto& league : leagueList)
        if (!leagueId.empty() && league->id == leagueId) return league;
    return nullptr;
}
Ptr<QV_LeaderboardConfig> QV_Leagues::GetLeaderboardConfig(const std::string& lbId) const {
    for (auto& league : leagueList)
        for (auto& board : league->leaderboardConfigs)
            if (!lbId.empty() && board->id == lbId) return board;
    return nullptr;
}
TextMap QV_Leagues::GetLeagueHashCode() const {
    TextMap codes;
    for (auto& league : leagueList)
        if (!league->LeagueHashCode.empty()) codes[league->id] = league->LeagueHashCode;
    return codes;
}

void QV_Leagues::Update(double seconds) {
    // A copy, since a change of status may add leagues.
    for (auto& league : List<QV_League>(leagueList)) league->Update(seconds);
}
List<QV_League> QV_Leagues::OfStatus(QV_LeagueStatus status) const {
    bool onlyOwn = status == QV_LeagueStatus::Started    ? QV_ServerLayer::IsUsingRunningLeagues_QV
                   : status == QV_LeagueStatus::UpComing ? QV_ServerLayer::IsUsingUpcomingLeagues_QV
                                                         : QV_ServerLayer::IsUsingCompletedLeagues_QV;
    List<QV_League> found;
    for (auto& league : leagueList)
        if (league->Status() == status && (league->IsEligible() || !onlyOwn)) found.push_back(league);
    return found;
}
