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

// What is saved of it.
struct AllianceSeasonRecord {
    OrderedMap<std::string, std::int64_t> points;       // that the player has won, by season and alliance
    std::string eventID;                                // the alliance event whose finished maps are counted
    OrderedMap<std::string, std::int64_t> eventPoints;  // won in the events that rank alliances, the latest last
    int m_PlayerCompletions = 0, m_EasyDifficultyCompletions = 0, m_MediumDifficultyCompletions = 0,
        m_HardDifficultyCompletions = 0, m_InsaneDifficultyCompletions = 0;
    FIELDS(points, eventPoints, eventID, m_PlayerCompletions, m_EasyDifficultyCompletions,
           m_MediumDifficultyCompletions, m_HardDifficultyCompletions, m_InsaneDifficultyCompletions)
};

// The player's part in the alliance's season. Every fight that a member wins in an alliance event brings points; all of
// them together reach the season's milestones, and a place among the alliances.
class AllianceSeason {
public:
    static Ptr<EventData> Active();    // none between two seasons
    static Ptr<EventData> Previous();  // the last one that has ended
    static Ptr<EventData> Shown();     // the one that runs, else the last one
    static Ptr<EventData> Duel();      // with another alliance, which runs beside it; none
    static void Join();                // those that run, for members of an alliance

    // --- a won fight
    AllianceProgressDisplay PointsOf(const EventData& event, bool completes) const;  // it ends the map
    static void OnMapFightWon(bool goesOn);  // on the map that is played, whatever the mode
    void AddFight(Ptr<EventData> event, bool completes);
    void AddDamage(Ptr<EventData> event, double share);  // of the health of an opponent of all members
    void AddPart(Ptr<EventData> event, PartTaken part);  // of an opponent in a set, in a lost fight
    void ForgetLastFight() { lastFight_.reset(); }       // the player has seen it
    const AllianceProgressDisplay* LastFight() const { return lastFight_.get(); }  // null when nothing is to be told
    std::int64_t PointsIn(const std::string& leagueID) const;  // the player's own, for the alliance that he is in
    bool HasPointsIn(const std::string& leagueID) const { return PointsIn(leagueID) > 0; }  // also in an event
    void TakePart(const EventData& event);  // in one that ranks alliances: a lost fight may have helped there, too
    // The alliance whose prize it is: that which he is in, or has left since the event was over.
    bool HasHelped(const EventData& event) const;
    bool HasFoughtIn(const EventData& event) const;  // for whichever alliance
    // Who comes to his alliance later gets nothing for its place in the event.
    static std::int64_t LastArrival(const EventData& event);
    static void BeginAnew();  // he has joined another one: his boards there are empty

    // --- maps that he has played to their end in this event: each is worth more points, and makes opponents stronger
    void BeginEvent(const EventData& event);  // a new one counts anew; sets have no part in it
    void FinishMap(int difficulty);           // by his own fight, or by that of another member
    static void CountMapOnPage();             // that others see of him; also for one that his group has taken
    int PlayerCompletions() const { return record_.m_PlayerCompletions; }
    int GetCompletions(int difficulty) const;
    int CalculatePlayerBonusPoints() const;
    float CalculateOpponentMultiplier(int difficulty) const;
    int CalculateDifficultyDisplay(int difficulty) const;  // how much stronger opponents are, in percent

    std::string Pack() const;
    void Load(std::string_view saved);

private:
    static const AllianceEvtScoreConfig& Rules();
    void CountIn(Ptr<EventData> event, int points);
    void Add(const Ptr<EventData>& event, AllianceProgressDisplay won);
    AllianceSeasonRecord record_;
    std::unique_ptr<AllianceProgressDisplay> lastFight_;
};
