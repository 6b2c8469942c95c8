#pragma once
#include <cstdint>
#include <string>

#include "analytics/PlayerState.h"
#include "analytics/RewardTexts.h"
#include "player/items/EconomyEvents.h"
#include "progression/MapEvents.h"

enum class eRobotType : int;

namespace QVA {

struct FightBefore {
    StoryPlace place;
    int eventNode = -1, eventDifficulty = -1;
    std::int64_t gold = 0, cash = 0;
    Rewards certain, ofBelt;  // the rewards of a win, and what a bonus belt of the player adds to them
    Rewards withBelt;         // what a belt would add, whether the player has one or not
    bool hasBelt = false;
    int shards = 0;
    Robots mine, theirs;  // as they were at the end of the fight, since a map's end repairs all robots
    double harmDone = 0;  // the player's damage to an opponent that many players fight together; -1: there is none
    std::string avenges;  // id of the lost fight that the player avenges by attacking a rival
};
const FightBefore& Before();

using FightResult = MapEvents::FightResult;
inline const char* WordFor(const FightResult& result) { return result.quit ? "Quit" : result.won ? "Win" : "Loss"; }

std::string OpponentsMinds();   // fighting styles of the first two opponents: "B1_Normal|B2_Aggro"
std::string OpponentsSkills();  // difficulty of the first two opponents: "40|55"
std::string BeltsHeld();        // "1|YES": the number of bonus belts, and whether one counts in this fight
Rewards FightRewards();
int FightXp();
std::string MinutesFought();

// If the fight has brought neither gold nor cash, sends one report without money.
void SendFightEnd(std::string_view name, const Places& places, bool won);

Places StoryFightStart(int count), StoryFightEnd(const FightResult&result, int count);
Places EventFightStart(int count), EventFightEnd(const FightResult&result);

double HarmDone();  // the player's whole damage to an opponent that many players fight together; -1: there is none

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

void TellRoundStart(bool isLate);  // `isLate`: the break before the round has ended by itself
void TellRoundEnd(eRobotType winner);

void TellLessonFightStart();
void TellLessonFightEnd(const FightResult& result);
void TellLessonCase(const GachaItem& item, GachaType type);
void TellLessonUpgrade(const CharacterDetails& robot, const EconomyEvents::Upgrade& upgrade);
void TellFirstTourBegin();
void TellFirstTourNode();
void TellFirstTourFightStart();
void TellFirstTourFightEnd(const FightResult& result);

void AfterFight(std::function<void()> tell);

void TellNodeRules(const std::string& event, const std::string& place, const EpisodeNode& node);
void TellNodeAbilities(const char* event, const std::string& place, const EpisodeNode& node);
std::string NodesOf(const std::string& way);  // numbers of the nodes on this path: "0|2|5"
int CostOf(const MapProgress& progress, const EpisodeNode& node);

}  // namespace QVA
