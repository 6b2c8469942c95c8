#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"
#include "progression/alliance/season/AllianceProgressDisplay.h"

class EventData;
struct AllianceEvtScoreConfig;

// What is saved of AllianceSeason.
struct AllianceSeasonRecord {
    OrderedMap<std::string, std::int64_t> points;       // won by the player, by "season/alliance"
    std::string eventID;                                // the alliance event whose finished maps are counted
    OrderedMap<std::string, std::int64_t> eventPoints;  // won in events that rank alliances, the latest event last
    int m_PlayerCompletions = 0, m_EasyDifficultyCompletions = 0, m_MediumDifficultyCompletions = 0,
        m_HardDifficultyCompletions = 0, m_InsaneDifficultyCompletions = 0;
    FIELDS(points, eventPoints, eventID, m_PlayerCompletions, m_EasyDifficultyCompletions,
           m_MediumDifficultyCompletions, m_HardDifficultyCompletions, m_InsaneDifficultyCompletions)
};

// The player's part in the alliance's season. Members win points in the fights of alliance events. The sum of all their
// points reaches the season's milestones, and a place among the alliances.
class AllianceSeason {
public:
    static Ptr<EventData> Active();    // null between two seasons
    static Ptr<EventData> Previous();  // the last one that has ended
    static Ptr<EventData> Shown();     // the current one, or else the last one
    static Ptr<EventData> Duel();      // the current duel with another alliance; or null
    static void Join();                // joins the current season and duel, if the player has an alliance

    // --- a won fight
    // `completes`: the fight ends the map.
    AllianceProgressDisplay PointsOf(const EventData& event, bool completes) const;
    static void OnMapFightWon(bool goesOn);  // called for fights on all maps; counts those of alliance events
    void AddFight(Ptr<EventData> event, bool completes);
    void AddDamage(Ptr<EventData> event, double share);  // `share`: of the health of an opponent that all members fight
    void AddPart(Ptr<EventData> event, PartTaken part);  // after a lost fight in a set, for the damage
    void ForgetLastFight() { lastFight_.reset(); }       // called when the player has seen it
    const AllianceProgressDisplay* LastFight() const { return lastFight_.get(); }  // null if there is nothing to show
    std::int64_t PointsIn(const std::string& leagueID) const;  // won by the player for the current alliance
    bool HasPointsIn(const std::string& leagueID) const { return PointsIn(leagueID) > 0; }  // for an event, too
    void TakePart(const EventData& event);  // counts even a lost fight, in an event that ranks alliances
    // Whether the player has helped the alliance that gets the event's reward. That is the current alliance, or one
    // that the player has left since the end of the event.
    bool HasHelped(const EventData& event) const;
    bool HasFoughtIn(const EventData& event) const;  // for any alliance
    // Members who join later than this get no reward for the alliance's place in the event.
    static std::int64_t LastArrival(const EventData& event);
    static void BeginAnew();  // called after joining another alliance, where the player's scores are empty

    // --- maps of this event that the player has finished. Each one gives more points for later fights, and makes
    // opponents stronger.
    void BeginEvent(const EventData& event);  // a new event begins with 0; events with sets don't count
    void FinishMap(int difficulty);           // by the player's fight, or by another member's
    static void CountMapOnPage();  // on the player's profile; also for a map that the player's group has taken
    int PlayerCompletions() const { return record_.m_PlayerCompletions; }
    int GetCompletions(int difficulty) const;
    int CalculatePlayerBonusPoints() const;
    float CalculateOpponentMultiplier(int difficulty) const;
    int CalculateDifficultyDisplay(int difficulty) const;  // by how many percent opponents are stronger

    std::string Pack() const;
    void Load(std::string_view saved);

private:
    static const AllianceEvtScoreConfig& Rules();
    void CountIn(Ptr<EventData> event, int points);
    void Add(const Ptr<EventData>& event, AllianceProgressDisplay won);
    AllianceSeasonRecord record_;
    std::unique_ptr<AllianceProgressDisplay> lastFight_;
};
