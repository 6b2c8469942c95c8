#pragma once
#include "online/records/LeagueEvents.h"
#include "online/service/QV_AsyncTopic.h"

class QV_League;

class QV_AsyncLeagues : public QV_AsyncTopic, public LeagueEvents {
public:
    static inline Ref<QV_AsyncLeagues> Instance;

    // Loads the running leagues, then the upcoming and the finished ones, and stops after `last`.
    void Refresh(QV_LeagueStatus last = QV_LeagueStatus::Completed);
    void GetLeagueGroup(const QV_League& league);
    Ptr<QV_League> FindLeague(Text leagueId) const;  // null if unknown
    void Follow(Ptr<QV_League> told, bool isOwn);
    static bool IsLeagueInHouse(Text leagueId) { return leagueId.starts_with("QV"); }

    bool SelectLeague(Ptr<QV_League> league);
    void SetLeaguesOver(const std::vector<std::string>& leagueIds);
    void UpdateExistingLeagues(bool withEventsData);
    void UpdateExistingEventsData(const Callback<bool>& saved = {});
    bool IsLeagueInExisting(const QV_League& league) const;
    bool IsLeagueInPast(const QV_League& league) const;
    bool IsLeaguePlayed(const QV_League& league) const { return IsLeagueInExisting(league) || IsLeagueInPast(league); }
    std::string GetExistingLeagueTypeID(const QV_League& league) const;
    std::string GetExistingEventsData(Text leagueId) const;

    static inline Event<QV_LeagueStatus, bool /*with success*/> OnListEvent;
    // Raised after the list of upcoming leagues and after that of finished ones, with or without success. After the
    // list of running leagues only if the refresh stops there.
    static inline Event<> OnRefreshedEvent;
    static inline Event<Ptr<QV_League>> OnLeagueInfoEvent, OnLeagueGroupEvent;
    static inline Event<> OnExistingLeaguesEvent;

    void Created() override;

private:
    void SignedOut() override { StopRoutine("lists"), leaguesInfo_.clear(); }
    Routine AskForLists(QV_LeagueStatus last);

    List<QV_League> leaguesInfo_;  // leagues that were fetched one by one; the player's record may lack them
};
