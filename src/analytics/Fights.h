#pragma once
#include <cstdint>
#include <string>

#include "analytics/PlayerState.h"
#include "analytics/RewardTexts.h"
#include "player/items/EconomyEvents.h"
#include "progression/MapEvents.h"

enum class eRobotType : int;

// What the reports of all fights have in common. Each mode has its own, which Fights.cpp calls.
namespace QVA {

// The fight that is played, as it was before it paid anything and the way went on.
struct FightBefore {
    StoryPlace place;
    int eventNode = -1, eventDifficulty = -1;
    std::int64_t gold = 0, cash = 0;
    Rewards certain, ofBelt;  // what a win gives, and what the player's belt adds to it
    Rewards withBelt;         // what a belt would add
    bool hasBelt = false;
    int shards = 0;
    Robots mine, theirs;  // as it has left them: behind a map's last place all of them are whole again
    double harmDone = 0;  // to the opponent whom a group takes down together
    std::string avenges;  // the lost fight for which a rival is attacked
};
const FightBefore& Before();

using FightResult = MapEvents::FightResult;
inline const char* WordFor(const FightResult& result) { return result.quit ? "Quit" : result.won ? "Win" : "Loss"; }

std::string OpponentsMinds();   // "BALANCED|AGGRESSIVE"
std::string OpponentsSkills();  // "40|55"
std::string BeltsHeld();        // "1|YES": how many, and whether one counts here
Rewards FightRewards();         // that a win has brought
int FightXp();
std::string MinutesFought();

// Once for gold and once for cash, with the balance that each of them leads to; else once without.
void SendFightEnd(std::string_view name, const Places& places, bool won);

Places StoryFightStart(int count), StoryFightEnd(const FightResult&result, int count);
Places EventFightStart(int count), EventFightEnd(const FightResult&result);

double HarmDone();  // to him until now; -1: the fight is another one

void TellEpisodeBegin();
void TellStoryFightStart(bool byItself);
void TellStoryFightEnd(const FightResult& result);
void TellEventFightStart(bool byItself);
void TellEventFightEnd(const FightResult& result);
void TellVersusFightStart();
void TellVersusFightEnd(const FightResult& result);
void TellRivalFightStart();
void TellRivalFightEnd(const FightResult& result);
void TellAllianceFightStart();
void TellAllianceFightEnd(const FightResult& result);

void TellRoundStart(bool isLate);  // the player has let the break run out
void TellRoundEnd(eRobotType winner);

// Lessons are told before what happens in them, the steps of the first tour behind its own events.
void TellLessonFightStart();
void TellLessonFightEnd(const FightResult& result);
void TellLessonCase(const GachaItem& item, GachaType type);
void TellLessonUpgrade(const CharacterDetails& robot, const EconomyEvents::Upgrade& upgrade);
void TellFirstTourBegin();
void TellFirstTourNode();
void TellFirstTourFightStart();
void TellFirstTourFightEnd(const FightResult& result);

// What a fight brings at its end is told after the fight itself.
void AfterFight(std::function<void()> tell);

// ---- nodes, on the maps of all modes
void TellNodeRules(const std::string& event, const std::string& place, const EpisodeNode& node);
void TellNodeAbilities(const char* event, const std::string& place, const EpisodeNode& node);
std::string NodesOf(const std::string& way);  // "0|2|5"
int CostOf(const MapProgress& progress, const EpisodeNode& node);

}  // namespace QVA
