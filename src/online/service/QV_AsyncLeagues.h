#pragma once
#include <cstdint>

#include "online/service/QV_AsyncTopic.h"

namespace engine {
class Json;
}
class QV_League;
class QV_Leagues;
struct OBLeague;
struct OBLeagueSegmentInfo;
struct QV_LeagueGroup;

// Which leagues there are, and in which the player takes part. The service chooses them by the player's scores.
class QV_AsyncLeagues : public QV_AsyncTopic {
public:
    static inline Ref<QV_AsyncLeagues> Instance;

    // Lists come from the web service, one league by its id from where it belongs.
    void GetRunningLeagues_QV(Tag tag);
    void GetUpcomingLeagues_QV(int count, Tag tag);
    void GetCompletedLeagues_QV(int count, std::int64_t endedSinceSeconds, Tag tag);
    void GetLeagueInfo(Text leagueId, Tag tag);
    void GetLeagueGroup(Ptr<QV_League> league, Tag tag);  // joins the group that competes with the player
    Ptr<QV_League> FindLeague(Text leagueId) const;       // heard of in any of these ways
    static bool IsLeagueInHouse(Text leagueId) { return leagueId.starts_with("QV"); }

    // Those that the player takes part in are kept in the profile until they are over.
    bool SelectLeague(Ptr<QV_League> league);
    void SetLeaguesOver(const std::vector<std::string>& leagueIds);
    void UpdateExistingLeagues(bool withEventsData, Tag changes);  // "3_L7+3_L9+" were added, "3_L7-" removed
    void UpdateExistingEventsData(Tag tag);
    bool IsLeagueInExisting(const QV_League& league) const;
    bool IsLeagueInPast(const QV_League& league) const;
    bool IsLeaguePlayed(const QV_League& league) const { return IsLeagueInExisting(league) || IsLeagueInPast(league); }
    std::string GetExistingLeagueTypeID(const QV_League& league) const;
    std::string GetExistingEventsData(Text leagueId) const;

    using ListEvent = SuccessEvent<Ptr<QV_Leagues>, const List<QV_League>&>;
    static inline ListEvent OnGetRunningLeaguesSuccessEvent, OnGetFutureLeaguesSuccessEvent,
        OnGetCompletedLeaguesSuccessEvent;
    static inline ListEvent OnLeaguesStartedEvent, OnLeaguesCompletedEvent, OnLeaguesUpcomingEvent;  // by notice
    static inline SuccessEvent<Ptr<QV_League>> OnGetLeagueInfoSuccessEvent;
    static inline SuccessEvent<Ptr<QV_LeagueGroup>, Ptr<QV_League>> OnGetLeagueGroupSuccessEvent;
    static inline SuccessEvent<const TextMap&> OnUpdateExistingLeaguesSuccessEvent,
        OnUpdateExistingEventsDataSuccessEvent;
    static inline FailureEvent OnGetRunningLeaguesFailureEvent, OnGetFutureLeaguesFailureEvent,
        OnGetCompletedLeaguesFailureEvent, OnGetLeagueInfoFailureEvent, OnGetLeagueGroupFailureEvent,
        OnUpdateExistingLeaguesFailureEvent, OnUpdateExistingEventsDataFailureEvent;
    static inline SuccessEvent<Ptr<QV_League>, QV_LeagueStatus /*before*/, QV_LeagueStatus /*now*/>
        OnLeagueStatusChangedEvent;

    void Created() override;
    void Update() override;

private:
    void SignedOut() override { leaguesInfo_.clear(), sentAgain_ = 0; }
    bool MayAskForLeagues(Tag tag);
    void AskForLeagues(Text address, QV_LeagueStatus status, engine::Json criteria, Tag tag);
    void OnLeagues(QV_LeagueStatus status, const engine::Json& reply, Tag tag);
    void OnLeaguesFailed(QV_LeagueStatus status, const OBException& error, Tag tag);
    void AnnounceLeagues(QV_LeagueStatus status, const List<QV_League>& found, Tag tag);
    void GetLeagueInfo_QV(Text leagueId, Tag tag);
    void OnLeagueInfo(const OBLeague& league, Tag tag);
    void OnLeagueJoined(const OBLeagueSegmentInfo& segment, Tag tag);
    void OnLeaguesSaved(std::string changes);

    List<QV_League> leaguesInfo_;  // from answers about single leagues; the player's record may lack them
    std::int64_t sentAgain_ = 0;
};
