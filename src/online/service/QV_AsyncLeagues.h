#pragma once
#include "online/service/QV_AsyncTopic.h"

class QV_League;

// Which leagues there are, and in which the player takes part. The service chooses them by the player's scores.
class QV_AsyncLeagues : public QV_AsyncTopic {
public:
    static inline Ref<QV_AsyncLeagues> Instance;

    // What runs, then what comes, then what is over: up to that, and anew when it is under way.
    void Refresh(QV_LeagueStatus last = QV_LeagueStatus::Completed);
    void GetLeagueGroup(const QV_League& league);    // joins the group that competes with the player
    Ptr<QV_League> FindLeague(Text leagueId) const;  // from a list, or asked for by its id
    void Follow(Ptr<QV_League> told, bool isOwn);    // what the answer about one league says
    static bool IsLeagueInHouse(Text leagueId) { return leagueId.starts_with("QV"); }

    // Those that the player takes part in are kept in the profile until they are over.
    bool SelectLeague(Ptr<QV_League> league);
    void SetLeaguesOver(const std::vector<std::string>& leagueIds);
    void UpdateExistingLeagues(bool withEventsData);
    void UpdateExistingEventsData(const Callback<bool>& saved = {});
    bool IsLeagueInExisting(const QV_League& league) const;
    bool IsLeagueInPast(const QV_League& league) const;
    bool IsLeaguePlayed(const QV_League& league) const { return IsLeagueInExisting(league) || IsLeagueInPast(league); }
    std::string GetExistingLeagueTypeID(const QV_League& league) const;
    std::string GetExistingEventsData(Text leagueId) const;

    static inline Event<const List<QV_League>&, bool /*their details may be new*/> OnLeaguesEvent;
    static inline Event<> OnRefreshedEvent;  // the lists have been asked for, whatever they said
    static inline Event<Ptr<QV_League>> OnLeagueInfoEvent, OnLeagueGroupEvent, OnLeagueStatusChangedEvent;
    static inline Event<> OnExistingLeaguesEvent;  // the service knows in which the player takes part

    void Created() override;

private:
    void SignedOut() override { StopRoutine("lists"), leaguesInfo_.clear(); }
    Routine AskForLists(QV_LeagueStatus last);

    List<QV_League> leaguesInfo_;  // from answers about single leagues; the player's record may lack them
};
