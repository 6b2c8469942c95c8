#pragma once
#include "alliance/season/AllianceProgressDisplay.h"
#include "engine/base/Ptr.h"

class EventData;

// The player's part in the alliance's season. Members win points in the fights of alliance events, and the sum of all
// their points counts.
namespace AllianceSeason {

Ptr<EventData> Active();  // null between two seasons
Ptr<EventData> Previous();
Ptr<EventData> Shown();  // the current season, or else the last one
Ptr<EventData> Duel();   // the current duel with another alliance; or null
void Join();
void BeginAnew();  // after joining an alliance: clears what the player has won for the old alliance in running events

AllianceProgressDisplay PointsOf(const EventData& event, bool completes);
void AddFight(Ptr<EventData> event, bool completes);
// `share`: part of the health of an opponent that all members fight.
void AddDamage(Ptr<EventData> event, double share);
void AddPart(Ptr<EventData> event, PartTaken part);
void TakePart(const EventData& event);
const AllianceProgressDisplay* LastFight();  // null if there is nothing to show
void ForgetLastFight();

// These functions count the maps of an alliance event that the player has finished. Each one gives more points for
// later fights.
// Forgets the maps finished in the last event; does nothing for events with sets.
void BeginEvent(const EventData& event);
void FinishMap(int difficulty);
// Adds one to the finished maps on the player's profile; maps that the player's battle group has taken count, too.
void CountMapOnPage();
int PlayerCompletions();
int GetCompletions(int difficulty);
int CalculatePlayerBonusPoints();
float CalculateOpponentMultiplier(int difficulty);
int CalculateDifficultyDisplay(int difficulty);  // by how many percent opponents are stronger

}  // namespace AllianceSeason
