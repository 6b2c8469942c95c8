#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/OneARun.h"
#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"
#include "online/records/QV_Types.h"

class EventData;
class QV_League;
class RewardsWatchDog;
class ScoreSubmission;
class RwdData;
struct QV_LeaderboardConfig;
struct QV_LeagueRewardData;
enum class eGameMode : int;

// All live events that the player may take part in, one for each league of the online service.
class EventManager : public engine::Tracked, public OneARun<EventManager> {
public:
    EventManager();
    ~EventManager();
    static Event<> OnEventsAdded;  // raised when the service has listed an event that the player hasn't joined
    static Event<Ptr<EventData>> OnEventSelected;  // the player takes part for the first time

    Ptr<EventData> currentEvent;  // the event that the player has chosen last
    std::int64_t answeredAt = 0;  // when the service last sent the list of events; -1: a newer list has been requested

    int Count() const { return int(events.size()); }
    List<EventData> GetEvents(eGameMode mode, QV_LeagueStatus status, bool bSelectedOnly = false) const;
    // Running events that the player hasn't joined, with more than this many seconds left; 0: any.
    List<EventData> GetNonPlayedEvents(eGameMode mode, double timeRemaining) const;
    List<EventData> GetNewEvents(eGameMode mode) const;  // events that the player may enter, and hasn't entered yet
    Ptr<EventData> GetEventWRTLeagueID(std::string_view leagueID) const;
    Ptr<EventData> GetEventWRTLeaderboardID(std::string_view lbID) const;
    // Adds the event of a league. Returns null if the league has no leaderboard, or isn't for this player. With
    // `bCopy`, the settings of a known event are read again.
    Ptr<EventData> AddEvent(Ptr<QV_League> league, bool bCopy = false);

    // Makes this the current event, and tells the service that the player takes part. False if the event isn't running,
    // or isn't for this player.
    bool SelectEvent(Ptr<EventData> event, const std::string& group = {});
    void LoadPVE_EventEpisodeData(EventData& event);
    // Whether the player's robots may be strong enough for at least one difficulty of the event's map.
    bool IsInReach(EventData& event);

    using BoardAnswered = Callback<const std::string& /*board*/, bool /*it has arrived*/>;
    // False if there is nothing to request, as before the player has a group.
    bool GetLeaderboards(EventData& event, std::string_view lbID = {}, BoardAnswered answered = {});

    // Returns a callback for code that sends points. When the service has accepted them, the callback updates the event
    // and its leaderboards.
    Callback<bool> Follow(Ptr<EventData> event, double fought);
    // Sends points to a leaderboard, and tries again until the service answers.
    void SendPoints(Ptr<EventData> event, const QV_LeaderboardConfig& board, double points);
    void OnScoreTaken(EventData& event, double fought);

    // Sends a fight's points to the event's leaderboard for fights, if it has one. With `always`, the result tells when
    // the points and the event's record have arrived. Null without `always`, if the event is over, or if nobody is
    // signed in.
    Ptr<ScoreSubmission> SubmitFight(Ptr<EventData> event, bool always, bool isWon = true);
    Ptr<ScoreSubmission> SubmitPoints(Ptr<EventData> event, double points, Ptr<QV_LeaderboardConfig> board = {});
    static void TellNotSent(eGameMode mode);
    Ptr<ScoreSubmission> LastSubmission() const;  // null if there was none since the start of the game

    void CacheData(const EventData& event, const std::string& record);
    // The event's record as JSON; the service's if that is newer.
    std::string GetLatestEventSaveData(const EventData& event) const;
    void ClearCachedExpiredEventSaveData();
    void LoadCacheData(TextMap records);  // also loads the events from these records
    // `ExpireCachedData` has the time from which an event's record may be deleted.
    TextMap CachedData, ClanCachedData, ExpireCachedData;

    void LateUpdate();

private:
    void RegisterLeagues();
    void RegisterBoards();
    void RegisterRewards();
    void FollowShow();
    void MarkInitialized();
    static void RefreshScreens();

    void AddEvents(const List<QV_League>& leagues, bool bCopy = false);
    void EndRefresh();
    void OnLeagueStatusChangedEvent(Ptr<QV_League> league);
    void OnGetLeagueGroupSuccessEvent(Ptr<QV_League> league);
    void AskForEndedLeague();
    void RepairAfterEvents() const;  // repairs the teams of events that are over

    void LoadExistingEventData(EventData& event);
    static bool TakePart(const EventData& event);  // tells the service that the player takes part

    bool AskForBoard(EventData& event, const QV_LeaderboardConfig& board, BoardAnswered answered);

    void OnCanProcessLeagueRewards(const List<QV_LeagueRewardData>& rewards);
    bool GiveRankReward(QV_LeagueRewardData& place);
    void PushRewardMissedToInbox(EventData& season);
    void TellMissedSeasons();
    void PayHeldMilestones(EventData& event);
    void OnProgressLimitCrossed(EventData& event, const List<RwdData>& reached, int now);

    static bool bIsInitialized;  // the service's first list of events has arrived
    List<EventData> events;
    std::unique_ptr<RewardsWatchDog> watchDog;
    List<ScoreSubmission> submissions;     // the last submission, and earlier ones that are running or can be retried
    std::vector<std::string> leagueInfo_;  // ended leagues whose details haven't been requested yet
    double checkLeagueInfoTimestamp = 0, checkMissedRewardsTimestamp = 0;
};
