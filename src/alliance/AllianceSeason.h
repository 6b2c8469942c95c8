#pragma once
#include "alliance/season/AllianceProgressDisplay.h"
#include "engine/base/Ptr.h"

class EventData;

// The player's part in the alliance's season. Members win points in the fights of alliance events, and the sum of all
// their points counts.
namespace AllianceSeason {

Ptr<EventData> Active();  // null between two seasons
Ptr<EventData> Previous();
Ptr<EventData> Shown();  // the current season, or else the previous one
Ptr<EventData> Duel();   // the current duel with another alliance; or null
void Join();
void BeginAnew();  // after joining an alliance: clears what the player has won for the old alliance in running events

AllianceProgressDisplay PointsOf(const EventData& event, bool completes);
void AddFight(Ptr<EventData> event, bool completes);
// `share`: how much of an opponent's health the player has taken, from 0 to 1. All members fight this opponent.
void AddDamage(Ptr<EventData> event, double share);
void AddPart(Ptr<EventData> event, PartTaken part);
void TakePart(const EventData& event);
const AllianceProgressDisplay* LastFight();  // null if there is nothing to show
void ForgetLastFight();

// These functions count the maps of an alliance event that the player has finished. Each finished map gives more points
// for later fights.
// `BeginEvent` forgets the maps of the previous event; it does nothing in an event with sets, or one that the player
// has begun before.
void BeginEvent(const EventData& event);
void FinishMap(int difficulty);
// Adds one to the finished maps on the player's profile; maps that the player's battle group has taken count, too.
void CountMapOnPage();
int PlayerCompletions();
int GetCompletions(int difficulty);
int CalculatePlayerBonusPoints();
float CalculateOpponentMultiplier(int difficulty);
// By how many percent opponents have become stronger through the maps that the player has finished.
int CalculateDifficultyDisplay(int difficulty);

}  // namespace AllianceSeason
