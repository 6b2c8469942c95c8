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

// All live events that the player may take part in: one for each league of the online service. It hears the service's
// answers, says which event is played, and gives what an event has brought.
class EventManager : public engine::Tracked, public OneARun<EventManager> {
public:
    EventManager();
    ~EventManager();
    static Event<> OnEventsAdded;                  // at least one new one
    static Event<Ptr<EventData>> OnEventSelected;  // the player takes part for the first time

    Ptr<EventData> currentEvent;  // that the player has chosen last
    std::int64_t answeredAt = 0;  // when the service has told its list last; -1: it is being asked

    // --- the list. Every answer is a list of its own; a status of None stands for any.
    int Count() const { return int(events.size()); }
    List<EventData> GetEvents(eGameMode mode, QV_LeagueStatus status, bool bSelectedOnly = false) const;
    List<EventData> GetNonPlayedEvents(eGameMode mode, double timeRemaining) const;  // that run longer than this
    List<EventData> GetNewEvents(eGameMode mode) const;  // the player hasn't gone into them yet, and may
    Ptr<EventData> GetEventWRTLeagueID(std::string_view leagueID) const;
    Ptr<EventData> GetEventWRTLeaderboardID(std::string_view lbID) const;
    // None for one that is not for this player. `bCopy` reads the plan of a known event once more.
    Ptr<EventData> AddEvent(Ptr<QV_League> league, bool bCopy = false);

    bool SelectEvent(Ptr<EventData> event, const std::string& group = {});  // false when it doesn't run
    void LoadPVE_EventEpisodeData(EventData& event);                        // its map, unless it has one
    bool IsInReach(EventData& event);  // for his robots, by its map, which is loaded

    // --- boards: asks for one of them, or for all. The answers reach the event by themselves.
    using BoardAnswered = Callback<const std::string& /*board*/, bool /*it has come*/>;
    // False: there is none to ask for, as before the player has a group.
    bool GetLeaderboards(EventData& event, std::string_view lbID = {}, BoardAnswered answered = {});

    // For who sends points of the player's: when the service has taken them, the event follows, and its boards.
    Callback<bool> Follow(Ptr<EventData> event, double fought);  // the points of a fight; 0: they came otherwise
    void SendPoints(Ptr<EventData> event, const QV_LeaderboardConfig& board, double points);  // they arrive in any case
    void OnScoreTaken(EventData& event, double fought);

    // His fight's points go to the event's board, where that counts sessions: also after a lost connection. `always`:
    // they and its record are followed until both are safe, and he may give them up. Null: there is nothing to follow.
    Ptr<ScoreSubmission> SubmitFight(Ptr<EventData> event, bool always, bool isWon = true);
    Ptr<ScoreSubmission> SubmitPoints(Ptr<EventData> event, double points, Ptr<QV_LeaderboardConfig> board = {});
    static void TellNotSent(eGameMode mode);      // of a fight that was won
    Ptr<ScoreSubmission> LastSubmission() const;  // null: none in this run

    // --- the events' records in the player's save, by the event's id
    void CacheData(const EventData& event, const std::string& record);
    std::string GetLatestEventSaveData(const EventData& event) const;  // as JSON; the service's where that is newer
    void ClearCachedExpiredEventSaveData();
    void LoadCacheData(TextMap records);                   // and sets the events back to them
    TextMap CachedData, ClanCachedData, ExpireCachedData;  // the last: from when on nobody needs the record

    void LateUpdate();  // each frame

private:
    void RegisterLeagues();
    void RegisterBoards();
    void RegisterRewards();
    void FollowShow();
    void MarkInitialized();
    static void RefreshScreens();

    // the service's lists: EventManager_Leagues.cpp
    void AddEvents(const List<QV_League>& leagues, bool bCopy = false);
    void EndRefresh();
    void OnLeagueStatusChangedEvent(Ptr<QV_League> league);
    void OnGetLeagueGroupSuccessEvent(Ptr<QV_League> league);
    void AskForEndedLeague();
    void RepairAfterEvents() const;  // the teams of those that are over, wherever the player is then

    void LoadExistingEventData(EventData& event);  // what the player has done there before
    static bool TakePart(const EventData& event);  // as the service hears

    bool AskForBoard(EventData& event, const QV_LeaderboardConfig& board, BoardAnswered answered);

    void OnCanProcessLeagueRewards(const List<QV_LeagueRewardData>& rewards);
    bool GiveRankReward(QV_LeagueRewardData& place);
    void PushRewardMissedToInbox(EventData& season);
    void TellMissedSeasons();
    void PayHeldMilestones(EventData& event);
    void OnProgressLimitCrossed(EventData& event, const List<RwdData>& reached, int now);

    static bool bIsInitialized;  // the first list is there, or is known to be empty
    List<EventData> events;
    std::unique_ptr<RewardsWatchDog> watchDog;
    List<ScoreSubmission> submissions;     // the last one, and those before it that are under way
    std::vector<std::string> leagueInfo_;  // ended leagues whose details must still be asked for
    double checkLeagueInfoTimestamp = 0, checkMissedRewardsTimestamp = 0;
};
